#pragma once

#include <glm/vec3.hpp>

#include <string>

#include "economy/EconomySignals.h"
#include "engine/core/Owner.h"
#include "engine/text/EnumNames.h"
#include "guide/Tutorial.h"
#include "protocol/Forward.h"
#include "runtime/math/LatLng.h"

namespace Engine {
class Node;
}

// What happens in the world around the player.
namespace Orvex {

// Screens about a place.
inline constexpr ScreenId<PlaceEntity> kPoiInteraction{"PoiInteractionUi"},
    kTotemInteraction{"TotemInteractionUi"}, kResourceCenter{"ResourceCenter"},
    kFogOfWarDiscovered{"FogOfWarDiscovered"}, kFabledHarvestJoin{"FabledHarvestJoinViewUI"},
    kResourceCenterTutorial{"ResourceCenterTutorial"};
// The map through the eyes of the totem.
inline constexpr ScreenId<> kTotemWorld{"TotemWorld"};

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
struct PlacementOpened {
    Ref<Node> Target;
};
struct PlacementClosed {};
struct TotemPositionUpdated {
    Corvane::Platform::Maps::LatLng LatLng;
    glm::vec3 Position{0};
};

// A place is being uncovered, and there it is. Before that a panel asks the player about it, and leaves.
struct EnterFogOfWarPOI {};
struct FogOfWarPOIDiscovered {};
struct FogOfWarPOIOpened {
    Ref<Node> Transform;
};
struct FogOfWarPOIClosed {};
// The player had no room for all of what a place has given.
struct RewardsLeftBehind {};

// The player acts through the totem from now on, and no longer does.
struct TotemModeActivated {};
struct TotemModeDeactivated {};

// Where a position of the player comes from.
NAMED_ENUM(PositionSource, int32_t, DeviceManager, PostToServer, ServerReply, Joystick, SpeedTest)
// The player's figure has another place to go to, on the map's node and on Earth.
struct PlayerPositionUpdated {
    glm::vec3 Position{0};
    Corvane::Platform::Maps::LatLng LatLng;
    PositionSource Source{};
};

// The governor sleeps while the player sends a totem ahead.
struct SnoozeBegin {};
struct SnoozeEnd {};
// The player travels at more than 20, 50 or 100 miles per hour, and no longer does.
struct OverSpeedLimitLow {};
struct OverSpeedLimitLowEnd {};
struct OverSpeedLimitMed {};
struct OverSpeedLimitMedEnd {};
struct OverSpeedLimitHi {};
struct OverSpeedLimitHiEnd {};
struct AreYouDriving {};
struct YouAreNotDriving {};
// The same as the server sees it.
struct ServerOverspeedBegin {};
struct ServerOverspeedEnd {};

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

// A scene is played in the middle of the map, where places and the player would be in the way.
struct MapStageOpened {};
struct MapStageClosed {};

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
