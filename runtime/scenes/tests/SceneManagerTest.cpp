/*
 * Tests when scenes replace, join and leave each other, first through the manager and then through
 * the sample controller. The stage defines four scenes that only count how often they are made.
 * Frame() steps the loop, so that what was put off to the end of the frame happens.
 */
#include "runtime/scenes/SceneManager.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "runtime/scenes/SampleSceneController.h"

namespace Orvex {
namespace {

struct Stage {
    Stage() {
        scope.Single<SceneManager>();
        scope.Single<SampleSceneController>();
        for (const std::string& name : {std::string("Town"), std::string("Dice"),
                                        SampleSceneController::GetSampleScenePath("MapSample"),
                                        SampleSceneController::GetSampleScenePath("TileSample")})
            scenes().Define(name, [this](Node& scene) {
                // The scope of each scene gets the number of its making, by which a test can tell
                // which one it holds.
                ++made;
                scene.Scope().Single<int>(made);
            });
    }
    SceneManager& scenes() { return scope.Get<SceneManager>(); }
    void Frame() { loop.Step(0.1); }

    int made = 0;
    FrameLoop loop;
    Container scope{loop};
};

TEST(SceneManagerTest, ScenesReplaceOrJoinEachOther) {
    Stage stage;
    SceneManager& scenes = stage.scenes();
    scenes.LoadScene("Town");
    EXPECT_FALSE(scenes.Find("Town"));
    stage.Frame();
    const Ref<Node> town = scenes.Find("Town");
    ASSERT_TRUE(town);
    EXPECT_EQ(town->Scope().Get<int>(), 1);

    Node* dice = scenes.AddScene("Dice");
    EXPECT_EQ(scenes.Active(), dice);
    EXPECT_FALSE(scenes.AddScene("Dice"));
    EXPECT_TRUE(scenes.AddScene("Dice", true));
    scenes.SetActive("Town");
    EXPECT_EQ(scenes.Active(), town.Get());
    auto skipped = scenes.AddSceneAsync("Town");
    stage.Frame();
    EXPECT_FALSE(skipped.Take());

    // Two scenes of that name are open, so it takes two calls; the first Find() still sees them,
    // as nothing goes before the frame ends.
    scenes.UnloadScene("Dice");
    EXPECT_TRUE(scenes.Find("Dice"));
    stage.Frame();
    scenes.UnloadScene("Dice");
    stage.Frame();
    EXPECT_FALSE(scenes.Find("Dice"));
    scenes.LoadScene("Dice");
    stage.Frame();
    EXPECT_FALSE(town);

    int errors = 0;
    const auto sink = Log::SetSink([&](auto, std::string_view) { ++errors; });
    scenes.LoadScene("Nowhere");
    EXPECT_FALSE(scenes.AddScene("Nowhere"));
    Log::SetSink(sink);
    EXPECT_EQ(errors, 2);
    stage.Frame();
    // The unknown name was turned down before anything closed.
    EXPECT_TRUE(scenes.Find("Dice"));
}

TEST(SceneManagerTest, SamplesAreStacked) {
    Stage stage;
    auto& samples = stage.scope.Get<SampleSceneController>();
    const std::string map = "Assets/Mimeo/Samples/Map/MapSample.scene";
    samples.PushSample("MapSample");
    samples.PushSample("TileSample");
    EXPECT_NE(stage.scenes().Active(), stage.scenes().Find(map));
    // It is open already, so it comes to the front and nothing is made again; the next PopSample()
    // therefore ends the map and not the tile.
    samples.PushSample("MapSample");
    EXPECT_EQ(stage.made, 2);
    EXPECT_EQ(stage.scenes().Active(), stage.scenes().Find(map));
    samples.PopSample();
    stage.Frame();
    EXPECT_FALSE(stage.scenes().Find(map));
    samples.PopSample();
    // The stack itself shrinks at once, so this needs no frame in between.
    EXPECT_THROW(samples.PopSample(), std::out_of_range);
}

}  // namespace
}  // namespace Orvex
