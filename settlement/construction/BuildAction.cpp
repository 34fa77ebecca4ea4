/*
 * Plays copies of a building card for the town and shows what came of it. Build and Contribute
 * first take a Deed, which keeps the level and faction score from before the call, then send the
 * cards flying and wait for the answer. Finish compares the old level with the new one to count
 * points, choose the effects and decide whether the results screen opens. In the intro tutorial
 * PlayHere stands in for the call on a plot and writes the new level into the model itself.
 * Nothing is played without a copy of the card or while another action is running.
 */
#include "settlement/construction/BuildAction.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenSignals.h"
#include "economy/cards/CardView.h"
#include "economy/cards/DevCardCollection.h"
#include "guide/QuestChainController.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/BuildingEffects.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/season/SeasonUtility.h"
#include "services/settlements/BuildingApi.h"
#include "services/settlements/BuildingTrackerApi.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/SettlementActions.h"
#include "settlement/construction/BuildingCompleteResultsView.h"
#include "settlement/construction/CardProspects.h"
#include "settlement/construction/VictoryPointEarnedUi.h"
#include "settlement/scene/SettlementScene.h"
#include "settlement/scene/SettlementViewSceneDirector.h"
#include "telemetry/Events.h"
#include "telemetry/FirstTimes.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/effects/Celebrations.h"
#include "world/effects/MinorVpCollectionVFX.h"

namespace Orvex {

using Card::CardProto;

static constexpr float kLanding = 0.75f;  // of a building that falls onto its plot

void BuildAction::OnCreate() {
    _result->Hide();
    _rankings->SetAlpha(0);
    // Made once and kept, since Finish plays it again for each landing of cards that bring points
    // but no level.
    _points = Host().Create<MinorVpCollectionVFX>();
    _points->Rankings = *_rankings;
    _points->Target = {.element = _rankings->Transform()};
}

// Has to be taken before the cards are played: level and score are read from the present state,
// and Finish needs them as they were.
BuildAction::Deed BuildAction::DeedWith(const CardProto& card, int cards) const {
    Deed deed{.building = card.building_id(),
              .cards = cards,
              .level = _prospects->GrowthOf(card).level,
              .pointsPerCard = _prospects->PointsPerCard(card)};
    deed.score = _model->VictoryPoints(_model->PlayerFaction());
    // A town hall or an unbuilt card may have no plot here. Build fills in its own, and Contribute
    // refuses other cards that lack one.
    if (const Rpc::BuildPlotProto* plot = _prospects->PlotOf(card)) deed.plot = plot->index();
    return deed;
}

Task<bool> BuildAction::Build(const CardProto& card, HexVertIndex plot) {
    const auto copies = _collection->UidsOf(card.id(), 1);
    if (copies.empty() || _actions->Running()) co_return false;
    Deed deed = DeedWith(card, 1);
    deed.plot = plot;
    // A fresh building counts from nothing, so that level 1 in Finish is more than the level
    // before and is treated as new.
    deed.level = 0;
    _director->Play(SettlementShot::ContributionCompleteStart, ToWorldPosition(plot));
    Fire(StartBuildActionSignal{});
    Task<> flight = PlayCards(card, 1);
    // The flight is handed over with the call. PlayHere waits for it before it stores the plot, so
    // the building doesn't appear ahead of the card.
    Task<bool> call = _model->IsIntroTutorial() ? PlayHere(deed, std::move(flight))
                                                : _actions->Build(plot, copies[0], std::move(flight));
    const bool isBuilt = co_await call;
    // Fired before the result is looked at, so that a failed build also ends what
    // StartBuildActionSignal began.
    Fire(FinishBuildActionSignal{});
    if (!isBuilt) co_return false;
    const auto looks = _looks->find(deed.building);
    if (looks != _looks->end()) _sound->PlaySfx("inv_bc_building", looks->second.AudioKey);
    if (BoardBuilding* building = _scene->GetBuilding(plot)) _scene->Light().SetFocus(building->Host());
    // Gives the building time to reach the ground before points and results appear.
    co_await Seconds(kLanding);
    const bool isNew = co_await Finish(deed, 1);
    co_return isNew;
}

Task<bool> BuildAction::Contribute(const CardProto& card, int count) {
    const auto copies = _collection->UidsOf(card.id(), count);
    const bool isTownHall = CardProspects::IsTownHall(card);
    if (copies.empty() || _actions->Running() || (!isTownHall && !_prospects->PlotOf(card))) co_return false;
    // Counts the copies found instead of the count asked for, so points and effects match the
    // cards that are really sent.
    const Deed deed = DeedWith(card, int(copies.size()));
    Fire(UpgradeActionSuccessSignal{deed.cards});
    Task<> flight = PlayCards(card, deed.cards);
    Task<bool> call = isTownHall ? _actions->ContributeToTownHall(copies, std::move(flight))
                      : _model->IsIntroTutorial()
                          ? PlayHere(deed, std::move(flight))
                          : _actions->Contribute(deed.plot, copies, std::move(flight));
    const bool isDone = co_await call;
    // As in Build, this goes out on failure too, so listeners are not left waiting.
    Fire(UpgradeActionSuccessAnimationDoneSignal{});
    if (!isDone) co_return false;
    _scene->Unselect();
    // Read again after the call, since the level may have changed. A plot that is gone gives level
    // 0, which never counts as a new level.
    const Rpc::BuildPlotProto* plot = _model->Plot(deed.plot);
    const int level = isTownHall ? _model->TownHall().level() : plot ? plot->level() : 0;
    const bool isNew = co_await Finish(deed, level);
    co_return isNew;
}

// No server knows the town in which the game begins: there each card makes a level.
Task<bool> BuildAction::PlayHere(Deed deed, Task<> animation) {
    constexpr int kNextLevel = 3;
    co_await animation;
    Rpc::BuildPlotProto plot;
    plot.set_building_id(deed.building);
    *plot.mutable_index() = ToProto(deed.plot);
    // A new building goes from 0 to 1, an existing one from 1 to 2, whatever the number of cards.
    plot.set_level(deed.level + 1);
    plot.set_required_contributions(kNextLevel);
    plot.set_faction(_model->PlayerFaction());
    // Contribute reads the level back from the model afterwards, so the plot must be stored before
    // this task ends.
    _model->Store(plot);
    co_return true;
}

static constexpr float kLift = 0.5f, kFlight = 0.5f;  // of a played card

// The dealing time is shared among the cards: five leave 0.05 seconds apart, one leaves after
// 0.25. With lift and flight the whole takes about 1.25 seconds for any count above zero.
Task<> BuildAction::PlayCards(const CardProto& card, int count) {
    constexpr float kDealing = 0.25f;
    _sound->PlaySfx("st_building_card_zoom_in");
    for (int i = 0; i < count; ++i) {
        co_await Seconds(kDealing / float(count));
        FlyCard(card);
    }
    // The same kLift drives the scaling in FlyCard, so the next sound comes as the last card
    // starts to move away.
    co_await Seconds(kLift);
    _sound->PlaySfx("st_play_card_card_move");
    co_await Seconds(kFlight);
}

// Starts the animation and returns at once, so several cards can be in the air. Each one destroys
// its own node at the end of its sequence.
void BuildAction::FlyCard(const CardProto& card) {
    auto& view = _played->Create<CardView>();
    Node& node = view.Host();
    view.Show(card);
    node.AsRect()->SetWidth(300);
    Sequence(node)
        .Append(Scale(node, glm::vec3(1.3f), kLift).SetEase(Ease::InOutQuad))
        .Append(MoveLocalBy(node, {0, 2000, 0}, kFlight).SetEase(Ease::InQuad))
        .Call([&node] { node.Destroy(); })
        .Run();
}

// Those for the cards and, with a new level, what the building itself brings.
BuildAction::Points BuildAction::PointsOf(const Deed& deed, int level) const {
    if (_model->IsIntroTutorial() && deed.level == 0) return {.count = 1};  // to show what they are
    if (_season->IsBreak()) return {};
    // Three cards at 2 points each make 6. If they also bring a new level whose effect grants 5,
    // the loop below raises that to 11.
    Points points{.count = deed.cards * deed.pointsPerCard};
    const auto* building = _buildings->GetBuildingProto(deed.building);
    if (!building || level <= deed.level) return points;
    for (const auto& effect : building->on_build()) {
        if (!effect.has_grant_vp_effect()) continue;
        points.count += EffectAmount(effect, level);
        // The first level is never marked as a bonus, even if the effect lists it.
        points.isBonus |= deed.level > 0 && effect.grant_vp_effect().bonus_at_levels().contains(level);
    }
    return points;
}

// Until the player has been told what becomes of points, they fly for a single card as well.
bool BuildAction::HasToLearnOfPoints() const {
    return _chain->Version() == MainQuestVersion::V3 && !_model->IsIntroTutorial() &&
           !_inventoryManager->IsTutorialStepCompleted(SideTutorialSteps::FIRST_VP_CONTRIBUTION_POST_INTRO);
}

Task<bool> BuildAction::Finish(Deed deed, int level) {
    const Points points = PointsOf(deed, level);
    AwardVictoryPoints(points.count);
    // Only a first level in a shared town is tracked. The request isn't awaited, so it carries its
    // own copies of place and plot and doesn't hold up the celebration.
    if (deed.level == 0 && _model->Kind().isShared && !_model->IsIntroTutorial())
        UntilAnswered(*this, [this, place = _model->PoiId(), plot = deed.plot] {
            return _tracker->TrackBuilding(place, ToProto(plot));
        });

    const bool isTownHall = deed.building == Known::Buildings.TownCenter;
    const bool isHometown = _model->Kind().paysInGold;
    if (!isTownHall) Record(deed.building);
    const glm::vec3 place = isTownHall ? glm::vec3(0) : ToWorldPosition(deed.plot);
    FallingCardsVFX cards{.onto = _scene->ToWorld(place) + glm::vec3(0, isTownHall ? 16 : 5, 0),
                          .faction = _scene->PlayerFaction(),
                          .generic = deed.cards,
                          .addedHeight = isTownHall ? 10.f : 0.f};
    const bool isNew = level > deed.level;
    // A new level sends the points up, and so does a plain contribution to a building while the
    // player still has to learn of them. A hometown shows no such flight.
    const bool fliesUp = !isHometown && (isNew || (!isTownHall && HasToLearnOfPoints()));
    // Without that flight, each landing shows the points of one card. The check inside covers an
    // effect that is gone by the time a card lands.
    if (!isNew && !fliesUp && points.count > 0)
        cards.landed = [points = _points, each = deed.pointsPerCard] {
            if (points) points->Play(each);
        };
    if (isHometown && deed.level > 0) _sound->PlaySfx("stg_building_levelup");
    // Cards fall only onto something that already stood there. A new building has made its own
    // landing in Build.
    if (deed.level > 0) co_await Play(*_effects, std::move(cards));
    // Passes the score from the Deed, taken before AwardVictoryPoints added to the rankings.
    if (fliesUp)
        co_await _director->OnContributedVPVisuals(place, float(points.count), points.isBonus, deed.score);
    if (!isNew) {
        co_await Thank(fliesUp ? 0 : points.count);  // what has flown is known
        co_return false;
    }
    // The caller learns of the new level from the returned true in either case.
    if (!opensResults) co_return true;
    const BuildingResult result{
        .building = deed.building, .level = level, .plot = deed.plot, .points = points.count};
    Fire(kBuildResults.With(result));
    co_return true;
}

// With points the banner takes the place of the label. Zero, which Finish also passes after a
// flight, leaves a short "Thank you!".
Task<> BuildAction::Thank(int points) {
    if (points > 0) {
        auto& banner = Host().Create<VictoryPointEarnedUi>();
        co_return co_await banner.Play(_model->PlayerFaction(), points);
    }
    _result->SetText(_texts->Text("Thank you!"));
    _result->Show();
    co_await Seconds(1.2f);
    _result->Hide();
}

// The rankings know at once.
void BuildAction::AwardVictoryPoints(int points) {
    const std::string& season = _inventory->Held().Get<Inventory::PlayerStatsProto>().season_id();
    if (points < 1 || season.empty() || _model->IsIntroTutorial()) return;
    const std::string& region = _model->Record().region_id();
    const auto faction = _playerApi->PlayerFaction();
    // Global comes last, so its total is what the label keeps. Without a region the local ranking
    // is passed over.
    for (const auto ranking : {LeaderboardRankingType::Local, LeaderboardRankingType::Global}) {
        if (ranking == LeaderboardRankingType::Local && region.empty()) continue;
        ScoreResponse& scores = _playerApi->GetFactionScores(ranking, region, season);
        scores.AddFactionScore(faction, points);
        _rankings->SetText(Format("{0:N0}", scores.Score(faction)));
    }
}

void BuildAction::Record(const std::string& building) {
    // Telemetry is an optional dependency and may be absent.
    if (!_telemetry || !_model->Kind().isShared || _model->IsIntroTutorial()) return;
    _telemetry->Record<SettlementContributionTelemetryProto>([&](auto& event) {
        event.set_settlement_name(_model->PoiId());
        event.set_building_contributed(building);
        event.set_constructing_player_nickname(_playerApi->Player().nickname());
    });
    _telemetry->RecordFirst<BuiltFirstBuildingTelemetryProto>();
}

}  // namespace Orvex
