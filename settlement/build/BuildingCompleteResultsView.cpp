/*
 * Presents the outcome of a build or an upgrade: texts and benefit rows first, then a camera shot,
 * a sound, fireworks and confetti over the piece on the board. OnOpen unpacks the BuildingResult
 * from the signal, looks up the building's data, fills the labels and hands over to Celebrate.
 * Celebrate stores two things that outlast the call: the hold on model updates and the flight
 * orders it shares with the confetti. OnDestroy ends the confetti through those orders and resets
 * the director.
 */
#include "settlement/build/BuildingCompleteResultsView.h"

#include "app/localization/LocalizationManager.h"
#include "economy/Showcase.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/build/BuildingBenefits.h"
#include "settlement/scene/FireworksCelebrate.h"
#include "settlement/scene/SettlementScene.h"
#include "settlement/scene/SettlementViewSceneDirector.h"
#include "world/effects/Celebrations.h"

namespace Orvex {

static const ShownBy<BuildingCompleteResultsView> kResults{"SettlementViewUiBuildResults"};

void BuildingCompleteResultsView::OnCreate() { OnTap(_continueButton, &BuildingCompleteResultsView::GoBack); }

void BuildingCompleteResultsView::OnOpen(const OpenScreenSignal& signal) {
    // The pointer form of any_cast gives null for a payload of another type instead of throwing,
    // so a wrong payload and an unknown building both end in GoBack.
    const auto* result = std::any_cast<BuildingResult>(&signal.With);
    const auto* building = result ? _buildings->GetBuildingProto(result->building) : nullptr;
    if (!building) return GoBack();
    const bool isTownHall = building->id() == BuildingCardSuggestionList::TOWNCENTER_BUILDING_ID;
    const int level = result->level;
    const std::string& title = building->title_loc_key();
    _title->SetText(isTownHall ? _texts->Format("883FC7012FA29126F58397148CC9623B", level)
                    : level > 1
                        ? _texts->Text("A0DB49BA470C1C9AE2128C3470339153") + " " + std::to_string(level)
                        : _texts->Text("669CD683A106A45D2AD68FCE07BBE811"));
    _name->SetTextKey(isTownHall      ? BuildingBenefits::TownName(level)
                      : title.empty() ? building->title()
                                      : title);

    auto benefits = isTownHall ? _tells->OfTownHall(level) : _tells->Lines(*building, level);
    if (result->points > 0) benefits.push_back({"vp", _texts->Format("+{0} victory points", result->points)});
    _benefits->Show<FactRow>(benefits.size(), [&](FactRow& row, size_t i) {
        row.icon->SetIcon(benefits[i].icon);
        row.text->SetText(benefits[i].text);
    });
    Celebrate(*result, isTownHall, building->tier());
}

void BuildingCompleteResultsView::Celebrate(const BuildingResult& result, bool isTownHall, int tier) {
    // Taken before the piece is looked up, so updates are held even when there is no piece to
    // celebrate.
    _freeze = _model->HoldUpdates();
    const BoardPiece* piece =
        isTownHall ? static_cast<BoardPiece*>(_scene->GetTownHall()) : _scene->GetBuilding(result.plot);
    if (!piece) return;
    Node* node = &piece->Host();
    _scene->Light().SetFocus(std::span(&node, 1));
    const glm::vec3 place = piece->RestingPlace();
    _director->Play(isTownHall ? SettlementShot::ContributionCompleteZoomedInTownHall
                               : SettlementShot::ContributionCompleteZoomedIn,
                    place);
    _sound->PlaySfx("st_monument_confetti");
    Play(*_effects, FireworksCelebrate{.over = _scene->ToWorld(place)});
    _confetti = std::make_shared<FlightOrders>();
    const bool isMonument = result.building == BuildingCardSuggestionList::MONUMENT_BUILDING_ID;
    // Tiers 2 to 5 become rarities 1 to 4 and any other tier becomes 0, so tier 3 gives 2 and tier
    // 7 gives 0. The orders are shared, not copied, which lets OnDestroy still reach the running
    // effect.
    Play(*_effects, ConfettiRainVFX{.over = _scene->ToWorld(place) + glm::vec3(0, isTownHall ? 20 : 13, 0),
                                    .type = isTownHall   ? FocusType::Townhall
                                            : isMonument ? FocusType::Monument
                                                         : FocusType::Building,
                                    .faction = _scene->PlayerFaction(),
                                    .rarity = Rarity::Rarity(tier >= 2 && tier <= 5 ? tier - 1 : 0),
                                    .orders = _confetti});
}

void BuildingCompleteResultsView::OnDestroy() {
    // Null when OnOpen turned back early or Celebrate found no piece.
    if (_confetti) _confetti->noMore = true;
    _director->Reset();
}

}  // namespace Orvex
