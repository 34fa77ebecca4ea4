/*
 * Tries the sound code without a sound device. The fixture runs Audio in a small scope, where
 * loop.Step moves the frames and Listen takes the samples; the speaker tests call Stroke::Add and
 * Speaker::Mix directly. Time in a Speaker passes only by mixing, so some calls of Loudest are
 * there just to let it go by.
 */
#include "engine/audio/Audio.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/audio/Speaker.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/device/tests/TestFolder.h"

using namespace Engine;

namespace {

class AudioTest : public testing::Test {
protected:
    AudioTest() {
        // Comes before Get, which makes the Audio whose Inject field needs the files.
        scope.Instance(files);
        scope.Single<Audio>();
        audio = &scope.Get<Audio>();
    }
    void Load(std::string name) {
        Task<> loading = audio->LoadBank(name);
        // Steps of 0 run frames without letting game time pass. A failed load has to leave Load as
        // an exception, which AMissingBankFails expects.
        while (!loading.Done()) {
            std::this_thread::yield();
            loop.Step(0);
        }
        loading.Take();
    }

    // The order matters: members die in reverse, so the nodes go before the scope, and the scope
    // before the loop and the files it refers to.
    TestFolder folder;
    Files files{folder};  // with the game's own sounds
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
    Audio* audio;
};

// The highest sample, not the highest magnitude; it also moves the speaker on by so many seconds.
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
    // An unknown sound plays nothing, yet its event must still be listed with its node.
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
    // Posted without the object, so the ambience that belongs to the die must go on.
    audio->Post("stop_settlement_ambience");
    audio->Post("play_music");
    audio->SetState("Music", "Dice");
    loop.Step(1000);
    EXPECT_TRUE(audio->IsPlaying("settlement_ambience"));
    EXPECT_TRUE(audio->IsPlaying("music"));
    EXPECT_EQ(audio->State("Music"), "Dice");
    die.DestroyNow();
    audio->Post("stop_music");
    // Gives Audio a frame in which to notice that the die is gone.
    loop.Step(0);
    EXPECT_FALSE(audio->IsPlaying("settlement_ambience"));
    EXPECT_FALSE(audio->IsPlaying("music"));
}

TEST_F(AudioTest, EqualSoundsOfOneMomentAreHeardOnce) {
    Load("audio");
    std::vector<float> heard(kSampleRate / 10);
    const auto loudest = [&](int times) {
        for (int i = 0; i < times; ++i) audio->Post("play_gn_reward_coin");
        audio->Listen(heard);
        const float peak = *std::ranges::max_element(heard);
        // Five seconds in equal steps for the loop and the speaker, so that the next call starts
        // from silence.
        for (int i = 0; i < 50; ++i) loop.Step(0.1f), audio->Listen(heard);
        return peak;
    };
    const float once = loudest(1);
    EXPECT_GT(once, 0.01f);
    EXPECT_LT(loudest(5), 1.3f * once);
}

TEST_F(AudioTest, MusicGoesOnWhereAnotherStateInterruptedIt) {
    std::ofstream(folder / "tune.json") << R"({"sounds": [{"names": ["tune"], "loop": true, "by": "Place",
        "notes": [15, [], [], [], [], [], [], [], [], []], "step": 1, "release": 0.1,
        "variants": {"Town": {"notes": [[]]}}}]})";
    Load(folder / "tune");
    std::vector<float> heard(kSampleRate);
    const auto isHeard = [&] {
        loop.Step(1), audio->Listen(heard);
        return *std::ranges::max_element(heard) > 0.02f;
    };
    audio->Listen({});
    audio->Post("play_tune");
    EXPECT_TRUE(isHeard());
    audio->SetState("Place", "Town");
    // The first second may still carry the end of the note, so one silent second of the two is
    // enough. When the first is silent, the second is not played at all.
    EXPECT_FALSE(isHeard() && isHeard());
    audio->SetState("Place", "Map");
    // The tune is one note and nine rests, ten seconds in all. At most 1 + 2 + 5 = 8 seconds have
    // passed by the end, so a note heard here could only come from starting over.
    for (int i = 0; i < 5; ++i) EXPECT_FALSE(isHeard()) << "begins anew";
    audio->Post("stop_tune");
    // A stop forgets the place, so the first note must sound at once.
    audio->Post("play_tune");
    EXPECT_TRUE(isHeard());
}

TEST_F(AudioTest, AMissingBankFails) {
    auto old = Log::SetSink([](Log::Level, std::string_view) {});
    EXPECT_THROW(Load("missing"), std::runtime_error);
    Log::SetSink(old);
}

TEST(SpeakerTest, AllMaterialsAreEquallyLoudAndFallSilent) {
    using enum Timbre;
    for (Timbre of : {Wood, Tile, Bell, Felt, Horn, Air})
        for (int note : {2, 9, 16}) {
            // The notes lie at about 330, 880 and 2350 Hz.
            Stroke stroke({.of = of, .note = note, .release = 0.5f});
            float power = 0, last = 0;
            for (size_t at = 0; !stroke.Over(); at += Stroke::kBlock) {
                std::vector<float> block(Stroke::kBlock);
                stroke.Add(block, 1);
                last = 0;
                for (float sample : block) {
                    // Mean square of the first 3200 samples, the same tenth of a second for which
                    // the constructor evens out the loudness.
                    if (at < kSampleRate / 10) power += sample * sample / (kSampleRate / 10);
                    last = std::max(last, std::abs(sample));
                }
            }
            EXPECT_NEAR(std::sqrt(power), 1, 0.35) << EnumName(of) << note;
            EXPECT_LT(last, 0.02f) << EnumName(of) << note;
        }
}

TEST(SpeakerTest, AToneThatEndsAtOnceLeavesTheRoomWhole) {
    Speaker speaker;
    speaker.Play({.release = 0}, AudioBus::Sfx, 0.1f, 0, 1);
    EXPECT_TRUE(std::isfinite(Loudest(speaker, 0.1f)));
    // A value that is not a number would go round in the echoes for good, and this second tone
    // would show it.
    speaker.Play({.release = 1}, AudioBus::Sfx, 0.1f, 0, 1);
    EXPECT_GT(Loudest(speaker, 0.1f), 0.05f);
}

TEST(SpeakerTest, PlaysInTimeAndStopsByOwner) {
    const Tone beep{.release = 2};
    Speaker speaker;
    speaker.Play(beep, AudioBus::Sfx, 0.1f, 0.3, 1);
    speaker.Play(beep, AudioBus::Music, 0.1f, 5, 1);
    EXPECT_EQ(Loudest(speaker, 0.29f), 0);
    EXPECT_GT(Loudest(speaker, 0.1f), 0.05f);
    speaker.SetVolume(AudioBus::Sfx, 0);
    // The muted voice still runs, but adds nothing more to the room.
    Loudest(speaker, 2);  // the room falls silent
    EXPECT_LT(Loudest(speaker, 1), 1e-4f);
    speaker.SetVolume(AudioBus::Sfx, 1);
    speaker.Play(beep, AudioBus::Sfx, 0.1f, 0, 2);
    // Must also remove the Music tone that waits for second 5. The last check listens from about
    // 5.5 to 7.5 seconds, where that tone would be heard.
    speaker.Stop(1);
    EXPECT_GT(Loudest(speaker, 0.1f), 0.05f);
    speaker.Stop(2);
    Loudest(speaker, 2);
    EXPECT_LT(Loudest(speaker, 2), 1e-4f);
}
