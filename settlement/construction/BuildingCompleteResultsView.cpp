/*
 * Shows the result of a finished build or level, with texts and benefits on the panel and a
 * celebration around the piece on the board. OnOpen stores the result first, because ShowBenefits
 * and Celebrate read it from the members. Celebrate holds back updates of the model and shares an
 * order object with the confetti, through which Continue or OnDestroy can end it.
 */
#include "settlement/construction/BuildingCompleteResultsView.h"

#include "app/localization/LocalizationManager.h"
#include "economy/cards/BuildingEffectListSpawner.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/media/SoundManager.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/construction/BuildScreenUpgradeIcon.h"
#include "settlement/scene/FireworksCelebrate.h"
#include "settlement/scene/SettlementScene.h"
#include "settlement/scene/SettlementViewSceneDirector.h"
#include "world/effects/Celebrations.h"

namespace Orvex {

static const ShownBy<BuildingCompleteResultsView> kRow{kBuildResults, {.music = std::nullopt}};

void BuildingCompleteResultsView::OnCreate() {
    OnTap(_continueButton, &BuildingCompleteResultsView::Continue);
}

void BuildingCompleteResultsView::OnOpen(const BuildingResult& result) {
    const auto* building = _buildings->GetBuildingProto(result.building);
    // An unknown building closes the screen before anything is stored or held back.
    if (!building) return GoBack();
    _result = result;
    _isTownHall = building->id() == Known::Buildings.TownCenter;
    const int level = _result.level;
    const std::string& title = building->title_loc_key();
    // A building at level 3 reads "Level 3" and one at level 1 "New building!". The town hall has
    // a sentence of its own for every level.
    _title->SetText(_isTownHall ? _texts->Format("It is now level {0}!", level)
                    : level > 1 ? _texts->Text("Level") + " " + std::to_string(level)
                                : _texts->Text("New building!"));
    _name->SetTextKey(_isTownHall     ? BuildingBenefits::TownName(level)
                      : title.empty() ? building->title()
                                      : title);
    ShowBenefits(*building);
    Celebrate(building->tier());
}

// Victory points come last. A hometown brings none.
void BuildingCompleteResultsView::ShowBenefits(const Building::BuildingProto& building) {
    auto benefits =
        _isTownHall ? _tells->OfTownHall(_result.level) : _tells->Effects(building, _result.level);
    if (_result.points > 0 && _model->Kind().hasPoints)
        benefits.push_back({"vp", _texts->Format("Victory points: +{0}", _result.points)});
    // Hides the whole column when there is nothing to list. The qualified name picks the plain
    // visibility call over the one that fills rows.
    _benefits->Element::Show(!benefits.empty());
    _benefits->Show<BuildingEffectUi>(
        benefits.size(), [&](BuildingEffectUi& row, size_t i) { row.UpdateDisplay(benefits[i]); });
}

void BuildingCompleteResultsView::Celebrate(int tier) {
    // Kept in a member so that the hold outlasts this method. It ends in Continue for a town hall,
    // otherwise with the view at the latest.
    _freeze = _model->HoldUpdates();
    const BoardPiece* piece =
        _isTownHall ? static_cast<BoardPiece*>(_scene->GetTownHall()) : _scene->GetBuilding(_result.plot);
    // Without a piece there is no place to celebrate, and only the texts show. Confetti and icon
    // aren't created then, which is why Continue checks both.
    if (!piece) return;
    _scene->Light().SetFocus(piece->Host());
    const glm::vec3 place = piece->RestingPlace(), inWorld = _scene->ToWorld(place);
    _director->Play(_isTownHall ? SettlementShot::ContributionCompleteZoomedInTownHall
                                : SettlementShot::ContributionCompleteZoomedIn,
                    place);
    _sound->PlaySfx("st_monument_confetti");
    Play(*_effects, FireworksCelebrate{.over = inWorld});
    _confetti = std::make_shared<FlightOrders>();
    const bool isMonument = _result.building == Known::Buildings.Monument;
    // Tiers 2 to 5 become 1 to 4. Anything outside that range, and the town hall, gets 0.
    const int rarity = _isTownHall || tier < 2 || tier > 5 ? 0 : tier - 1;
    Play(*_effects, ConfettiRainVFX{.over = inWorld + glm::vec3(0, _isTownHall ? 20 : 13, 0),
                                    .type = _isTownHall  ? FocusType::Townhall
                                            : isMonument ? FocusType::Monument
                                                         : FocusType::Building,
                                    .faction = _scene->PlayerFaction(),
                                    .rarity = Rarity::Rarity(rarity),
                                    .orders = _confetti});
    if (_isTownHall || _result.level < 2) return;
    _upgradeIcon = _upgradeIcons->Create<BuildScreenUpgradeIcon>();
    _upgradeIcon->place = inWorld + glm::vec3(0, 6, 0);
}

// A town that has grown shows from afar first.
Task<> BuildingCompleteResultsView::Continue() {
    constexpr float kLooksAtTown = 3;
    if (_confetti) _confetti->noMore = true;
    if (_upgradeIcon) _upgradeIcon->Destroy(false);
    if (_isTownHall) {
        _panel->Hide();
        _scene->Light().Clear();
        _director->Play(SettlementShot::ContributionCompleteZoomedOutTownHall, glm::vec3(0));
        // Let go before the wait, so that held changes can show while the camera looks at the
        // whole town.
        _freeze.reset();
        co_await Seconds(kLooksAtTown);
    }
    GoBack();
}

void BuildingCompleteResultsView::OnDestroy() {
    // Set here as well in case the view goes without Continue. Setting it twice changes nothing.
    if (_confetti) _confetti->noMore = true;
    _director->Reset();
}

}  // namespace Orvex
