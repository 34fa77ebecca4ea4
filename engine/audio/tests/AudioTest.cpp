#include "engine/audio/Audio.h"

#include <gtest/gtest.h>

#include "engine/audio/Speaker.h"
#include "engine/audio/Synth.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"

using namespace Engine;

namespace {

class AudioTest : public testing::Test {
protected:
    AudioTest() {
        scope.Instance(files);
        scope.Single<Audio>();
        audio = &scope.Get<Audio>();
    }
    ~AudioTest() override { std::filesystem::remove_all(folder); }
    void Load(std::string name) {
        Task<> loading = audio->LoadBank(name);
        while (!loading.Done()) {
            std::this_thread::yield();
            loop.Step(0);
        }
        loading.Take();
    }

    std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "AudioTest";
    Files files{folder};  // with the game's own sounds
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
    Audio* audio;
};

float Loudest(Speaker& speaker, float seconds) {
    std::vector<float> out(static_cast<size_t>(seconds * kSampleRate));
    speaker.Mix(out);
    return *std::max_element(out.begin(), out.end());
}

}  // namespace

TEST_F(AudioTest, EventsSwitchesAndStates) {
    Load("audio");
    Node& die = root->AddChild();
    audio->Post("play_gn_menu_select");
    audio->Post("play_nobody_knows_this", &die);
    EXPECT_TRUE(audio->IsPlaying("gn_menu_select"));
    EXPECT_FALSE(audio->IsPlaying("nobody_knows_this"));
    EXPECT_EQ(audio->LastPosted().back().event, "play_nobody_knows_this");
    EXPECT_EQ(audio->LastPosted().back().node.Get(), &die);
    loop.Step(5);
    EXPECT_FALSE(audio->IsPlaying("gn_menu_select"));

    audio->SetSwitch("dm_dice_hit_type", "water", &die);
    audio->SetSwitch("dm_dice_hit_type", "road", &die);
    EXPECT_EQ(audio->Switch("dm_dice_hit_type", &die), "road");
    EXPECT_EQ(audio->Switch("dm_dice_hit_type", root.get()), "");

    // A loop goes on until its own stop event, or until its object is gone.
    audio->Post("play_settlement_ambience", &die);
    audio->Post("stop_settlement_ambience");
    audio->Post("play_music");
    audio->SetState("Music", "Dice");
    loop.Step(1000);
    EXPECT_TRUE(audio->IsPlaying("settlement_ambience"));
    EXPECT_TRUE(audio->IsPlaying("music"));
    EXPECT_EQ(audio->State("Music"), "Dice");
    die.DestroyNow();
    audio->Post("stop_music");
    loop.Step(0);
    EXPECT_FALSE(audio->IsPlaying("settlement_ambience"));
    EXPECT_FALSE(audio->IsPlaying("music"));
}

TEST_F(AudioTest, AMissingBankFails) {
    auto old = Log::SetSink([](Log::Level, std::string_view) {});
    EXPECT_THROW(Load("missing"), std::runtime_error);
    Log::SetSink(old);
}

TEST(SpeakerTest, MixesLoopsAndStops) {
    SoundRecipe beep;
    beep.release = 0.1f;
    auto once = std::make_shared<const std::vector<float>>(Synthesize(beep));
    beep.loop = true;
    auto always = std::make_shared<const std::vector<float>>(Synthesize(beep));
    Speaker speaker;
    speaker.Play(once, AudioBus::Sfx, false);
    EXPECT_GT(Loudest(speaker, 0.2f), 0.1f);
    EXPECT_EQ(Loudest(speaker, 0.2f), 0);
    uint64_t loop = speaker.Play(always, AudioBus::Music, true);
    EXPECT_GT(Loudest(speaker, 2), 0.1f);
    speaker.SetVolume(AudioBus::Music, 0);
    EXPECT_EQ(Loudest(speaker, 1), 0);
    speaker.SetVolume(AudioBus::Music, 1);
    speaker.Stop(loop);
    EXPECT_GT(Loudest(speaker, 0.2f), 0);
    EXPECT_EQ(Loudest(speaker, 0.2f), 0);
}
