/*
 * Gives the economy tests a played-through account that is already logged in, with short ways to
 * change it, work the screens and check the outcome. Changes are made to the server's player first
 * and reach the client through an inventory refresh, which is waited for. Balances and CountHeld
 * read the server's side, so a test can compare what was really paid with what the labels show.
 */
#pragma once

#include <gmock/gmock.h>

#include "app/screens/ScreenSignals.h"
#include "economy/cards/DevCardCollection.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex {

// Played by somebody who has got through everything.
struct EconomyGame : testing::Test {
    StandIns::PlayedGame game;

    EconomyGame() {
        game.outside.server.World().WelcomeOldHand("zoe");
        game.outside.accounts.account = "zoe";
        game.LogIn();
        // Nothing is changed, but the refresh still runs, so the client's inventory request has
        // ended before a test body starts.
        Have([](StandIns::Player&) {});
    }
    // Prepares the account, and has the client learn of it.
    void Have(const std::function<void(StandIns::Player&)>& prepare) {
        game.With(prepare);
        auto refresh = The<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return refresh.Done(); });
    }
    void Open(const OpenScreenSignal& signal) {
        The<PlayerInventoryUpdate>().Fire(signal);
        // Signals only start the opening; game time has to pass before the buttons can be used.
        game.Run(1.5);
    }
    void Open(const char* screen, const char* card = "") { Open({.Screen = screen, .CardId = card}); }
    void Tap(const char* button, double seconds = 1.5) {
        game.ui.Press(button);
        game.Run(seconds);
    }
    template <class T>
    T& The() {
        return game.game.Scene().Get<T>();
    }
    // What the server has, whatever the client shows.
    Resource::CurrencyProto Balances() {
        Resource::CurrencyProto balances;
        game.With([&](StandIns::Player& player) { balances = player.Account.balances(); });
        return balances;
    }
    int CountHeld(const std::string& id) {
        int count = 0;
        game.With([&](StandIns::Player& player) {
            for (const auto* card : player.All<Inventory::CardItemProto>()) count += card->id() == id;
        });
        return count;
    }
};

}  // namespace Orvex
