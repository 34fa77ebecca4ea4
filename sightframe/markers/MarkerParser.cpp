#include "sightframe/markers/MarkerParser.h"

#define ZX_USE_UTF8 1
#include <ZXing/ReadBarcode.h>

#include "runtime/text/Base64.h"

namespace Sightframe {

std::string BarcodeParserResult::ToString() const {
    std::string text = "MarkerParserResult: [";
    for (size_t i = 0; i < 4; ++i) {
        const auto coordinate = [&](int axis) { return std::to_string(DetectedPoints[i][axis]); };
        text += i < DetectedPoints.size() ? "(" + coordinate(0) + ", " + coordinate(1) + ")" : "null";
        text += i < 3 ? ", " : "], with data len ";
    }
    return text + std::to_string(Data.size());
}

std::optional<BarcodeParserResult> QrBarcodeParser::Decode(const Image& pixels) const {
    if (pixels.size.x <= 0 || pixels.size.y <= 0 ||
        pixels.pixels.size() < size_t(pixels.size.x) * pixels.size.y * 4)
        return {};
    const auto hints = ZXing::DecodeHints()
                           .setFormats(ZXing::BarcodeFormat::QRCode)
                           .setTryRotate(_settings.ParserAutoRotate)
                           .setTryHarder(_settings.ParserTryHarder);
    const auto find = [&](const Image& in) {
        return ZXing::ReadBarcode({in.pixels.data(), in.size.x, in.size.y, ZXing::ImageFormat::RGBX}, hints);
    };
    ZXing::Result found = find(pixels);
    if (!found.isValid() && _settings.ParserTryInverted) {
        Image inverted = pixels;
        for (uint8_t& part : inverted.pixels) part = static_cast<uint8_t>(~part);
        found = find(inverted);
    }
    const auto data = found.isValid() ? Corvane::FromBase64(found.text()) : std::nullopt;
    if (!data) return {};
    BarcodeParserResult result{.Data = ToBytes(*data)};
    for (const ZXing::PointI& corner : found.position())
        result.DetectedPoints.emplace_back(corner.x, corner.y);
    return result;
}

}  // namespace Sightframe
