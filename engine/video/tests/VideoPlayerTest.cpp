#include "engine/video/VideoPlayer.h"

#include <gtest/gtest.h>

#include "engine/core/Node.h"

using namespace Engine;

TEST(VideoPlayerTest, PlaysSeeksLoopsAndEnds) {
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
    auto frames = [&](int count) {
        for (int i = 0; i < count; ++i) loop.Step(0.25);
    };
    loop.clock.scale = 0;
    VideoPlayer& video = root->Create<VideoPlayer>();
    int ends = 0;
    video.ended.Add([&] { ++ends; });
    video.SetClip({"intro", 2});
    video.Play();
    frames(2);
    video.Pause();
    frames(2);
    EXPECT_EQ(video.Time(), 0.5f);
    EXPECT_TRUE(video.IsPaused());
    video.Seek(9);
    video.Play();
    frames(2);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(video.Time(), 2);
    EXPECT_FALSE(video.IsPlaying() || video.IsPaused());
    video.loop = true;
    video.Play();
    frames(9);
    EXPECT_EQ(ends, 2);
    EXPECT_EQ(video.Time(), 0.25f);
}
