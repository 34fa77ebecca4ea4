#pragma once

#include "protocol/Forward.h"
#include "settlement/board/SettlementModel.h"

namespace Orvex {

class BuildingApi;
class CardApi;
class CraftingUtility;
class InventoryManager;
class PlayerInventoryUpdate;
class QuestChainController;
class SuggestionAi;

// Which building cards the open settlement has a use for, and in which order. The lists are those of the last
// Refresh().
class BuildingCardSuggestionList : public Service {
public:
    using Cards = std::vector<const Card::CardProto*>;

    void Refresh();

    // What there is to see, the best first.
    const Cards& AllCardProtos() const { return _all; }
    // Held, and can be built here now.
    const Cards& SuggestedCardProtos() const { return _suggested; }
    const Cards& InvalidBuildingCardsAlreadyConstructed() const { return _alreadyConstructed; }
    const Cards& InvalidBuildingCardsTierTooLow() const { return _tierTooLow; }
    const Cards& InvalidBuildingCardsNoneCrafted() const { return _noneCrafted; }
    // Can be researched, and doesn't stand here.
    Cards LockedAndNotAlreadyConstructedHere() const { return NotBuilt(_researchable); }
    Cards CraftableAndNotAlreadyConstructedHere() const { return NotBuilt(_noneCrafted); }
    bool IsCardValid(int index) const;
    bool IsEmpty() const { return _suggested.empty(); }
    bool IsEmptyIncludingInvalid() const {
        return _suggested.empty() && _tierTooLow.empty() && _alreadyConstructed.empty();
    }
    bool CardInInventory(const Card::CardProto& card) const;
    int GetScore(const Card::CardProto& card) const;

    // The ids of the player's buildings here.
    std::vector<std::string> ConstructedBuildings() const;
    Cards ConstructedBuildingsCardProtos() const;
    // Plots with that building; free ones.
    std::vector<const Rpc::BuildPlotProto*> GetBuildPlots(const std::string& buildingId) const;
    std::vector<const Rpc::BuildPlotProto*> GetEmptyBuildPlots() const;
    // Null where nothing stands.
    const Card::CardProto* GetCardProtoFromBuildPlotMatchingVertIndex(const HexVertIndex& vertex) const;

private:
    bool IsFirstLesson() const;
    bool FitsKind(const Card::CardProto& card, const Building::BuildingProto* building) const;
    Cards FittingKind(const Cards& cards) const;
    Cards NotBuilt(const Cards& cards) const;
    void SortHeldCards(const std::vector<std::string>& built);

    Inject<SettlementModel> _model;
    Inject<SuggestionAi> _suggestions;
    Inject<CardApi> _cards;
    Inject<BuildingApi> _buildings;
    Inject<CraftingUtility> _crafting;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<QuestChainController> _quests;
    Cards _held, _suggested, _alreadyConstructed, _tierTooLow, _noneCrafted, _researchable, _all;
};

}  // namespace Orvex
