/*
 * Works out how a building card stands in the open settlement: the level of its building, what the
 * next level takes and which facts the confirm button depends on. No answer is kept here; each
 * call reads the model, the card list and the game data anew. GrowthOf is the base for the status,
 * the gold cost and the copies still to give, and it finds ordinary buildings through PlotOf.
 */
#include "settlement/construction/CardProspects.h"

#include "economy/cards/CardView.h"
#include "economy/cards/DevCardCollection.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/CraftingUtility.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/board/BoardRules.h"

namespace Orvex {

using Card::CardProto;

static bool Has(const auto& list, const auto& value) { return std::ranges::count(list, value) > 0; }

bool CardProspects::IsTownHall(const CardProto& card) { return card.type() == Card::TOWN_HALL_CARD; }

const CardProto* CardProspects::TownHallCard() const {
    const auto* hall = _buildings->GetBuildingProto(Known::Buildings.TownCenter);
    return hall ? _cards->GetCardProtoById(hall->card_id()) : nullptr;
}

// The first plot with this building speaks for it; levels of further plots are not looked at.
const Rpc::BuildPlotProto* CardProspects::PlotOf(const CardProto& card) const {
    const auto plots = _list->GetBuildPlots(card.building_id());
    return plots.empty() ? nullptr : plots[0];
}

// In a hometown only the level is filled in, so Missing() comes out as 1 there. Elsewhere the
// requirement is raised to at least 1, which lets callers divide by it. With 3 of 5 contributed,
// Missing() is 2.
CardProspects::Growth CardProspects::GrowthOf(const CardProto& card) const {
    const auto of = [this](const auto& record) {
        if (IsHometown()) return Growth{record.level()};
        return Growth{record.level(), record.contributed(), std::max(record.required_contributions(), 1)};
    };
    if (IsTownHall(card)) return of(_model->TownHall());
    const Rpc::BuildPlotProto* plot = PlotOf(card);
    return plot ? of(*plot) : Growth();
}

BuildingCardStatus CardProspects::StatusOf(const CardProto& card) const {
    const auto* building = _buildings->GetBuildingProto(card.building_id());
    const bool isTownHall = IsTownHall(card), isBuiltHere = PlotOf(card);
    const int level = GrowthOf(card).level;
    // The two crafting lists are searched for the card's address, so the card must be the very
    // object they point to, not a copy. Without a building record, neither the tier nor the
    // highest level can hold the card back.
    return {.isHometown = IsHometown(),
            .isTownHall = isTownHall,
            .isFabled = card.type() == Card::FABLED_CARD,
            .isHeld = _list->CardInInventory(card),
            .isResearched = Has(_crafting->ResearchedBuildingCards(), &card),
            .isResearchable = Has(_crafting->CurrentResearchableCards(), &card),
            .isTierTooLow = building && building->tier() > _model->BuildingTierLevel(),
            .isBuiltHere = isBuiltHere,
            .isAtMaxLevel = building && (isBuiltHere || isTownHall) && level >= building->max_level(),
            .hasOpenPlots = !BoardRules::BuildableVerts(*_model).empty()};
}

// Holding 4 copies with 2 missing gives 2; holding 1 gives 1, and holding none gives 0.
int CardProspects::GetContributionsToUpgrade(const CardProto& card) const {
    return std::min(_collection->CountHeld(card.id()), GrowthOf(card).Missing());
}
int CardProspects::GoldCost(const CardProto& card) const {
    return IsHometown() ? _gameMaster->GetPersonalBuildingUpgradeCost(GrowthOf(card).level) : 0;
}
int CardProspects::PointsPerCard(const CardProto& card) const {
    return _model->Kind().hasPoints ? _gameMaster->GetContributionRarityVp(int(card.rarity()), &card) : 0;
}

std::string CardProspects::PictureOf(const CardProto& card) const {
    return Orvex::PictureOf(card, *_looks, *_monuments, _model->DisplayPlayerFaction());
}

bool CardProspects::CanBuyLand() const { return !BoardRules::PurchasableTiles(*_model).empty(); }

bool CardProspects::IsSoloSettlementComplete() const {
    const auto built = _list->ConstructedBuildings();
    // The size is checked first because all_of is true for an empty list. A building without a
    // record or a plot counts as fully grown.
    return _model->Kind().isSmall && built.size() >= 3 &&
           std::ranges::all_of(built, [this](const std::string& id) {
               const auto* building = _buildings->GetBuildingProto(id);
               const auto plots = _list->GetBuildPlots(id);
               return !building || plots.empty() || plots[0]->level() >= building->max_level();
           });
}

}  // namespace Orvex
