#include "runtime/media/Screenshot.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/render/Texture.h"

using namespace Orvex;

TEST(ScreenshotTest, EachHasAFileOfItsOwn) {
    const auto desktop = std::filesystem::temp_directory_path() / ("desktop" + std::to_string(getpid()));
    glm::ivec2 drawn{0};
    auto take = [&] {
        return TakeScreenshot(desktop, {30, 40}, [&](Texture& picture) { drawn = picture.Size(); });
    };
    const auto first = take(), second = take();
    EXPECT_EQ(drawn, glm::ivec2(60, 80));
    EXPECT_NE(first, second);
    std::string error;
    EXPECT_TRUE(Image::Load(first, error)) << error;
    std::filesystem::remove_all(desktop);
    std::ofstream(desktop) << "no folder";
    EXPECT_EQ(take(), "");
    std::filesystem::remove(desktop);
}
