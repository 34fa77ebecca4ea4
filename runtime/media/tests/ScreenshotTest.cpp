/*
 * Queues work, steps the frame loop once by hand and then checks the image files in a temporary
 * folder. The portrait test sends an avatar through the capture node, then has a camera's texture
 * saved by a component that watches a flag. The other test calls the screenshot function directly
 * and lets its draw callback record the size of the picture. Both put the process id into the
 * folder's name, so that runs at the same time keep apart.
 */
#include "runtime/media/Screenshot.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/core/Node.h"
#include "engine/render/GraphicsContext.h"
#include "engine/render/Texture.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/media/ProfileTextureScreenshotCapture.h"
#include "runtime/media/SaveRenderTexToTGA.h"

using namespace Orvex;

TEST(ScreenshotTest, PortraitsAndCameraTextures) {
    const auto folder = std::filesystem::temp_directory_path() / ("portraits" + std::to_string(getpid()));
    std::string error;
    const auto graphics = GraphicsContext::CreateOffscreen({16, 16}, error);
    ASSERT_TRUE(graphics) << error;
    FrameLoop loop;
    Container scope{loop};
    scope.Single<Files>(folder);
    const Own<Node> root = Node::MakeRoot(scope, "root");
    auto& camera = root->Create<Camera>();
    camera.clear = Camera::Clear::Color;
    camera.background = Rgb(0xFF0000);
    camera.target = Texture::CreateTarget({200, 300});
    auto& portraits = root->Create<ProfileTextureScreenshotCapture>();
    portraits.Camera = camera;
    portraits.CaptureWidth = 64;
    Inventory::AvatarProto avatar;
    avatar.set_gender(1);
    portraits.QueueScreenshot(avatar);
    loop.Step(0.1);

    std::map<std::string, std::filesystem::path> saved;
    // One request leaves a text and a picture, told apart here by their extensions.
    for (auto& file : std::filesystem::directory_iterator(folder / "NpcProfiles"))
        saved[file.path().extension()] = file;
    EXPECT_NE(Files::Read(saved[".json"]).value_or("").find("\"gender\": 1"), std::string::npos);
    const auto picture = Image::Load(saved[".png"], error);
    ASSERT_TRUE(picture) << error;
    // The height does not follow the camera's target: 200 by 300 scaled to a width of 64 would
    // give 96, not 128.
    EXPECT_EQ(picture->size, glm::ivec2(64, 128));
    // The first byte is the red of the background 0xFF0000.
    EXPECT_EQ(picture->pixels[0], 255);

    auto& saver = camera.Host().Add<SaveRenderTexToTGA>();
    saver.Filename = folder / "texture";
    saver.Save = true;
    loop.Step(0.1);
    EXPECT_FALSE(saver.Save);
    EXPECT_TRUE(std::filesystem::exists(folder / "texture.tga"));
    std::filesystem::remove_all(folder);
}

TEST(ScreenshotTest, EachHasAFileOfItsOwn) {
    const auto desktop = std::filesystem::temp_directory_path() / ("desktop" + std::to_string(getpid()));
    glm::ivec2 drawn{0};
    auto take = [&] {
        return TakeScreenshot(desktop, {30, 40}, [&](Texture& picture) { drawn = picture.Size(); });
    };
    const auto first = take(), second = take();
    // Asked for 30 by 40, the callback draws at twice that size.
    EXPECT_EQ(drawn, glm::ivec2(60, 80));
    EXPECT_NE(first, second);
    std::string error;
    EXPECT_TRUE(Image::Load(first, error)) << error;
    std::filesystem::remove_all(desktop);
    // A plain file now has the folder's name, so no folder can be made there and the path comes
    // back empty.
    std::ofstream(desktop) << "no folder";
    EXPECT_EQ(take(), "");
    std::filesystem::remove(desktop);
}
