/*
 * Checks the painter in two ways: by the records it leaves without a graphics context, and by the
 * pixels of a 64 by 64 offscreen screen. The fixture begins painting on white before each drawn
 * test; the test draws, calls Finish to end painting and read the screen back, then compares
 * single pixels. Where no context can be made, the drawn tests are skipped. The last test needs no
 * painter and puts pictures through loading, encoding and decoding.
 */
#include "engine/paint/Painter.h"

#include "engine/paint/Sprite.h"
#include "engine/paint/TextLayout.h"
#include "engine/render/GraphicsContext.h"
#include "engine/render/Texture.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(PainterTest, RecordsWithoutAGraphicsContext) {
    auto target = Texture::CreateTarget({200, 100});
    std::vector<PaintRecord> records;
    Painter painter;
    painter.RecordInto(&records);
    painter.Begin(*target);
    {
        auto scope = painter.Save();
        painter.Scale({2, 2});
        painter.Clip({0, 0, 50, 50});
        painter.Alpha(0.5f);
        // Under the scale of two, {10, 10, 20, 10} is recorded as {20, 20, 40, 20}.
        painter.Rectangle({10, 10, 20, 10}, kWhite);
        painter.Rectangle({60, 10, 20, 10}, kWhite);  // clipped away
        painter.Text(TextLayout("<b>Trade</b>", {}), {0, 0});
    }
    // The scope has closed, so its clip is gone; under it an icon at 150 would leave no record.
    painter.Icon("star", {150, 10, 20, 20}, kBlack);
    painter.End();
    // Four calls leave three records: the second rectangle starts at 60, past the clip's end at
    // 50.
    ASSERT_EQ(records.size(), 3u);
    EXPECT_EQ(records[0].area, (Rect{20, 20, 40, 20}));
    EXPECT_EQ(records[0].color.a, 0.5f);
    EXPECT_EQ(records[1].text, "Trade");
    EXPECT_EQ(records[2].text, "star");
}

class DrawnTest : public testing::Test {
protected:
    void SetUp() override {
        std::string error;
        _graphics = GraphicsContext::CreateOffscreen({64, 64}, error);
        if (!_graphics) GTEST_SKIP() << error;
        _painter.Begin(*_graphics->Screen(), kWhite);
    }
    Image Finish() {
        _painter.End();
        return _graphics->Screen()->Read();
    }
    static std::array<int, 3> At(const Image& image, int x, int y) {
        const uint8_t* pixel = image.At(x, y);
        return {pixel[0], pixel[1], pixel[2]};
    }

    std::unique_ptr<GraphicsContext> _graphics;
    Painter _painter;
};

using Pixel = std::array<int, 3>;
constexpr Pixel kWhitePixel{255, 255, 255}, kRedPixel{255, 0, 0}, kBlackPixel{0, 0, 0};
constexpr Color kRed{1, 0, 0, 1};

TEST_F(DrawnTest, EdgesOnPixelsAreSharpAndHalfCoveredOnesAreHalf) {
    _painter.Rectangle({4, 4, 8, 8}, kRed);
    _painter.Rectangle({20.5f, 4, 8, 8}, kRed);
    _painter.Outline({4, 20, 10, 10}, kBlack, 1);
    _painter.Circle({40, 40}, 10, kRed);
    Image image = Finish();
    EXPECT_EQ(At(image, 4, 4), kRedPixel);
    EXPECT_EQ(At(image, 11, 11), kRedPixel);
    EXPECT_EQ(At(image, 3, 4), kWhitePixel);
    EXPECT_EQ(At(image, 12, 11), kWhitePixel);
    // The rectangle runs from 20.5 to 28.5 and covers half of columns 20 and 28, so red over white
    // leaves green near 255 / 2.
    EXPECT_NEAR(At(image, 20, 8)[1], 127, 2);
    EXPECT_NEAR(At(image, 28, 8)[1], 127, 2);
    // The line of width 1 lies inside the rectangle's edge: column 4 is black, column 5 white
    // again.
    EXPECT_EQ(At(image, 4, 25), kBlackPixel);
    EXPECT_EQ(At(image, 5, 25), kWhitePixel);
    EXPECT_EQ(At(image, 40, 40), kRedPixel);
    // This pixel's middle is 7.5 from the centre on both axes, about 10.6 in all, so beyond the
    // radius of 10.
    EXPECT_EQ(At(image, 32, 32), kWhitePixel);
}

TEST_F(DrawnTest, ClipTransformAndPictures) {
    Image half({2, 1});
    half.pixels = {255, 0, 0, 255, 0, 0, 0, 255};
    Texture texture(half, Texture::Filter::Pixels);
    {
        auto scope = _painter.Save();
        _painter.Clip({0, 0, 16, 64});
        _painter.Rectangle({0, 0, 64, 8}, kRed);
    }
    _painter.Translate({32, 0});
    _painter.Picture(texture, {0, 0, 20, 10});
    // A quarter of 20 is 5: columns 32 to 36 are drawn and 37 stays white.
    _painter.Picture(texture, {0, 20, 20, 10}, {.fill = FillMethod::Right, .amount = 0.25f});
    Image image = Finish();
    EXPECT_EQ(At(image, 15, 4), kRedPixel);
    EXPECT_EQ(At(image, 16, 4), kWhitePixel);
    EXPECT_EQ(At(image, 41, 5), kRedPixel);
    EXPECT_EQ(At(image, 42, 5), kBlackPixel);
    EXPECT_EQ(At(image, 36, 25), kRedPixel);
    EXPECT_EQ(At(image, 37, 25), kWhitePixel);
}

TEST_F(DrawnTest, IconsFillUpLikePictures) {
    _painter.Picture(*FindSprite("dice1"), {0, 0, 64, 64},
                     {.tint = kRed, .fill = FillMethod::Clockwise, .amount = 0.25f});
    Image image = Finish();
    // A quarter turn from the top covers the upper right quarter alone.
    EXPECT_EQ(At(image, 44, 20), kRedPixel);
    EXPECT_EQ(At(image, 44, 44), kWhitePixel);
    EXPECT_EQ(At(image, 20, 20), kWhitePixel);
}

TEST_F(DrawnTest, TextLeavesInkInItsColor) {
    _painter.Text(TextLayout("<color=red>I</color>", {.size = 60}), {20, -10});
    Image image = Finish();
    int red = 0;
    // Counts pure red, so blended pixels at the letter's edges do not add to its width.
    for (int x = 0; x < 64; ++x) red += At(image, x, 32) == kRedPixel;
    EXPECT_GE(red, 4);
    EXPECT_LE(red, 12);
}

TEST(TextureTest, BrokenPicturesAreNamedFailures) {
    std::string error;
    uint8_t junk[] = {1, 2, 3};
    EXPECT_FALSE(Texture::Decode(junk, error));
    EXPECT_FALSE(error.empty());
    EXPECT_FALSE(Texture::Load("no/such.png", error));
    EXPECT_EQ(error, "no/such.png: cannot be read");

    Image image({3, 2});
    image.pixels.assign(24, 200);
    std::vector<uint8_t> png = image.EncodePng();
    auto whole = Texture::Decode(png, error);
    ASSERT_TRUE(whole);
    EXPECT_EQ(whole->Size(), glm::ivec2(3, 2));
    EXPECT_EQ(whole->Read().pixels, image.pixels);
    // The closing chunk of a PNG takes 12 bytes, so cutting 20 also damages the chunk before it.
    png.resize(png.size() - 20);
    EXPECT_FALSE(Texture::Decode(png, error));
}

}  // namespace
}  // namespace Engine
