#include <gmock/gmock.h>

#include "economy/EconomySignals.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Ui.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/Rarity.pb.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/InventorySignals.h"
#include "standins/PlayedGame.h"
#include "world/effects/AchievementCollectionVFX.h"
#include "world/effects/AtmosphereSystem.h"
#include "world/effects/Celebrations.h"
#include "world/effects/CollectibleCardVisuals.h"
#include "world/effects/CollectibleTokenVisuals.h"
#include "world/effects/Hex4FX.h"
#include "world/effects/MinorVpCollectionVFX.h"
#include "world/effects/SettlementActivityVisuals.h"
#include "world/effects/SpeedyCultivationAutomatonVisuals.h"
#include "world/effects/VictoryPoints.h"
#include "world/objects/WorldRewards.h"
#include "world/scene/Map.h"

namespace Orvex {
namespace {

// Logs in, waits for the cards to load and counts in inBag what is reported as collected. Tests
// hang their components below a node of their own.
struct EffectsTest : testing::Test {
    EffectsTest() {
        scene.Get<CardApi>().GetAllCards();
        game.WaitUntil([&] { return !scene.Get<CardApi>().CardList().empty(); });
        scene.SignalsFor<UIBagItemCollectedSignal>().Handlers<UIBagItemCollectedSignal>().Add(
            [this](const auto&) { ++inBag; });
        place = &scene.Get<Node>().AddChild("Place");
    }
    // Until it has ended; how long that took.
    double Await(Task<>& task, double most = 30) {
        // Adds up frames rather than reading a clock. The bound keeps an effect that hangs from
        // blocking the run; the check below then fails.
        double seconds = 0;
        for (; task.Running() && seconds < most; seconds += game.kFrame) game.Step();
        EXPECT_TRUE(task.Done());
        return seconds;
    }

    StandIns::PlayedGame game;
    // The comma logs in before the scene is asked for. Members are set up in the order they are
    // declared, so game has to stay above scene, and scene above stage.
    Container& scene = (game.LogIn(), game.game.Scene());
    Effects& stage = scene.Get<Effects>();
    Node* place = nullptr;
    int inBag = 0;
};

TEST(FlightPathTest, LeadsOverTheApexToTheEnd) {
    const glm::vec3 from(1, 2, 3), apex(10, 20, 5), to(-4, 0, 9);
    FlightPath path;
    EXPECT_LT(glm::distance(path.At(0, from, apex, to), from), 1e-4f);
    // A quarter of the time is half of the first leg, which is straight as long as no curve is
    // set.
    EXPECT_LT(glm::distance(path.At(0.25f, from, apex, to), (from + apex) / 2.f), 1e-4f);
    // Bends both legs in their middle, while the curve's zeros at its ends keep start, apex and
    // end in place.
    path.up = path.sideways = Curve({{0, 0}, {0.5f, 3}, {1, 0}});
    EXPECT_GT(glm::distance(path.At(0.25f, from, apex, to), (from + apex) / 2.f), 1);
    EXPECT_LT(glm::distance(path.At(0.5f, from, apex, to), apex), 1e-4f);
    EXPECT_LT(glm::distance(path.At(1, from, apex, to), to), 1e-4f);
}

TEST(TokenWavesTest, LargeAmountsComeInWavesUpToABound) {
    const auto waves = [](int tokens) {
        const TokenWaves found = TokenWaves::Of(tokens, 10, "Gold");
        return std::pair(found.count, found.inWave);
    };
    EXPECT_EQ(waves(7), std::pair(7, 7));
    // Only full waves fly: 35 tokens make three waves of 10, and 5 are left out.
    EXPECT_EQ(waves(35), std::pair(30, 10));
    // Larger amounts get fuller waves, here 25 of 12. For 600 there are again 25, of 15, which
    // makes 375.
    EXPECT_EQ(waves(300), std::pair(300, 12));
    EXPECT_EQ(waves(600), std::pair(375, 15));
}

TEST_F(EffectsTest, EveryTokenArrivesOnceWhateverHappens) {
    // Three ways a flight can go. The last one switches off one main camera after the other until
    // none is found.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"undisturbed", [] {}},
        {"skipped", [&] { stage.Skip(); }},
        {"no camera", [&] {
             while (auto* camera = Engine::Camera::Main(scene)) camera->SetEnabled(false);
         }}};
    for (const auto& [name, disturb] : cases) {
        inBag = 0;
        auto& tokens = place->Create<CollectibleTokenVisuals>();
        Task<> flight = tokens.SpawnTokens({{Token::Grain, 6}, {Token::Xp, 2}, {Token::Gold, 0}});
        EXPECT_TRUE(tokens.IsRunning());
        game.Run(0.5);
        disturb();
        const double seconds = Await(flight);
        // Six grain and two xp; the zero gold adds nothing.
        EXPECT_EQ(inBag, 8) << name;
        // An undisturbed flight takes more than a second. Skipped or without a camera it ends
        // within one, and still reports all tokens.
        EXPECT_EQ(seconds > 1, disturb && std::string_view(name) == "undisturbed") << name;
        tokens.Host().Destroy();
    }
}

TEST_F(EffectsTest, NobodyWaitsForTwoBillionCoins) {
    int arrived = 0;
    // The largest count an int32_t can hold. The flight has to cut it down instead of making so
    // many, and still let some arrive.
    Flight coins{.mesh = ModelOf(Token::Gold), .count = INT32_MAX, .arrived = [&] { ++arrived; }};
    Task<> flight = stage.Fly(std::move(coins));
    stage.Skip();
    Await(flight);
    EXPECT_GT(arrived, 0);
    EXPECT_LE(arrived, 1000);
}

TEST_F(EffectsTest, TokensFlyOnWithoutTheirPlace) {
    auto& tokens = place->Create<CollectibleTokenVisuals>();
    // The task is dropped and the place destroyed in mid-flight; the five still have to be
    // counted.
    tokens.SpawnTokens({{Token::Brick, 5}});
    game.Run(0.5);
    tokens.Host().Destroy();
    game.Run(5);
    EXPECT_EQ(inBag, 5);
}

TEST_F(EffectsTest, HeldTokensWaitToBeCollected) {
    auto& tokens = place->Create<CollectibleTokenVisuals>();
    // Set before the spawn, so the tokens stay where they are until Collect is called.
    tokens.RequireCollectionCall = true;
    Task<> flight = tokens.SpawnTokens({{Token::Ore, 4}});
    game.Run(8);
    EXPECT_EQ(inBag, 0);
    // Those that fly are not disturbed by a second call.
    Task<> refused = tokens.SpawnTokens({{Token::Ore, 4}});
    EXPECT_TRUE(refused.Done());
    tokens.Collect();
    EXPECT_LT(Await(flight), 1.5);
    EXPECT_EQ(inBag, 4);
}

TEST_F(EffectsTest, DoubledStarsArriveTwice) {
    int doubled = 0, arrived = 0;
    Flight stars{.mesh = ModelOf(Token::Xp), .count = 3};
    stars.speed = 20, stars.lies = 0.5f;
    stars.arrived = [&] { ++arrived; };
    stars.doubled = [&] { ++doubled; };
    Task<> flight = stage.Fly(std::move(stars));
    Await(flight);
    // Each star is doubled once and then arrives as two: 3 and 3 * 2 = 6.
    EXPECT_EQ(doubled, 3);
    EXPECT_EQ(arrived, 6);
}

TEST_F(EffectsTest, TooManyTokensOfSeveralWavesShrinkAway) {
    int arrived = 0;
    // Four waves of 15 with room for 20. Coins lie for three seconds, so waves overlap and some
    // coins have to go before they arrive. At least one wave's worth gets through, but far from
    // all 60.
    Flight coins{.mesh = ModelOf(Token::Gold), .count = 60, .apart = 0, .inWave = 15, .mostAtOnce = 20};
    coins.speed = 20, coins.lies = 3;
    coins.arrived = [&] { ++arrived; };
    Task<> flight = stage.Fly(std::move(coins));
    Await(flight);
    EXPECT_GE(arrived, 15);
    EXPECT_LE(arrived, 35);
}

TEST_F(EffectsTest, StarsThatAreThrownTooFastAreLost) {
    int arrived = 0;
    Flight stars{.mesh = ModelOf(Token::Xp), .count = 3};
    // Fast enough to be lost. The flight has to end all the same, without reporting an arrival.
    stars.speed = 300, stars.lies = 1;
    stars.arrived = [&] { ++arrived; };
    Task<> flight = stage.Fly(std::move(stars));
    EXPECT_LT(Await(flight), 1);
    EXPECT_EQ(arrived, 0);
}

TEST_F(EffectsTest, ConfettiHasTheColoursOfWhatItIsFor) {
    const Theme& theme = *Ui::In(scene).theme;
    const auto shares = [&](FocusType type) {
        const Gradient colors = ConfettiColors(theme, type, Faction::BLUE, Rarity::LEGENDARY);
        std::map<uint32_t, int> count;
        // Samples the middle of each hundredth, away from the borders between colours. What is
        // compared is how many samples each colour got, not which colours they are.
        for (int i = 0; i < 100; ++i) ++count[PackColor(colors.Evaluate((float(i) + 0.5f) / 100))];
        std::vector<int> sorted;
        for (const auto& [color, share] : count) sorted.push_back(share);
        std::ranges::sort(sorted);
        return sorted;
    };
    using testing::ElementsAre;
    EXPECT_THAT(shares(FocusType::Unset), ElementsAre(100));
    EXPECT_THAT(shares(FocusType::GrainTile), ElementsAre(50, 50));
    // Three equal bands can't share 100 samples evenly, so one of them gets 34.
    EXPECT_THAT(shares(FocusType::Building), ElementsAre(33, 33, 34));
    EXPECT_THAT(shares(FocusType::Townhall), ElementsAre(25, 25, 25, 25));
}

TEST_F(EffectsTest, CardsAreShownAndCollected) {
    auto& cards = place->Create<CollectibleCardVisuals>();
    // The unknown id is passed over, and the two real cards still count.
    Task<> some = cards.Run({"windmill-card", "no such card", "windmill-card"});
    Await(some);
    EXPECT_EQ(inBag, 2);

    // Sixteen is more than may be shown: no more than MAX_CARDS are counted, even when the show is
    // cut short.
    Task<> many = cards.Run(std::vector<std::string>(16, "windmill-card"));
    game.Run(0.3);
    cards.CompletePrematurely();
    EXPECT_LT(Await(many), 0.2);
    EXPECT_EQ(inBag, 2 + CollectibleCardVisuals::MAX_CARDS);
}

TEST_F(EffectsTest, ATutorialHoldsCardsUntilTheyAreClosed) {
    auto& cards = place->Create<CollectibleCardVisuals>();
    cards.ActivateTutorialModeWithCallBack();
    Task<> held = cards.Run({"windmill-card"});
    game.Run(20);
    // While the tutorial holds the card, neither time nor this call ends it; the signal below
    // does.
    cards.CompletePrematurely();
    game.Run(1);
    EXPECT_TRUE(held.Running());
    scene.SignalsFor<CloseCardSignal>().Fire(CloseCardSignal{});
    EXPECT_LT(Await(held), 1);
    // Only that once.
    Task<> next = cards.Run({"windmill-card"});
    EXPECT_LT(Await(next), 4);
}

TEST_F(EffectsTest, RewardsOverTheScreenComeOneAtATime) {
    auto& visuals = scene.Get<RewardVisuals>("ScreenSpace");
    Inventory::RewardsProto rewards;
    // Nothing to show for a negative amount, so the task is done at once.
    rewards.set_vp(-3);
    EXPECT_TRUE(visuals.Fly({rewards}).Done());
    rewards.mutable_currencies()->set_gold(5);
    Task<> first = visuals.Fly({rewards});
    // The first is still flying, so the second is refused and adds nothing to the bag.
    EXPECT_TRUE(visuals.Fly({rewards}).Done());
    game.Run(0.6);
    EXPECT_TRUE(first.Running());
    // A press anywhere in the interface cuts the flight short; all five coins are still counted.
    game.ui.Press("journalButton");
    EXPECT_LT(Await(first), 0.3);
    EXPECT_EQ(inBag, 5);
    game.Run(0.5);
    EXPECT_FALSE(game.ui.Visible("dim"));
    // After the first has ended a new one is accepted, and without a press it takes its time.
    Task<> next = visuals.Fly({rewards});
    EXPECT_GT(Await(next), 1);
}

TEST_F(EffectsTest, MedallionsTellOfEachAndWaitAtTheTop) {
    // Each callback writes its own sign, so one string shows both how often and in what order they
    // came.
    std::string heard;
    VPExplosionVFX points{.faction = Faction::BLUE, .vpCount = 3};
    points.exploded = [&] { heard += "!"; };
    points.rebound = [&] { heard += "^"; };
    points.arrived = [&] { heard += "."; };
    Task<> flight = Play(stage, std::move(points));
    // The first ones are explained while the leading medallion waits.
    game.Run(8);
    // Two of three have arrived: the followers. The leader hangs at the apex, because the dialogue
    // is open.
    EXPECT_EQ(heard, "!..");
    // At most three taps, so a dialogue that doesn't close can't keep the test here.
    for (int taps = 0; taps < 3 && game.ui.Visible("blocker"); ++taps) {
        game.ui.Press("blocker");
        game.Run(0.5);
    }
    Await(flight);
    // Closing the dialogue lets the leader go on: first the rebound, then its arrival.
    EXPECT_EQ(heard, "!..^.");
    // Banner and flare have to be gone from the front canvas.
    EXPECT_EQ(stage.Front().Host().Children().size(), 0);
    VPExplosionVFX none{.faction = Faction::BLUE};
    EXPECT_TRUE(Play(stage, std::move(none)).Done());
}

TEST_F(EffectsTest, CardsFallOneAfterTheOther) {
    int landed = 0;
    FallingCardsVFX cards{.faction = Faction::RED, .lumber = 2, .ore = 1};
    cards.landed = [&] { ++landed; };
    Task<> fall = Play(stage, std::move(cards));
    // Half a second is enough for the first of three cards but not for the second.
    game.Run(0.5);
    EXPECT_EQ(landed, 1);
    Await(fall);
    EXPECT_EQ(landed, 3);
}

TEST_F(EffectsTest, ASettlementShowsOneThingAfterTheOther) {
    auto& activity = place->Create<SettlementActivityVisuals>();
    Task<> grown = activity.NewGrowActivity(Faction::RED, 1);
    // While the first activity plays, both the podium and a building are turned down.
    EXPECT_FALSE(activity.PlayOpenPodium());
    EXPECT_TRUE(activity.NewBuildActivity(Faction::BLUE, ModelOf(Token::Gold)).Done());
    Await(grown);
    Task<> built = activity.NewBuildActivity(Faction::BLUE, ModelOf(Token::Gold));
    EXPECT_GT(Await(built), 1);
    EXPECT_TRUE(activity.PlayOpenPodium());
    // An open podium counts as playing until it is closed and has had its time to go.
    EXPECT_TRUE(activity.IsNewActivityPlaying());
    activity.PlayClosePodium();
    game.Run(1);
    EXPECT_FALSE(activity.IsNewActivityPlaying());
}

TEST_F(EffectsTest, TheAutomatonFinishesChargingBeforeItLeaves) {
    const auto secondsToLeave = [this](bool isCharging) {
        // The Ref turns empty when the automaton is destroyed, and the loop below waits for that.
        Ref<SpeedyCultivationAutomatonVisuals> automaton = place->Create<SpeedyCultivationAutomatonVisuals>();
        automaton->SetCharging(isCharging);
        // Longer than the 1.2 seconds of the way down, so it either stands on the ground or hovers
        // at 7.5 or higher.
        game.Run(2);
        EXPECT_EQ(automaton->Host().LocalPosition().y < 2, isCharging);
        automaton->Despawn();
        double seconds = 0;
        for (; automaton && seconds < 10; seconds += game.kFrame) game.Step();
        // Counted in frames, so the time may be off by a few; rounding gives the whole seconds.
        return std::lround(seconds);
    };
    EXPECT_EQ(secondsToLeave(false), 1);
    EXPECT_EQ(secondsToLeave(true), 5);
}

TEST_F(EffectsTest, WhatCantBeCraftedEndsAtOnce) {
    auto& visuals = scene.Get<CraftingVisuals>();
    const Card::CardProto& card = *scene.Get<CardApi>().GetCardProtoById("windmill-card");
    // A count of zero and an empty card both end at once.
    EXPECT_TRUE(visuals.Craft(card, 0, {}).Done());
    EXPECT_TRUE(visuals.Craft(Card::CardProto::default_instance(), 1, {}).Done());
    Task<> crafting = visuals.Craft(card, 3, {});
    // A second crafting is refused while the first one runs.
    EXPECT_TRUE(visuals.Craft(card, 1, {}).Done());
    EXPECT_GT(Await(crafting), 1);
    // Three copies were crafted in one go, and they are reported as one item.
    EXPECT_EQ(inBag, 1);
}

TEST_F(EffectsTest, ATintGoesAsItCameAndTouchesNothingElse) {
    const auto shared = std::make_shared<Material>(Shader::Lit());
    auto& model = place->Create<MeshRenderer>();
    model.SetMaterial(shared);
    auto& tint = model.Host().Add<Hex4FX>();
    const auto colorAfter = [&](const Color& color) {
        tint.BaseColor = color;
        game.Step();
        // Reads the material this model has to itself, where the tint is written.
        return Color(model.OwnMaterial().Vector("_Color"));
    };
    EXPECT_EQ(colorAfter(Rgb(0xE0554B)), Rgb(0xE0554B));
    EXPECT_EQ(colorAfter(kWhite), kWhite);
    // The shared material must not have got a colour, or every other model with it would be tinted
    // too.
    EXPECT_FALSE(shared->Find("_Color"));
}

TEST_F(EffectsTest, AWonCratePopsOutOfItsPlaceAndIsGone) {
    Inventory::RewardsProto rewards;
    rewards.add_trade_boxes()->set_resource_type(Resource::ORE);
    // World rewards belong to the scope of the map and not to that of the scene.
    Container& world = game.game.loop.FindAll<Map>().at(0)->Scope();
    world.Get<WorldRewards>().Fly({10, 0, 10}, rewards);
    // The crate is there as soon as Fly has been called, without a frame in between.
    EXPECT_TRUE(world.Get<Node>().Find("TradeBox"));
    game.Run(3);
    EXPECT_FALSE(world.Get<Node>().Find("TradeBox"));
}

TEST_F(EffectsTest, SkippingIsOfferedOnlyWhileSmallPointsFly) {
    auto& points = place->Create<MinorVpCollectionVFX>();
    // With nothing to fly the task is done at once, and the button doesn't even flash up.
    Task<> none = points.Play(0);
    EXPECT_TRUE(none.Done());
    EXPECT_FALSE(game.ui.Visible("skipButton"));
    Task<> some = points.Play(2);
    game.Run(0.1);
    EXPECT_TRUE(game.ui.Visible("skipButton"));
    Await(some);
    EXPECT_FALSE(game.ui.Visible("skipButton"));
    points.Play(2);
    game.Run(0.1);
    // Destroyed in mid-flight: the button has to go although the effect didn't reach its end.
    points.Host().Destroy();
    game.Run(0.5);
    EXPECT_FALSE(game.ui.Visible("skipButton"));
}

TEST_F(EffectsTest, TheSunSaysWhichLookItIs) {
    const auto& atmospheres = scene.Get<Atmospheres>();
    const auto look = [&](float altitude) {
        return atmospheres.IndexAt(AtmosphereSystem::TimeOfDay(altitude));
    };
    // A high sun lies at the start of the scale and the horizon in its middle.
    EXPECT_FLOAT_EQ(AtmosphereSystem::TimeOfDay(90), 0.001f);
    EXPECT_FLOAT_EQ(AtmosphereSystem::TimeOfDay(0), 0.5f);
    EXPECT_EQ(look(60), 0);
    // From day over the horizon to night, the index rises as the sun sinks.
    EXPECT_EQ(look(0), 1);
    EXPECT_EQ(look(-4), 2);
    EXPECT_EQ(look(-40), 3);

    // Each time of day has what the one before has, but for what is its own; shaders know it by name.
    Properties globals;
    const auto sunlight = [&](size_t index) {
        // Both looks are written to the same globals, the later over the earlier, so the second
        // check also shows that a value of its own replaces the one before.
        atmospheres.timesOfDay[index].AtmosphereSettings.ApplyTo(globals);
        return Color(globals.Vector("_gAtmosphereSunLightColor"));
    };
    EXPECT_EQ(sunlight(0), Rgb(0xFFF3DC) * 0.55f);
    EXPECT_EQ(sunlight(1), Rgb(0xFFE0AE) * 0.55f);
}

TEST_F(EffectsTest, ABadgeMakesTheProfileButtonPeepOnce) {
    int peeps = 0, collected = 0;
    scene.SignalsFor<PlayerProfileButtonPeepSignal>().Handlers<PlayerProfileButtonPeepSignal>().Add(
        [&](const auto&) { ++peeps; });
    scene.SignalsFor<PlayerProfileItemCollectedSignal>().Handlers<PlayerProfileItemCollectedSignal>().Add(
        [&](const auto&) { ++collected; });
    Inventory::AchievementStatusProto achievement;
    achievement.set_level_reached(9);
    RewardsCollectedSignal signal{Inventory::RewardsProto::default_instance()};
    // The signal holds a pointer, so the achievement has to outlive the flight.
    signal.Achievement = &achievement;
    Task<> badge = scene.Get<RewardVisuals>("Achievement").Fly(signal);
    Await(badge);
    // One badge gives one peep and one collected signal, whatever level it stands for.
    EXPECT_EQ(peeps, 1);
    EXPECT_EQ(collected, 1);
}

}  // namespace
}  // namespace Orvex
