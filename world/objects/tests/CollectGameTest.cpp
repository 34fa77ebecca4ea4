/*
 * Plays the collecting game without the rest of the app: a heap of bodies on a box, real physics
 * and a camera, with touches sent through the UI input. The fixture steps the frame loop by hand,
 * so time passes only in Frames and in the helpers that call it. The tests count
 * ResourceTriggeredSignal and measure how far the bodies have flown.
 */
#include <gmock/gmock.h>

#include "engine/core/Euler.h"
#include "engine/device/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/SceneRenderer.h"
#include "engine/ui/CameraTouchLayer.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "protocol/inventory/Resource.pb.h"
#include "world/looks/MapLook.h"
#include "world/objects/places/ResourceCenterGamePiece.h"
#include "world/objects/places/RewardsBox.h"

namespace Orvex {
namespace {

using Phase = PointerEvent::Phase;

// A heap on its box, with a camera before it.
class CollectGameTest : public testing::Test {
protected:
    CollectGameTest() {
        _scope.Instance(_files);
        _scope.Single<Ui, LayoutSource>();
        _scope.Single<Physics>();
        _scope.Single<SceneRenderer>();
        _scope.Single<MapLook>();
        _root = Node::MakeRoot(_scope, "root");
        _camera = _root->Create<Camera>();
        _camera->Host().Add<CameraTouchLayer>();
        _camera->Host().SetLocalRotation(FromEuler({40, 0, 0}));
        // The rotation has to be set first, because Forward() depends on it. Stepping back 60
        // along it puts the point (0, 4, 0) in the middle of the view.
        _camera->Host().SetLocalPosition(_camera->Host().Forward() * -60.f + glm::vec3(0, 4, 0));
        Node& place = _root->AddChild("place");
        _box = place.Add<RewardsBox>();
        _box->resource = Resource::LUMBER;
        Node& heap = place.AddChild("heap");
        heap.SetLocalPosition({0, MapModels::kStepHeight + MapModels::kTileHeight, 0});
        _game = heap.Add<ResourceCenterGamePiece>();
        _game->resource = Resource::LUMBER;
        _scope.SignalsFor<ResourceTriggeredSignal>().Handlers<ResourceTriggeredSignal>().Add(
            [this](const ResourceTriggeredSignal&) { ++_triggered; });
        Frames(3);
    }
    // The nodes go first, while the container and the services they use still stand.
    ~CollectGameTest() override { _root.reset(); }

    void Frames(int count) {
        for (int i = 0; i < count; ++i) _loop.Step(1.0 / 30);
    }
    void Touch(glm::vec3 at, Phase phase) {
        const glm::vec3 screen = _camera->WorldToScreen(at);
        auto& ui = _scope.Get<Ui>();
        // The camera counts y from the bottom and the UI from the top: on a screen 1000 high, 300
        // becomes 700.
        ui.input->Handle(PointerEvent{0, {screen.x, ui.ScreenSize().y - screen.y}, phase});
        Frames(1);
    }
    // The move takes a single frame of 1/30 s. From -20 to 20 that is 40 units at once, which
    // makes the swipe a fast one.
    void Swipe(glm::vec3 from, glm::vec3 to) {
        Touch(from, Phase::Began);
        Touch(to, Phase::Moved);
        Touch(to, Phase::Ended);
    }
    // The distance of the farthest body from the heap's node, or 0 if there are no bodies.
    float Spread() const {
        float far = 0;
        for (RigidBody* body : _game->Host().GetAllInChildren<RigidBody>())
            far = std::max(far, glm::distance(body->Host().Position(), _game->Host().Position()));
        return far;
    }

    FrameLoop _loop;
    Container _scope{_loop};
    Files _files{std::filesystem::temp_directory_path(), "content"};
    Own<Node> _root;
    Ref<Camera> _camera;
    Ref<RewardsBox> _box;
    Ref<ResourceCenterGamePiece> _game;
    int _triggered = 0;
};

TEST_F(CollectGameTest, AFastSwipeSendsTheHeapFlyingOnce) {
    const float lying = Spread();
    // One second without a touch must leave the heap at rest; otherwise the later spread would
    // prove nothing about the swipe.
    Frames(30);
    EXPECT_NEAR(Spread(), lying, 0.01f);
    Swipe({-20, 6, 0}, {-15, 6, 0});  // beside it
    EXPECT_EQ(_triggered, 0);
    Swipe({-20, 6, 0}, {20, 6, 0});
    EXPECT_EQ(_triggered, 1);
    Frames(15);
    EXPECT_GT(Spread(), lying + 2);
    // Swiping back through the scattered pieces must not send the signal a second time.
    Swipe({20, 6, 0}, {-20, 6, 0});
    EXPECT_EQ(_triggered, 1);
}

TEST_F(CollectGameTest, APressOnAPieceDoesTheSameUnlessTheGameIsOff) {
    const glm::vec3 piece = _game->Host().GetInChildren<RigidBody>()->Host().Position();
    _game->ToggleColliders(false);
    // From a point to the same point is a press without movement. Neither this nor the swipe may
    // count while the colliders are off, and neither may use up the one trigger that the last
    // press needs.
    Swipe(piece, piece);
    Swipe({-20, 6, 0}, {20, 6, 0});
    EXPECT_EQ(_triggered, 0);
    _game->ToggleColliders(true);
    Swipe(piece, piece);
    EXPECT_EQ(_triggered, 1);
}

TEST_F(CollectGameTest, TheHeapFallsOffTheOpenedBox) {
    // The task is held so that the opening can run on while the frames pass; after 90 frames, or
    // three seconds, it has to be done.
    Task<> opening = _box->Open();
    _game->Fling(_box->Host());
    Frames(90);
    EXPECT_TRUE(opening.Done());
    for (RigidBody* body : _game->Host().GetAllInChildren<RigidBody>())
        EXPECT_LT(body->Host().Position().z, -MapModels::kPlaceRadius);
    // Flinging makes gravity stronger for the whole physics scope, and it stays so until the heap
    // is destroyed. DestroyNow acts at once, so the usual value can be checked without another
    // frame.
    EXPECT_EQ(_scope.Get<Physics>().gravity.y, -30);
    _game->Host().DestroyNow();
    EXPECT_FLOAT_EQ(_scope.Get<Physics>().gravity.y, -9.81f);
}

}  // namespace
}  // namespace Orvex
