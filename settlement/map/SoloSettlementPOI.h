#pragma once

#include "settlement/map/SettlementMarker.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class IPlayerApi;
class OwnPlaces;
class QuestChainController;

// The settlement that belongs to the player alone. It opens wherever the player is.
class SoloSettlementPOI : public SettlementMarker {
public:
    using SettlementMarker::SettlementMarker;

    void OnCreate() override;

protected:
    Form GetForm() override;
    ScreenId<Orvex::MapEntity> Screen() const override { return kSoloView; }
    void Approach() override;
    bool NeedsHand() override;

private:
    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<IPlayerApi> _playerApi;
    Inject<OwnPlaces> _ownPlaces;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<QuestChainController> _quests;
    bool _isScoring = false;  // the player has begun the quest about victory points
};

}  // namespace Orvex
