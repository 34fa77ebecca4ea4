/*
 * Checks how cards leave a resource pile: how many fly, how many stay, and when. The fixture
 * builds a pile that follows ore, and the tests set its size by hand, run the clock and count
 * pictures in flight and cards left.
 */
#include "settlement/grow/DealStack.h"

#include "economy/Goods.h"
#include "economy/widgets/ResourceCardUi.h"
#include "protocol/inventory/Resource.pb.h"
#include "settlement/tests/PlayedSettlement.h"

namespace Orvex::StandIns {
namespace {

class DealStackTest : public PlayedSettlement {
protected:
    DealStackTest() { cards.Follow(*GoodOf(Resource::ORE)); }
    // Zero means that just the pile's own pictures are there. Three cards in flight make seven
    // pictures, less four. The type is unsigned, so with fewer than four the result would wrap
    // round.
    size_t CountFlying() const {
        return pile.Find("mainCard")->Parent()->GetAllInChildren<Picture>(true).size() - kOwn;
    }
    static constexpr size_t kOwn = 4;  // three cards and the sign of none

    // Members are set up in this order, and the two below are added to this node, so it has to
    // come first.
    Node& pile = game.game.Scene().Get<Node>().AddChild("pile");
    ResourceCardUi& cards = pile.Add<ResourceCardUi>();
    DealStack& stack = pile.Add<DealStack>();
};

TEST_F(DealStackTest, DealsAsManyCardsAsThePileHas) {
    struct Case {
        int held, dealt;
        size_t flying;
        int left;
    };
    // With two held and five asked for, three fly, so the number in flight isn't simply the
    // smaller of the two.
    for (const Case& c : {Case{2, 5, 3, 0}, Case{6, 2, 2, 4}, Case{6, 10, 6, 0}, Case{3, 0, 0, 3}}) {
        // A card stands for a hundred, so 600 shows six.
        cards.UpdateDisplay(c.held * 100);
        stack.DealStackTo({.to = {0, 500}, .cards = c.dealt});
        EXPECT_EQ(CountFlying(), c.flying) << c.held << " deal " << c.dealt;
        EXPECT_EQ(cards.Enabled(), c.dealt == 0);  // the player's balance is of no interest meanwhile
        game.Run(1.5);
        EXPECT_EQ(cards.CardCount(), c.left) << c.held << " deal " << c.dealt;
        stack.Reset();
        game.Run(0.1);
        EXPECT_EQ(CountFlying(), 0u);
        EXPECT_TRUE(cards.Enabled());
    }
}

TEST_F(DealStackTest, CardsInSequenceLeaveOneAfterTheOther) {
    cards.UpdateDisplay(300);
    // Three cards in three seconds leave one second apart, each at the start of its second: two
    // are left at 0.5, one at 1.5, none at 3.5.
    const Tween dealt = stack.DealStackTo({.to = {0, 500}, .seconds = 3, .cards = 3, .inSequence = true});
    game.Run(0.5);
    EXPECT_EQ(cards.CardCount(), 2);
    game.Run(1);
    EXPECT_EQ(cards.CardCount(), 1);
    game.Run(2);
    EXPECT_EQ(cards.CardCount(), 0);
    EXPECT_FALSE(dealt.Running());
}

}  // namespace
}  // namespace Orvex::StandIns
