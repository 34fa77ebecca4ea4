#include "settlement/SuggestionAi.h"

#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/SettlementSignals.h"
#include "world/objects/PoiDepletedTimer.h"

namespace Orvex {

void SuggestionAi::OnCreate() {
    On<SettlementPlotsUpdated>([this] { UpdateSuggestions(); });
    On<SettlementTilesUpdated>([this] { UpdateSuggestions(); });
    On<SettlementTownHallUpdated>([this] { UpdateSuggestions(); });
}

SuggestionHand::Card SuggestionAi::Held(const Card::CardProto& card) const {
    const auto* building = _buildings->GetBuildingProto(card.building_id());
    return {.id = card.id(),
            .buildingId = card.building_id(),
            .rarity = int(card.rarity()),
            .owned = int(std::ranges::count(_inventory->Held().All<Inventory::CardItemProto>(), card.id(),
                                            &Inventory::CardItemProto::id)),
            .tier = building ? building->tier() : std::numeric_limits<int>::max(),
            .maxLevel = building ? building->max_level() : 0};
}

void SuggestionAi::UpdateSuggestions() {
    const bool isSolo = _model->Type() == SettlementType::Solo;
    SuggestionHand hand{.balances = _inventory->Balances()};
    for (const Card::CardProto* card : _cards->BuildingAndTownCenterCards()) {
        if (card->type() == Card::PERSONAL_SETTLEMENT || (isSolo && card->rarity() != Rarity::COMMON))
            continue;
        const auto held = Held(*card);
        if (!held.owned) continue;
        if (card->type() != Card::TOWN_HALL_CARD)
            hand.cards.push_back(held);
        else if (!hand.townHall)
            hand.townHall = held;
    }
    hand.isHarvestable = _depleted && _depleted->IsHarvestable(PoiType::Settlement, _model->PoiId());
    _ranking = Suggest(*_model, hand);
    Fire(EvaluatedScoresSignal{_ranking});
}

const Card::CardProto* SuggestionAi::GetHighestScoringConstructableCard() const {
    const auto best =
        std::ranges::find(_ranking, SuggestedAction::ConstructNewBuilding, &SuggestionAiAction::Action);
    return best == _ranking.end() ? nullptr : _cards->GetCardProtoById(best->CardId);
}
int SuggestionAi::GetScore(const Card::CardProto& card) const {
    const auto best = std::ranges::find(_ranking, card.id(), &SuggestionAiAction::CardId);
    return best == _ranking.end() ? kNoScore : best->Score;
}

}  // namespace Orvex
