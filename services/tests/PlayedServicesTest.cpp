/*
 * Plays a newcomer's first purchase through the player, inventory and card services of a whole
 * running game. Requests run one at a time, with the game loop turned until each has ended. The
 * inventory is fetched again after the purchase, before the card count and balances are compared.
 */
#include <gtest/gtest.h>

#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "standins/PlayedGame.h"

namespace Orvex {
namespace {

using namespace Inventory;

TEST(PlayedServices, ANewcomerBuysACardAndLearnsIt) {
    StandIns::PlayedGame game;
    game.LogIn();
    auto& loop = game.game.loop;
    auto& player = *loop.FindAll<PlayerApi>().at(0);
    auto& cards = *loop.FindAll<CardApi>().at(0);
    auto& inventory = *loop.FindAll<PlayerInventoryUpdate>().at(0);
    auto& manager = *loop.FindAll<InventoryManager>().at(0);
    // Returns a copy of the finished call, so the result outlives the temporary passed in.
    const auto finish = [&](const auto& call) {
        game.WaitUntil([&] { return !call.InProgress(); });
        return call;
    };
    const auto refresh = [&] {
        auto task = inventory.RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return task.Done(); });
        return task.Take();
    };

    ASSERT_TRUE(finish(player.GetPlayer(true)).Success());
    EXPECT_FALSE(player.Player().player_id().empty());
    ASSERT_TRUE(refresh());
    EXPECT_FALSE(manager.ResourceCardsFull());
    EXPECT_GT(inventory.Balances().gold(), 0);

    ASSERT_TRUE(finish(cards.GetAllCards()).Success());
    const int before = manager.AllCardsCount();
    // Copied by value, so that the balances from before the purchase are still there to compare
    // after the refresh.
    const Resource::CurrencyProto balances = inventory.Balances();
    bool bought = false;
    // A refused card is passed over and the next one tried. After the first success nothing more
    // is bought, which is why the count must rise by exactly one.
    for (const Card::CardProto& card : cards.CardList())
        if (!bought) bought = finish(cards.PurchaseCard(card.id())).Success();
    ASSERT_TRUE(bought);
    ASSERT_TRUE(refresh());
    EXPECT_EQ(manager.AllCardsCount(), before + 1);
    EXPECT_NE(inventory.Balances().ShortDebugString(), balances.ShortDebugString());
}

}  // namespace
}  // namespace Orvex
