#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenHistoryManager.h"
#include "economy/Goods.h"
#include "economy/boosts/BoostWidget.h"
#include "economy/cards/CardText.h"
#include "economy/cards/CardView.h"
#include "economy/cards/DeckProgress.h"
#include "economy/cards/DetailViewPanel.h"
#include "economy/cards/DevCardCollection.h"
#include "economy/cards/LockedCardRig.h"
#include "economy/cards/MapScratcherSquare.h"
#include "economy/cards/TreasureMaps.h"
#include "economy/tests/EconomyGame.h"
#include "engine/device/Device.h"
#include "engine/net/Http.h"
#include "engine/paint/Sprite.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/RewardSignals.h"
#include "services/tests/TextMessage.h"
#include "standins/Story.h"

namespace Orvex {
namespace {

using Card::CardProto;
using testing::ElementsAre;

// A single line without a mark stays plain, but one mark or several lines give each line a dot.
// Marks already there, a bullet or a leading sprite, are replaced and not doubled, and blank lines
// vanish. With several lines each one ends in a line break, even the last.
TEST(CardTextTest, EachLineHasALargeDot) {
    for (const auto& [text, shown] : std::map<std::string, std::string>{
             {"Reach further", "Reach further"},
             {" • Reach further ", "<size=50>•</size> Reach further"},
             {"One\n\nTwo", "<size=50>•</size> One\n<size=50>•</size> Two\n"},
             {"<sprite=39> One\n• Two", "<size=50>•</size> One\n<size=50>•</size> Two\n"},
             {" \n ", ""}})
        EXPECT_EQ(WithBullets(text), shown) << text;
}

// The two largest units are shown from an hour up: 3725 seconds are 1 hour, 2 minutes and 5
// seconds, and the seconds are dropped. Below an hour it is minutes and seconds, so 125 gives
// 2:05.
TEST(CardTextTest, TimesAreShort) {
    for (const auto& [seconds, text] : {std::pair(3725, "1:02"), {125, "2:05"}, {59, "0:59"}})
        EXPECT_EQ(BoostTimeText(seconds), text);
}

TEST(LockedCardRigTest, TheFlapTurnsUpAndThenStretches) {
    const LockedCardRig::Paper paper;
    // The flap is 460 high. Pulled by 230 it is half turned, with its shadow at twice that
    // distance; pulled by 500 it is gone, and the 40 left over stretch the inside. The stretch is
    // a share of innerHeight, which is why it is multiplied back below.
    const auto half = paper.FoldAt(230), open = paper.FoldAt(500);
    EXPECT_EQ(half.flapHeight, 230);
    EXPECT_EQ(half.shadowTop, 460);
    EXPECT_EQ(half.innerStretch, 0);
    EXPECT_EQ(open.flapHeight, 0);
    EXPECT_EQ(open.shadowAlpha, 0);
    EXPECT_FLOAT_EQ(open.innerStretch * open.innerHeight, 40);
    EXPECT_EQ(paper.FoldAt(-20).flapHeight, 460);
}

struct DeckTest : testing::Test {
    // A list, because the decks hold pointers to its elements, and these must stay valid while
    // Some adds more.
    std::list<CardProto> all;
    CraftingUtility::Cards Some(std::initializer_list<int> rarities) {
        CraftingUtility::Cards cards;
        for (const int rarity : rarities) {
            all.emplace_back().set_rarity(Rarity::Rarity(rarity));
            cards.push_back(&all.back());
        }
        return cards;
    }
};

TEST_F(DeckTest, HeadingsTellWhatIsStillToBeResearched) {
    // Three common and two uncommon buildings stand before the rare ones; two come up at a time.
    auto rare = ProgressOf(2, Some({1}), Some({0, 0, 0, 1, 1, 2}), {}, false);
    EXPECT_FALSE(rare.isHidden);
    // Five lower buildings less the two that come up at a time leave three. In the next case three
    // lower ones leave one, and further down, two leave none.
    EXPECT_EQ(rare.toResearch, 3);
    EXPECT_FALSE(rare.areAllOfLower);
    rare = ProgressOf(2, Some({1}), Some({0, 1, 1, 2}), {}, false);
    EXPECT_EQ(rare.toResearch, 1);
    EXPECT_TRUE(rare.areAllOfLower);
    EXPECT_TRUE(ProgressOf(2, Some({0}), Some({0, 1, 2}), {}, false).isHidden) << "far away";
    // The same cards as in the line above, but an uncommon one in the third list brings the rare
    // heading into view.
    EXPECT_FALSE(ProgressOf(2, Some({0}), Some({0, 1, 2}), Some({1}), false).isHidden);
    EXPECT_EQ(ProgressOf(1, {}, Some({0, 0, 1}), {}, false).toResearch, 0);
    EXPECT_TRUE(ProgressOf(3, Some({0}), Some({1}), {}, false).isHidden) << "there are none";

    // Who owns a card has yet to research it.
    const auto open = Some({0, 0, 0});
    // The held cards are the very same objects as two of the open ones, so they count once: the
    // total is three, not five. None counts as researched.
    const auto counted = ProgressOf(0, {open[0], open[1]}, open, {}, true);
    EXPECT_EQ(std::pair(counted.researched, counted.total), std::pair(0, 3));
}

struct CardsTest : EconomyGame {
    // One id for each stack, in the order the collection gives them, so a card held twice appears
    // once.
    std::vector<std::string> Ids(DevCardFilter filter, DevCardSort sort = DevCardSort::Rarity,
                                 DevCardSortDirection direction = DevCardSortDirection::UseDefault) {
        std::vector<std::string> ids;
        for (const CardStack& stack : The<DevCardCollection>().Cards(filter, sort, direction))
            ids.push_back(stack.card->id());
        return ids;
    }
};

TEST_F(CardsTest, CardsAreFilteredAndSorted) {
    Have([](StandIns::Player& player) {
        // Asks for the list anew on each turn, as every removal changes it. The player must start
        // without cards, since the checks below name all there are.
        while (!player.All<Inventory::CardItemProto>().empty())
            player.Remove<Inventory::CardItemProto>(player.All<Inventory::CardItemProto>()[0]->uid());
        for (const char* card : {"dice-wool", "dice-grain", "dice-brick", "dice-wool",
                                 Known::Cards.GreaterRange, Known::Cards.Hometown, Known::Cards.TreasureMap})
            player.GiveCard(card);
    });
    // By default the cards go by rarity. The same three cards follow in two other orders, so a
    // sort that is ignored would show.
    EXPECT_THAT(Ids(DevCardFilter::Minigames), ElementsAre("dice-brick", "dice-wool", "dice-grain"));
    EXPECT_THAT(Ids(DevCardFilter::Minigames, DevCardSort::Best, DevCardSortDirection::Asc),
                ElementsAre("dice-grain", "dice-brick", "dice-wool"));
    EXPECT_THAT(Ids(DevCardFilter::Minigames, DevCardSort::Alphabet),
                ElementsAre("dice-brick", "dice-grain", "dice-wool"));
    // Only the selection matters here, not the order.
    EXPECT_THAT(Ids(DevCardFilter::Special),
                testing::UnorderedElementsAre(Known::Cards.GreaterRange, Known::Cards.TreasureMap));
    EXPECT_THAT(Ids(DevCardFilter::PersonalSettlement), ElementsAre(Known::Cards.Hometown));
    EXPECT_THAT(Ids(DevCardFilter::Unidentified), ElementsAre());
    // The second stack in the default order is the wool, which was given twice.
    EXPECT_EQ(The<DevCardCollection>().Cards(DevCardFilter::Minigames)[1].held, 2);

    const auto& windmill = *The<CardApi>().GetCardProtoById("windmill-card");
    const auto isOut = [&](const BuildingRestriction& restriction) {
        return The<DevCardCollection>().HasRestriction(windmill, restriction);
    };
    // True means that the card is ruled out. With 9 the windmill passes and with -1 it doesn't;
    // naming its building rules it out even with 9.
    EXPECT_FALSE(isOut({9}));
    EXPECT_TRUE(isOut({-1}));
    EXPECT_TRUE(isOut({9, {"windmill"}}));
}

TEST_F(CardsTest, CardsAreUsedByWhoeverListens) {
    std::string played;
    // The view doesn't play the card itself but fires a signal for whoever handles it, so the test
    // listens in that place.
    The<DevCardCollection>().On<DevCardTappedSignal<CardUse::Play>>(
        [&](const DevCardTappedSignal<CardUse::Play>& signal) { played = signal.TappedCardProto.id(); });
    Open("DevCardDetailView", "dice-ore");
    Tap("actionButton");
    EXPECT_EQ(played, "dice-ore");
    // Once the signal is out, the view closes by itself.
    EXPECT_FALSE(game.ui.Visible("actionButton"));
}

TEST_F(CardsTest, TheGuideTradesFromTheBag) {
    Open("DevCardInventory", "goods");
    int trades = 0;
    The<DevCardCollection>().On<WendraTradeSignal>([&] { ++trades; });
    Tap("tradeButton");
    EXPECT_EQ(trades, 1);
}

TEST_F(CardsTest, ATapOnACardTellsAllAboutIt) {
    Open("DevCardDetailView", "dice-ore");
    const auto* middle = game.game.loop.FindAll<Showcase>().at(0)->Middle();
    // A tap on the middle card opens the details above the view. The dice text is found only
    // there, so its absence after the confirm button shows that the panel has closed.
    middle->frame->Click();
    game.Run(1);
    EXPECT_EQ(game.ui.Read("diceText"), "You get 3 dice.");
    EXPECT_FALSE(game.ui.Visible("tips"));
    Tap("confirmButton");
    EXPECT_FALSE(game.ui.Visible("diceText"));

    // The same panel serves boosts, buildings and other cards, and each kind must bring up its own
    // parts and leave out the rest.
    Open("DetailViewPanel", "double-xp");
    EXPECT_EQ(game.ui.Read("duration"), "Lasts 1 hour");
    Tap("confirmButton");
    Open("DetailViewPanel", "windmill");  // the building
    EXPECT_TRUE(game.ui.Visible("effects"));
    EXPECT_TRUE(game.ui.Visible("cost"));
    EXPECT_EQ(game.ui.Read("upperTitle"), "Uncommon");
    Tap("confirmButton");
    Open("DetailViewPanel", Known::Cards.SoloSettlement);
    EXPECT_TRUE(game.ui.Visible("tips"));
    EXPECT_FALSE(game.ui.Visible("cost"));
}

TEST_F(CardsTest, NamesAndTimesAreToldInWords) {
    const auto& texts = The<PlatformAPI::LocalizationManager>();
    // Halves go to the even number: 5400 seconds are 1.5 hours and 9000 are 2.5, and both are told
    // as 2 hours. Below an hour, minutes are used, so 2700 gives 45.
    const std::pair<int, const char*> times[] = {
        {2700, "Lasts 45 minutes"}, {3600, "Lasts 1 hour"}, {5400, "Lasts 2 hours"}, {9000, "Lasts 2 hours"}};
    for (const auto& [seconds, text] : times) EXPECT_EQ(DetailViewPanel::DurationText(seconds, texts), text);
    using Lines = std::pair<std::string, std::string>;
    // Only the last word goes to the second line. A single word goes there too and leaves the
    // first line empty.
    EXPECT_EQ(DetailViewPanel::TwoLines("My own town"), Lines("My own", "town"));
    EXPECT_EQ(DetailViewPanel::TwoLines("Garden"), Lines("", "Garden"));
}

TEST_F(CardsTest, BoostsRunOnceAtATime) {
    Have([](StandIns::Player& player) { player.GiveCard("double-xp"); });
    const int held = CountHeld("double-xp");
    Open("BoostScreenUI");
    Open("DevCardDetailView", "double-xp");
    // The last showcase is the one of the view just opened.
    game.game.loop.FindAll<Showcase>().back()->Middle()->frame->Click();
    game.Run(1);
    Tap("confirmButton", 0.4);
    // The confirm button of the details may lie over the action button, so the latter stays dead
    // for a moment and a double tap can't spend the card. After another second it works.
    EXPECT_FALSE(game.ui.CanPress("actionButton")) << "by a finger that taps twice in one place";
    game.Run(1);
    Tap("actionButton", 3);
    EXPECT_EQ(CountHeld("double-xp"), held - 1);
    // The first use took one card. Although others may be left, the same boost can't be started
    // again while it runs.
    EXPECT_EQ(game.ui.Read("notice"), "This card is already active.");
    EXPECT_FALSE(game.ui.CanPress("actionButton"));
    // A little more than the 3600 seconds that this boost lasts.
    game.Run(3700);
    Have([](StandIns::Player&) {});
    EXPECT_TRUE(game.ui.CanPress("actionButton")) << "it has run out";
}

TEST_F(CardsTest, PlacesHaveBoostsOfTheirOwn) {
    PlaceEntity center, settlement;
    Have([&](StandIns::Player& player) {
        for (const char* card : {Known::Cards.PlentifulHarvest, Known::Cards.DiceCooldown})
            player.GiveCard(card);
        for (const auto& [id, entry] : player.World.State().map_objects()) {
            const auto& place = entry.object().static_object();
            // Sorts each place into one of the two kinds, or null for any other. Only the first of
            // each kind is kept, as a filled pointer is not overwritten.
            PlaceEntity* wanted = place.has_resource_center_info() ? &center
                                  : place.has_settlement_info()    ? &settlement
                                                                   : nullptr;
            if (wanted && !*wanted) *wanted = std::make_shared<Rpc::Entity>(entry.object());
        }
    });
    // Stops here if the world lacks one of the places, as the loop below would otherwise open a
    // screen for none.
    ASSERT_TRUE(center && settlement);
    for (const auto& [place, card] : {std::pair(center, Known::Cards.PlentifulHarvest),
                                      std::pair(settlement, Known::Cards.DiceCooldown)}) {
        const int held = CountHeld(card);
        Open(kBoosts.With({.place = place}));
        // The card is used up at the place itself, and the view then closes, so the button must be
        // gone.
        Tap("actionButton", 4);
        EXPECT_EQ(CountHeld(card), held - 1) << card;
        EXPECT_FALSE(game.ui.Visible("actionButton")) << "back at the place";
    }
}

TEST_F(CardsTest, PagesFollowTheFinger) {
    Open("DevCardInventory");
    game.Run(1);
    const Node& page = game.ui.Get<ScrollView>("scroll").Host();
    const float home = page.Position().x;
    // The order counts, because the last drag leaves the other page open. On the first page a drag
    // to the right leads nowhere, 20 to the left is too short to turn it, and 400 turns to the
    // games. Each time the page has to settle back where it began.
    for (const auto& [way, isOn] : {std::pair(200, false), {-20, false}, {-400, true}}) {
        game.ui.Drag("scroll", {way, 0});
        game.Run(1);
        EXPECT_EQ(game.ui.Get<Toggle>("gamesToggle").IsOn(), isOn) << way;
        EXPECT_NEAR(page.Position().x, home, 1) << way;
    }
}

TEST_F(CardsTest, TreasureMapsLeadToTheirPlace) {
    Have([](StandIns::Player& player) { player.GiveCard(Known::Cards.TreasureMap); });
    Open("DevCardDetailView", Known::Cards.TreasureMap);
    EXPECT_EQ(game.ui.Read("actionButton"), "Open");
    Tap("actionButton", 3);
    // Opening the map doesn't give directions yet: the view changes to the pieces and what they
    // cost.
    EXPECT_FALSE(game.ui.Visible("actionButton")) << "its pieces are to be uncovered first";
    EXPECT_TRUE(game.ui.Visible("cost"));
    Have([](StandIns::Player& player) {
        for (const auto* map : player.All<Inventory::TreasureMapProto>()) {
            // Uncovers all nine pieces in the player's data. The flags and the count are separate
            // fields and have to agree.
            auto& whole = player.Change<Inventory::TreasureMapProto>(map->poi_id());
            for (int piece = 0; piece < 9; ++piece) (*whole.mutable_indices())[piece] = true;
            whole.set_pieces_revealed(9);
        }
    });
    // Gives the open view time to notice the change; it must switch to directions without being
    // opened again.
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("cost"));
    EXPECT_EQ(game.ui.Read("actionButton"), "Get directions");
    Tap("actionButton");
    const auto& opened = The<Engine::Device>().openedUrls;
    ASSERT_EQ(opened.size(), 1);
    game.With([&](StandIns::Player& player) {
        const auto maps = player.All<Inventory::TreasureMapProto>();
        ASSERT_EQ(maps.size(), 1);
        // The address has to contain the place's latitude. Only its first six characters are
        // compared, so 12.345678 is looked for as 12.345, which leaves room for rounding in the
        // address.
        EXPECT_THAT(opened[0], testing::HasSubstr(std::to_string(maps[0]->lat_degrees()).substr(0, 6)));
    });
}

TEST_F(CardsTest, APieceOfATreasureMapIsResearchedByHoldingIt) {
    Have([](StandIns::Player& player) {
        player.GiveCard(Known::Cards.TreasureMap);
        player.Give(Resource::RESEARCH_POINT, 100);
    });
    auto& answer = game.game.device.Get<Http>().standIn;
    const auto photos = std::make_shared<int>();
    answer = [photos, others = answer](const HttpRequest& request) {
        *photos += request.url.ends_with(".jpg");
        return others(request);
    };
    Open("DevCardDetailView", Known::Cards.TreasureMap);
    Tap("actionButton", 3);
    const auto covered = [&] {
        int count = 0;
        for (const auto* piece : game.game.loop.FindAll<MapScratcherSquare>())
            count += piece->FindSlot("cover") && piece->Host().Find("cover")->ActiveInHierarchy();
        return count;
    };
    // Kept for comparison at the end, since letting go of a piece could otherwise pass for a tap
    // that opens or closes a screen.
    const auto screens = The<ScreenHistoryManager>().ScreenHistory();
    ASSERT_EQ(covered(), 9);
    const auto research = Balances().research();
    // One second is too short to uncover a piece. The holds of 1.6 and 4 seconds below uncover one
    // each, so 7 of 9 remain; a longer hold doesn't take a second piece with it.
    game.ui.LongPress("cover", 1);
    game.Run(1);
    EXPECT_EQ(covered(), 9) << "let go too early";
    for (const double seconds : {1.6, 4.0}) game.ui.LongPress("cover", seconds), game.Run(1);
    EXPECT_EQ(covered(), 7);
    EXPECT_LT(Balances().research(), research);
    EXPECT_EQ(The<ScreenHistoryManager>().ScreenHistory(), screens) << "letting go is no tap";
    EXPECT_EQ(*photos, 1) << "of the place, below the pieces";
}

// Where there is most to tell.
TEST_F(CardsTest, WhatIsMissingStandsAboveTheButtons) {
    Have([](StandIns::Player& player) {
        // Takes all the wool and brick the player has, so that two lacking goods make the price
        // area as tall as it gets here.
        player.Pay(Resource::WOOL, player.Account.balances().wool());
        player.Pay(Resource::BRICK, player.Account.balances().brick());
    });
    Open("CraftCardView", "library-card");
    const auto area = [&](const char* part) { return game.ui.Find(part)->AsRect()->WorldArea(); };
    EXPECT_TRUE(game.ui.Visible("getButton"));
    // Upward is positive, so the lower edge of the price must not lie below the upper edge of the
    // button.
    EXPECT_GE(area("price").Min().y, area("actionButton").Max().y);
}

TEST_F(CardsTest, WhoComesFromABuildingIsToldHowManyItLacks) {
    Open(kCraftCards.With({.CardId = "school-card", .needed = 40}));
    EXPECT_THAT(game.ui.Dump(), testing::HasSubstr(" more needed"));
    game.ui.Press("backButton");
    game.Run(1);
    // Opened again without a needed amount, the same card must not repeat what the building asked
    // for the first time.
    Open("CraftCardView", "school-card");
    EXPECT_THAT(game.ui.Dump(), testing::Not(testing::HasSubstr(" more needed")));
}

TEST(FirstCardsTest, ABuildingCanBeLookedAtBeforeThereIsCrafting) {
    // Uses a game of its own instead of the fixture's, because the story must stand at an early
    // step. The screen is therefore opened by firing the signal directly.
    StandIns::PlayedGame game;
    StandIns::TellStory(game, 2);
    game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"DevCardInventory"});
    game.Run(2);
    game.ui.Press("item/frame");
    game.Run(2);
    const auto showcases = game.game.loop.FindAll<Showcase>();
    ASSERT_EQ(showcases.size(), 1);
    // The card is there to be looked at, but without a button, as there is nothing to do with it
    // yet.
    EXPECT_TRUE(showcases[0]->Middle());
    EXPECT_FALSE(game.ui.Visible("actionButton"));
}

TEST_F(CardsTest, CardsSpeakThePlayersLanguage) {
    The<PlatformAPI::LocalizationManager>().SetLanguage("German");
    game.Run(1);
    Open("CraftCardView", "school-card");
    EXPECT_EQ(game.ui.Read("title"), "Schule");
    for (const Good& good : AllGoods())
        EXPECT_NE(The<PlatformAPI::LocalizationManager>().Text(good.lack), good.lack);
}

TEST_F(CardsTest, PicturesAndTitlesFollowTheGame) {
    const auto& buildings = The<BuildingMappings>();
    std::set<std::string> pictures;
    for (int rarity = 0; rarity < 5; ++rarity) {
        CardProto dice;
        dice.set_type(Card::MINIGAME_CARD);
        dice.set_rarity(Rarity::Rarity(rarity));
        pictures.insert(LookOf(dice, buildings).picture);
    }
    const CardProto& settlement = *The<CardApi>().GetCardProtoById(Known::Cards.SoloSettlement);
    for (const auto faction : {Faction::RED, Faction::BLUE, Faction::YELLOW})
        pictures.insert(PictureOf(settlement, buildings, {}, faction));
    // Five rarities of dice and three factions of the settlement make eight. The set drops
    // repeats, so this number also proves that no two share a picture.
    EXPECT_EQ(pictures.size(), 8);
    for (const std::string& picture : pictures) EXPECT_TRUE(Engine::FindSprite(picture)) << picture;

    auto& view = The<Node>().Create<CardView>();
    const auto title = [&] {
        // Shows the card anew at each call, because the title depends on whether the player has a
        // settlement at that moment.
        view.Show(*The<CardApi>().GetCardProtoById(Known::Cards.Hometown));
        return view.Host().Find("title")->Get<Label>()->Text();
    };
    EXPECT_EQ(title(), "Hometown");
    Have([](StandIns::Player& player) { player.Change<Rpc::PersonalSettlementProto>().set_id("home"); });
    EXPECT_EQ(title(), "Move your settlement");
}

TEST_F(CardsTest, UnrevealedCardsAreRevealed) {
    Have([](StandIns::Player& player) {
        player.GiveCard("dice-grain");
        // Given as not yet revealed, unlike the card above.
        player.GiveCard("dice-lumber", false);
    });
    Open("DevCardDetailView", "dice-lumber");
    EXPECT_EQ(game.ui.Read("title"), "Unidentified") << "not the first of all games";
    game.ui.Press("backButton");
    game.Run(1);
    std::string uid;
    game.With([&](StandIns::Player& player) {
        for (const auto* card : player.All<Inventory::CardItemProto>())
            if (!card->revealed()) uid = card->uid();
    });
    // This time opened by its own uid and not by the kind of card, so that exactly this one is
    // meant. The same uid is looked up after the reveal, which must change the card and not swap
    // it for another.
    Open("DevCardDetailView", uid.c_str());
    EXPECT_EQ(game.ui.Read("title"), "Unidentified");
    Tap("actionButton", 3);
    bool isRevealed = false;
    game.With([&](StandIns::Player& player) {
        isRevealed = player.Find<Inventory::CardItemProto>(uid)->revealed();
    });
    EXPECT_TRUE(isRevealed);
}

TEST_F(CardsTest, LostRewardsThatFitAreShown) {
    Have([](StandIns::Player& player) {
        // Leaves room for exactly one more resource while 300 grain wait. Some can be collected
        // and the rest can't, so lost rewards must still exist at the end.
        player.Change<Inventory::PlayerStatsProto>().mutable_limits()->set_resource_limit(
            TotalResourceCards(player.Account.balances()) + 1);
        player.Change<Inventory::ForfeitingRewardsProto>().mutable_currencies()->set_grain(300);
    });
    struct Listener : Service {
        int grain = 0;
        // The view tells what was collected only by a signal, so this service adds up the grain.
        // It has to exist before the screen opens.
        void OnCreate() override {
            On<RewardsCollectedSignal>(
                [this](const auto& signal) { grain += signal.Rewards.currencies().grain(); });
        }
    };
    const Own<Listener> listener = game.game.Scene().Make<Listener>();
    Open("LostRewards");
    Tap("inventoryButton", 2);
    Tap("backButton", 4);
    EXPECT_GT(listener->grain, 0);
    EXPECT_TRUE(The<InventoryManager>().LostRewardsExists());
    EXPECT_FALSE(game.ui.Visible("ServerErrorUi"));
}

TEST_F(CardsTest, LostRewardsAreCollectedOnceThereIsRoom) {
    Have([](StandIns::Player& player) {
        // The player holds one dice card more than the limit allows, but the lost grain is a
        // resource and has a limit of its own. Too many dice must not keep it from being
        // collected.
        player.Change<Inventory::PlayerStatsProto>().mutable_limits()->set_minigame_card_limit(0);
        player.GiveCard("dice-lumber");
        player.Change<Inventory::ForfeitingRewardsProto>().mutable_currencies()->set_grain(300);
    });
    Open("LostRewards");
    EXPECT_THAT(game.ui.Read("worth"), testing::HasSubstr("You will receive"));
    Tap("salvageButton", 4);
    // Nothing is left to collect, so the button is gone.
    EXPECT_FALSE(game.ui.Visible("salvageButton"));
}

}  // namespace
}  // namespace Orvex
