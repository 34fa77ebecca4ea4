#include <gmock/gmock.h>

#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenHistoryManager.h"
#include "avatar/PersonRow.h"
#include "economy/EconomySignals.h"
#include "economy/cards/DevCardCollection.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"
#include "guide/QuestChainController.h"
#include "progression/almanac/AlmanacDisplayUi.h"
#include "progression/levels/GrantBuildingCards.h"
#include "progression/levels/LevelUpWatch.h"
#include "progression/profile/AchievementsTabUI.h"
#include "progression/profile/BannerEditorUI.h"
#include "progression/recap/DailyRecapWatch.h"
#include "progression/recap/RewardHeap.h"
#include "progression/season/BetweenSeasonsUi.h"
#include "progression/season/SeasonClockUi.h"
#include "progression/season/SeasonStatusController.h"
#include "progression/season/StatCell.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/Feature.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/Badge.pb.h"
#include "protocol/progression/Leaderboard.pb.h"
#include "protocol/progression/Season.pb.h"
#include "protocol/quests/Event.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "rpc/calls/Game.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/player/Standings.h"
#include "services/season/DailyRecapUtility.h"
#include "services/season/SeasonSignals.h"
#include "services/season/SeasonUtility.h"
#include "settlement/SettlementSignals.h"
#include "standins/server/Player.h"
#include "world/hud/BottomLockupController.h"
#include "world/hud/HudSignals.h"
#include "world/objects/MapObjects.h"
#include "world/scene/tests/PlayedWorld.h"

namespace Orvex {
namespace {

struct ProgressionTest : PlayedWorld {
    template <class T>
    T& Get() {
        // Looked up on each call, since game.emplace builds a new game and references into the old
        // one end with it.
        return game->game.Scene().Get<T>();
    }
    std::string Screen() { return Get<ScreenHistoryManager>().CurrentScreenId(); }
    const Inventory::PlayerStatsProto& Stats() {
        return Get<PlayerInventoryUpdate>().Held().Get<Inventory::PlayerStatsProto>();
    }
    // Changes the player on the server, then has the client read its inventory again and waits for
    // that. When it returns, the client knows of the gift. With an empty gift it is just a fresh
    // read.
    void Give(const std::function<void(StandIns::Player&)>& gift) {
        game->With(gift);
        const auto read = Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game->WaitUntil([&] { return read.Done(); });
    }
    // The server does it, but the network is away until nobody waits for the answer.
    void PressBeforeTunnel(const char* button, Method call) {
        game->outside.plugin.Misbehave(StandIns::Fault::Unanswered, int32_t(call));
        game->ui.Press(button);
        // The half second online has to come first: it lets the call reach the server, which would
        // otherwise have nothing to do.
        game->Run(0.5);
        game->outside.SetOnline(false);
        game->Run(12);
        game->outside.SetOnline(true);
    }
    // As if the world had begun so long ago that its season ends then.
    void EndSeasonIn(int seconds) {
        game->outside.server.World().EndSeasonIn(seconds);
        // The client still holds the old dates, so it asks for both seasons again. Callers can
        // rely on the new end once both answers are there.
        const auto season = Get<PlayerApi>().GetCurrentSeason();
        const auto next = Get<PlayerApi>().GetNextSeason();
        game->WaitUntil([&] { return season.Success() && next.Success(); });
    }
};

// Wherever players are when it ends. Each call on the way fails at first, and nothing is lost.
TEST_F(ProgressionTest, ASeasonEndsAndTheNextOneBegins) {
    // The process id keeps runs side by side apart. The folder is handed to each game of this
    // test, so that the one started again under "closed" finds what the one before has stored.
    const auto folder = std::filesystem::temp_directory_path() / ("seasons-" + std::to_string(getpid()));
    game.emplace(folder);
    game->LogIn();
    Give([](auto& player) {
        player.template Change<Inventory::ClientUiUnlockInventoryProto>("SEASON_UNLOCKED");
        player.template Change<Inventory::PlayerStatsProto>().add_unlocked_features(
            Feature::EXPLORER_POINT_FEATURES);
    });
    // What the player is doing when the season ends: standing on the map, visiting a settlement,
    // looking at the shop, or having closed the game and started it again. The season of each
    // round is the one that the round before has joined.
    const std::pair<const char*, std::function<void()>> places[] = {
        {"map", [] {}},
        {"settlement",
         [this] {
             MapEntity town;
             // A settlement may not be there at once after the login, so this waits until one
             // nearby has its map entity.
             game->WaitUntil([&] {
                 if (const auto nearby = The<MapObjects>().QueryNearbySettlement()) town = nearby->MapEntity;
                 return town != nullptr;
             });
             Fire(kCommunityView.With(town));
         }},
        {"shop", [this] { Fire(kIapShop.With({"general:minigames"})); }},
        {"closed", [&, this] {
             game.emplace(folder);
             game->LogIn();
         }}};
    std::vector<std::string> over;
    for (const auto& [place, go] : places) {
        SCOPED_TRACE(place);
        // Noted before the season ends. The list grows by one id a round and is compared with all
        // collected rewards further down.
        over.push_back(Get<SeasonUtility>().Current().id());
        Give([](auto& player) { player.GiveVictoryPoints(340); });
        // Twenty seconds leave time to get into the settlement or the shop before the end. The 25
        // seconds that run after go() lead past it in each case.
        EndSeasonIn(place == std::string_view("closed") ? 1 : 20);
        go();
        game->Run(25);
        // Fetched only after go(), because "closed" has replaced the game by then.
        auto& season = Get<SeasonUtility>();
        EXPECT_FALSE(season.IsJoined());
        // The screen may have opened before the listener below is there, so one that is already
        // showing counts as the first ceremony.
        int joined = 0, ceremonies = Screen() == kBetweenSeasons;
        Owner listener;
        auto& device = game->game.device;
        device.SignalsFor<SeasonJoined>().Handlers<SeasonJoined>().Add(listener, [&] { ++joined; });
        device.SignalsFor<OpenScreenSignal>().Handlers<OpenScreenSignal>().Add(
            listener, [&](const auto& signal) { ceremonies += signal.Screen == kBetweenSeasons; });
        // From the settlement or the shop the player has to return to the map before the ceremony
        // may open. In the other rounds the map or the ceremony is already there.
        if (Screen() != kWorldView && Screen() != kBetweenSeasons) {
            EXPECT_EQ(ceremonies, 0) << "nobody is torn from what they do";
            Fire(OpenScreenSignal{kWorldView});
        }

        // A reference, so that the changes below reach the server itself. First each call that
        // leads from one season to the next is refused.
        auto& refused = game->outside.server.refused;
        for (const Method call :
             {Method::GET_CURRENT_SEASON, Method::GET_NEXT_SEASON, Method::GET_PREVIOUS_SEASON,
              Method::GET_FACTION_SCORES, Method::GET_PLAYER_SEASON_STATS, Method::GET_PLAYER_SCORE_BY_TYPE,
              Method::TRANSFER_SEASONAL_DATA, Method::COLLECT_SEASON_END_REWARD})
            refused.insert(int32_t(call));
        // Presses at most one button, the first in the list that can be pressed, and gives the
        // screen 0.3 seconds to react. The order of the names is therefore their priority.
        const auto press = [this](std::initializer_list<const char*> buttons) {
            for (const char* button : buttons)
                if (game->ui.CanPress(button)) return game->ui.Press(button), game->Run(0.3);
        };
        // Goes on as far as the refused calls allow: joining fails, and a notice stands beside a
        // join button that is still there to try again.
        game->WaitUntil([&] {
            press({"okButton", "continueButton", "nextButton", "primaryButton", "joinButton"});
            return game->ui.Visible("notice") && game->ui.Visible("joinButton");
        });
        // The transfer was refused, so nobody may have been told yet that the season was joined.
        EXPECT_EQ(joined, 0);
        // The assignment replaces the whole set. From here on the season can be joined, while its
        // reward still fails.
        refused = {int32_t(Method::COLLECT_SEASON_END_REWARD)};
        game->WaitUntil([&] {
            press({"okButton", "secondaryButton", "actionButton"});
            return game->ui.Visible("stats/amount");
        });
        // It is 340 in each round, though points are given every time: the cell tells of the
        // season that ended, not of the sum of them.
        EXPECT_EQ(game->ui.Read("stats/amount"), "340");
        game->WaitUntil([&] {
            press({"okButton", "primaryButton", "joinButton"});
            return Screen() == kWorldView;
        });
        EXPECT_TRUE(season.IsJoined());
        EXPECT_NE(season.Current().id(), over.back());
        // The season was joined without the reward. After five seconds on the map it must still
        // count as unclaimed, not as lost.
        game->Run(5);
        EXPECT_TRUE(season.HasUnclaimedReward());
        refused.clear();
        // Once nothing is refused, the reward comes while the player is on the map, with nothing
        // pressed but okButton.
        game->WaitUntil([&] {
            press({"okButton"});
            return !season.HasUnclaimedReward();
        });
        // The ids must match in number and order, so a season that was skipped or collected twice
        // would show here.
        EXPECT_THAT(Stats().season_end_reward_collected(), testing::ElementsAreArray(over));
        game->Run(5);
        // Counted after five more seconds, so that a ceremony or a join that comes a second time
        // is noticed.
        EXPECT_EQ(ceremonies, 1);
        EXPECT_EQ(joined, 1);
        // The handlers count in variables of this round, so they have to end with it.
        listener.EndOwned();
    }
    // The game goes before its folder, so that it can't write there any more.
    game.reset();
    std::filesystem::remove_all(folder);
}

// Whoever looks, at the same moment: each screen has the numbers of the others.
TEST_F(ProgressionTest, EveryScreenTellsTheSameScores) {
    LogIn();
    Give([](auto& player) {
        player.template Change<Inventory::ClientUiUnlockInventoryProto>("STRATEGY_MAP");
        player.template Change<Inventory::ClientUiUnlockInventoryProto>("SEASON_UNLOCKED");
        player.GiveVictoryPoints(340);
    });
    using Scores = std::array<std::string, 3>;
    // The names must be given in the order red, blue, yellow, as the results are compared place by
    // place.
    const auto read = [this](std::array<const char*, 3> parts) {
        Scores scores;
        for (size_t i = 0; i < parts.size(); ++i) scores[i] = game->ui.Read(parts[i]);
        return scores;
    };
    // Waits for a part of the screen and then two seconds more, so that the numbers are read when
    // the screen has come to rest.
    const auto open = [this](const OpenScreenSignal& screen, const char* part) {
        Fire(screen);
        game->WaitFor(part);
        game->Run(2);
    };
    open(kPlayerProfile.With(std::string()), "points");
    // The profile gives the numbers of the world and the season screen those of the region. These
    // two readings are the measure for the screens that follow.
    const Scores world = read({"red", "blue", "yellow"});
    EXPECT_EQ(game->ui.Read("points"), "340");
    open(kSeasonStatus.With(std::string()), "red");
    const Scores region = read({"red", "blue", "yellow"});
    // After the toggle both are on the screen at once: the world under standings and the region
    // under homeStandings.
    game->ui.Press("globalToggle");
    game->Run(2);
    EXPECT_EQ(read({"standings/redScore", "standings/blueScore", "standings/yellowScore"}), world);
    EXPECT_EQ(read({"homeStandings/redScore", "homeStandings/blueScore", "homeStandings/yellowScore"}),
              region);
    EXPECT_EQ(game->ui.Read("points"), "340");
    // The recap begins with the region, and nextButton leads on to the world.
    open(OpenScreenSignal{kDailyRecap}, "graph");
    game->Run(3);
    EXPECT_EQ(read({"redScore", "blueScore", "yellowScore"}), region);
    game->ui.Press("nextButton");
    game->Run(4);
    EXPECT_EQ(read({"redScore", "blueScore", "yellowScore"}), world);
    Fire(OpenScreenSignal{kWorldView});

    EndSeasonIn(2);
    game->WaitUntil([&] { return game->ui.CanPress("continueButton"); });
    // continueButton can be pressed as soon as the standings are loaded. The eight seconds let the
    // podium bring in its labels.
    game->Run(8);
    const std::string ended = Get<SeasonUtility>().Ended().id();
    // The ceremony goes by places and not by colors, so it can't be compared with the readings
    // above. The standings of the ended season, asked for by its id, give the expected order.
    const Standings last(Get<PlayerApi>().GetFactionScores(LeaderboardRankingType::Global, "", ended));
    const Scores ceremony = read({"first", "second", "third"});
    for (size_t i = 0; i < ceremony.size(); ++i)
        EXPECT_EQ(ceremony[i], Format("{0:N0}", last.places[i].score));
}

// With the game left open, and with a new start.
TEST_F(ProgressionTest, WhoeverSleepsThroughASeasonGetsTheRewardOfTheirOwn) {
    const auto folder = std::filesystem::temp_directory_path() / ("slept-" + std::to_string(getpid()));
    game.emplace(folder);
    game->LogIn();
    Give([](auto& player) {
        player.template Change<Inventory::ClientUiUnlockInventoryProto>("SEASON_UNLOCKED");
    });
    std::vector<std::string> played;
    // The same sleep twice: first the game stays open and has to notice by itself, then a new one
    // starts from the stored folder.
    for (const bool isLeftOpen : {true, false}) {
        SCOPED_TRACE(isLeftOpen);
        played.push_back(Get<SeasonUtility>().Current().id());
        Give([](auto& player) { player.GiveVictoryPoints(340); });
        const auto& world = game->outside.server.World();
        // This is the season after the next one, so a whole season passes while the player sleeps.
        // The sleep ends 60 seconds after its beginning. It is kept as a copy, since the second
        // round replaces the game and its server.
        const auto running = world.SeasonAfter(2);
        game->Sleep(double(running.start_time() - world.Seconds() + 60));
        if (!isLeftOpen) {
            game.emplace(folder);
            game->LogIn();
        }
        game->WaitUntil([&] {
            for (const char* button : {"continueButton", "nextButton"})
                if (game->ui.CanPress(button)) game->ui.Press(button);
            return game->ui.CanPress("joinButton") && game->ui.Visible("stats/amount");
        });
        // The numbers are those of the season that was played, not of the one slept through, in
        // which no points were made.
        EXPECT_EQ(game->ui.Read("stats/amount"), "340");
        // The screen must announce the season that is running now, not the one that followed the
        // played one.
        EXPECT_EQ(game->ui.Read("next"), running.title() + " has begun");
        game->ui.Press("joinButton");
        game->WaitFor("primaryButton");
        game->Run(0.7);
        game->ui.Press("primaryButton");
        game->WaitUntil([&] { return Screen() == kWorldView; });
        EXPECT_EQ(Get<SeasonUtility>().Current().id(), running.id());
        game->WaitUntil([&] { return !Get<SeasonUtility>().HasUnclaimedReward(); });
        // Only the played seasons are in the list: the one that was slept through brings no
        // reward.
        EXPECT_THAT(Stats().season_end_reward_collected(), testing::ElementsAreArray(played));
        game->Run(5);
    }
    game.reset();
    std::filesystem::remove_all(folder);
}

// Leaves the card screen half a second after joining, while the answer is still out. The join must
// go on all the same and end on the map in the new season.
TEST_F(ProgressionTest, ASeasonThatWasJoinedWhileThePlayerWentBackBegins) {
    for (const int seconds : {0, 30}) {
        SCOPED_TRACE(seconds);
        LogIn();
        Give([](auto& player) {
            player.template Change<Inventory::ClientUiUnlockInventoryProto>("SEASON_UNLOCKED");
        });
        EndSeasonIn(2);
        game->WaitUntil([&] {
            for (const char* button : {"continueButton", "nextButton"})
                if (game->ui.CanPress(button)) game->ui.Press(button);
            return game->ui.CanPress("cardsButton");
        });
        game->Run(1);
        game->ui.Press("cardsButton");
        game->WaitUntil([&] { return Screen() == kJoinSeasonInventory; });
        game->Run(1);
        // Set only now, just before the join, so that the way to the card screen is undisturbed.
        for (const Method call : {Method::TRANSFER_SEASONAL_DATA, Method::COLLECT_SEASON_END_REWARD})
            game->outside.plugin.Misbehave(StandIns::Fault::Unanswered, int32_t(call), seconds);
        game->ui.Press("joinButton");
        game->WaitUntil([&] { return game->ui.CanPress("primaryButton"); });
        game->Run(0.7);
        game->ui.Press("primaryButton");
        game->Run(0.5);
        game->ui.Back();
        game->Run(0.5);
        EXPECT_EQ(Screen(), kBetweenSeasons);
        // Nothing is pressed any more, so the way to the map must come from the join that is still
        // running. The waits get limits of their own, as both calls go unanswered at first.
        game->WaitUntil([&] { return Screen() == kWorldView; }, 60);
        game->WaitUntil([&] { return !Get<SeasonUtility>().HasUnclaimedReward(); }, 90);
        game->Run(1);
        EXPECT_FALSE(game->ui.Visible("txtErrorMessage")) << "the reward is there";
    }
}

// The former generation has no ceremony, and counts explorer points last.
TEST_F(ProgressionTest, TheFirstGenerationLeadsIntoTheNextSeasonToo) {
    // Built by hand instead of with LogIn(), because the rules and the account have to be set
    // before the login.
    game.emplace();
    // The feature is turned off by its status of -1. at() demands that the key exists, so the test
    // can't go on with the newer generation unnoticed if the name is missing.
    for (auto& settings : *game->outside.server.World().MutableRules().mutable_settings())
        if (settings.has_feature_config())
            settings.mutable_feature_config()->mutable_feature_status()->at("BETWEEN_SEASONS_V2") = -1;
    game->outside.server.World().WelcomeOldHand("zoe");
    game->outside.accounts.account = "zoe";
    game->LogIn();
    EndSeasonIn(2);
    game->WaitUntil([&] { return game->ui.CanPress("joinButton"); });
    EXPECT_FALSE(game->ui.Visible("podium"));
    game->ui.Press("joinButton");
    game->WaitFor("primaryButton");  // without cards, though there are some
    game->Run(0.5);
    game->ui.Press("primaryButton");
    game->WaitUntil([&] { return game->ui.CanPress("nextButton"); });
    // The points are shown on a page of their own after joining, and nextButton leaves it for the
    // map.
    EXPECT_NE(game->ui.Read("points"), "0");
    game->ui.Press("nextButton");
    game->WaitUntil([&] { return Screen() == kWorldView; });
    EXPECT_TRUE(Get<SeasonUtility>().IsJoined());
}

TEST_F(ProgressionTest, BetweenSeasonsPlayersChooseWhatTheyTakeAlong) {
    LogIn();
    // An hour's break between the seasons, in which the ceremony and the choice of cards are open
    // but the next season can't be joined.
    game->outside.server.World().MutableRules().set_break_hours(1);
    EndSeasonIn(5);
    Give([](auto& player) {
        player.template Change<Inventory::ClientUiUnlockInventoryProto>("SEASON_UNLOCKED");
    });
    game->WaitUntil([&] { return Screen() == kBetweenSeasons; });
    game->WaitUntil([&] { return game->ui.CanPress("continueButton"); });
    game->ui.Press("continueButton");  // only to get on with it
    game->Run(2);
    // The first tap hurried the podium to its end, so this one leaves the ceremony.
    game->ui.Press("continueButton");
    game->Run(2);
    EXPECT_FALSE(game->ui.CanPress("joinButton"));
    // Looks for a live camera whose parent is named "Podium". That tells whether the ceremony's
    // stage is being drawn, even if another screen covers it.
    const auto isPlaying = [&] {  // the ceremony
        return std::ranges::any_of(game->game.loop.FindAll<Camera>(), [](const Camera* camera) {
            const Node* stage = camera->Host().Parent();
            return stage && stage->Name() == "Podium" && camera->IsLive();
        });
    };
    EXPECT_FALSE(isPlaying()) << "it is covered";
    game->ui.Press("ceremonyButton");
    game->Run(1);
    EXPECT_TRUE(isPlaying());
    // One press is enough here, as the ceremony is kept as it was left and has already reached its
    // end.
    game->ui.Press("continueButton");
    game->Run(1);
    // Sleeps through the break, after which the join button opens.
    game->Sleep(3600);
    game->WaitUntil([&] { return game->ui.CanPress("joinButton"); });
    game->ui.Press("ceremonyButton");
    game->Run(1);
    game->ui.Press("continueButton");
    game->Run(0.3);
    // The button could be pressed before the ceremony was opened again. Just after the return it
    // has to stay locked for a moment, so that a second tap on continueButton doesn't join the
    // season.
    EXPECT_FALSE(game->ui.CanPress("joinButton")) << "by a finger that wanted to read on";
    game->WaitUntil([&] { return game->ui.CanPress("cardsButton"); });
    game->ui.Press("cardsButton");
    game->WaitFor("selectionCount");
    game->Run(1);
    // The title is remembered, since the card is looked up by it after the season has begun.
    const std::string chosen = game->ui.Read("frame/title");
    game->ui.Press("categories/frame");
    game->Run(0.5);
    EXPECT_EQ(game->ui.Read("selectionCount"), "1 / 3");
    // A look at the almanac and back must not undo the choice: it is still 1 of 3 afterwards.
    game->ui.Press("categories/infoButton");
    game->WaitUntil([&] { return Screen() == kAlmanacCard; });
    game->Run(1);
    game->ui.Back();
    game->Run(1);
    EXPECT_EQ(game->ui.Read("selectionCount"), "1 / 3");
    game->ui.Back();
    game->WaitUntil([&] { return Screen() == kBetweenSeasons; });
    game->Run(1);
    game->ui.Press("joinButton");
    game->WaitFor("primaryButton");  // there is room for more
    game->Run(0.5);
    game->ui.Press("primaryButton");
    game->WaitUntil([&] { return Screen() == kWorldView; });
    EXPECT_TRUE(Get<SeasonUtility>().IsJoined());
    const auto& cards = Get<CardApi>().CardList();
    // The card list is searched for the remembered title. The ASSERT below is needed because the
    // entry is dereferenced right after it.
    const auto card = std::ranges::find(cards, chosen, &Card::CardProto::title);
    ASSERT_NE(card, cards.end());
    // The chosen card is held in the new season too, so the choice did reach the server with the
    // join.
    EXPECT_GT(Get<DevCardCollection>().CountHeld(card->id()), 0);
}

TEST_F(ProgressionTest, EachDayOfASeasonBringsAGift) {
    LogIn();
    // The number of days on which a gift was taken, read from the held inventory at each call.
    const auto days = [&] {
        return Get<PlayerInventoryUpdate>().Held().Get<Inventory::SeasonalLoginsProto>().login_days_size();
    };
    for (int day = 1; day <= 2; ++day) {
        Fire(OpenScreenSignal{kSeasonRewards});
        game->WaitUntil([&] { return game->ui.CanPress("collectButton"); });
        // The first gift is taken undisturbed. On the second day the answer gets lost, and still
        // the day must count once and the screen must say the same as before.
        if (day == 1)
            game->ui.Press("collectButton");
        else
            PressBeforeTunnel("collectButton", Method::REDEEM_SEASON_REWARD);
        game->WaitUntil([&] { return days() == day; });
        game->Run(1);
        EXPECT_EQ(game->ui.Read("notice"), "Come back tomorrow for the next one.");
        EXPECT_FALSE(Get<SeasonUtility>().HasDailyReward());
        Fire(OpenScreenSignal{kWorldView});
        game->Run(1);
        // A full day, so that the next gift is due when the loop comes round.
        game->Sleep(86400);
    }
}

TEST_F(ProgressionTest, ANewLevelComesWithAChest) {
    LogIn();
    const int level = Stats().level();
    // The inbox is opened first, so that the level is reached while the player is busy elsewhere.
    Fire(OpenScreenSignal{kInbox});
    Give([](auto& player) {
        const auto& stats = player.Stats();
        // Just what is missing to the next level, so that the level rises by exactly one.
        player.GiveExperience(stats.limits().next_level_exp() - stats.experience_points());
    });
    game->Run(2);
    // The level has come, but its screen waits until the player has left the inbox.
    EXPECT_EQ(Screen(), kInbox);
    game->ui.Back();
    game->WaitUntil([&] { return Screen() == kLevelUp; });
    EXPECT_EQ(Stats().level(), level + 1);
    // The server is away: the chest stays.
    game->WaitUntil([&] { return game->ui.CanPress("openButton"); });
    // The fault is on for one second only, long enough for the first try to fail. The button must
    // then be usable again and the letter with the chest still be held.
    game->outside.plugin.Misbehave(StandIns::Fault::ServerError);
    game->ui.Press("openButton");
    game->Run(1);
    game->outside.plugin.Misbehave(StandIns::Fault::None);
    game->WaitUntil([&] { return game->ui.CanPress("openButton"); });
    EXPECT_TRUE(FindLevelLetter(Get<PlayerInventoryUpdate>(), level + 1));
    game->ui.Press("openButton");
    game->Run(0.5);
    // The button serves twice: the first press opens the chest, and the next one, further down,
    // leaves the screen.
    game->WaitUntil([&] { return game->ui.CanPress("openButton"); });
    // The chest comes as a letter. Each held letter with a level must be marked as redeemed, or
    // its chest would wait to be opened again.
    for (const auto& letter : Get<PlayerInventoryUpdate>().Held().All<Inventory::PrivateMessageProto>())
        if (letter.additional_contents().has_level()) {
            EXPECT_EQ(letter.read_status(), Event::REDEEMED);
        }
    EXPECT_FALSE(game->ui.Visible("unlocks")) << "the dice of the day come with a quest";
    game->ui.Press("openButton");
    game->WaitUntil([&] { return Screen() == kWorldView; });
    // Three seconds on the map would be enough for the level screen to come back if it still saw a
    // chest.
    game->Run(3);
    EXPECT_EQ(Screen(), kWorldView) << "once";
}

TEST_F(ProgressionTest, ChestsThatWaitFollowOneAfterTheOther) {
    LogIn();
    const int level = Stats().level();
    Fire(OpenScreenSignal{kInbox});
    // The stats are read again inside the gift, so the second one starts from the level that the
    // first has brought. Together they make two levels.
    for (int i = 0; i < 2; ++i)
        Give([](auto& player) {
            const auto& stats = player.Stats();
            player.GiveExperience(stats.limits().next_level_exp() - stats.experience_points());
        });
    const auto& inventory = Get<PlayerInventoryUpdate>();
    game->ui.Back();
    game->WaitUntil([&] { return Screen() == kLevelUp; });
    game->Run(1);
    EXPECT_EQ(game->ui.Read("level"), std::to_string(level + 2)) << "the last one first";
    // Goes down from the newest chest: with two left the letter of level + 2 must be there, with
    // one left that of level + 1. All are opened on the same screen, without a way back to the map
    // in between.
    for (int left = 2; left > 0; --left) {
        EXPECT_TRUE(FindLevelLetter(inventory, level + (left == 2 ? 2 : 1)));
        game->WaitUntil([&] { return game->ui.CanPress("openButton"); });
        game->ui.Press("openButton");
        game->Run(0.5);
    }
    game->WaitUntil([&] { return game->ui.CanPress("openButton"); });
    // Asked without a level, after both chests: no letter may be left.
    EXPECT_FALSE(FindLevelLetter(inventory));
    game->ui.Press("openButton");
    game->WaitUntil([&] { return Screen() == kWorldView; });
}

TEST_F(ProgressionTest, TheStorysBuildingCardsAreShownOnce) {
    LogIn();
    Give([](auto& player) {
        // The story's quest and the unlocked deck together bring up the screen with the cards.
        player.GiveQuest(*player.World.template Rule<Quest::QuestProto>(MainQuestIds.UNLOCKING_CARDS_2));
        player.template Change<Inventory::ClientUiUnlockInventoryProto>("BUILDING_CARDS_DECK");
    });
    // Nothing is pressed: the screen comes by itself and leaves for the map by itself.
    game->WaitUntil([&] { return Screen() == kGrantBuildingCards; });
    game->WaitUntil([&] { return Screen() == kWorldView; });
    // The step counts as done, so it can't start a second time. The three seconds below check that
    // the screen keeps to that.
    EXPECT_FALSE(
        Get<QuestChainController>().CanTutorialStepStart(MainTutorialSteps::GRANT_BUILDING_CARDS, true));
    game->Run(3);
    EXPECT_EQ(Screen(), kWorldView);
}

TEST_F(ProgressionTest, ABannerTakesTheBadgesOfWhatWasReached) {
    LogIn();
    std::string first;
    Give([&](auto& player) {
        player.template Change<Inventory::ClientUiUnlockInventoryProto>("PLAYER_PROFILE_ACHIEVEMENTS");
        // One slot for two achievements, so the banner is full after the first badge.
        player.template Change<Badge::BannerProto>().set_available_badge_slots(1);
        for (const char* id : {"wanderer", "builder"})
            player.template Change<Inventory::AchievementStatusProto>(id).set_level_reached(1);
    });
    game->ui.Press("profileButton");
    game->WaitFor("bannerButton");
    game->Run(1);
    game->ui.Press("bannerButton");
    game->WaitFor("slots");
    game->Run(1);
    game->ui.Press("achievements/button");
    game->ui.Back();  // all the same
    game->WaitUntil([&] { return Screen() == kPlayerProfile; });
    // Returns a reference to the held banner and is called anew for each check, since the
    // inventory changes in between.
    const auto banner = [&]() -> const auto& {
        return Get<PlayerInventoryUpdate>().Held().Get<Badge::BannerProto>();
    };
    // The editor was closed right after the choice, so the change has to arrive without it.
    game->WaitUntil([&] { return banner().badges_size() == 1; });

    // A pattern can be tried on before it is bought.
    Give([](auto& player) { player.Give(Resource::GOLD, 100); });
    game->ui.Press("bannerButton");
    game->Run(1);  // what is for sale comes first
    EXPECT_EQ(game->ui.Read("slots"), "1 / 1");
    game->ui.Press("patterns/button");
    game->Run(1);
    // Trying on only changes the preview. The held banner gets the pattern after buyButton.
    EXPECT_NE(banner().active_pattern_id(), "waves");
    game->ui.Press("buyButton");
    game->WaitUntil([&] { return banner().active_pattern_id() == "waves"; });
    // Buying the pattern sends the banner again, and the badge chosen before must not get lost by
    // it.
    EXPECT_EQ(banner().badges_size(), 1);

    Give([](auto& player) { player.Give(Resource::GOLD, 100); });
    game->Run(1);
    // Two quick taps on the same button must buy one slot, which makes two of them and not three.
    for (int tap = 0; tap < 2; ++tap) {
        game->ui.Press("slotButton");
        game->Run(0.5);
    }
    game->Run(2);
    EXPECT_EQ(banner().available_badge_slots(), 2) << "nobody wanted two";
}

TEST_F(ProgressionTest, BadgesKeepTheirPlacesOnTheBanner) {
    LogIn();
    Give([&](auto& player) {
        player.template Change<Inventory::AchievementStatusProto>("builder").set_level_reached(1);
        auto& banner = player.template Change<Badge::BannerProto>();
        banner.set_available_badge_slots(3);
        auto& badge = *banner.add_badges();
        badge.set_achievement_status_id("builder");
        // Slots count from 0, so of three places this is the middle one. The first and the last
        // stay empty.
        badge.set_slot(1);
    });
    Fire(kPlayerProfile.With(std::string()));
    game->WaitFor("badges");
    EXPECT_FALSE(game->ui.Visible("bannerButton")) << "before there are achievements";
    // Empty places are there too, but transparent, so the alpha tells which of the three carries a
    // badge.
    std::vector<bool> isShown;
    for (const Node* place : game->ui.Get<Column>("badges").Host().Children())
        isShown.push_back(place->Get<Picture>()->Alpha() > 0);
    EXPECT_EQ(isShown, std::vector({false, true, false}));
}

TEST_F(ProgressionTest, AnAchievementTellsOfItselfAndGoesOnTheBanner) {
    LogIn();
    Give([&](auto& player) {
        player.template Change<Badge::BannerProto>().set_available_badge_slots(1);
        player.template Change<Inventory::AchievementStatusProto>("builder").set_level_reached(1);
    });
    Fire(kAchievement.With({"builder"}));
    const auto worn = [&] {
        return IsWorn(Get<PlayerInventoryUpdate>().Held().Get<Badge::BannerProto>(), "builder");
    };
    // The same button puts the badge on in the first round and takes it off in the second.
    for (const bool isWorn : {true, false}) {
        // Set anew in each round, so that neither putting on nor taking off gets its answer in
        // time.
        game->outside.plugin.Misbehave(StandIns::Fault::Unanswered, int(Method::CUSTOMIZE_BANNER), 12);
        game->WaitUntil([&] { return game->ui.CanPress("actionButton"); });
        game->ui.Press("actionButton");
        // Waits for both: the held banner has changed, and the button is free again. A change that
        // went through must not leave a notice of failure behind.
        game->WaitUntil([&] { return worn() == isWorn && game->ui.CanPress("actionButton"); });
        EXPECT_FALSE(game->ui.Visible("notice")) << game->ui.Read("notice");
    }
}

TEST_F(ProgressionTest, AChangeOfTheBannerBuildsOnThoseThatAreOnTheirWay) {
    LogIn();
    Give([&](auto& player) {
        player.template Change<Badge::BannerProto>().set_available_badge_slots(2);
        for (const char* id : {"wanderer", "builder"})
            player.template Change<Inventory::AchievementStatusProto>(id).set_level_reached(1);
    });
    // The first change gets lost on its way, so it is still open when the second is made.
    game->outside.plugin.Misbehave(StandIns::Fault::Lost, int(Method::CUSTOMIZE_BANNER), 12);
    Fire(OpenScreenSignal{kBannerEditor});
    game->WaitFor("achievements/button");
    game->Run(1);
    game->ui.Press("achievements/button");
    game->ui.Back();
    game->Run(1);
    // The editor is opened again before the first change has come through. It must already count
    // the badge that was chosen, as 1 of 2.
    Fire(OpenScreenSignal{kBannerEditor});
    game->WaitFor("slots");
    game->Run(1);
    EXPECT_EQ(game->ui.Read("slots"), "1 / 2");
    Fire(kAchievement.With({"wanderer"}));  // the last by its name
    game->WaitUntil([&] { return game->ui.CanPress("actionButton"); });
    game->ui.Press("actionButton");
    const auto& held = Get<PlayerInventoryUpdate>().Held();
    // Both badges are there in the end. Had the second change started from the banner as the
    // server knew it, it would have replaced the first one.
    game->WaitUntil([&] { return held.Get<Badge::BannerProto>().badges_size() == 2; }, 60);
}

TEST_F(ProgressionTest, TheProfileShowsTheWayToFriends) {
    LogIn();
    Give([](auto& player) {
        player.GiveQuest(*player.World.template Rule<Quest::QuestProto>(MainQuestIds.TRADE_WITH_FRIEND));
    });
    auto& chain = Get<QuestChainController>();
    // The test starts the step itself and waits until that is done, so that the profile is opened
    // with the step already running.
    const auto started = chain.StartTutorialStep(MainTutorialSteps::TRADE_WITH_FRIEND);
    game->WaitUntil([&] { return started.Done(); });
    Fire(kPlayerProfile.With(std::string()));
    game->WaitUntil([&] { return game->ui.CanPress("friendsButton"); });
    game->Run(1);
    game->ui.Press("friendsButton");
    game->WaitUntil([&] { return game->ui.CanPress("continueButton"); });
    EXPECT_EQ(Screen(), kFriends);
    // Having reached the friends ends the step, and it can't start once more.
    EXPECT_FALSE(chain.CanTutorialStepStart(MainTutorialSteps::TRADE_WITH_FRIEND));
}

TEST_F(ProgressionTest, ADayEndsWithAMedal) {
    LogIn();
    Give([](auto& player) {
        player.template Change<Inventory::ClientUiUnlockInventoryProto>("MAP_VIEW_DAILY_RECAP");
        player.template Change<Inventory::PlayerStatsProto>().set_level(3);
        // Six kinds of deeds, so that the page with the rewards gets as full as on a busy day.
        // Whether they still fit is checked below.
        for (const auto deed :
             {Leaderboard::QUESTS_COMPLETED, Leaderboard::CONTRIBUTIONS_MADE, Leaderboard::MINIGAME_PLAYED,
              Leaderboard::MAP_OBJECT_REVEALED, Leaderboard::NPC_TRADED, Leaderboard::PARKPLAY_TILES_POPPED})
            player.Score(deed, 40);
    });
    auto& recap = Get<DailyRecapUtility>();
    EXPECT_FALSE(recap.IsDailyRecapAvailable()) << "the first day";
    game->Sleep(24 * 3600);
    // The empty gift makes the client read its inventory again, so that it learns of the new day.
    Give([](auto&) {});
    EXPECT_TRUE(recap.IsMedalDue());
    EXPECT_TRUE(recap.IsGiftDue());
    // The bubble exists only once the recap is offered, so it can be null for a while. It is
    // clicked only on the map, where the player could see it, after the level screen has been
    // dealt with.
    game->WaitUntil([&] {
        if (game->ui.CanPress("openButton")) game->ui.Press("openButton");  // the new level comes first
        Node* bubble = The<BottomLockupController>().GetQuestBubbleObj("dailyrecap");
        if (bubble && Screen() == kWorldView) bubble->Get<Button>()->Clicked.Run();
        return Screen() == kDailyRecap;
    });
    // Gives the page four seconds to play before it looks for the button, and then turns to the
    // next page.
    const auto next = [&] {
        game->Run(4);
        game->WaitUntil([&] { return game->ui.CanPress("nextButton"); });
        game->ui.Press("nextButton");
    };
    for (int page = 0; page < 2; ++page) next();
    game->WaitFor("rewards");
    game->Run(0.5);
    // The area in world coordinates, so that parts under different parents can be compared. The
    // lower edge of the rewards must not reach below the upper edge of the button.
    const auto area = [&](const char* part) { return game->ui.Find(part)->AsRect()->WorldArea(); };
    EXPECT_GE(area("rewards").Min().y, area("nextButton").Max().y) << "in sight, however busy the day was";
    // This press takes the medal. The gift is still to come.
    next();
    game->WaitUntil([&] { return !recap.IsMedalDue(); });
    game->Run(3);
    const auto gold = [&] { return Get<PlayerInventoryUpdate>().Balances().gold(); };
    // Read only after the medal was taken and three seconds have passed, so that gold from the
    // medal isn't mistaken for the gift's.
    const auto before = gold();
    game->ui.Press("choices/face");
    next();
    game->WaitUntil([&] { return gold() > before; });
    game->WaitUntil([&] { return Screen() == kWorldView; });
    EXPECT_FALSE(recap.IsDailyRecapAvailable());
}

TEST_F(ProgressionTest, AMedalIsTakenAlsoByWhoeverLeavesBeforeTheAnswer) {
    LogIn();
    // One kind of deed is enough to make a medal due on the next day.
    Give([](auto& player) { player.Score(Leaderboard::QUESTS_COMPLETED, 40); });
    game->Sleep(24 * 3600);
    Give([](auto&) {});
    auto& recap = Get<DailyRecapUtility>();
    ASSERT_TRUE(recap.IsMedalDue());
    Fire(OpenScreenSignal{kDailyRecap});
    for (int page = 0; page < 2; ++page) {
        game->Run(4);
        game->ui.Press("nextButton");
    }
    // Each page has a nextButton, so only its text tells that the medal can be taken now.
    game->WaitUntil(
        [&] { return game->ui.Visible("nextButton") && game->ui.Read("nextButton") == "Take it"; });
    game->Run(0.5);
    // The answer is held up, and the player leaves 0.2 seconds after the press. The medal must be
    // taken nevertheless, and the recap must not come back for it.
    game->outside.plugin.Misbehave(StandIns::Fault::Unanswered, int(Method::COLLECT_DAILY_RECAP_REWARD), 3);
    game->ui.Press("nextButton");
    game->Run(0.2);
    game->ui.Back();
    game->WaitUntil([&] { return !recap.IsMedalDue(); }, 60);
    game->Run(1);
    EXPECT_FALSE(game->ui.Visible("nextButton"));
}

TEST_F(ProgressionTest, AGiftThatCameWithoutAnAnswerIsNotCalledAFailure) {
    LogIn();
    Fire(OpenScreenSignal{kDailyRecap});
    // Waits six seconds on each page, as this player has done nothing for the first three of them
    // to hurry by.
    const auto next = [&] {
        game->Run(6);
        game->WaitUntil([&] { return game->ui.CanPress("nextButton"); });
        game->ui.Press("nextButton");
    };
    // Past the region, the world and the medal, to the choice of the gift.
    for (int page = 0; page < 3; ++page) next();
    game->WaitFor("choices/face");
    game->Run(1);
    game->ui.Press("choices/face");
    PressBeforeTunnel("nextButton", Method::ACCEPT_DAILY_QUEST);
    // The gift was given, though its answer got lost, so the recap must close as after a success
    // and the gift no longer be due.
    game->WaitUntil([&] { return Screen() == kWorldView; });
    EXPECT_FALSE(Get<DailyRecapUtility>().IsGiftDue());
}

TEST_F(ProgressionTest, TheRecapGoesOnWhateverDoesNotAnswer) {
    game.emplace();
    // Set before the login, so that neither call ever succeeds in this game. The recap asks for
    // the scores on its first two pages.
    game->outside.server.refused = {int32_t(Method::GET_NEARBY_CHATS), int32_t(Method::GET_FACTION_SCORES)};
    game->LogIn();
    Fire(OpenScreenSignal{kDailyRecap});
    for (const std::string title : {"Your region", "The whole world"}) {
        // Waits for each page to be loading under its title, then presses whatever leads on, a
        // message's okButton or nextButton, until the title changes.
        game->WaitUntil([&] { return game->ui.Visible("loading") && game->ui.Read("title") == title; });
        game->WaitUntil([&] {
            for (const char* button : {"okButton", "nextButton"})
                if (game->ui.CanPress(button)) game->ui.Press(button);
            return game->ui.Read("title") != title;
        });
    }
    game->WaitFor("meter");
    game->Run(8);  // what comes late changes nothing
    EXPECT_EQ(game->ui.Read("title"), "No medal");
}

TEST_F(ProgressionTest, TheSeasonsClockSpeaksInWords) {
    LogIn();
    const auto& texts = Get<PlatformAPI::LocalizationManager>();
    // Two units at most, and those that are zero are left out: 10800 seconds are "3 hours" without
    // minutes, 3660 are "1 hour, 1 minute". One is worded in the singular, and a time that has
    // passed becomes "0 minutes".
    const std::pair<int, const char*> cases[] = {{3 * 3600, "3 hours"},
                                                 {3660, "1 hour, 1 minute"},
                                                 {2 * 86400 + 3600, "2 days, 1 hour"},
                                                 {59 * 60 + 30, "59 minutes, 30 seconds"},
                                                 {61, "1 minute, 1 second"},
                                                 {-5, "0 minutes"}};
    for (const auto& [seconds, words] : cases) EXPECT_EQ(SeasonClockUi::InWords(texts, seconds), words);
}

TEST(StatCellTest, RanksBeginWithTheBetterHalf) {
    // The edges of the medals: 90 gives top 10, still gold, 89 gives 11 and silver, 50 is the last
    // bronze, and 49 gives 51 without a medal. Values outside the range end at 1 and 99.
    const std::tuple<double, int, bool> cases[] = {{95, 5, true},  {90, 10, true},  {89, 11, true},
                                                   {50, 50, true}, {49, 51, false}, {100, 1, true},
                                                   {-3, 99, false}};
    for (const auto& [percentile, top, hasMedal] : cases) {
        EXPECT_EQ(Rank::Of(percentile).top, top) << percentile;
        EXPECT_EQ(*Rank::Of(percentile).name != 0, hasMedal) << percentile;
    }
}

TEST(StatCellTest, ResourcesCountInWholeCards) {
    Rpc::GetPlayerSeasonStatsResponseProto stats;
    (*stats.mutable_scores())["GRAIN_COLLECTED"] = 250;
    (*stats.mutable_scores())["ORE_COLLECTED"] = 150;
    (*stats.mutable_scores())["PACE_WALKED"] = 1500;
    auto& place = *stats.add_percentile();
    place.set_key("PACE_WALKED");
    place.set_value(80);
    // Walking comes first, because percentile 80 is top 20, while the cards have no percentile and
    // count as top 99.
    const auto results = StatCell::Of(stats, true);
    ASSERT_EQ(results.size(), 2u);
    EXPECT_EQ(results[0].amount, "1.5 km");
    // 250 grain make two cards and 150 ore one. Added up before dividing, the 400 pieces would
    // give four.
    EXPECT_EQ(results[1].amount, "3");

    (*stats.mutable_scores())["EP_COLLECTED"] = 40;
    EXPECT_EQ(StatCell::Of(stats, true).size(), 3u);
    auto known = StatCell::Of(stats, false);
    EXPECT_EQ(known.size(), 2u);  // the player doesn't know what they are
    StatCell::AddZeros(known, false);
    // Each stat of the table is there once, except for the explorer points. The two that had a
    // score keep their places, and the zeros begin at index 2.
    EXPECT_EQ(known.size(), StatCell::All().size() - 1);
    EXPECT_EQ(known[1].amount, "3");
    EXPECT_EQ(known[2].amount, "0");
}

TEST(RewardHeapTest, AnIconStandsForSeveral) {
    // Deals the loot, with victory points if there are any, and counts the pieces that carry one
    // icon.
    const auto count = [](const Loot::LootPackageProto& loot, std::string_view icon, int victoryPoints = 0) {
        return std::ranges::count(RewardHeap::Deal(loot, victoryPoints, false), icon,
                                  [](const auto& piece) { return std::string_view(piece.icon); });
    };
    Loot::LootPackageProto loot;
    auto& goods = *loot.mutable_currencies();
    goods.set_grain(250);
    goods.set_totem(49);
    EXPECT_EQ(count(loot, "grain"), 2);
    EXPECT_EQ(count(loot, "totemToken"), 4);
    // One token more and there are two icons instead of four, so from 50 on each of them stands
    // for more.
    goods.set_totem(50);
    EXPECT_EQ(count(loot, "totemToken"), 2);
    goods.set_grain(99);
    // Dealt twenty times, so that a layout which loses a piece only now and then would be noticed.
    for (int i = 0; i < 20; ++i) EXPECT_EQ(count(loot, "vp", 4), 4);
    // Four victory points cover four cells each, 16 of 25, and grain fills the nine that are left.
    EXPECT_EQ(count(loot, "grain", 4), 25 - 4 * 4) << "no cell twice";
}

}  // namespace
}  // namespace Orvex
