/*
 * Writes a short film with FilmWriter and plays it frame by frame, so the tests cover writing,
 * reading and playing together. A frame is an eighth of a second, the length of one picture, and a
 * picture's grey tells its number; thus the grey in the player's texture shows where the film
 * stands.
 */
#include "engine/video/VideoPlayer.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/audio/Synth.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/device/tests/TestFolder.h"
#include "engine/video/FilmWriter.h"

using namespace Engine;

namespace {

// Each quarter of a second has a grey of its own, and one half of the film a tone.
class VideoPlayerTest : public testing::Test {
protected:
    static constexpr int kRate = 8, kSeconds = 2;

    VideoPlayerTest() {
        scope.Instance(files);
        scope.Single<Audio>();
        video = root->Create<VideoPlayer>();
    }

    // From 20 to 230 in steps of 14; the tolerance of 4 in the tests is less than half a step, so
    // neighbours can't be confused.
    static int Grey(int eighth) { return 20 + eighth * 14; }
    std::filesystem::path MakeFilm() {
        std::string error;
        const auto film = FilmWriter::Create(folder / "film.mp4", {65, 32}, kRate, error);
        EXPECT_TRUE(film) << error;
        std::vector<float> sound(kSampleRate / kRate);
        for (int i = 0; i < kRate * kSeconds; ++i) {
            Image picture({65, 32});
            picture.pixels.assign(picture.pixels.size(), uint8_t(Grey(i)));
            film->Add(picture);
            // Silence for the first second, then a tone with an amplitude of 0.5 and about 64
            // samples a period.
            for (size_t j = 0; j < sound.size(); ++j)
                sound[j] = i < kRate ? 0 : 0.5f * std::sin(float(j) * 0.0981748f);
            film->Add(sound);
        }
        EXPECT_TRUE(film->Finish());
        return folder / "film.mp4";
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) loop.Step(0.125);
    }
    int Seen() const { return video->Picture()->Read().At(10, 10)[0]; }

    const TestFolder folder;
    Files files{folder};
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
    Ref<VideoPlayer> video;
};

}  // namespace

TEST_F(VideoPlayerTest, PlaysSeeksLoopsAndEnds) {
    // The game's time stands still, which must not stop the film.
    loop.clock.scale = 0;
    int ends = 0;
    video->ended.Add([&] { ++ends; });
    video->SetFilm(MakeFilm());
    EXPECT_NEAR(video->Length(), 2, 0.05f);
    EXPECT_EQ(video->Picture()->Size(), glm::ivec2(64, 32));
    Frames(1);
    EXPECT_NEAR(Seen(), Grey(0), 4);
    video->Play();
    Frames(4);
    EXPECT_NEAR(Seen(), Grey(4), 4);
    video->Pause();
    Frames(2);
    EXPECT_EQ(video->Time(), 0.5f);
    EXPECT_TRUE(video->IsPaused());
    for (int place : {13, 2}) {
        // The extra 0.01 lands inside the picture: 13 / 8 + 0.01 is 1.635, and picture 13 lasts
        // from 1.625 to 1.75.
        video->Seek(float(place) / kRate + 0.01f);
        Frames(1);
        EXPECT_NEAR(Seen(), Grey(place), 4);
    }
    // Clamped to the end while still paused, so Play goes on from there and ends at once; a
    // stopped player would start again at 0.
    video->Seek(9);
    video->Play();
    Frames(1);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(video->IsPlaying() || video->IsPaused());
    video->loop = true;
    video->Play();
    // 19 frames are 2.375 seconds from the start, so a film of about 2 seconds ends once more and
    // then stands near 0.375.
    Frames(19);
    EXPECT_EQ(ends, 2);
    EXPECT_NEAR(video->Time(), 0.35f, 0.1f);

    const auto target = std::make_shared<Texture>(Image({8, 16}));
    video->SetTarget(target);
    video->Stop();
    Frames(1);
    EXPECT_EQ(target->Size(), glm::ivec2(8, 16));
    EXPECT_NEAR(target->Read().At(4, 4)[0], Grey(0), 4);
}

TEST_F(VideoPlayerTest, TheSpeakerPlaysItsSound) {
    auto& audio = scope.Get<Audio>();
    std::vector<float> heard(kSampleRate / 8);
    const auto loudness = [&] {
        Frames(1);
        audio.Listen(heard);
        return *std::ranges::max_element(heard);
    };
    audio.Listen({});
    video->SetFilm(MakeFilm());
    video->Play();
    for (int i = 0; i < 6; ++i) EXPECT_LT(loudness(), 0.05f) << i;
    // Three frames around the change at one second aren't judged, which leaves room for sound that
    // comes a little late.
    for (int i = 0; i < 3; ++i) loudness();
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(loudness(), 0.5f, 0.1f) << i;
    video->Pause();
    loudness();
    EXPECT_LT(loudness(), 0.01f);
}

TEST_F(VideoPlayerTest, WhatIsNoFilmIsOverAtOnceAndLeadsNowhere) {
    std::vector<std::string> lines;
    const auto sink = Log::SetSink([&](auto, std::string_view text) { lines.emplace_back(text); });
    // A real film, so that the two playlists naming it would play if the reader followed them.
    const std::string film = MakeFilm().string();
    for (const std::string& content :
         {std::string(), std::string("nonsense"), "ffconcat version 1.0\nfile '" + film + "'\n",
          "#EXTM3U\n#EXT-X-TARGETDURATION:2\n#EXTINF:2,\n" + film + "\n#EXT-X-ENDLIST\n"}) {
        std::ofstream(folder / "list.mp4") << content;
        int ends = 0;
        lines.clear();
        video->SetFilm(folder / "list.mp4");
        EXPECT_EQ(lines.size(), 1u) << content;
        EXPECT_FALSE(video->Picture());
        const auto id = video->ended.Add([&] { ++ends; });
        video->Play();
        Frames(2);
        EXPECT_EQ(ends, 1);
        // The handler refers to this round's `ends`, which is gone after it.
        video->ended.Remove(id);
    }
    Log::SetSink(sink);
}
