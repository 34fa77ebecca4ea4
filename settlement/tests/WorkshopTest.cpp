/*
 * Plays a newcomer's way from the Workshop screen into the solo settlement, standing still and at
 * speed. The fixture prepares the player on the server's side and loads that state into the client
 * before a test begins. The tests then open the Workshop by signal, wait until the inventory
 * reports the solo settlement, and press its button. Progress is judged by the current screen id,
 * polled while the game runs.
 */
#include <gtest/gtest.h>

#include "app/screens/ScreenHistoryManager.h"
#include "app/screens/ScreenSignals.h"
#include "economy/cards/CardKinds.h"
#include "guide/TutorialSteps.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"
#include "world/safety/Governor.h"

namespace Orvex::StandIns {
namespace {

// A newcomer who has chosen a faction and holds the card for a first settlement.
struct WorkshopTest : testing::Test {
    WorkshopTest() {
        // Login comes first, and the edits to the player follow it, so the client has to fetch
        // both the player record and the inventory again before a test can rely on them.
        game.LogIn();
        game.With([](Player& player) {
            player.Edit(&Account::mutable_player).set_faction(Faction::RED);
            player.GiveCard(std::string(Known::Cards.SoloSettlement));
            player.Learn(MainTutorialSteps::SOLO_SETTLEMENT_INTRO);
            player.Learn(MainTutorialSteps::PLAY_DICE_MINIGAME);
        });
        const auto record = game.game.Scene().Get<PlayerApi>().GetPlayer();
        game.WaitUntil([&] { return !record.InProgress(); });
        Refresh();
    }
    void Refresh() {
        const Task<bool> refresh =
            game.game.Scene().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return refresh.Done(); });
    }
    void AnswerWarnings() {
        for (const char* button : {"driverButton", "okButton"})
            if (game.ui.CanPress(button)) game.ui.Press(button), game.Run(1);
    }
    std::string Screen() { return game.game.Scene().Get<ScreenHistoryManager>().CurrentScreenId(); }

    PlayedGame game;
};

TEST_F(WorkshopTest, IsHomeUntilTheMapIsOpen) {
    game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"Workshop"});
    game.WaitUntil([&] { return game.game.Scene().Get<InventoryManager>().HasSoloSettlement(); });
    game.Run(1);
    game.ui.Press("soloSettlementButton");
    game.WaitUntil([&] { return Screen() == "SoloSettlementViewUI"; });
    game.Run(3);
    game.ui.Press("exitButton");
    game.WaitUntil([&] { return Screen() == "Workshop"; });

    // Nothing is pressed after this unlock: the refreshed inventory alone has to move the player
    // from the Workshop to the world view.
    game.With([](Player& player) { player.Change<Inventory::ClientUiUnlockInventoryProto>("MAP_VIEW"); });
    Refresh();
    game.WaitUntil([&] { return Screen() == kWorldView; });
}

TEST_F(WorkshopTest, WhoCameTooFastCanPlayOnceTheyStand) {
    const auto& governor = *game.game.loop.FindAll<Governor>().at(0);
    game.outside.plugin.Walk(60, 0);
    // Waits for the governor to notice the speed, so that the Workshop is really opened while it
    // holds.
    game.WaitUntil([&] { return governor.Overspeed2(); });
    game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"Workshop"});
    game.outside.plugin.Walk(0, 0);
    game.WaitUntil([&] { return game.game.Scene().Get<InventoryManager>().HasSoloSettlement(); });
    // Gives the game time after the stop before the warnings are answered and the settlement is
    // tried.
    game.Run(20);
    AnswerWarnings();
    game.ui.Press("soloSettlementButton");
    game.WaitUntil([&] { return Screen() == "SoloSettlementViewUI"; });
}

TEST_F(WorkshopTest, IsOpenInATrain) {
    const auto& governor = *game.game.loop.FindAll<Governor>().at(0);
    game.outside.plugin.Walk(40, 0);
    game.WaitUntil([&] { return governor.Overspeed2(); });
    game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"Workshop"});
    game.WaitUntil([&] { return game.game.Scene().Get<InventoryManager>().HasSoloSettlement(); });
    game.Run(1);
    AnswerWarnings();
    // The walk is never stopped here, and this makes sure the speed still counts as too high at
    // the press. Otherwise the test could pass for a player who had slowed down.
    ASSERT_TRUE(governor.Overspeed2());
    game.ui.Press("soloSettlementButton");
    game.WaitUntil([&] { return Screen() == "SoloSettlementViewUI"; });
}

}  // namespace
}  // namespace Orvex::StandIns
