/*
 * Plays a newcomer who places a first settlement, alone or as a hometown, on ground that may be
 * covered by a street. Each test begins with a faction, a quest and the card for the settlement,
 * and then opens the placing screen by a signal. The solo settlement has to succeed in the end
 * whatever stands in the way, while the hometown is turned down until there is room. The last test
 * follows the hometown further, to the hand that points at it until the player has been inside.
 */
#include <gtest/gtest.h>

#include "app/screens/ScreenHistoryManager.h"
#include "app/screens/ScreenSignals.h"
#include "engine/physics/Collider.h"
#include "guide/QuestChainController.h"
#include "guide/TutorialHandSequencer.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/data/Layers.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/objects/MapObjects.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/PoiTapDebounce.h"

namespace Orvex::StandIns {
namespace {

// Newcomers whose quest it is to have a settlement of their own.
class FirstOwnSettlementsTest : public testing::Test {
protected:
    FirstOwnSettlementsTest() { game.LogIn(); }

    // Searches the whole loop anew on each call and takes the first match, so it suits objects of
    // which there is one.
    template <class T>
    T& The() {
        return *game.game.loop.FindAll<T>().at(0);
    }
    // Changes made through With happen on the server alone. The client learns of them by this
    // request, and the tests go on when it has ended.
    void Refresh() {
        const Task<bool> refresh = The<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return refresh.Done(); });
    }
    // The order matters: the faction and the quests have to be there before the lessons are turned
    // off and the new quest is given, and the refresh comes last so that the client sees quest and
    // card together.
    void Begin(const char* quest, const char* card) {
        const auto joined = The<PlayerApi>().ChangeFaction(Faction::BLUE);
        const auto quests = The<InventoryApi>().GetAllQuests();
        game.WaitUntil([&] { return !joined.InProgress() && !quests.InProgress(); });
        for (const char* lesson :
             {MainTutorialSteps::AVATAR_CREATE, MainTutorialSteps::SOLO_SETTLEMENT_PLACEMENT,
              MainTutorialSteps::GOLDEN_SETTLEMENT_INTRO})
            game.game.Scene().Get<QuestChainController>().DisableTutorialStep(lesson);  // nobody speaks
        game.With([&](Player& player) {
            player.GiveQuest(*player.World.Rule<Quest::QuestProto>(quest));
            player.GiveCard(card);
        });
        Refresh();
    }
    // A square in every direction.
    void PaveEverything() {
        // The box reaches 1000 to each side of the avatar, so no spot near the player is free of
        // streets. The name lets a test find the node again and take it away.
        Node& street = The<MapObjects>().Host().AddChild("Square");
        street.SetLayer(Layers::StreetColliders);
        street.SetPosition(The<PlayerAvatarMovementController>().Host().Position());
        street.Add<Collider>().SetBox({2000, 1, 2000}, {0, 0, 0});
        game.Run(0.2);
    }
    void Open(const char* screen) { The<MapObjects>().Fire(OpenScreenSignal{screen}); }
    std::string Screen() { return The<ScreenHistoryManager>().CurrentScreenId(); }

    PlayedGame game;
};

TEST_F(FirstOwnSettlementsTest, TheFirstOneStandsEvenWhereNothingShould) {
    Begin(MainQuestIds.RESOURCE_GARDENS, Known::Cards.SoloSettlement);
    PaveEverything();
    Open("PlaceSoloSettlement");
    game.WaitUntil([&] { return game.ui.CanPress("confirmButton"); });
    // For the first solo settlement the screen offers no way to leave, and going back has no
    // effect either.
    EXPECT_FALSE(game.ui.Visible("closeButton"));
    game.ui.Back();
    game.Run(0.5);
    EXPECT_EQ(Screen(), "PlaceSoloSettlement");

    game.outside.server.refused = {int(Method::PLACE_SOLO_SETTLEMENT)};
    game.ui.Press("confirmButton");
    game.Run(3);
    game.outside.server.refused = {};
    // The refusal may or may not show a message by now. If it does, the message has to go before
    // the confirm button underneath can be pressed again.
    if (game.ui.CanPress("okButton")) game.ui.Press("okButton");
    game.Run(1);
    game.ui.Press("confirmButton");  // there is no way around it
    game.WaitFor("doneButton");
    EXPECT_TRUE(The<InventoryManager>().HasSoloSettlement());
    // It was put on a street, so the player has it, but it isn't marked as valid.
    EXPECT_FALSE(The<InventoryManager>().SoloSettlement().is_valid());
}

TEST_F(FirstOwnSettlementsTest, AStreetThatComesLateIsNoDeadEnd) {
    Begin(MainQuestIds.RESOURCE_GARDENS, Known::Cards.SoloSettlement);
    Open("PlaceSoloSettlement");
    // Placing has to be under way before the street appears. Otherwise this would be the same case
    // as the test above.
    game.WaitUntil([&] { return The<MapObjects>().Host().Find("Placing"); });
    PaveEverything();
    game.WaitUntil([&] { return game.ui.CanPress("confirmButton"); }, 5);
}

// Unlike the solo settlement, a hometown isn't placed where there is no room: the player gets a
// message and is back on the map.
TEST_F(FirstOwnSettlementsTest, AHometownWaitsForRoomAndIsPointedAtUntilItIsEntered) {
    Begin(MainQuestIds.GOLDEN_SETTLEMENTS, Known::Cards.Hometown);
    PaveEverything();
    Open("PlaceGoldenSettlement");
    game.WaitFor("primaryButton");  // tells that there is none
    EXPECT_EQ(Screen(), "WorldView");
    game.ui.Press("primaryButton");
    // Taking the street away makes room, so the same request succeeds the second time.
    The<MapObjects>().Host().Find("Square")->Destroy();
    game.Run(1);
    EXPECT_TRUE(game.ui.Visible("menuButton")) << "the map has its buttons again";

    Open("PlaceGoldenSettlement");
    game.WaitUntil([&] { return game.ui.CanPress("confirmButton"); });
    game.ui.Press("confirmButton");
    game.WaitFor("doneButton");
    game.ui.Press("doneButton");
    game.With([](Player& player) {  // the quest's own hand comes first
        // The list is fetched again in every round because each removal changes it.
        while (!player.All<Inventory::QuestStatusProto>().empty())
            player.Remove<Inventory::QuestStatusProto>(player.All<Inventory::QuestStatusProto>()[0]->id());
    });
    Refresh();
    // A hand counts when its target lies below the settlement in the node tree. Hands without a
    // target are passed over before anything is read from them.
    const auto isPointedAt = [&] {
        const auto hands = game.game.loop.FindAll<TutorialHandSequencer>();
        return std::ranges::any_of(hands, [&](const TutorialHandSequencer* hand) {
            return hand->Target() && hand->Target()->IsBelow(*The<MapObjects>().Find(kPersonalSettlement));
        });
    };
    game.WaitUntil(isPointedAt);
    The<MapObjects>().Fire(RequestPoiTap{kPersonalSettlement});
    game.WaitFor("continueButton");  // welcomes the player
    // The condition presses as it waits, so the welcome may have one page or several. It ends when
    // the town itself can be left.
    game.WaitUntil([&] {
        if (game.ui.CanPress("continueButton")) game.ui.Press("continueButton");
        return game.ui.CanPress("exitButton");
    });
    game.ui.Press("exitButton");
    game.WaitUntil([&] { return Screen() == "WorldView"; });
    // Gives the hand time to come back, so that its absence means more than that it hasn't been
    // shown yet.
    game.Run(5);
    EXPECT_FALSE(isPointedAt());
}

}  // namespace
}  // namespace Orvex::StandIns
