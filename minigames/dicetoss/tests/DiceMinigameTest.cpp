/*
 * Plays the dice demo inside a whole simulated game and checks how dice land, how the camera
 * behaves, which sounds are posted and how the token meter counts. The fixture logs in, opens the
 * demo and lets it settle, so each test starts with dice ready to throw. Throws go through the
 * same drag gesture a player makes, with only the target forced, and time moves on only when a
 * test runs or waits.
 */
#include <gtest/gtest.h>

#include "app/screens/ScreenSignals.h"
#include "dice/ThrowController.h"
#include "engine/audio/Audio.h"
#include "engine/render/Camera.h"
#include "minigames/dicetoss/DiceMinigameDemo.h"
#include "minigames/dicetoss/DiceMinigameDiceController.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "minigames/widgets/TokenMeter.h"
#include "protocol/inventory/Resource.pb.h"
#include "runtime/math/MathExt.h"
#include "services/inventory/Currency.h"
#include "standins/PlayedGame.h"

namespace Orvex::StandIns {
namespace {

class DiceMinigameTest : public testing::Test {
protected:
    // The account has to exist on the server before the login, and the login has to be over before
    // the demo can be opened.
    DiceMinigameTest() {
        game.outside.server.World().WelcomeOldHand("zoe");
        game.outside.accounts.account = "zoe";
        game.LogIn();
        game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"DiceMinigameDemo"});
        game.WaitFor("DailyDice");
        game.Run(3);
    }
    DiceMinigameDemo& Demo() { return *game.game.loop.FindAll<DiceMinigameDemo>().at(0); }
    DiceMinigameDiceController& Die(size_t i) { return *Demo().Dice().at(i); }
    // That far to the north of the island's middle.
    void Throw(size_t die, float north) {
        auto& throws = *game.game.loop.FindAll<ThrowController>().at(0);
        // The target has to be set before the drag, because letting go throws the die. It is given
        // in the pivot's own space, so it follows the pivot when the camera has been turned.
        throws.ForceTarget(Demo().CameraController().worldPivot->ToWorld({0, 2, north}));
        game.ui.Drag("Die" + std::to_string(die), {0, 350});
    }
    size_t Finished() {
        size_t count = 0;
        // A die that has been removed leaves an empty reference behind and counts as finished too.
        for (const auto& die : Demo().Dice()) count += !die || die->IsDone();
        return count;
    }

    PlayedGame game;
};

TEST_F(DiceMinigameTest, ADieComesToRestOnTilesAndIsWorthWhatTheySay) {
    // A drag of 30 is too short for a throw, whereas Throw uses 350. It still makes the die the
    // lead.
    game.ui.Drag("Die0", {0, 30});
    game.Run(0.5);
    EXPECT_EQ(Demo().LeadDie(), &Die(0));
    EXPECT_FALSE(Die(0).BeingDragged()) << "that was no throw";

    Throw(0, 0);
    game.WaitUntil([&] { return Finished() == 1; }, 10);
    // Time has to run at normal speed again once the die lies still.
    EXPECT_EQ(game.game.loop.clock.scale, 1);
    ASSERT_FALSE(Die(0).TouchedTiles().empty());
    EXPECT_TRUE(Die(0).TouchedTiles()[0]->IsSelected());
    const int multiplier = Die(0).GetDiceMultiplier();
    const auto won = Die(0).GetTileRewards(50);
    // A doubled die gives 2 * 10 = 20 on gold and 2 * 50 = 100 on a type up to ORE, where 50 is
    // the amount passed in above.
    for (const auto type : Die(0).GetResourceTypesFromTiles())
        EXPECT_EQ(Amount(won, type), multiplier * (type <= Resource::ORE    ? 50
                                                   : type == Resource::GOLD ? 10
                                                                            : 20));
    // The quaternion starts with w, so this is no rotation at all. The quarter turn about x below
    // brings another face up.
    Die(0).Host().SetRotation({1, 0, 0, 0});
    EXPECT_EQ(Die(0).GetDiceMultiplier(), 2) << "the doubled face looks up";
    Die(0).Host().SetRotation(glm::angleAxis(glm::half_pi<float>(), glm::vec3(1, 0, 0)));
    EXPECT_EQ(Die(0).GetDiceMultiplier(), 1);

    game.Run(2);
    Throw(1, 80);  // into the sea
    // Touching the water and being finished are separate moments, and the die must not be counted
    // at the first.
    game.WaitUntil([&] { return Die(1).CollidedWithWater(); }, 10);
    EXPECT_EQ(Finished(), 1u) << "it still sinks";
    game.WaitUntil([&] { return Finished() == 2; }, 10);
    EXPECT_TRUE(Die(1).GetResourceTypesFromTiles().empty());
}

TEST_F(DiceMinigameTest, TheCameraServesEachGameInItsOwnWay) {
    // 200 steps of 40 go far beyond any stop, so the result is the limit and not the sum. The
    // remainder folds the angle around zero: 350 becomes -10.
    const auto turn = [&](float amount) {
        auto& camera = Demo().CameraController();
        for (int i = 0; i < 200; ++i) camera.Pivot(amount);
        return std::remainder(MathExt::ToEuler(camera.worldPivot->LocalRotation()).y, 360.f);
    };
    EXPECT_NEAR(turn(40), 50, 0.1f);
    EXPECT_NEAR(Demo().CameraController().worldPivot->LocalPosition().x, -50, 0.1f);

    game.ui.Press("DailyDice");
    game.Run(3);
    // In this game the same turning has no effect.
    EXPECT_EQ(turn(40), 0);

    game.ui.Press("FabledHarvest");
    // A single frame, so that the view is read before the zoom has got anywhere; six seconds later
    // it has settled at 60.
    game.Step();
    const Camera& eye = *Demo().CameraController().camera;
    EXPECT_GT(eye.fieldOfView, 55);  // five players: 45 and a quarter of that
    const glm::vec3 far = eye.Host().LocalPosition();
    game.Run(6);
    EXPECT_FLOAT_EQ(eye.fieldOfView, 60);
    EXPECT_GT(glm::distance(eye.Host().LocalPosition(), far), 150);
    Throw(0, 0);
    game.WaitUntil([&] { return !Demo().Dice()[0]; }, 10);  // dice don't stay there
}

// As long as the tile pays that began it; whoever shakes twice is quiet again.
TEST_F(DiceMinigameTest, EachKindOfRewardSoundsOnce) {
    using namespace DiceSounds;
    game.Run(1);
    const auto& audio = game.game.device.Get<Audio>();
    const auto fire = [&]<class Signal>(const Signal& signal) {
        game.game.Scene().SignalsFor<Signal>().Fire(signal);
    };
    // The second tile joins while the first still pays and ends before it. The four signals must
    // post one start and one stop.
    fire(CoinAwardSignal{1, DiceMinigameResourceType::Gold});
    fire(CoinAwardSignal{2, DiceMinigameResourceType::Gold});
    fire(CoinAwardLastCoinsSignal{2, DiceMinigameResourceType::Gold});
    fire(CoinAwardLastCoinsSignal{1, DiceMinigameResourceType::Gold});
    fire(DiceShakeSignal{true});
    fire(DiceShakeSignal{true});
    const auto& posted = audio.LastPosted();
    std::vector<std::string> heard;
    // Only the last four events matter, as the game has made other sounds before. With fewer than
    // four the unsigned start wraps to a huge number, the loop doesn't run and the comparison
    // fails on an empty list.
    for (size_t i = posted.size() - 4; i < posted.size(); ++i) heard.push_back(posted[i].event);
    EXPECT_EQ(heard, (std::vector<std::string>{"play_gn_reward_coin", "stop_gn_reward_coin",
                                               "play_hd_dice_shake_loop", "stop_hd_dice_shake_loop"}));
}

TEST_F(DiceMinigameTest, AMeterTellsWhatTokensAreWorth) {
    EXPECT_EQ(RewardsTimeline::For(Resource::WOOL, Rarity::RARE).gold, (std::vector{480, 420, 360}));
    auto& meter = *game.game.loop.FindAll<TokenMeter>().at(0);
    meter.Init(Resource::WOOL, Rarity::EPIC);
    EXPECT_EQ(meter.MaxScore(), 700);
    meter.AddScore(490);
    EXPECT_EQ(game.ui.Read("cards") + " " + game.ui.Read("meter/gold"), "4 3");
    const auto rewards = meter.GetRewards();
    // 490 - 90 = 400 for four cards, so a hundred each, which also fits the three cards at 340
    // below.
    EXPECT_EQ(std::tuple(rewards.gold, rewards.cards, rewards.remainder), std::tuple(3, 4, 90));
    // SetScore replaces the sum where AddScore raises it, and a lower score has to withdraw cards
    // and gold already shown.
    meter.SetScore(340);
    EXPECT_EQ(game.ui.Read("cards") + " " + game.ui.Read("meter/gold"), "3 0") << "taken back";
}

}  // namespace
}  // namespace Orvex::StandIns
