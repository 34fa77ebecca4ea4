/*
 * Starts single effects by name, for trying them out. Play looks the name up in kTrials, finds the
 * ground in the middle of the view with InSight, and hands it on with stage and amount to a small
 * function; what amount means differs by entry, from a count to seconds, degrees or hundredths.
 * Effects that take several steps run as coroutines started from the table and not awaited, so
 * Play returns without waiting for their end. Names lists the keys of the same table.
 */
#include "world/effects/EffectTrials.h"

#include "app/widgets/ButtonBurstVFX.h"
#include "economy/EconomySignals.h"
#include "economy/cards/LockedDevCardVisuals.h"
#include "engine/core/Euler.h"
#include "engine/render/Camera.h"
#include "engine/render/Shapes.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/Rarity.pb.h"
#include "services/inventory/CardApi.h"
#include "world/camera/CameraOrbitController.h"
#include "world/effects/AtmosphereSystem.h"
#include "world/effects/Celebrations.h"
#include "world/effects/CollectibleCardVisuals.h"
#include "world/effects/CollectibleTokenVisuals.h"
#include "world/effects/CollectibleTradeboxVisuals.h"
#include "world/effects/JuiceVacuum.h"
#include "world/effects/LevelUpBannerController.h"
#include "world/effects/MinorVpCollectionVFX.h"
#include "world/effects/SettlementActivityVisuals.h"
#include "world/effects/SpeedyCultivationAutomatonVisuals.h"
#include "world/effects/VellumarEasterEgg.h"
#include "world/effects/VictoryPoints.h"

namespace Orvex::EffectTrials {

namespace {

// Built as a temporary in Play and gone when the table's function returns. The coroutines
// therefore take the stage and plain values out of it, not the Trial itself; one that kept the
// reference would read it after its end.
struct Trial {
    Effects& stage;
    glm::vec3 at;
    int amount;

    Container& Scope() const { return stage.Scope(); }
    // A node of its own there, gone when what it shows is over.
    template <class T>
    T& Create() const {
        Node& place = stage.Root().AddChild("Trial");
        place.SetPosition(at);
        return place.Add<T>();
    }
    template <class T>
    T& OnScreen() const {
        // The element gets a fixed size of 600 by 600, so what is created inside has an area to
        // lay itself out in.
        auto& element = stage.Front().Host().Create<Element>();
        element.Transform().SetSize({600, 600});
        return element.Host().Create<T>();
    }
};

// The same amount goes into five fields, plus one card: with 3 that makes five times 3 and a card,
// 16 pieces in all.
Inventory::RewardsProto Rewards(int amount) {
    Inventory::RewardsProto rewards;
    auto& won = *rewards.mutable_currencies();
    won.set_grain(amount), won.set_wool(amount), won.set_gold(amount);
    rewards.set_xp(amount), rewards.set_vp(amount);
    rewards.add_dev_cards()->set_id("windmill-card");
    return rewards;
}

Task<> ShowOverScreen(Effects& stage, int amount) {
    // Rewards and signal are locals of the coroutine, so they last until the awaited Fly is over.
    const Inventory::RewardsProto rewards = Rewards(amount);
    const RewardsCollectedSignal signal{rewards};
    co_await stage.Scope().Get<RewardVisuals>("ScreenSpace").Fly(signal);
}

Task<> ShowBadge(Effects& stage, int rank) {
    Inventory::AchievementStatusProto achievement;
    achievement.set_level_reached(rank);
    // No rewards go along; the rank travels through Achievement, which points at a local that
    // lives until Fly is done.
    const Inventory::RewardsProto rewards;
    RewardsCollectedSignal signal{rewards};
    signal.Achievement = &achievement;
    co_await stage.Scope().Get<RewardVisuals>("Achievement").Fly(signal);
}

Task<> ShowResearched(Effects& stage, int cards) {
    const auto* card = stage.Scope().Get<CardApi>().GetCardProtoById("windmill-card");
    if (!card) co_return;
    auto& visuals = stage.Front().Host().Create<LockedDevCardVisuals>();
    co_await visuals.PlayReveal(*card, cards - 1);
    visuals.Host().Destroy();
}

Task<> ShowLevel(Effects& stage, LevelUpBannerController& banner, int level) {
    banner.Reveal(level, Faction::BLUE);
    // Wait follows the stage's clock and ends early when the stage is skipped, so the banner may
    // be wiped before the 3 seconds are up.
    co_await stage.Wait(3);
    co_await banner.Wipe();
}

Task<> ShowPodium(Effects& stage, SettlementActivityVisuals& activity) {
    activity.PlayOpenPodium();
    co_await stage.Wait(2);
    activity.PlayClosePodium();
}

// The horizon, in which direction that is said in degrees, for some seconds.
Task<> LookAtSky(Effects& stage, glm::vec3 from, int azimuth) {
    // Remembered as a Ref because the camera may be gone after the wait; it is switched on again
    // only if it still exists.
    const Ref<Camera> before = stage.Camera();
    if (before) before->SetEnabled(false);
    Node& eye = stage.Root().AddChild("Sky");
    eye.tag = "MainCamera";
    eye.SetPosition(from + glm::vec3(0, 12, 0));
    eye.SetRotation(FromEuler({-12, float(azimuth), 0}));
    auto& camera = eye.Add<Camera>();
    camera.farClip = 3000;
    // This camera is made on the spot, so the atmosphere has to be hooked to its drawing by hand.
    for (auto* atmosphere : stage.Loop().FindAll<AtmosphereSystem>())
        camera.beforeDraw.Add(*atmosphere, &AtmosphereSystem::ApplySettings);
    co_await stage.Wait(5);
    eye.Destroy();
    if (before) before->SetEnabled(true);
}

void ShowPoints(const Trial& trial, bool closeUp) {
    VPExplosionVFX points{.faction = Faction::BLUE, .vpCount = trial.amount, .isBonus = true};
    points.from = trial.at;
    points.to.viewport = {0.5f, 0.93f};
    points.showHeroPath = closeUp;
    // The camera comes near, and goes back.
    const auto orbits = trial.stage.Loop().FindAll<CameraOrbitController>();
    // Without an orbit controller the points still fly, and the camera stays where it is.
    if (closeUp && !orbits.empty())
        points.exploded = [orbit = orbits[0]] {
            // The second factor undoes the first after 1.5 s: 0.6 * (1 / 0.6) = 1.
            orbit->ZoomBy(0.6f);
            DelayedCall(*orbit, 1.5f, [orbit] { orbit->ZoomBy(1 / 0.6f); });
        };
    Orvex::Play(trial.stage, std::move(points));
}

// Kept sorted by name, with functions that capture nothing and so fit a plain pointer. They return
// void: a task started inside is left to run by itself.
const std::map<std::string_view, void (*)(const Trial&)> kTrials = {
    {"tokens",
     [](const Trial& trial) {
         const int amount = trial.amount;
         trial.Create<CollectibleTokenVisuals>().SpawnTokens(
             {{Token::Grain, amount}, {Token::Wool, amount}, {Token::Gold, amount}, {Token::Xp, amount}});
     }},
    {"cards",
     [](const Trial& trial) {
         trial.Create<CollectibleCardVisuals>().Run(
             std::vector<std::string>(size_t(trial.amount), "windmill-card"));
     }},
    {"rewards", [](const Trial& trial) { ShowOverScreen(trial.stage, trial.amount); }},
    {"badge", [](const Trial& trial) { ShowBadge(trial.stage, trial.amount); }},
    {"tradeBox",
     [](const Trial& trial) { trial.Create<CollectibleTradeboxVisuals>().Play(Resource::GRAIN); }},
    {"points", [](const Trial& trial) { ShowPoints(trial, false); }},
    {"pointsPath", [](const Trial& trial) { ShowPoints(trial, true); }},
    {"smallPoints", [](const Trial& trial) { trial.Create<MinorVpCollectionVFX>().Play(trial.amount); }},
    {"confetti",
     [](const Trial& trial) {
         ConfettiRainVFX rain{.over = trial.at, .type = FocusType::Building};
         rain.faction = Faction::BLUE, rain.rarity = Rarity::EPIC;
         Orvex::Play(trial.stage, std::move(rain));
     }},
    {"fallingCards",
     [](const Trial& trial) {
         FallingCardsVFX cards{.onto = trial.at, .faction = Faction::RED};
         cards.lumber = trial.amount, cards.ore = 1;
         Orvex::Play(trial.stage, std::move(cards));
     }},
    {"sparks",
     [](const Trial& trial) {
         ActionSparksVFX sparks{.at = trial.at, .faction = Faction::RED};
         Orvex::Play(trial.stage, std::move(sparks));
     }},
    {"juice",
     [](const Trial& trial) {
         JuiceVFX burst{.at = trial.at};
         Orvex::Play(trial.stage, std::move(burst));
     }},
    {"vacuum",
     [](const Trial& trial) {
         auto& juice = trial.Create<JuiceVacuum>();
         // Here amount is the wait in seconds before the burst.
         DelayedCall(juice, float(trial.amount), [&juice] { juice.Burst(); });
     }},
    {"automaton",
     [](const Trial& trial) {
         auto& automaton = trial.Create<SpeedyCultivationAutomatonVisuals>();
         DelayedCall(automaton, 2, [&automaton] { automaton.SetCharging(true); });
         // Amount is its lifetime in seconds: with 6 it charges from second 2 and leaves at second
         // 6.
         DelayedCall(automaton, float(trial.amount), [&automaton] { automaton.Despawn(); });
     }},
    {"timeOfDay",
     [](const Trial& trial) {
         // Amount is read as hundredths, so 25 sets 0.25. The override stays after the trial until
         // something else sets it.
         for (auto* atmosphere : trial.stage.Loop().FindAll<AtmosphereSystem>())
             atmosphere->overrideTimeOfDay = float(trial.amount) / 100;
     }},
    {"sky", [](const Trial& trial) { LookAtSky(trial.stage, trial.at, trial.amount); }},
    {"ship", [](const Trial& trial) { trial.Create<VellumarEasterEgg>(); }},
    {"craft",
     [](const Trial& trial) {
         const auto* card = trial.Scope().Get<CardApi>().GetCardProtoById("windmill-card");
         if (card) trial.Scope().Get<CraftingVisuals>().Craft(*card, trial.amount, {});
     }},
    {"research", [](const Trial& trial) { ShowResearched(trial.stage, trial.amount); }},
    {"levelUp",
     [](const Trial& trial) {
         ShowLevel(trial.stage, trial.OnScreen<LevelUpBannerController>(), trial.amount);
     }},
    {"flytext",
     [](const Trial& trial) {
         FlytextVFX flytext{trial.at, std::to_string(trial.amount) + "x"};
         Play(trial.stage, std::move(flytext));
     }},
    {"button", [](const Trial& trial) { trial.OnScreen<ButtonBurstVFX>(); }},
    {"hammers",
     [](const Trial& trial) {
         auto& activity = trial.Create<SettlementActivityVisuals>();
         for (int faction = 1; faction <= 3; ++faction)
             activity.SetRecentActivity(Faction::FactionColor(faction), true);
     }},
    {"grown",
     [](const Trial& trial) {
         trial.Create<SettlementActivityVisuals>().NewGrowActivity(Faction::RED, trial.amount);
     }},
    {"built",
     [](const Trial& trial) {
         trial.Create<SettlementActivityVisuals>().NewBuildActivity(
             Faction::RED, std::make_shared<Mesh>(Shapes::Box({5, 5, 5})));
     }},
    {"podium",
     [](const Trial& trial) { ShowPodium(trial.stage, trial.Create<SettlementActivityVisuals>()); }},
};

// Where the ground lies that is in the middle of the screen.
glm::vec3 InSight(const Effects& stage) {
    const Camera* camera = stage.Camera();
    if (!camera) return glm::vec3(0);
    const Ray ray = camera->ViewportRay({0.5f, 0.5f});
    // Goes along the ray until y is 0. From a height of 10 with direction.y -0.5 the factor is 10
    // / -0.5 = -20, so the point lies 20 lengths ahead. A ray that is level or looks up is treated
    // as falling by 0.01: that gives a far point, 1000 lengths from a height of 10, and no
    // division by zero.
    return ray.origin - ray.direction * (ray.origin.y / std::min(ray.direction.y, -0.01f));
}

}  // namespace

bool Play(Effects& stage, std::string_view name, int amount) {
    const auto trial = kTrials.find(name);
    if (trial == kTrials.end()) return false;
    trial->second({stage, InSight(stage), amount});
    // True means that the trial was found and started, not that it is over or that something was
    // to be seen.
    return true;
}

std::string Names() {
    std::string names;
    // A blank goes before each name but the first; the order is the map's, sorted by key.
    for (const auto& [name, play] : kTrials) names += (names.empty() ? "" : " ") + std::string(name);
    return names;
}

}  // namespace Orvex::EffectTrials
