/*
 * Checks the marker code from bytes to picture and back: the layout of the metadata, the QR codes
 * made from it, their corners in metres, and the turning of raw pictures. The metadata with
 * session "abc" and data {1, 2} serves in both of the first tests, so its 14 bytes explain the
 * text expected of the code. Expected values are written out by hand, which makes a change of the
 * format show up here.
 */
#include <gtest/gtest.h>

#include "sightframe/markers/ImageDataUtils.h"
#include "sightframe/markers/MarkerParser.h"
#include "sightframe/markers/QrMarkerGenerator.h"
#include "sightframe/serialization/tests/Hex.h"

using namespace Sightframe;

TEST(MarkerTest, MetadataHasItsBytes) {
    const MarkerMetadata marker{.SessionIdentifier = "abc", .Data = {1, 2}};
    // One byte for the length of the text, the text, four bytes for the source, four for the data
    // length with the lowest first, then the data.
    EXPECT_EQ(ToHex(marker.Serialize()), "03 61 62 63 00 00 00 00 02 00 00 00 01 02");
    EXPECT_EQ(marker.ToString(), "MarkerMetadata (SessionIdentifier: abc, Source: Device, Data Length: 2)");
    const auto read = [](const char* bytes) { return BasicMetadataSerializer().Deserialize(FromHex(bytes)); };
    // The two 3D at the end are the '=' that the generator adds; the length of 2 keeps them out of
    // the data.
    EXPECT_EQ(read("03 61 62 63 01 00 00 00 02 00 00 00 01 02 3D 3D").Data, marker.Data);
    // A source without a name keeps its number instead of failing.
    EXPECT_EQ(int(read("03 61 62 63 07 00 00 00 00 00 00 00").Source), 7);
    EXPECT_EQ(read("03 61 62 63 00 00 00 00 FF FF FF 7F 01 02").Data, marker.Data) << "no more than there is";
    // Among these are a text with two of its three bytes, a source with three of its four, and a
    // data length of all ones, which is negative as a signed number.
    for (const char* broken : {"", "03 61 62", "FF FF FF FF FF", "FF FF FF FF FF FF 00",
                               "03 61 62 63 00 00 00", "03 61 62 63 00 00 00 00 FF FF FF FF 01"})
        EXPECT_THROW(read(broken), StreamError) << broken;
}

TEST(MarkerTest, AGeneratedCodeCanBeRead) {
    const MarkerMetadata marker{.SessionIdentifier = "abc", .Data = {1, 2}};
    for (const glm::ivec2 size : {glm::ivec2(200, 200), glm::ivec2(200, 150), glm::ivec2(150, 200)}) {
        MarkerGenerationResult made = QrMarkerGenerator::GenerateBarcode(marker, size.x, size.y);
        // The 14 bytes and two '=' make 16, which Base64 writes as 24 characters.
        EXPECT_EQ(made.EncodedText, "A2FiYwAAAAACAAAAAQI9PQ==");
        const auto found = QrBarcodeParser().Decode(made.RawPixels);
        ASSERT_TRUE(found);
        EXPECT_EQ(BasicMetadataSerializer().Deserialize(found->Data).SessionIdentifier, "abc");
        ASSERT_EQ(found->DetectedPoints.size(), 4);
        // The first point must lie in the upper left quarter, also when the picture is not square.
        EXPECT_LT(found->DetectedPoints[0].x, size.x / 2);
        EXPECT_LT(found->DetectedPoints[0].y, size.y / 2);

        // Turns dark into light and back. Such a code is found by default, but not with
        // ParserTryInverted off.
        for (uint8_t& part : made.RawPixels.pixels) part = static_cast<uint8_t>(~part);
        EXPECT_TRUE(QrBarcodeParser().Decode(made.RawPixels));
        EXPECT_FALSE(QrBarcodeParser({.ParserTryInverted = false}).Decode(made.RawPixels));
        // One byte less than the size asks for must give no result, though the same picture was
        // just read.
        made.RawPixels.pixels.pop_back();
        EXPECT_FALSE(QrBarcodeParser().Decode(made.RawPixels));
    }
    std::string told;
    // Keeps the last logged text. The outer sink comes back before the checks, because this one
    // refers to a local variable.
    const Engine::Log::Sink outer =
        Engine::Log::SetSink([&](Engine::Log::Level, std::string_view text) { told = text; });
    const MarkerMetadata printed{.SessionIdentifier = "abc",
                                 .Source = MarkerMetadata::MarkerSource::Stationary};
    const std::string text = QrMarkerGenerator::GenerateBarcode(printed, 200, 200).EncodedText;
    Engine::Log::SetSink(outer);
    EXPECT_TRUE(told.ends_with(" To generate a QR code for stationary display, use this site: " +
                               QrMarkerGenerator::PrintingSite + " with this string: " + text));
    EXPECT_FALSE(QrBarcodeParser().Decode(Image({64, 64})));
    EXPECT_EQ(BarcodeParserResult().ToString(),
              "MarkerParserResult: [null, null, null, null], with data len 0");
}

TEST(MarkerTest, CornersOnAScreenBecomeMetres) {
    // At 254 dots per inch, 100 pixels to the left give 0.01 m and 50 to the right give 0.005 m.
    const auto corners = QrMarkerGenerator::GetRealWorldPointPositions(
        {500, 300}, {glm::vec2(400, 0), glm::vec2(0), glm::vec2(0), glm::vec2(550, 0)}, 254);
    const std::array expected{glm::vec3(-0.01f, 0.01f, 0), glm::vec3(-0.01f, -0.01f, 0),
                              glm::vec3(0.01f, -0.01f, 0), glm::vec3(0.005f, 0.005f, 0)};
    for (size_t i = 0; i < 4; ++i) EXPECT_LT(glm::distance(corners[i], expected[i]), 1e-6f);
}

TEST(ImageDataUtilsTest, PicturesTurn) {
    using enum ImageDataUtils::TransformType;
    const auto turn = [](std::string_view picture, auto type, size_t width, size_t height) {
        const auto turned = ImageDataUtils::Transform(std::span(picture), type, width, height);
        return turned ? std::string(turned->begin(), turned->end()) : "none";
    };
    // The letters are rows of three, abc over def. FlipHorizontal swaps the rows, while
    // FlipVertical reverses each of them.
    EXPECT_EQ(turn("abcdef", FlipHorizontal, 3, 2), "defabc");
    EXPECT_EQ(turn("abcdef", FlipVertical, 3, 2), "cbafed");
    EXPECT_EQ(turn("abcdef", RotateClockwise, 3, 2), "daebfc");
    EXPECT_EQ(turn("abcdef", RotateCounterclockwise, 3, 2), "cfbead");
    // Undoes the clockwise turn above; width and height have changed places by then.
    EXPECT_EQ(turn("daebfc", RotateCounterclockwise, 2, 3), "abcdef");
    EXPECT_EQ(turn("abcde", FlipVertical, 2, 3), "none");
}
