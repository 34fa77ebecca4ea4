#pragma once

#include "dice/DiceMinigameAudioController.h"
#include "engine/motion/Tween.h"
#include "engine/render/MeshRenderer.h"
#include "protocol/Forward.h"
#include "world/effects/Effects.h"

namespace Orvex {

class BoardKit;
class GameMasterTemplateUpdate;

// Unset for what pays nothing.
Resource::ResourceType ResourceOf(DiceMinigameResourceType type);
int TilePays(Resource::ResourceType type, const GameMasterTemplateUpdate& prices);

// A tile of the board of a dice game. It glows while a die lies on it.
class DiceMinigameOrvex : public Component {
public:
    Color ghostColor{1, 1, 1, 0.5f};

    void Setup(DiceMinigameResourceType type);
    DiceMinigameResourceType HexType() const { return _hexType; }
    // What it pays bursts out of it and flies into the bag, or there. Ends when all has arrived.
    Task<> Pay(Inventory::RewardsProto paid, std::optional<FlightTarget> to = {});

    void Select(bool on);
    // Somebody else's die lies there.
    void GhostSelect(bool on);
    bool IsSelected() const { return _isSelected; }

    void OnCreate() override;

private:
    Tween Glow(const Color& color, bool on);

    Inject<BoardKit> _kit;
    Ref<MeshRenderer> _land;
    std::shared_ptr<Material> _selectedSprite;
    Color _baseColor = kWhite;
    Tween _tween;
    DiceMinigameResourceType _hexType = DiceMinigameResourceType::None;
    bool _isSelected = false;
};

}  // namespace Orvex
