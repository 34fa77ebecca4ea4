/*
 * Logs an experienced player into a running game and offers the steps that tests share: entering a
 * settlement, building, and fetching what the server has changed. The steps wait for the game, so
 * a test can go on right after them.
 */
#pragma once

#include <gtest/gtest.h>

#include "app/screens/ScreenSignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/SettlementActions.h"
#include "settlement/board/BoardRules.h"
#include "settlement/scene/SettlementScene.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {

// A player who has got through everything and visits settlements.
class PlayedSettlement : public testing::Test {
protected:
    PlayedSettlement() {
        // Both names have to match and be set before LogIn.
        game.outside.server.World().WelcomeOldHand("zoe");
        game.outside.accounts.account = "zoe";
        game.LogIn();
    }
    void Enter(const char* screen = "SettlementViewUI") {
        game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{screen});
        game.WaitFor("exitButton");
        game.Run(2);
    }
    // It has something ready at once.
    HexVertIndex BuildWindmill() {
        std::string card;
        game.With([&](Player& player) { card = player.GiveCard("windmill-card"); });
        // Takes the first free plot, so call Enter first: without a buildable plot the index is
        // out of range.
        const HexVertIndex plot = BoardRules::BuildableVerts(Model())[0];
        const Task<bool> built = game.game.Scene().Get<SettlementActions>().Build(plot, card);
        // Done only means that the answer is there, not that the server agreed.
        game.WaitUntil([&] { return built.Done(); });
        return plot;
    }
    // What the server has given meanwhile is there.
    void Refresh() {
        const Task<bool> refresh =
            game.game.Scene().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return refresh.Done(); });
    }
    SettlementModel& Model() { return game.game.Scene().Get<SettlementModel>(); }
    SettlementScene& Scene() { return game.game.Scene().Get<SettlementScene>(); }

    PlayedGame game;
};

}  // namespace Orvex::StandIns
