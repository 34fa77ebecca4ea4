#pragma once

#include <glm/vec3.hpp>

#include <string>

#include "economy/EconomySignals.h"
#include "engine/core/Owner.h"
#include "guide/Tutorial.h"
#include "runtime/math/LatLng.h"

namespace Engine {
class Node;
}
namespace Orvex::Resource {
enum ResourceType : int;
}

// What happens in the world around the player.
namespace Orvex {

// Screens about a place.
inline constexpr ScreenId<PlaceEntity> kPoiInteraction{"PoiInteractionUi"},
    kTotemInteraction{"TotemInteractionUi"}, kResourceCenter{"ResourceCenter"},
    kFogOfWarDiscovered{"FogOfWarDiscovered"}, kFabledHarvestJoin{"FabledHarvestJoinViewUI"};
// The map through the eyes of the totem.
inline constexpr ScreenId<> kTotemWorld{"TotemWorld"};
inline constexpr ScreenId<> kResourceCenterTutorial{"ResourceCenterTutorial"};

struct SeasonSwitched {};

// A place is looked at, entered and left.
struct SettlementInteractionOpened {
    bool Personal = false;
    Ref<Node> Transform;
    bool LocalRegion = false;
};
struct SettlementInteractionClosed {};
struct SettlementOpened {
    bool Personal = false, Solo = false;
    glm::vec3 Position{0};
    bool LocalRegion = false;
    Ref<Node> Transform = {};  // what stays in sight
};
struct SettlementClosed {
    bool Personal = false;
};
struct SettlementOutpostOpened {};
struct SettlementOutpostClosed {};
struct ResourceCenterInteractionOpened {
    Resource::ResourceType ResourceType{};
    Ref<Node> Transform;
};
struct ResourceCenterInteractionClosed {};
struct ResourceCenterOpened {
    Resource::ResourceType ResourceType{};
    Ref<Node> Transform;
};
struct ResourceCenterClosed {};
struct NPCStoreOpened {
    Ref<Node> Transform;
    std::string NpcId;
};
struct NPCStoreClosed {
    std::string NpcId;
};

// Something of the player's is put on the map.
struct PersonalSettlementPlacing {};
struct SoloSettlementPlacing {};
struct PlacementOpened {
    Ref<Node> Target;
};
struct PlacementClosed {};
struct TotemPositionUpdated {
    Corvane::Platform::Maps::LatLng LatLng;
    glm::vec3 Position{0};
};

struct LevelUpStart {};
struct LevelUpEnd {};
// A scripted camera takes over, and gives the world back.
struct TutorialMockCameraOpened {
    bool OverrideFieldOfView = false;
    float FieldOfView = 0;
};
struct TutorialMockCameraClosed {};
struct ToggleAvatarLighting {
    bool Enabled = false;
};
struct FabledHarvestCompleteClosed {};

// The map shows its roads; an open settlement makes way meanwhile.
struct RoadViewOpened {};
struct RoadViewClosed {};

struct MiniGameStarted {};
struct MiniGameEnded {};

// Places on the map disappear for a while; each kind is a bit.
enum ShowPoiTypeMask : int { Default = 1, Player = 2 };
struct ShowAllPOIs {
    int PoiTypeMask = -1;
};
struct HideAllPOIs {
    int PoiTypeMask = -1;
};

}  // namespace Orvex
