/*
 * Turns the metadata of a session into a QR picture with its text, and places the corners of a
 * code in metres. The text is the Base64 form of the serialized bytes, and the picture is drawn
 * from that same text. Both methods are static and keep nothing between calls.
 */
#include "sightframe/markers/QrMarkerGenerator.h"

#define ZX_USE_UTF8 1
#include <ZXing/BitMatrix.h>
#include <ZXing/MultiFormatWriter.h>

#include "engine/core/Log.h"
#include "runtime/text/Base64.h"

namespace Sightframe {

MarkerGenerationResult QrMarkerGenerator::GenerateBarcode(const MarkerMetadata& metadata, int width,
                                                          int height) {
    Bytes bytes = metadata.Serialize();
    // Adds as many '=' as the length leaves over when divided by four: 14 bytes get two, 16 get
    // none. They lie behind the stored data length, so reading the metadata leaves them aside.
    bytes.insert(bytes.end(), bytes.size() % 4, '=');
    MarkerGenerationResult result{Image({width, height}), Corvane::ToBase64(AsChars(bytes))};
    const ZXing::BitMatrix code =
        ZXing::MultiFormatWriter(ZXing::BarcodeFormat::QRCode).encode(result.EncodedText, width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            uint8_t* pixel = result.RawPixels.At(x, y);
            // A set bit becomes black and a clear one white.
            std::fill_n(pixel, 3, code.get(x, y) ? 0 : 255);
            pixel[3] = 255;
        }
    std::string told = "Generated a QR code for the session " + metadata.SessionIdentifier + ".";
    if (metadata.Source == MarkerMetadata::MarkerSource::Stationary)
        told += " To generate a QR code for stationary display, use this site: " + PrintingSite +
                " with this string: " + result.EncodedText;
    Log::Info(told);
    return result;
}

std::array<glm::vec3, 4> QrMarkerGenerator::GetRealWorldPointPositions(glm::vec2 center,
                                                                       const std::array<glm::vec2, 4>& points,
                                                                       float dotsPerInch) {
    // At 254 dots per inch a pixel is 0.0001 m wide, so a first point 100 pixels from the middle
    // gives a = 0.01. Only the x of the first and last points counts; the last corner has its own
    // distance b.
    const float metresPerPixel = 0.0254f / dotsPerInch;
    const float a = std::abs(points[0].x - center.x) * metresPerPixel;
    const float b = std::abs(points[3].x - center.x) * metresPerPixel;
    return {glm::vec3(-a, a, 0), glm::vec3(-a, -a, 0), glm::vec3(a, -a, 0), glm::vec3(b, b, 0)};
}

}  // namespace Sightframe
