/*
 * Checks the part of the tutorial that runs without a server. The first test puts the ordinary
 * services on top of PreparedAnswers, which replies in the server's place; the second starts the
 * whole offline world and walks, taps and reads the inventory in it; the third looks at the
 * generated town as plain data. The services are the same classes as online, so what differs is
 * where their answers come from.
 */
#include <gmock/gmock.h>

#include "maps/MapTiles.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/CurrencyApi.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/player/PlayerProfileManager.h"
#include "standins/PlayedGame.h"
#include "tutorial/offline/IntroTutorialSettlementGenerator.h"
#include "tutorial/offline/OfflineWorld.h"
#include "tutorial/offline/PreparedAnswers.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/objects/PoiDepletedTimer.h"

namespace Orvex {
namespace {

TEST(OfflineTest, ServicesGetPreparedAnswersAndRefusals) {
    StandIns::PlayedGame game;
    game.LogIn();
    // A scope below that of the running scene. What is registered here comes first, so this
    // PlayerApi is another object than the scene's, and the scene's player keeps their own name.
    Container offline(game.game.loop, &game.game.Scene());
    offline.Single<PreparedAnswers, IActionAnswers>();
    offline.Single<OrvexRpcManager>();
    offline.Single<PlayerApi, IPlayerApi>();
    offline.Single<CardApi>();
    offline.Single<CurrencyApi>();
    offline.Single<InventoryApi>();
    offline.Single<PlayerInventoryUpdate>();
    offline.Single<InventoryManager, IInventoryManager>();
    offline.Single<PlayerProfileManager, IPlayerProfileManager>();
    offline.Single<PoiDepletedTimer, IPoiDepletedTimer>();

    auto& player = offline.Get<PlayerApi>();
    // Success is asked for without running the game in between, so a prepared answer has to be
    // there when the call returns.
    EXPECT_TRUE(player.ChangeNickname("Freya").Success());
    EXPECT_TRUE(player.GetPlayer().Success());
    EXPECT_EQ(player.Player().nickname(), "Freya");
    EXPECT_EQ(player.PlayerFaction(), Faction::RED);
    // A refusal is an answer too: the call is over at once, without success, and the faction stays
    // as it was.
    const auto refused = player.ChangeFaction(Faction::BLUE);
    EXPECT_FALSE(refused.InProgress());
    EXPECT_FALSE(refused.Success());
    EXPECT_EQ(player.PlayerFaction(), Faction::RED);
    auto& cards = offline.Get<CardApi>();
    cards.GetAllCards();
    ASSERT_EQ(cards.CardList().size(), 1);
    EXPECT_EQ(cards.CardList()[0].id(), "OreDiceToss");
    EXPECT_NE(game.game.Scene().Get<PlayerApi>().Player().nickname(), "Freya") << "the server wasn't asked";

    // Somebody who has nothing, may do nothing, and can harvest everywhere.
    EXPECT_TRUE(offline.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection().Take());
    EXPECT_TRUE(offline.Get<PlayerInventoryUpdate>().Held().All<Inventory::CardItemProto>().empty());
    EXPECT_FALSE(offline.Get<InventoryManager>().LostRewardsExists());
    for (const Gate gate :
         {Gate::People, Gate::Chat, Gate::Inbox, Gate::Shop, Gate::DailyDice, Gate::Hometown, Gate::Roads})
        EXPECT_FALSE(offline.Get<PlayerProfileManager>().IsOpen(gate)) << int(gate);
    EXPECT_TRUE(offline.Get<PoiDepletedTimer>().IsHarvestable(PoiType::ResourceCenter, "anywhere"));
}

TEST(OfflineTest, TheWorldIsThereWithoutAServer) {
    StandIns::PlayedGame game;
    game.game.scenes.AddScene("OfflineWorld");  // while the game still starts
    game.WaitFor("backpackButton");
    game.Run(5);
    // The offline world takes the place of the usual start, so neither the main scene nor the
    // login may turn up beside it.
    EXPECT_FALSE(game.game.scenes.Find("Main"));
    EXPECT_FALSE(game.ui.Visible("Login"));
    EXPECT_FALSE(game.game.loop.FindAll<Corvane::Platform::Maps::MapTiles>().at(0)->Shown().empty());
    const auto& player = game.game.loop.FindAll<PlayerAvatarMovementController>().at(0)->Host();
    // A copy, while player is a reference to the moving object; a reference to the position could
    // follow the walk and make the distance zero.
    const glm::vec3 before = player.Position();
    game.outside.plugin.Walk(2, 0);
    game.Run(5);
    EXPECT_GT(glm::distance(player.Position(), before), 5);
    game.ui.Tap(OfflineWorldAnswers::kTown);
    game.WaitFor("harvestDiceButton");

    // The services come from the active scene's scope, because the offline world brings its own.
    Container& scene = game.game.scenes.Active()->Scope();
    const auto& held = scene.Get<PlayerInventoryUpdate>();
    EXPECT_EQ(held.Balances().ore(), 100);
    EXPECT_EQ(held.Balances().grain(), 0);
    EXPECT_EQ(held.Held().All<Inventory::CardItemProto>().size(), 2u);
    EXPECT_FALSE(scene.Get<PlayerApi>().ChangeFaction(Faction::BLUE).Success());
}

TEST(OfflineTest, TownsHaveSixTilesForEachFaction) {
    using namespace IntroTutorialSettlementGenerator;
    const auto entity = GetSettlement(3);
    const Rpc::SettlementProto& town = entity.settlement_info();
    EXPECT_EQ(town.town_hall().level(), 3);
    EXPECT_EQ(town.tiles_size(), 18);
    std::map<int, int> tiles, first;
    for (const auto& entry : town.tiles()) {
        const Rpc::HexTileProto& tile = entry.value();
        // The map sorts by faction number, so the expected pairs come in the order 1, 2, 3. A tile
        // without a faction would add a pair for another number and fail the comparison: 3 times 6
        // makes up the 18 tiles.
        ++tiles[tile.faction()];
        // The comparison adds 1 or 0, which leaves the number of starting tiles for each faction,
        // two of its six.
        first[tile.faction()] += tile.earn_method() == Rpc::STARTING_RESOURCE;
        EXPECT_THAT(tile.chit_value(), testing::AllOf(testing::Ge(2), testing::Le(11)));
        EXPECT_TRUE(ParseHex<HexFaceIndex>(entry.key())) << entry.key();
    }
    EXPECT_THAT(tiles, testing::ElementsAre(std::pair(1, 6), std::pair(2, 6), std::pair(3, 6)));
    EXPECT_THAT(first, testing::ElementsAre(std::pair(1, 2), std::pair(2, 2), std::pair(3, 2)));
    // The tile in the middle belongs to nobody.
    EXPECT_EQ(DetermineFaction({0, 0, 0}, 2), Faction::UNSET_FACTION);

    const HexVertIndex places[] = {{0, 1, -1, HexVertSide::L}, {0, 1, -1, HexVertSide::R}};
    BuildingMappings buildings;
    // Naming a key is enough to create its entry with default values.
    for (const char* id : {"house", "mill", "fa6a8b59", "school"}) buildings[id];
    const auto plots = GenerateBuildingPlots(buildings, places);
    EXPECT_EQ(plots.at("[0,1,-1,R]").building_id(), "school");
    // Four buildings get by with the two places; the fifth needs one more than there is, and that
    // must end in an exception instead of a town that lacks a building.
    buildings["market"];
    EXPECT_THROW(GenerateBuildingPlots(buildings, places), std::out_of_range);
}

}  // namespace
}  // namespace Orvex
