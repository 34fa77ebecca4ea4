#pragma once

#include "engine/core/Component.h"
#include "rpc/gamemaster/FeatureFlags.h"
#include "services/player/IPlayer.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class IInventoryManager;

// Keeps its element from the player until the features it needs are open.
class FeatureLockedItem : public Component {
public:
    enum class ToggleAction { NONE, DISABLE, FADE_CANVAS_GROUP, DISABLE_CANVAS };

    std::vector<std::string> RequiredFeatures;  // names of ClientFeatureFlags
    std::vector<FeatureFlags> GmtFeatureRequirements;
    std::vector<Feature::Feature> LevelUpFeatureRequirements;
    ToggleAction Action = ToggleAction::DISABLE;
    bool InvertValue = false;  // shown only while they are not open
    HandlerList<bool> OnFeatureToggled;

    bool IsAvailable() const;

    void OnCreate() override;
    void OnEnable() override { _stale = true; }
    void OnUpdate() override {
        if (_stale) Refresh();
    }

private:
    void Refresh();

    Inject<IInventoryManager> _inventoryManager{Need::Optional};
    Inject<GameMasterTemplateUpdate> _gmt{Need::Optional};
    Inject<IPlayerProfileManager> _playerProfileManager{Need::Optional};
    bool _stale = false;
};

}  // namespace Orvex
