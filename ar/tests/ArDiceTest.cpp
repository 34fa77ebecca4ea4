/*
 * Tests throwing dice onto ground that a simulated phone sees: when the mode is offered, a full
 * harvest, leaving without ground, a mode that needs none, and bouncing off measured surfaces. The
 * fixture sets software depth support and points the phone at the ground; tests that need
 * something else change it before they enter. OpenDice goes as far as pressing the dice button,
 * and a DiceTray appears once dice can be thrown.
 */
#include "ar/dice/DiceTossARManager.h"
#include "dice/DiceTray.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "services/inventory/Currency.h"
#include "settlement/tests/PlayedSettlement.h"
#include "sightframe/kit/ARSession.h"

namespace Orvex::StandIns {
namespace {

class ArDiceTest : public PlayedSettlement {
protected:
    ArDiceTest() {
        Manager().support = MonoDepthSupportType::Software;
        game.outside.arPhone.hold.down = 40;  // at the ground
    }
    DiceTossARManager& Manager() { return game.game.Scene().Get<DiceTossARManager>(); }
    void OpenDice() {
        Enter();
        game.WaitFor("harvestDiceButton");
        game.ui.Press("harvestDiceButton");
    }
};

TEST_F(ArDiceTest, OnlyPhonesThatMeasureDepthThrowOntoTheGround) {
    EXPECT_TRUE(Manager().ShouldUseArDiceToss());
    // Support stays at Software throughout. A minimum of Native asks for more than that, while a
    // minimum of None switches the mode off instead of admitting every phone.
    Manager().minimum = MonoDepthSupportType::Native;
    EXPECT_FALSE(Manager().ShouldUseArDiceToss());
    Manager().minimum = MonoDepthSupportType::None;
    EXPECT_FALSE(Manager().ShouldUseArDiceToss());
}

TEST_F(ArDiceTest, AThrowOntoTheGroundIsAHarvest) {
    OpenDice();
    game.WaitFor("lookAround");
    auto& hub = game.game.Scene().Get<Sightframe::ARSession>();
    EXPECT_TRUE(hub.Current());
    game.WaitUntil([&] { return !game.game.loop.FindAll<DiceTray>().empty(); });
    game.Run(2);
    const int before = ResourceTotal(game.game.Scene().Get<PlayerInventoryUpdate>().Balances());
    DiceTray& tray = *game.game.loop.FindAll<DiceTray>()[0];
    game.ui.Drag("throwArea", {0, 500});
    game.WaitUntil([&] { return tray.IsSettled(); }, 12);
    // Set after the dice have come to rest, so the harvest doesn't depend on how they fell.
    tray.SetFaces(5, 5);
    // Either collect button may come up, so whichever can be pressed is pressed until the dice
    // button is back.
    game.WaitUntil([&] {
        if (game.ui.CanPress("collectAllButton"))
            game.ui.Press("collectAllButton");
        else if (game.ui.CanPress("collectButton"))
            game.ui.Press("collectButton");
        return game.ui.Visible("harvestDiceButton");
    });
    game.Run(1);
    // The session must be gone once the harvest is over, not merely hidden.
    EXPECT_FALSE(hub.Current());
    EXPECT_GT(ResourceTotal(game.game.Scene().Get<PlayerInventoryUpdate>().Balances()), before);
}

TEST_F(ArDiceTest, WhoDoesNotFindGroundGoesBack) {
    game.outside.arPhone.hold.down = 0;
    Enter();
    // The second round shows that the dice can be opened again after leaving without a throw.
    for (int i = 0; i < 2; ++i) {
        game.WaitFor("harvestDiceButton");
        game.ui.Press("harvestDiceButton");
        game.WaitFor("lookAround");
        game.Run(1);
        game.ui.Press("SettlementDiceHarvest/exitButton");
        game.WaitFor("harvestDiceButton");
        game.Run(1);
        EXPECT_FALSE(game.game.Scene().Get<Sightframe::ARSession>().Current());
    }
}

TEST_F(ArDiceTest, DevelopersNeedNoGround) {
    game.outside.arPhone.hold.down = 0;
    // With the phone held level as in the test before, a tray has to appear all the same.
    Manager().CurrentMonoDepthEditorMode = MonoDepthEditorMode::UseProxy;
    OpenDice();
    game.WaitUntil([&] { return !game.game.loop.FindAll<DiceTray>().empty(); });
    game.Run(2);
    DiceTray& tray = *game.game.loop.FindAll<DiceTray>()[0];
    game.ui.Drag("throwArea", {0, 500});
    game.WaitUntil([&] { return tray.IsSettled(); }, 12);
}

TEST_F(ArDiceTest, DiceBounceOffWhatThePhoneSees) {
    OpenDice();
    game.WaitUntil([&] { return !game.game.loop.FindAll<DiceTray>().empty(); });
    game.Run(1);
    const Camera& lens = *Camera::Main(game.game.Scene());
    MonoDepthHelper surfaces(lens);
    surfaces.Follow(*game.game.Scene().Get<Sightframe::ARSession>().Current()->CurrentFrame());
    // The ground below the middle of the picture looks up.
    const glm::vec2 low(0.5f, 0.2f);
    EXPECT_GT(surfaces.GetNormal(low).y, 0.8f);
    // Accepts 1 to 3 after the division, which is a depth of 26 to 78.
    EXPECT_NEAR(surfaces.GetDepth(low) / 26, 2, 1);

    auto& body = game.game.Scene().Get<Node>().AddChild("Ball").Add<RigidBody>();
    const glm::vec3 ground = surfaces.GetPoint(low), way = glm::normalize(ground - lens.Host().Position());
    // Puts the ball on the line of sight through the ground point, falling at 10, and returns its
    // vertical speed after one check. A negative distance is on the camera's side of the surface,
    // a positive one beyond it.
    const auto velocityAt = [&](float behind) {
        body.Host().SetPosition(ground + way * behind);
        body.SetVelocity({0, -10, 0});
        surfaces.CheckAndReactToCollision(body, 4);
        return body.Velocity().y;
    };
    // Five units before the surface nothing is touched, so the fall goes on unchanged. Five units
    // beyond it, the ball must be sent upwards.
    EXPECT_FLOAT_EQ(velocityAt(-5), -10);
    EXPECT_GT(velocityAt(5), 5);
    // The ball hasn't moved since the last check and is still beyond the surface, but a second
    // check must not turn it round again.
    surfaces.CheckAndReactToCollision(body, 4);
    EXPECT_GT(body.Velocity().y, 5) << "it is on its way out";

    body.Host().SetPosition(ground + way * 5.f);
    body.SetVelocity({10, -10, 0});
    surfaces.CheckAndReactToCollision(body, 4);
    // Rolling towards +x over ground that faces up means turning about -z, hence the negative
    // sign. The second bound keeps the spin moderate.
    EXPECT_LT(body.AngularVelocity().z, -1) << "it rolls on";
    EXPECT_GT(body.AngularVelocity().z, -20);
}

}  // namespace
}  // namespace Orvex::StandIns
