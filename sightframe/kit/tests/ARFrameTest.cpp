/*
 * Checks that a frame's picture, depth, hits and camera describe the same world, and that they
 * survive being packed for another device. The frame tests put a phone into a made-up yard, run a
 * session, step the loop and then ask the newest frame. The image tests need no scene: they build
 * planes by hand, pack them and read them back, also with headers that don't fit their data. The
 * last test pins down how the engine's coordinates turn into the scene's.
 */
#include "sightframe/kit/ARFrame.h"

#include <gmock/gmock.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Camera.h"
#include "engine/render/GraphicsContext.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"
#include "sightframe/kit/ARCameraView.h"
#include "sightframe/kit/MatrixUtils.h"
#include "sightframe/kit/NARConversions.h"
#include "sightframe/kit/VideoStreamHelper.h"
#include "sightframe/kit/depth/MonoDepthUtils.h"
#include "sightframe/kit/tests/ArScene.h"

namespace Sightframe {
namespace {

using glm::vec2;
using glm::vec3;

// A green board in the yard, seen from several places: the camera's picture, its depth, the engine's hits and
// the scene all have it at the same place.
TEST(ARFrameTest, PictureDepthHitsAndSceneAgree) {
    std::string error;
    const auto context = GraphicsContext::CreateOffscreen({270, 480}, error);
    ASSERT_TRUE(context) << error;
    ArScene scene;
    // The origin is copied before the cases move the phone. They share one session, so each is
    // measured from the place where the phone first stood.
    const vec3 board(0.3f, 1.3f, 2.2f), origin = scene.phone.hold.place;
    Image print({16, 16});
    for (size_t i = 0; i < print.pixels.size(); ++i) print.pixels[i] = i % 4 == 1 || i % 4 == 3 ? 255 : 0;
    scene.yard.PutUp(std::move(print), board, 0.6f);
    scene.phone.SetMonodepthUrl("https://content.orvex.invalid/monodepth");
    auto& renderer = scene.scope.GetOrAdd<SceneRenderer>();
    auto& view = scene.root->Create<ARCameraView>(0);
    ARWorldTrackingConfiguration deep;
    deep.isDepthEstimationEnabled = true;

    struct {
        const char* name;
        vec3 place;
        float right, down, scale;
        glm::ivec2 screen;
    } const cases[] = {
        {"where it began", {0, 1.45f, -0.4f}, 0, 8, 1, {270, 480}},
        {"to the left, turned to it", {-1, 1.2f, 0.5f}, 30, -5, 1, {270, 480}},
        {"a narrow screen", {0.5f, 1.6f, 0}, -10, 5, 1, {200, 480}},
        {"held sideways", {0.2f, 1.4f, -0.2f}, 12, 3, 1, {480, 270}},
        {"in a world three times as large", {0.6f, 1.4f, 0.2f}, -5, 10, 3, {270, 480}},
    };
    for (const auto& [name, place, right, down, scale, size] : cases) {
        SCOPED_TRACE(name);
        if (!scene.session) scene.session = NativeARSession::Create(scene.scope);
        scene.session->WorldScale = scale;
        scene.phone.hold = {place, right, down};
        renderer.screenSize = size;
        scene.Run(deep);
        scene.StepFor(0.15f);
        const auto screen = Texture::CreateTarget(size);
        renderer.Draw(*screen);

        const ARFrame& frame = scene.Frame();
        const Camera& lens = view.Lens();
        const Viewport viewport = Viewport::Of(lens);
        // The point looked for lies 12 mm in front of the board's middle. From an origin of (0,
        // 1.45, -0.4) it is at (0.3, -0.15, 2.588), and at scale 3 at (0.9, -0.45, 7.764).
        const vec3 there = (board - vec3(0, 0, 0.012f) - origin) * scale;
        const vec3 seen = lens.WorldToScreen(there);
        EXPECT_LT(glm::distance(frame.Camera().ProjectPoint(there, viewport), vec2(seen)), 0.5f);

        const auto hits = frame.HitTest(viewport, vec2(seen), ARHitTestResultType::FeaturePoint);
        ASSERT_EQ(hits.size(), 1u);
        EXPECT_LT(glm::distance(MatrixUtils::ToPosition(hits[0].worldTransform), there), 0.01f * scale);
        EXPECT_NEAR(hits[0].distance, glm::distance(there, lens.Host().Position()), 0.01f * scale);

        const auto depth = frame.DisparityBuffer();
        ASSERT_TRUE(depth);
        // Dividing by the scale brings the distance back to metres, because the buffer holds 1 /
        // metres whatever the WorldScale: 2.5 m is stored as 0.4.
        const vec3 inDepth = vec3(depth->ViewMatrix * glm::vec4(there, 1)) / scale;
        const float focalLength =
            MonoDepthUtils::GetFocalLength(scene.session->MonoDepthModelParams(), frame.Camera());
        // Projects the point by hand, with the focal length in the buffer's pixels. y is negated
        // since it points up while the buffer's rows count down from the top.
        const glm::ivec2 point(vec2(depth->Size()) / 2.f +
                               vec2(inDepth.x, -inDepth.y) / inDepth.z * focalLength);
        EXPECT_NEAR(depth->GetAsFloatArray()[size_t(point.y * depth->Size().x + point.x)], 1 / inDepth.z,
                    0.01f);

        const Image picture = screen->Read();
        // Screen points count y from the bottom and picture rows from the top: at a height of 480,
        // y 100 is row 379.
        const uint8_t* pixel = picture.At(int(seen.x), size.y - 1 - int(seen.y));
        EXPECT_GT(pixel[1], pixel[0] + 60);
        EXPECT_GT(pixel[1], pixel[2] + 60);
    }
}

TEST(ARFrameTest, ACopyShowsOnAnotherDeviceWhatTheFrameDid) {
    ArScene scene;
    scene.phone.hold.down = 35;
    scene.Run();
    scene.StepFor(2);
    const Viewport screen{{540, 960}};
    ASSERT_EQ(scene.Frame().Anchors().planes.size(), 1u);
    const SerializedARFrame copy(scene.Frame().Serialize(screen, true, 70));
    EXPECT_EQ(copy.Anchors().planes, scene.Frame().Anchors().planes);
    // The copy is given a 1 by 1 viewport and still answers for 540 by 960, because the transform
    // was settled when the frame was serialized.
    EXPECT_EQ(copy.CalculateDisplayTransform({{1, 1}}), scene.Frame().CalculateDisplayTransform(screen));
    EXPECT_EQ(copy.Camera().GetViewMatrix({}), scene.Frame().Camera().GetViewMatrix(screen.orientation));

    const auto hits =
        scene.Frame().HitTest(screen, {270, 400}, ARHitTestResultType::ExistingPlaneUsingExtent);
    const auto copied = copy.HitTest(screen, {270, 400}, ARHitTestResultType::All);
    ASSERT_EQ(hits.size(), 1u);
    ASSERT_EQ(copied.size(), 1u);
    EXPECT_LT(glm::distance(vec3(hits[0].worldTransform[3]), vec3(copied[0].worldTransform[3])), 0.01f);
    EXPECT_TRUE(copy.HitTest(screen, {270, 950}, ARHitTestResultType::All).empty());
    using enum SerializedARFrame::EditorRunOption;
    const SerializedARFrame flown(scene.Frame().SerializeWithoutBuffers(screen), Flycam);
    EXPECT_TRUE(flown.HitTest(screen, {270, 400}, ARHitTestResultType::All).empty());
}

TEST(ARFrameTest, PicturesTravelOnlyAsOftenAsTheyAreWanted) {
    ArScene scene;
    scene.phone.SetMonodepthUrl("https://content.orvex.invalid/monodepth");
    ARWorldTrackingConfiguration deep;
    deep.isDepthEstimationEnabled = true;
    scene.Run(deep);
    scene.StepFor(0.1f);
    LazySerializer lazy;
    const auto carries = [&](double now) {
        return lazy.Serialize(scene.Frame(), now, {{540, 960}}, true, 70)
            .serializedDisparityBuffer.has_value();
    };
    EXPECT_FALSE(carries(10));
    // At 8 per second a picture is due after 0.125 s. After the one at 10, neither 10.0625 nor
    // exactly 10.125 carries another, but 10.1875 does. The times are binary fractions, so
    // rounding can't tip the comparison.
    lazy.TargetFramerate = 8;
    EXPECT_TRUE(carries(10));
    EXPECT_FALSE(carries(10.0625));
    EXPECT_FALSE(carries(10.125));
    EXPECT_TRUE(carries(10.1875));
}

TEST(ImageBufferTest, PlanesArePackedAsTheyAre) {
    const auto plane = [](int width, int height, uint64_t perPixel, uint8_t first) {
        ImageBuffer::SerializedPlane plane{width, height, 8, perPixel, Bytes(8 * size_t(height))};
        std::iota(plane.data.begin(), plane.data.end(), first);
        return plane;
    };
    const ImageBuffer image(ImageFormat::YCbCr12, {plane(4, 2, 1, 0), plane(4, 2, 2, 100)});
    const auto raw = image.SerializeWithCompression(false, 100);
    // Two planes of 16 bytes make 32. Before them come 13 numbers of 4 bytes, the count of planes
    // and six for each plane: 52 + 32 = 84.
    EXPECT_EQ(raw.compressedImage->compressedData.size(), 84u);
    const ImageBuffer back(raw);
    ASSERT_EQ(back.AllPlanes().size(), 2u);
    for (size_t i = 0; i < 2; ++i) {
        EXPECT_EQ(back.AllPlanes()[i].data, image.AllPlanes()[i].data);
        EXPECT_EQ(back.AllPlanes()[i].bytesPerPixel, i + 1);
    }

    Image colors({6, 4});
    for (size_t i = 0; i < colors.pixels.size(); i += 4) colors.pixels[i] = colors.pixels[i + 3] = 255;
    const ImageBuffer video(ImageBuffer::FromColors(colors).Serialize());
    // Red becomes a brightness of 77, about 0.3 of 255, in 6 * 4 = 24 points. The colour plane has
    // half the width, and its pairs hold blue difference 85 and red difference 255.
    EXPECT_EQ(video.AllPlanes()[0].data, Bytes(24, 77));
    EXPECT_EQ(video.AllPlanes()[1].width, 3);
    EXPECT_EQ(video.AllPlanes()[1].data[0], 85);
    EXPECT_EQ(video.AllPlanes()[1].data[1], 255);
}

// What a broken or bad peer may send.
TEST(ImageBufferTest, NothingIsReadThatIsNotThere) {
    const auto packed = [](std::vector<int32_t> numbers, size_t more) {
        ImageBuffer::CompressedImage image;
        const auto* first = reinterpret_cast<const uint8_t*>(numbers.data());
        image.compressedData.assign(first, first + numbers.size() * 4);
        image.compressedData.resize(image.compressedData.size() + more);
        return image;
    };
    using enum ImageBuffer::Serialized::SerializationMode;
    // A raw image begins with its count of planes, then the width, height, bytes per row and bytes
    // per point of each; the last two take 64 bits, low half first. So {1, 4, 4, 4, 0, 1, 0} needs
    // 4 * 4 = 16 bytes after it, while a row length of 0, 1 means 2^32 bytes.
    const struct {
        ImageBuffer::Serialized::SerializationMode mode;
        std::vector<int32_t> numbers;
        size_t more;
    } broken[] = {
        {Raw, {1, 4, 4, 4, 0, 1, 0}, 15},        // a byte too few
        {Raw, {2, 4, 4, 4, 0, 1, 0}, 16},        // lacks its second plane
        {Raw, {1, 4, -4, 4, 0, 1, 0}, 16},       // a negative height
        {Raw, {1, 4, 4, 0, 1, 1, 0}, 16},        // rows of 4 GB
        {Raw, {1, 1000, 4, 4, 0, 1, 0}, 16},     // wider than its rows
        {Raw, {1, 4, 4, 4, 0, 1 << 30, 0}, 16},  // points that are larger than its rows
        {Raw, {1, 4, 4, 0, 0, 0, 0}, 0},         // points that take no room
        {Compressed, {1 << 16, 1 << 16}, 100},   // larger than its data
        {Compressed, {-4, 4}, 100},              // a negative width
        {Compressed, {4}, 0},                    // no height
    };
    for (const auto& [mode, numbers, more] : broken)
        EXPECT_THROW(ImageBuffer({.serializationMode = mode, .compressedImage = packed(numbers, more)}),
                     StreamError)
            << numbers.size() << " numbers, " << more << " bytes";
    // Three bytes can't even hold the count of planes. That gives an image without planes, not an
    // exception.
    EXPECT_TRUE(ImageBuffer({.compressedImage = packed({}, 3)}).AllPlanes().empty());
    // The plane fits its data, 4 rows of 8 bytes, but has 2 bytes per point, which a disparity
    // buffer refuses.
    ImageBuffer::Serialized twoBytes{.serializedPlanes = {{4, 4, 8, 2, Bytes(32)}}};
    EXPECT_THROW(DisparityBuffer({false, twoBytes}), StreamError);
}

TEST(NARConversionsTest, TheSceneHasYUpAndItsOwnScale) {
    ARPlaneAnchor plane;
    plane.transform = glm::translate(glm::mat4(1), {1, 2, 3});
    plane.center = plane.extent = vec3(1);
    plane.planeGeometry = {.boundaryVertices = {vec3(1)}};
    const ARPlaneAnchor placed = IntoScene(plane, 2);
    // Moving into the scene negates y and multiplies by the scale, so (1, 2, 3) at scale 2 becomes
    // (2, -4, 6). An extent is scaled but keeps its sign, and boundary vertices are turned but not
    // scaled.
    EXPECT_EQ(vec3(placed.transform[3]), vec3(2, -4, 6));
    EXPECT_EQ(placed.center, vec3(2, -2, 2));
    EXPECT_EQ(placed.extent, vec3(2));
    EXPECT_EQ(placed.planeGeometry->boundaryVertices[0], vec3(1, -1, 1));
    EXPECT_EQ(OutOfScene(placed.transform, 2), plane.transform);

    const glm::mat4 turned = glm::rotate(glm::mat4(1), 2.f, glm::normalize(vec3(1, 2, -1)));
    EXPECT_LT(glm::length(MatrixUtils::ToRotation(turned) - glm::quat_cast(turned)), 1e-3f);
    // A half turn about y has w = 0, so getting the other parts by dividing by w would break down
    // here.
    EXPECT_EQ(MatrixUtils::ToRotation(glm::mat4(glm::mat3(-1, 0, 0, 0, 1, 0, 0, 0, -1))),
              glm::quat(0, 0, 1, 0));
}

}  // namespace
}  // namespace Sightframe
