/*
 * Follows a session from creation to its end and checks who is told what, and in which order.
 * Events that the engine raises wait for the next Step before listeners hear them, while running,
 * pausing and ending are heard at once. Further tests cover the memory that frames hold, the
 * question about relocalization, the need for a depth model, and anchors in a scaled world.
 */
#include "sightframe/kit/ARSession.h"

#include <gmock/gmock.h>

#include "sightframe/kit/tests/ArScene.h"

namespace Sightframe {
namespace {

using testing::ElementsAre;

// What a session and the hub tell, in its order.
struct Heard : Owner {
    void Listen(SessionEvents& events, const std::string& who) {
        // Each handler holds its own copy of who, since it is called after Listen has returned.
        const auto note = [this, who](const char* what) {
            return [this, who, what] { said.push_back(who + what); };
        };
        events.DidInitialize.Add(*this, note("begins"));
        events.DidRun.Add(*this, note("runs"));
        events.DidPause.Add(*this, note("pauses"));
        events.WillDeinitialize.Add(*this, note("ends"));
        events.WasInterrupted.Add(*this, note("is interrupted"));
        events.InterruptionEnded.Add(*this, note("goes on"));
        // The session must already be in state Failed when it tells of the error; if not, the
        // added words make the expected text differ.
        events.DidFailWithError.Add(*this, [this, who](IARSession& session, ARError error) {
            said.push_back(who + "fails with " + std::to_string(int(error)) +
                           (session.State() == ARSessionState::Failed ? "" : " too early"));
        });
    }
    // Empties the list too, so that each check sees just what was said since the last one.
    std::vector<std::string> Take() { return std::exchange(said, {}); }
    std::vector<std::string> said;
};

TEST(ARSessionTest, TellsItsOwnersListenersFirstAndLateOnesAtOnce) {
    ArScene scene;
    auto& hub = scene.scope.Get<ARSession>();
    Heard heard;
    heard.Listen(hub, "somebody ");
    scene.session = NativeARSession::Create(scene.scope);
    EXPECT_THAT(heard.Take(), ElementsAre("somebody begins"));
    // There is one session at a time: a second is refused while the first lives, and the hub goes
    // on pointing to the first.
    EXPECT_THROW(NativeARSession::Create(scene.scope), std::logic_error);
    EXPECT_EQ(hub.Current(), scene.session.get());

    heard.Listen(*scene.session, "it ");
    EXPECT_THAT(heard.Take(), ElementsAre("it begins"));
    scene.Run();
    EXPECT_THAT(heard.Take(), ElementsAre("it runs", "somebody runs"));
    Heard late;
    late.Listen(hub, "");
    EXPECT_THAT(late.Take(), ElementsAre("begins", "runs"));
    scene.session->Pause();
    EXPECT_THAT(heard.Take(), ElementsAre("it pauses", "somebody pauses"));

    const EngineEvents& engine = *scene.phone.Listener();
    engine.wasInterrupted();
    engine.interruptionEnded();
    engine.didFailWithError(ARError::SensorFailed);
    EXPECT_THAT(heard.Take(), ElementsAre());  // not on the engine's thread
    scene.Step();
    EXPECT_THAT(heard.Take(),
                ElementsAre("it is interrupted", "somebody is interrupted", "it goes on", "somebody goes on",
                            "it fails with 102", "somebody fails with 102"));

    scene.session = nullptr;
    EXPECT_THAT(heard.Take(), ElementsAre("it ends", "somebody ends"));
    EXPECT_FALSE(hub.Current());
    scene.session = NativeARSession::Create(scene.scope);
    EXPECT_THAT(heard.Take(), ElementsAre("somebody begins"));
}

TEST(ARSessionTest, FramesBelongToTheirHoldersAndOnlyTheNewestKeepsItsPicture) {
    const int64_t before = EngineMemory::InUse();
    {
        ArScene scene;
        scene.Run();
        scene.StepFor(0.1f);
        const Frame kept = scene.session->CurrentFrame();
        ASSERT_TRUE(kept);
        EXPECT_FALSE(kept->CapturedImageTextures().empty());
        scene.StepFor(0.1f);
        EXPECT_NE(scene.session->CurrentFrame(), kept);
        // A frame that is no longer the newest loses its textures but can still be asked about its
        // camera.
        EXPECT_TRUE(kept->CapturedImageTextures().empty());
        EXPECT_EQ(kept->Camera().ImageResolution(), glm::ivec2(540, 960));

        int told = 0;
        Owner listener;
        scene.scope.Get<ARSession>().DidUpdateFrame.Add(listener, [&] { ++told; });
        scene.loop.beforeUpdate.Run();  // a frame is on its way when the session ends
        scene.session = nullptr;
        scene.StepFor(0.1f);
        EXPECT_EQ(told, 0);

        // Sessions come and go.
        for (int i = 0; i < 50; ++i) {
            // Run makes a new session where the last round ended one. Round 0 ends its session
            // while it runs, round 3 after a pause, and others are run again without ending. Round
            // 49 leaves one alive, so memory is still in use after the loop.
            scene.Run({});
            scene.StepFor(0.2f);
            if (i % 2) scene.session->Pause();
            if (i % 3 == 0) scene.session = nullptr;
        }
        EXPECT_GT(EngineMemory::InUse(), before);
    }
    EXPECT_EQ(EngineMemory::InUse(), before);
}

TEST(ARSessionTest, AskedWhetherToFindItsWayBackEverybodyIsHeard) {
    ArScene scene;
    scene.Run();
    const auto& ask = scene.phone.Listener()->shouldAttemptRelocalization;
    EXPECT_FALSE(ask());
    int asked = 0;
    const auto& hub = scene.scope.Get<ARSession>().ShouldAttemptRelocalization;
    scene.session->ShouldAttemptRelocalization->Add([&] { return ++asked, true; });
    // The handler refers to once before it has a value, which works because it is called after Add
    // has returned. It removes itself while the handlers are being asked, and that mustn't keep
    // the other from its turn.
    const int once = hub->Add([&] { return hub->Remove(once), ++asked, false; });
    bool answer = false;
    std::thread([&] { answer = ask(); }).join();
    EXPECT_TRUE(answer);
    EXPECT_EQ(asked, 2);
    ask();
    // Both were heard the first time; now one is left, so the count goes from 2 to 3.
    EXPECT_EQ(asked, 3);
}

TEST(ARSessionTest, RunsWithDepthOnlyWhenTheModelCanBeHad) {
    ArScene scene;
    scene.Run();
    ARWorldTrackingConfiguration deep;
    deep.isDepthEstimationEnabled = true;
    // Paused first, because a session still running from before would hide that the run with depth
    // was refused.
    scene.session->Pause();
    scene.Run(deep);
    EXPECT_EQ(scene.session->State(), ARSessionState::Paused);
    EXPECT_FALSE(scene.phone.SetMonodepthUrl(std::string(201, 'x')));
    EXPECT_TRUE(scene.phone.SetMonodepthUrl("https://content.orvex.invalid/monodepth"));
    scene.Run(deep);
    scene.StepFor(0.1f);
    EXPECT_TRUE(scene.Frame().DisparityBuffer());
    EXPECT_EQ(scene.session->MonoDepthModelParams().width, 256u);
    scene.Run();
    scene.StepFor(0.1f);
    EXPECT_FALSE(scene.Frame().DisparityBuffer());
    EXPECT_EQ(scene.session->MonoDepthModelParams().width, 0u);
}

TEST(ARSessionTest, OwnAnchorsStayWhereTheyWerePutInAScaledWorld) {
    ArScene scene;
    scene.Run();
    scene.session->WorldScale = 2;
    std::vector<glm::vec3> told;
    size_t removed = 0;
    Owner listener;
    scene.session->DidAddAnchors.Add(listener, [&](IARSession&, const Anchors& anchors) {
        for (const ARAnchor& anchor : anchors.anchors) told.emplace_back(anchor.transform[3]);
    });
    scene.session->DidRemoveAnchors.Add(
        listener, [&](IARSession&, const Anchors& anchors) { removed += anchors.anchors.size(); });
    // The anchor is made for a world scale of 2 and must come back at (1, 2, 3), so the scaling on
    // the way to the engine and back has to cancel out.
    const ARAnchor anchor = ARAnchor::At(glm::translate(glm::mat4(1), {1, 2, 3}), 2);
    scene.session->AddAnchor(anchor);
    scene.StepFor(0.1f);
    EXPECT_THAT(told, ElementsAre(glm::vec3(1, 2, 3)));
    ASSERT_EQ(scene.Frame().Anchors().anchors.size(), 1u);
    EXPECT_TRUE(scene.Frame().Anchors().anchors[0] == anchor);
    scene.session->RemoveAnchor(anchor);
    // Removing it a second time tells nobody: the count stays 1.
    scene.session->RemoveAnchor(anchor);
    scene.StepFor(0.1f);
    EXPECT_EQ(removed, 1u);
    EXPECT_TRUE(scene.Frame().Anchors().Empty());
}

}  // namespace
}  // namespace Sightframe
