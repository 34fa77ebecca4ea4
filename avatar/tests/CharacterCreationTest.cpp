/*
 * Plays through the screen where a character is made, pressing its buttons as a player would. The
 * tests compare two views of the same look: Worn reads the figure on the screen and Kept reads
 * what the server has stored. Open has to come before Choose and Save, which press buttons of that
 * screen. Where gold matters, Prepare logs in and sets the balance first.
 */
#include <gmock/gmock.h>

#include "app/screens/ScreenSignals.h"
#include "avatar/AvatarSignals.h"
#include "avatar/CustomUiAvatar.h"
#include "avatar/creation/CharacterCreationColorPicker.h"
#include "engine/core/FrameLoop.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

using StandIns::PlayedGame;
using StandIns::Player;

struct CharacterCreationTest : testing::Test {
    PlayedGame game;

    void Open(Choosing when = Choosing::Anew) {
        game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(kCharacterCreation.With(when));
        game.WaitFor("randomButton");
        game.Run(0.5);
    }
    AvatarContainer& Shown() { return *game.ui.Get<CustomUiAvatar>("currentAvatar").CharacterContainer(); }
    std::string Worn(Inventory::AvatarChannelType channel) {
        return Shown().GetProtoChannel(channel).clothing_id();
    }
    // As the server has it.
    std::string Kept(Inventory::AvatarChannelType channel) {
        std::string id;
        game.With([&](Player& player) {
            if (const auto* avatar = player.Find<Inventory::AvatarProto>())
                for (const auto& worn : avatar->channels())
                    if (worn.type() == channel) id = worn.clothing_id();
        });
        return id;
    }
    void Choose(const std::string& page, int cell) {
        game.ui.Press(page + "Toggle");
        game.Run(0.5);
        // Cells count from 0 and the index isn't checked, so a test must name one that exists. The
        // button gets a name of its own for the press, which goes by name, and its usual one back
        // afterwards.
        Node& button = *game.ui.Find(page + "Tab/cells")->Children()[size_t(cell)]->Children()[0];
        button.SetName("chosenCell");
        game.ui.Press("chosenCell");
        button.SetName("itemButton");
        game.Run(0.5);
    }
    void Save() {
        // The first press brings up the question and the second answers it.
        game.ui.Press("saveButton");
        game.Run(0.5);
        game.ui.Press("confirmPanel/saveButton");
        game.Run(2);
    }
    bool IsOpen() { return game.ui.Visible("randomButton"); }
    void Refresh() {
        const auto refresh =
            game.game.Scene().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return refresh.Done(); });
    }
    // Has seen everything, the shop included.
    void Prepare(int gold) {
        game.LogIn();
        game.With([&](Player& player) {
            player.Change<Inventory::PlayerStatsProto>().add_completed_tutorial_steps("INTRO_TUTORIAL_V2");
            // Pays away whatever the player has before giving the gold, so the balance is exactly
            // the number asked for. Refresh then brings the change to the client.
            player.Pay(Resource::GOLD, Amount(player.Account.balances(), Resource::GOLD));
            player.Give(Resource::GOLD, gold);
        });
        Refresh();
    }
};

TEST_F(CharacterCreationTest, WhatWasChangedIsKeptOrAskedAbout) {
    game.LogIn();
    Open();
    EXPECT_FALSE(game.ui.CanPress("saveButton"));
    const std::string before = Worn(Inventory::HAIR);
    Choose("Hair", 7);
    // If cell 7 is what the newcomer wears already, choosing it changes nothing, and there would
    // be nothing to save.
    if (Worn(Inventory::HAIR) == before) Choose("Hair", 8);  // newcomers look like anybody
    const std::string chosen = Worn(Inventory::HAIR);
    EXPECT_NE(chosen, before);

    // Another screen opens on top and is left again; the unsaved choice must survive that.
    game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{kSettings});
    game.Run(1);
    game.ui.Back();
    game.Run(1);
    ASSERT_TRUE(IsOpen());
    EXPECT_EQ(Worn(Inventory::HAIR), chosen);

    game.ui.Press("closeButton");
    game.Run(0.5);
    // Cancelling the question about closing leads back to the same unsaved look.
    game.ui.Press("cancelButton");
    game.Run(0.5);
    EXPECT_EQ(Worn(Inventory::HAIR), chosen);
    Save();
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(Kept(Inventory::HAIR), chosen);

    Open();
    EXPECT_EQ(Worn(Inventory::HAIR), chosen);
    game.ui.Press("randomButton");
    game.Run(0.5);
    game.ui.Press("closeButton");
    game.Run(0.5);
    // This answer drops the random look, so the server still has the one saved before.
    game.ui.Press("deleteButton");
    game.Run(0.5);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(Kept(Inventory::HAIR), chosen);
}

TEST_F(CharacterCreationTest, WhatIsForSaleIsTriedOnAndBoughtOnce) {
    // One gold less than the price of 30, so the first attempt to buy has to fail.
    Prepare(29);
    Open();
    const std::string before = Worn(Inventory::UPPER_BODY);
    Choose("Top", 0);
    EXPECT_EQ(Worn(Inventory::UPPER_BODY), "ClothingItem_UpperWings");
    // True if the drag has led away from the page of tops. It is refused as long as the offer
    // stands and works once the offer is closed.
    const auto turnPage = [this] {
        game.ui.Drag("TopTab/scrollRect", {-450, 0});
        game.Run(1);
        return !game.ui.Get<Toggle>("TopToggle").IsOn();
    };
    EXPECT_FALSE(turnPage()) << "the offer is about this page";
    game.ui.Press("purchaseButton");
    game.Run(1);
    EXPECT_TRUE(game.ui.Visible("hint")) << "it costs 30";
    // Another one is tried on in its place: what was worn before comes back all the same.
    game.ui.Press("premiumPanel/closeButton");
    game.Run(0.5);
    EXPECT_EQ(Worn(Inventory::UPPER_BODY), before);
    EXPECT_FALSE(game.ui.CanPress("saveButton"));
    EXPECT_TRUE(turnPage());

    Choose("Hair", 1);
    game.ui.Press("saveButton");
    game.Run(0.5);
    // The wings are put on while the question is open and are not paid for. Confirming must not
    // save them, so the server keeps the earlier top.
    Choose("Top", 0);  // beside the question
    game.ui.Press("confirmPanel/saveButton");
    game.Run(1);
    EXPECT_EQ(Kept(Inventory::UPPER_BODY), before);
    Open();

    // The 29 and this one make 30, which the purchase uses up to the last coin.
    game.With([](Player& player) { player.Give(Resource::GOLD, 1); });
    Refresh();
    Choose("Top", 0);
    game.ui.Press("purchaseButton");
    game.Run(2);
    EXPECT_FALSE(game.ui.Visible("purchaseButton"));
    game.With([](Player& player) { EXPECT_EQ(Amount(player.Account.balances(), Resource::GOLD), 0); });
    Save();
    EXPECT_EQ(Kept(Inventory::UPPER_BODY), "ClothingItem_UpperWings");
}

TEST_F(CharacterCreationTest, ARefusedLookIsNotKept) {
    Prepare(30);
    Open();
    Choose("Top", 0);
    game.ui.Press("purchaseButton");
    game.Run(2);
    // Takes the wings away on the server only, after they were bought. The client still offers to
    // save them; the server refuses, and the screen stays open with the old look kept.
    game.With([](Player& player) {
        player.Remove<Inventory::PurchasedItemsProto>();
        player.Remove<Inventory::ClothingItemProto>("ClothingItem_UpperWings");
    });
    const std::string kept = Kept(Inventory::UPPER_BODY);
    Save();
    EXPECT_TRUE(IsOpen());
    EXPECT_EQ(Kept(Inventory::UPPER_BODY), kept);
}

TEST_F(CharacterCreationTest, ALookIsSavedOnceThereIsANetwork) {
    Prepare(0);
    Open();
    Choose("Hair", 1);
    const std::string kept = Kept(Inventory::HAIR);
    game.outside.plugin.Misbehave(StandIns::Fault::Lost, int(Method::SET_AVATAR), 12);
    Save();
    EXPECT_EQ(Kept(Inventory::HAIR), kept);
    // While the request is under way neither the question nor the look can be changed. The screen
    // closes by itself once the look is stored.
    for (const char* button : {"confirmPanel/saveButton", "confirmPanel/cancelButton", "randomButton"})
        EXPECT_FALSE(game.ui.CanPress(button)) << button;
    game.WaitUntil([&] { return !IsOpen(); });
    EXPECT_NE(Kept(Inventory::HAIR), kept);
}

TEST_F(CharacterCreationTest, NewcomersGoOnWithTheirName) {
    game.LogIn();
    Open(Choosing::FirstTime);
    EXPECT_FALSE(game.ui.Visible("closeButton"));
    // Going back must not close the screen either, or Save would find no button to press.
    game.ui.Back();
    game.Run(0.5);
    Save();
    game.ui.Type("inputField", "Freya");
    // The path tells this button from the others that are called saveButton.
    game.ui.Press("NameSelector/saveButton");
    game.Run(2);
    EXPECT_FALSE(game.ui.Visible("inputField"));
    EXPECT_FALSE(IsOpen());
}

}  // namespace
}  // namespace Orvex
