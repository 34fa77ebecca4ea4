#pragma once

#include "protocol/Forward.h"
#include "runtime/data/Mappings.h"
#include "settlement/board/ConfirmButtonState.h"
#include "settlement/board/SettlementModel.h"

namespace Orvex {

class BuildingApi;
class BuildingCardSuggestionList;
class CardApi;
class CraftingUtility;
class DevCardCollection;
class GameMasterTemplateUpdate;

// What can become of a building card in the open settlement, and how its building stands there.
class CardProspects : public Service {
public:
    // On the way to the next level; a building that isn't there is of level 0.
    struct Growth {
        int level = 0, contributed = 0, required = 1;
        int Missing() const { return std::max(required - contributed, 1); }
    };

    // One card makes a level there, for gold.
    bool IsHometown() const { return _model->Kind().paysInGold; }
    BuildingCardStatus StatusOf(const Card::CardProto& card) const;
    // Where the player's building of that card stands; null when there is none here.
    const Rpc::BuildPlotProto* PlotOf(const Card::CardProto& card) const;
    Growth GrowthOf(const Card::CardProto& card) const;
    // Copies that the player holds and the next level takes.
    int GetContributionsToUpgrade(const Card::CardProto& card) const;
    // Gold that building it, or its next level, costs in a hometown.
    int GoldCost(const Card::CardProto& card) const;
    // Victory points for each copy that is played.
    int PointsPerCard(const Card::CardProto& card) const;

    // Its building, as the player's faction builds it.
    std::string PictureOf(const Card::CardProto& card) const;
    const Card::CardProto* TownHallCard() const;
    static bool IsTownHall(const Card::CardProto& card);
    bool CanBuyLand() const;
    // Three buildings, and none of them can grow any more.
    bool IsSoloSettlementComplete() const;

private:
    Inject<SettlementModel> _model;
    Inject<BuildingCardSuggestionList> _list;
    Inject<BuildingApi> _buildings;
    Inject<CardApi> _cards;
    Inject<CraftingUtility> _crafting;
    Inject<DevCardCollection> _collection;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<BuildingMappings> _looks;
    Inject<MonumentMappings> _monuments{"MonumentIcons"};
};

}  // namespace Orvex
