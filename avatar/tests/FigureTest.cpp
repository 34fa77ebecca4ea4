/*
 * Walks a figure forward at three paces and measures how fast its standing foot moves over the
 * ground. Each frame moves the figure, draws it and steps the loop, then reads both feet from the
 * pose of the lower part. The speeds of one pace are judged by their median.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "avatar/model/Figure.h"
#include "engine/core/Node.h"
#include "engine/device/Json.h"
#include "engine/render/Camera.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"

namespace Orvex {
namespace {

// Whatever the pace, the foot on the ground stays nearly where it is.
TEST(FigureTest, FeetDoNotSlide) {
    for (const float pace : {0.7f, 2.f, 4.f}) {
        FrameLoop loop;
        Container scope(loop);
        scope.Single<Files>("data", "content");
        scope.Single<ClipLibrary>();
        scope.Single<ClothingMappings>(LoadJson("content/wardrobe.json")["clothes"]);
        Own<Node> root = Node::MakeRoot(scope, "root");
        auto& camera = root->Create<Camera>();
        camera.orthographic = true;
        camera.orthographicSize = 500;
        camera.Host().SetLocalPosition({0, 0, -300});
        auto& figure = root->Create<Figure>();
        figure.Wear(Tailor::Upper, "ClothingItem_UpperA");
        figure.CharacterAnimator().SetFloat("MoveSpeed", 1);
        auto screen = Texture::CreateTarget({100, 100});

        std::vector<float> slid;
        float before[2] = {0, 0};
        constexpr int kFrames = 600, kStart = 60;
        for (int frame = 0; frame < kFrames; ++frame) {
            const float way = pace * float(frame) / 60;
            figure.Host().SetLocalPosition({0, 0, way});
            scope.GetOrAdd<SceneRenderer>().Draw(*screen);
            loop.Step(1 / 60.0);
            float place[2], height[2];
            for (int side = 0; side < 2; ++side) {
                // Each joint has three rows of four numbers; row 1 gives the height and row 2 the
                // place along the way.
                const glm::vec4* rows = figure.Part(Tailor::Lower).pose->rows +
                                        3 * int(side ? Body::Joint::KneeR : Body::Joint::KneeL);
                const glm::vec4 sole(side ? 0.44f : -0.44f, 0, 0, 1);
                // The pose is relative to the figure, so the distance walked is added.
                place[side] = way + glm::dot(rows[2], sole);
                height[side] = glm::dot(rows[1], sole);
            }
            // The lower foot stands; if both are level, the left one.
            const int standing = height[1] < height[0];
            // Leaves out the start, while the walk settles. Times 60 makes it units per second.
            if (frame > kStart) slid.push_back(std::abs(place[standing] - before[standing]) * 60);
            std::copy(place, place + 2, before);
        }
        // The middle of 539 values, so the moments when the feet change over don't count.
        std::ranges::nth_element(slid, slid.begin() + slid.size() / 2);
        EXPECT_LT(slid[slid.size() / 2], 0.4f * pace) << pace;  // for most of each step
    }
}

}  // namespace
}  // namespace Orvex
