#include <gmock/gmock.h>

#include "app/screens/ScreenSignals.h"
#include "engine/device/Device.h"
#include "engine/text/Culture.h"
#include "guide/TutorialSteps.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "standins/server/Player.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraOrbitController.h"
#include "world/hud/BottomLockupController.h"
#include "world/hud/MapMoments.h"
#include "world/hud/SettlementNavigationPanel.h"
#include "world/hud/TimeScrollView.h"
#include "world/hud/Toaster.h"
#include "world/objects/MapObjects.h"
#include "world/objects/panels/FowInteractionRangeScreen.h"
#include "world/objects/panels/InvalidPlacementUi.h"
#include "world/scene/tests/PlayedWorld.h"

namespace Orvex {
namespace {

struct HudTest : PlayedWorld {
    void SetUp() override {
        LogIn();
        game->WaitFor("journalButton");
    }
    // The names come in the fixed order of this list with a space after each, so one comparison
    // checks both what shows and what is hidden.
    std::string Shown() {
        std::string shown;
        for (const char* part :
             {"resources", "backpackButton", "journalButton", "profileButton", "shopButton", "compassButton"})
            if (game->ui.Visible(part)) shown += std::string(part) + " ";
        return shown;
    }
    // The answer comes later; tests run the game or wait before they rely on it.
    void Refresh() {
        The<BottomLockupController>().Scope().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    }
    void Open(const char* screen) {
        Fire(OpenScreenSignal{screen});
        game->Run(0.1);
    }
};

TEST_F(HudTest, WhatShowsFollowsFromTheScreen) {
    const std::string all = "resources backpackButton journalButton profileButton shopButton compassButton ";
    EXPECT_EQ(Shown(), all);
    // A screen the controls don't know hides them all, and WorldView at the end shows that
    // everything comes back.
    const std::pair<const char*, std::string> cases[] = {
        {"TotemWorld", "resources backpackButton profileButton compassButton "},
        {"SettlementViewUI", ""},
        {"AnythingElse", ""},
        {"WorldView", all},
    };
    for (const auto& [screen, shown] : cases) {
        Open(screen);
        EXPECT_EQ(Shown(), shown) << screen;
    }
    // Sets the state directly, without a screen having been opened for it.
    The<BottomLockupController>().ChangeState(HudState::Workshop);
    game->Step();
    EXPECT_EQ(Shown(), "backpackButton journalButton profileButton shopButton ");
}

TEST_F(HudTest, WhoHasFoundEnoughGoldIsToldOnce) {
    constexpr int kMoreThanADays = 60;
    // The gold has to be on the server before Refresh, for the notice follows from the inventory
    // that comes back.
    game->With([](StandIns::Player& player) { player.GiveFoundGold(kMoreThanADays); });
    Refresh();
    game->WaitUntil([&] { return game->ui.Visible("okButton"); });
    EXPECT_EQ(game->ui.Read("warningTitle"), "Enough gold for today");
    game->ui.Press("okButton");
    // Time enough for the notice to come up again if it weren't held back after the first time.
    game->Run(3);
    EXPECT_FALSE(game->ui.Visible("okButton"));
}

TEST_F(HudTest, RewardsHoldItUntilTheyHaveBeenSeen) {
    auto& hud = The<BottomLockupController>();
    // While rewards are on view the bag shows but can't be pressed. A screen opened meanwhile
    // doesn't change the state, yet it isn't forgotten: once the rewards are complete, the state
    // is the one for TotemWorld.
    hud.ChangeState(HudState::RewardsView);
    game->Step();
    EXPECT_EQ(Shown(), "backpackButton ");
    EXPECT_FALSE(game->ui.CanPress("backpackButton"));
    Open("TotemWorld");
    EXPECT_EQ(hud.CurrState(), HudState::RewardsView);
    Fire(RewardsScreenComplete{});
    EXPECT_EQ(hud.CurrState(), HudState::WorldViewTotem);
}

TEST_F(HudTest, TheBagMakesRoomForTheButtonsOfASettlement) {
    auto& hud = The<BottomLockupController>();
    const Node& bag = *hud.Host().Find("backpackButton");
    // Copied, not referred to, so that it still holds the place on the map after the bag has
    // moved. At the end the bag must be back at exactly this place.
    const glm::vec3 onMap = bag.Position();
    hud.ChangeState(HudState::PersonalSettlementView);
    game->Step();
    EXPECT_GT(bag.Position().y, onMap.y + 100);
    EXPECT_TRUE(game->ui.CanPress("backpackButton"));
    hud.ChangeState(HudState::WorldView);
    game->Step();
    EXPECT_EQ(bag.Position(), onMap);
}

// Moment a is due at any time but may play once; b is due as long as fewer than three letters have
// been played. Both wait while the inbox is in front. Back on the map a starts and holds up b
// until isOver is set; then b plays twice, which makes "abb", and is no longer due.
TEST_F(HudTest, WhatComesUpOnTheMapWaitsForItsTurn) {
    auto& moments = The<MapMoments>();
    Owner feature;
    std::string played;
    bool isOver = false;
    const auto add = [&](char name, bool once, auto isDue) {
        moments.Add(feature, {.isDue = isDue,
                              .play = [&, name]() -> Task<> {
                                  played += name;
                                  co_await Until([&] { return isOver; });
                              },
                              .once = once});
    };
    Open("Inbox");
    add('a', true, [] { return true; });
    add('b', false, [&] { return played.size() < 3; });
    game->Run(2);
    EXPECT_EQ(played, "") << "something else is in front";
    Open("WorldView");
    game->Run(2);
    EXPECT_EQ(played, "a") << "one at a time";
    isOver = true;
    game->Run(3);
    EXPECT_EQ(played, "abb");
    // The moments hold references to played and isOver, and MapMoments outlives this test. They
    // must end before those variables do, and feature, declared first, would be destroyed last.
    feature.EndOwned();
}

TEST_F(HudTest, PricesAreHeldAgainstWholeCards) {
    game->With([](StandIns::Player& player) {
        // Brings the ore to an amount that ends in 50 and is at least 750, so that it isn't a
        // whole number of cards. A player with 230 gets 720 and has 950.
        player.Give(Resource::ORE, 750 - player.Account.balances().ore() % 100);
    });
    Refresh();
    game->Run(0.5);
    auto& resources = The<ResourcesUi>();
    const auto& owned = resources.Scope().Get<PlayerInventoryUpdate>().Balances();
    Resource::CurrencyProto cost;
    // A price of nothing sets no limit of its own, so the greatest number of cards held is the
    // answer.
    EXPECT_EQ(resources.GetMax(cost), resources.GetMostResourceCardCount());
    cost.set_ore(150);  // one card, two make three
    // Both sides count in whole cards of 100, rounded down. With 750 ore this is (700 + 99) / 150
    // = 5: five cost 750, which counts as seven cards, and seven are held. Without the 99 it would
    // come to 4.
    const int most = (owned.ore() / 100 * 100 + 99) / 150;
    EXPECT_EQ(resources.GetMax(cost), most);
    EXPECT_TRUE(resources.CheckIfEnough(cost, most));
    resources.SetHasEnough(cost, most + 1);
    EXPECT_FALSE(resources.HasEnough());
    resources.SetHasEnough(cost);
    EXPECT_TRUE(resources.HasEnough());
    // One card more wool than there is. A single good that falls short brings the maximum to 0,
    // however much ore there is.
    cost.set_wool(owned.wool() + 100);
    EXPECT_EQ(resources.GetMax(cost), 0);
}

TEST_F(HudTest, ButtonsPeepThroughWhatCoversThem) {
    Open("SettlementViewUI");
    // The first number is how many seconds the buttons peep through. They can be seen during that
    // time but not pressed.
    Fire(InventoryButtonPeepSignal{3, 15});
    game->Run(1);
    EXPECT_TRUE(game->ui.Visible("backpackButton"));
    EXPECT_FALSE(game->ui.CanPress("backpackButton"));
    Fire(InventoryButtonPeepSignal{4, 15});  // counts anew
    // By now 4.8 s have passed since the first signal, more than its 3 s, so the bag is still
    // there because of the second one. After another 0.4 s its 4 s are over as well.
    game->Run(3.8);
    EXPECT_TRUE(game->ui.Visible("backpackButton"));
    game->Run(0.4);
    EXPECT_FALSE(game->ui.Visible("backpackButton"));
    Fire(InventoryButtonPeepSignal{3, 15});
    // A signal without values ends the peeping at once; one step later the bag is gone.
    Fire(InventoryButtonPeepSignal{});
    game->Step();
    EXPECT_FALSE(game->ui.Visible("backpackButton"));
}

TEST_F(HudTest, WhatHadNoRoomIsOfferedOnceTheMapIsBack) {
    game->With([](StandIns::Player& player) {
        player.Change<Inventory::ForfeitingRewardsProto>().mutable_currencies()->set_ore(200);
        // A limit of 0 leaves no room for the 200 ore.
        player.Change<Inventory::PlayerStatsProto>().mutable_limits()->set_resource_limit(0);
    });
    Inventory::RewardsProto bought;
    bought.mutable_forfeiting_rewards()->mutable_currencies()->set_ore(200);
    Open("AnythingElse");
    // Told twice while another screen is in front. Nothing may show there, and back on the map the
    // offer comes once: after it is closed, three more seconds don't bring it back.
    for (int i = 0; i < 2; ++i) Fire(RewardsCollectedSignal{bought});
    game->Run(3);
    EXPECT_FALSE(game->ui.Visible("LostRewards"));
    Fire(GoBackScreenSignal{});
    game->WaitFor("LostRewards");
    game->Run(1);
    game->ui.Back();
    game->Run(3);
    EXPECT_FALSE(game->ui.Visible("LostRewards"));

    game->With([](StandIns::Player& player) {  // by now there is room
        player.Change<Inventory::PlayerStatsProto>().mutable_limits()->set_resource_limit(1000);
    });
    Refresh();
    game->Run(1);
    // Now that 1000 fit, the same ore is collected without asking. The rewards left behind vanish
    // from the inventory, and the screen that offers them stays away.
    Fire(RewardsLeftBehind{});
    game->WaitUntil([&] { return !The<InventoryManager>().LostRewardsExists(); });
    game->Run(2);
    EXPECT_FALSE(game->ui.Visible("LostRewards"));
}

TEST_F(HudTest, TheCompassComesBackAfterAWhile) {
    auto& camera = The<CameraOrbitController>();
    EXPECT_TRUE(camera.IsCompassFollowing());
    game->ui.Press("compassButton");
    EXPECT_FALSE(camera.IsCompassFollowing());
    // Pressing the compass stops the following, which has to resume by itself within 120 s.
    // Opening the inbox then stops it again.
    game->WaitUntil([&] { return camera.IsCompassFollowing(); }, 120);
    Open("Inbox");
    EXPECT_FALSE(camera.IsCompassFollowing());
}

TEST_F(HudTest, TheNewsCanBeRead) {
    game->ui.Press("journalButton");
    game->WaitFor("lettersToggle");
    game->ui.Press("lettersToggle");
    game->WaitFor("inbox/openButton");
    game->ui.Press("inbox/openButton");
    game->Run(0.5);
    EXPECT_EQ(game->ui.Read("title"), "Welcome to Orvex!");
    EXPECT_FALSE(game->ui.Visible("deleteButton"));  // its gift isn't taken
    // Two steps back, one out of the letter and one out of the journal, lead to the map, where the
    // journal can be pressed again.
    for (int i = 0; i < 2; ++i) {
        game->ui.Back();
        game->Run(0.5);
    }
    EXPECT_TRUE(game->ui.CanPress("journalButton"));
}

TEST_F(HudTest, ALetterThatHasGoneCloses) {
    std::string uid;
    game->With([&](StandIns::Player& player) { uid = player.SendLetter("Hello", "").uid(); });
    Refresh();
    game->Run(0.5);
    Open("Inbox");
    game->WaitFor("list/openButton");
    // Taken away on the server after the client has listed it. The client doesn't know yet, so the
    // letter still opens with its title and closes a little later, leaving the list behind.
    game->With([&](StandIns::Player& player) { player.Remove<Inventory::PrivateMessageProto>(uid); });
    game->ui.Press("list/openButton");
    game->Step();
    EXPECT_EQ(game->ui.Read("title"), "Hello");
    game->WaitUntil([&] { return !game->ui.Visible("letter"); }, 10);
    EXPECT_TRUE(game->ui.Visible("list/openButton"));
}

TEST_F(HudTest, ADeletedLetterSaysSoBeforeItGoes) {
    std::string uid;
    game->With([&](StandIns::Player& player) {
        auto& letter = player.SendLetter("Hello", "");
        // Having been read puts the letter into the archive, where the test looks for it. Its uid
        // isn't needed before Refresh.
        letter.set_read_status(Event::READ);
        uid = letter.uid();
    });
    Refresh();
    game->Run(0.5);
    Open("Inbox");
    game->WaitFor("archive/openButton");
    // Dragging the letter to the left uncovers its delete button.
    game->ui.Drag("archive/openButton", {-300, 0});
    game->Run(0.5);
    game->ui.Press("archive/deleteButton");
    // For 1.5 s the entry says that it is deleted and can't be opened. The inventory is asked for
    // again in each round, and the notice has to outlast the answers. One second after the loop it
    // is gone.
    for (int i = 0; i < 3; ++i) {
        game->Run(0.5);
        EXPECT_EQ(game->ui.Read("archive/openButton"), "Deleted");
        EXPECT_FALSE(game->ui.CanPress("archive/openButton"));
        Refresh();
    }
    game->Run(1);
    EXPECT_FALSE(game->ui.Visible("archive/openButton"));
}

TEST_F(HudTest, WhatStoodWrongIsTakenBackOnce) {
    const char* step = SideTutorialSteps::INVALID_PLACEMENT_RESOURCE_GARDEN;
    game->With([](StandIns::Player& player) {
        // This unlock has to reach the client before the signals are fired, hence the Refresh and
        // the half second.
        player.Change<Inventory::ClientUiUnlockInventoryProto>("INVALID_PLACEMENT_REFUND");
    });
    Refresh();
    game->Run(0.5);
    // Two placements are reported, but one dialog is to come. Closing it completes the tutorial
    // step, and it must still be closed 2 s later.
    for (int seen = 0; seen < 2; ++seen) Fire(SpawnedInvalidPlacement{.InvalidPPP = true});
    game->WaitFor("closeButton");
    game->ui.Press("closeButton");
    game->WaitUntil([&] { return !game->ui.Visible("closeButton"); });
    EXPECT_TRUE(The<InventoryManager>().IsTutorialStepCompleted(step));
    game->Run(2);
    EXPECT_FALSE(game->ui.Visible("closeButton"));
}

// Entered out of range, the dialog can't be used to explore until Switch tells it that the player
// is near. Exploring closes it without counting as closed by the player, so both counters end at
// 1. The second Enter checks that being in range isn't carried over.
TEST_F(HudTest, WhatIsInRangeCanBeExplored) {
    auto& range = The<Ui>().canvases.front()->Host().Create<FowInteractionRangeScreen>();
    int explored = 0, closed = 0;
    range.OnExplorePOI.Add(range, [&] { ++explored; });
    range.OnClosePOI.Add(range, [&] { ++closed; });
    range.Enter(false);
    game->Run(0.6);
    EXPECT_FALSE(game->ui.CanPress("explorePOIButton"));
    range.Switch(true);
    game->Run(0.3);
    game->ui.Press("explorePOIButton");
    EXPECT_FALSE(game->ui.Visible("withinInteractionDialog"));

    range.Enter(false);  // nothing is left of the last time
    game->Run(0.6);
    EXPECT_FALSE(game->ui.CanPress("explorePOIButton"));
    game->ui.Press("interactionCloseButton");
    EXPECT_FALSE(game->ui.Visible("interactionCloseButton"));
    EXPECT_EQ(std::pair(explored, closed), std::pair(1, 1));
    // The handlers refer to explored and closed, and the canvas that holds the screen outlives
    // them.
    range.Host().Destroy();
}

// Distances are given in kilometres with up to two decimals: 2000 loses its zeros, and 1225,
// halfway between 1.22 and 1.23, takes the lower. Addresses lose their tags. One that is a web
// address, in capitals or not, gives way to the coordinates.
TEST(SettlementListingTest, SaysHowFarAndWhere) {
    using Listing = SettlementNavigationListing;
    EXPECT_EQ(Listing::DistanceText(1234), "1.23km");
    EXPECT_EQ(Listing::DistanceText(2000), "2km");
    EXPECT_EQ(Listing::DistanceText(1225), "1.22km");
    EXPECT_EQ(Listing::AddressText("<b>Mill</b> Lane 3", {}), "Mill Lane 3");
    EXPECT_EQ(Listing::AddressText("HTTPS://somewhere", {1.5, -2}), "(1.5, -2)");
}

TEST_F(HudTest, SettlementsNearbyAreListedAndLookedAt) {
    Open("MapView");
    game->Run(1.5);
    game->ui.Press("settlementsButton");
    game->WaitFor("gotoButton");
    EXPECT_EQ(game->ui.Read("title"), "Oakbridge");
    game->ui.Press("gotoButton");
    // The way there is left to the device, which is handed a geo: address.
    EXPECT_THAT(game->game.device.Get<Device>().openedUrls,
                testing::ElementsAre(testing::StartsWith("geo:")));

    // The filter changes with every step, so answers to earlier choices may arrive after later
    // ones. The list must follow the last choice, which is all settlements, and begin with
    // Oakbridge again.
    for (const char* filter : {"fabledToggle", "allToggle", "fabledToggle", "allToggle"}) {
        game->ui.Press(filter);  // faster than the server answers
        game->Step();
    }
    game->Run(2);
    EXPECT_EQ(game->ui.Read("title"), "Oakbridge");
    game->ui.Press("fabledToggle");
    game->Run(1);
    // Just one of the two may be visible; both or neither would fail.
    EXPECT_NE(game->ui.Visible("fabledHarvest"), game->ui.Visible("none")) << "a list, or why there is none";
    game->ui.Press("allToggle");
    game->WaitFor("mainButton");
    const auto& eye = The<CameraOrbitController>();
    // A copy of the place, as the target itself moves. Pressing the entry takes the camera more
    // than one unit away to look at the settlement; 5 s later it has come back by itself.
    const glm::vec3 before = eye.currentTarget->Position();
    game->ui.Press("mainButton");
    game->Run(2);
    EXPECT_GT(glm::distance(eye.currentTarget->Position(), before), 1);
    game->Run(5);
    EXPECT_LT(glm::distance(eye.currentTarget->Position(), before), 0.1f);
}

// Does the whole set-up itself instead of calling that of HudTest, because the rules have to be
// changed after the game is made and before the player logs in. Without the sidebar it waits for
// newsButton, not journalButton.
struct HudWithoutSidebarTest : HudTest {
    void SetUp() override {
        using Route = std::vector<StandIns::PositionSource::Waypoint>;
        game.emplace(std::filesystem::path(), Route{{0, 52.5163, 13.3777}});
        for (auto& settings : *game->outside.server.World().MutableRules().mutable_settings())
            if (settings.has_feature_config())
                settings.mutable_feature_config()->mutable_feature_status()->at("QUEST_SIDEBAR") = -1;
        game->LogIn();
        game->WaitFor("newsButton");
    }
};

TEST_F(HudWithoutSidebarTest, NewLettersAreAnnouncedOnTheMap) {
    // With the inbox open the announcement is held back, even though the letter has arrived. It
    // shows within a second of returning to the map and is gone 3 s after that.
    Open("Inbox");
    game->With([](StandIns::Player& player) { player.SendLetter("Hello", ""); });
    Refresh();
    game->Run(3);
    EXPECT_FALSE(The<InboxNotification>().IsShowing());
    Open("WorldView");
    game->Run(1);
    EXPECT_TRUE(The<InboxNotification>().IsShowing());
    game->Run(3);
    EXPECT_FALSE(The<InboxNotification>().IsShowing());
}

TEST_F(HudTest, WheelsTellTheTime) {
    // Hour, minute and am go in; the hour from 0 to 23 and the text come out. 12 am and 12 pm are
    // the edges: they must give 0 and 12.
    const std::tuple<int, int, bool, int, std::string> cases[] = {{5, 9, true, 5, "<b>5:09 am"},
                                                                  {12, 0, true, 0, "<b>12:00 am"},
                                                                  {12, 30, false, 12, "<b>12:30 pm"},
                                                                  {11, 59, false, 23, "<b>11:59 pm"}};
    for (const char* culture : {"de-DE", "en-US"}) {  // one counts to 24, one twice to 12
        // Set before the wheels are created, since they read the culture once, in OnCreate. The
        // text is the same for both cultures, with am or pm even where the wheel counts to 24.
        Culture::SetCurrent(*Culture::Find(culture));
        auto& wheels = The<Ui>().Scope().Get<Ui>().canvases.front()->Host().Create<TimeScrollerController>();
        for (const auto& [hour, minute, am, military, text] : cases) {
            wheels.SetTime(hour, minute, am);
            EXPECT_EQ(wheels.MilitaryHour(), military);
            EXPECT_EQ(wheels.GetTimeText(), text);
        }
        wheels.Host().Destroy();
    }
}

// A toast takes 0.5 s to rise and 0.5 s to sink, so one with a duration of 5 is hidden after 6 s.
// The second, given no duration, keeps those 5: it is there at 5.2 s and gone at 6.2 s.
TEST_F(HudTest, ToastsKeepTheirDurationAndTakeEachOthersPlace) {
    auto& toast = The<BottomLockupController>().Host().Create<Toaster>();
    const auto seen = [&](double seconds) {
        game->Run(seconds);
        return game->ui.Visible("message");
    };
    toast.ShowToast("one", "", 5);
    EXPECT_TRUE(seen(5));
    toast.ShowToast("two");
    EXPECT_TRUE(seen(5.2));
    EXPECT_EQ(game->ui.Read("message"), "two");
    EXPECT_FALSE(seen(1));
    toast.ShowToast("three");
    game->Run(1);
    toast.HideToast();
    // Without a delay the slide down takes 0.5 s, so 0.6 s are enough.
    EXPECT_FALSE(seen(0.6));
}

TEST_F(HudTest, AToastHoldsAButtonUntilThePlayerHasSeenIt) {
    auto& toast = The<BottomLockupController>().Host().Create<Toaster>();
    struct Answer : Component {
        Slot<Button> goodButton{this, "goodButton"};
    };
    // Go puts the component on the toast's content, where its slot finds the button by name.
    // Pressing it sends the toast away.
    toast.Go<Answer>().goodButton->Clicked.Add(toast, [&] { toast.HideToast(); });
    // Long enough that the toast can't leave by itself in the 20 s before the button is pressed.
    toast.ShowToast("Full", "", 9999);
    game->Run(20);
    game->ui.Press("goodButton");
    game->Run(0.6);
    EXPECT_FALSE(game->ui.Visible("goodButton"));
}

}  // namespace
}  // namespace Orvex
