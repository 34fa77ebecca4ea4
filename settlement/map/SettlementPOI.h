#pragma once

#include "settlement/map/SettlementMarker.h"

namespace Orvex {

class BoostsVfxManager;
class FabledHarvests;

// The player wants to join the event of the settlement that is open: that leads out of it.
struct FabledHarvestSuggestedAction {
    std::string Uid;
};

// A settlement of the factions. It wears the colours of the one with the most victory points there.
class SettlementPOI : public SettlementMarker {
public:
    using SettlementMarker::SettlementMarker;

    void OnCreate() override;

protected:
    Form GetForm() override;
    ScreenId<Orvex::MapEntity> Screen() const override { return kCommunityView; }
    int Level() const override;
    bool IsLocalRegion() const override;
    void OnVisit(bool begins) override;
    bool AsksTotem() override { return !_comesFromFabledHarvest && SettlementMarker::AsksTotem(); }
    void OnEntityUpdated() override;

private:
    Task<> JoinFabledHarvest();

    Inject<FabledHarvests> _fabledHarvests;
    Inject<PlayerInventoryUpdate> _inventory;
    Ref<BoostsVfxManager> _boosts;
    bool _comesFromFabledHarvest = false;
    int _shownLevel = 0, _shownFaction = 0;
};

}  // namespace Orvex
