#pragma once

#include "settlement/map/SettlementMarker.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class IPlayerApi;
class OwnPlaces;
class QuestChainController;
struct SelectedTutorial;

// The settlement that belongs to the player alone. It opens wherever the player is.
class SoloSettlementPOI : public SettlementMarker {
public:
    using SettlementMarker::SettlementMarker;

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
    Inject<SelectedTutorial> _selected;
};

}  // namespace Orvex
