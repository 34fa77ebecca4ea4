/*
 * Plays the treasure hunt through the user interface against a simulated phone and server, from
 * the sign on the map to the gold, both with and without augmented reality. The fixture gives the
 * player a treasure map, walks until the place is in range and waits for its sign, so each test
 * starts beside it. Results are read mainly from the gold balance and from whether the map is
 * still held.
 */
#include "app/screens/ScreenHistoryManager.h"
#include "ar/ArStage.h"
#include "ar/hunt/TreasurePlane.h"
#include "economy/Showcase.h"
#include "economy/cards/TreasureMaps.h"
#include "engine/ui/Gestures.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/RpcSignals.h"
#include "settlement/tests/PlayedSettlement.h"
#include "sightframe/kit/ARSession.h"
#include "standins/server/Neighbourhood.h"
#include "standins/server/Player.h"
#include "world/objects/MapObjects.h"

namespace Orvex::StandIns {
namespace {

using Inventory::CardItemProto;

class TreasureTest : public PlayedSettlement {
protected:
    TreasureTest() {
        game.With([&](Player& player) { _place = GiveTreasure(player); });
        Refresh();
        auto& places = *game.game.loop.FindAll<MapObjects>().at(0);
        // The sign leads to a hunt only when the place is in range, so the player walks there and
        // then stands still.
        game.outside.plugin.Walk(1.5, 3);
        game.WaitUntil([&] {
            const IPoiEnterable* town = places.FindEnterable(_place);
            return town && town->InRange();
        });
        game.outside.plugin.Walk(0, 0);
        game.WaitUntil([&] { return game.ui.Find("Treasure"); });
        game.Run(1);
    }
    // Points the phone down before the hunt starts, so that there is ground to find, and returns
    // as soon as a session runs.
    void Hunt() {
        game.outside.arPhone.hold.down = 40;  // at the ground
        game.ui.Tap("Treasure");
        game.WaitFor("okButton");
        game.ui.Press("okButton");
        game.WaitUntil([&] { return Hub().Current(); });
    }
    Sightframe::ARSession& Hub() { return game.game.Scene().Get<Sightframe::ARSession>(); }
    std::string Screen() { return game.game.Scene().Get<ScreenHistoryManager>().CurrentScreenId(); }
    int Gold() { return game.game.Scene().Get<PlayerInventoryUpdate>().Balances().gold(); }
    // Asks the server's record of the player, which tells whether the map was used even if the
    // client never got an answer.
    bool HasMap() {
        bool hasMap = false;
        game.With([&](Player& player) { hasMap = player.Find<Inventory::TreasureMapProto>(_place); });
        return hasMap;
    }

    std::string _place;
};

TEST_F(TreasureTest, AnXLeadsToGold) {
    const int before = Gold();
    Hunt();
    game.WaitUntil([&] { return !game.game.loop.FindAll<TreasurePlane>().empty(); });
    game.Run(0.5);
    // The plane's origin lies on the detected ground, so this tap passes the hunt's ground test
    // and digs up the chest.
    game.ui.Tap(game.game.loop.FindAll<TreasurePlane>()[0]->Host());
    game.WaitFor("timer");
    game.Run(4);
    // The count on screen ends the tapping, not the number of taps, since a tap may miss or hit
    // another gem.
    for (PressGesture* thing : game.game.loop.FindAll<PressGesture>())
        if (thing->Host().Name() == "Gem" && game.ui.Read("gemCount") != "3/100") try {
                game.ui.Tap(thing->Host());  // or a nearer one
                game.Step();
            } catch (const std::exception&) {  // behind the player
            }
    ASSERT_EQ(game.ui.Read("gemCount"), "3/100");
    game.WaitFor("exitButton");
    EXPECT_EQ(game.ui.Read("foundGems"), "+3");
    // The phone moves aside after the chest has opened, to see that the chest keeps turning
    // towards it.
    game.outside.arPhone.MoveTo({{2, 1.45f, 2}, -90, 30}, 0);
    game.Run(0.2);
    const Node& chest = *game.game.loop.FindAll<TreasurePlane>()[0]->Host().Find("Chest");
    const glm::vec3 way = game.game.loop.FindAll<ArStage>()[0]->Head().Position() - chest.Position();
    // The height is dropped because the chest turns only sideways. A product above 0.99 means that
    // it faces the player to within about 8 degrees.
    EXPECT_GT(glm::dot(chest.Forward(), glm::normalize(way * glm::vec3(1, 0, 1))), 0.99f);

    // The first attempt is refused: map and gold must stay as they were, and the dialog must allow
    // another.
    game.outside.server.refused = {int(Method::REDEEM_TREASURE_MAP)};
    game.Run(1);
    game.ui.Press("exitButton");
    game.WaitFor("problem");
    game.ui.Press("ServerErrorUi/okButton");
    EXPECT_TRUE(HasMap());
    EXPECT_EQ(Gold(), before);
    game.outside.server.refused.clear();
    // The exit button is off while a request runs, so the test waits until it can be pressed
    // again.
    game.WaitUntil([&] { return game.ui.CanPress("TreasureResults/exitButton"); });
    game.ui.Press("TreasureResults/exitButton");
    game.WaitUntil([&] { return Screen() == "WorldView"; });
    game.WaitUntil([&] { return !game.ui.Find("Treasure"); });
    // The redeem call carries no number of gems, so the gain is the treasure's 15 gold although
    // three gems were touched.
    EXPECT_EQ(Gold(), before + 15);
    EXPECT_FALSE(HasMap());
}

TEST_F(TreasureTest, WhoLeavesKeepsTheMap) {
    Hunt();
    game.ui.Back();
    game.WaitUntil([&] { return Screen() == "WorldView"; });
    game.Run(2);
    EXPECT_FALSE(Hub().Current());
    EXPECT_TRUE(HasMap());
    // Starting once more shows that the sign still stands and that the first session left nothing
    // in the way.
    Hunt();
}

TEST_F(TreasureTest, AChestThatDidNotOpenSaysSoAndIsEmptyAlsoWithoutAnAnswer) {
    // On a phone without support the chest in the settlement is the way to the treasure, so both
    // faults below are met there.
    game.outside.arPhone.software = Sightframe::ARSoftwareSupport::NotSupported;
    const int before = Gold();
    const auto& places = *game.game.loop.FindAll<MapObjects>().at(0);
    game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(kCommunityView.With(places.GetMapEntity(_place)));
    game.WaitUntil([&] { return game.ui.Find("TreasureChest"); });
    game.Run(3);
    // A lost request never takes effect: the player is told, and the map is still there
    // afterwards.
    game.outside.plugin.Misbehave(Fault::Lost, int32_t(Method::REDEEM_TREASURE_MAP), 11);
    game.ui.Tap("TreasureChest");
    game.WaitFor("ServerErrorUi/okButton");
    game.ui.Press("ServerErrorUi/okButton");
    // Gives the lid time to close, because the chest ignores taps while its opening task runs.
    game.Run(2);
    EXPECT_TRUE(HasMap());
    // This time the server redeems the map and only its answer goes missing. The chest must then
    // vanish and the gold arrive, with no error shown.
    game.outside.plugin.Misbehave(Fault::Unanswered, int32_t(Method::REDEEM_TREASURE_MAP), 11);
    game.ui.Tap("TreasureChest");
    game.WaitUntil([&] { return !game.ui.Find("TreasureChest"); });
    EXPECT_EQ(Gold(), before + 15);
    EXPECT_FALSE(game.ui.Visible("okButton"));
}

TEST_F(TreasureTest, WithoutACameraTheChestStandsInTheSettlement) {
    game.outside.arPhone.software = Sightframe::ARSoftwareSupport::NotSupported;
    // The sign is there on such a phone too, but the tap ends at CanBeHunted, before any warning
    // or change of screen.
    game.ui.Tap("Treasure");
    game.Run(2);
    EXPECT_EQ(Screen(), "WorldView");
    EXPECT_FALSE(game.ui.Visible("okButton"));
    Exhibit exhibit;
    // Finds the card that belongs to this place and checks that it explains why the hunt can't be
    // played.
    for (const auto& card : game.game.Scene().Get<PlayerInventoryUpdate>().Held().All<CardItemProto>())
        if (card.treasure_map_id() == _place) game.game.Scene().Get<TreasureMaps>().Tell(exhibit, card);
    EXPECT_TRUE(exhibit.notice.starts_with("Your phone can't show")) << exhibit.notice;

    const int before = Gold();
    const auto& places = *game.game.loop.FindAll<MapObjects>().at(0);
    game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(kCommunityView.With(places.GetMapEntity(_place)));
    game.WaitUntil([&] { return game.ui.Find("TreasureChest"); });
    game.Run(3);
    game.ui.Tap("TreasureChest");
    // The factory takes the chest away only after its opening has finished, so its absence also
    // marks the end of the harvest sequence.
    game.WaitUntil([&] { return !game.ui.Find("TreasureChest"); }, 8);
    EXPECT_EQ(Gold(), before + 15);
    EXPECT_FALSE(HasMap());
}

}  // namespace
}  // namespace Orvex::StandIns
