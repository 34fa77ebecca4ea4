#include "sightframe/markers/MarkerScanner.h"

#include "engine/core/Background.h"
#include "engine/core/Log.h"
#include "sightframe/networking/ARNetworking.h"

namespace Sightframe {

std::optional<Image> Luminance(const ImageBuffer& buffer) {
    if (buffer.AllPlanes().empty()) return {};
    const ImageBuffer::SerializedPlane& plane = buffer.AllPlanes().front();
    const auto width = static_cast<size_t>(plane.width), height = static_cast<size_t>(plane.height);
    if (plane.width <= 0 || plane.height <= 0 || plane.bytesPerPixel != 1 || plane.bytesPerRow < width ||
        plane.data.size() / plane.bytesPerRow < height)
        return {};
    Image picture({plane.width, plane.height});
    for (size_t y = 0; y < height; ++y)
        for (size_t x = 0; x < width; ++x) {
            uint8_t* pixel = &picture.pixels[(y * width + x) * 4];
            std::fill_n(pixel, 3, plane.data[y * plane.bytesPerRow + x]);
            pixel[3] = 255;
        }
    return picture;
}

ARFrameMarkerScanner::ARFrameMarkerScanner(FrameLoop& loop, IARNetworking& networking,
                                           const MarkerScannerSettings& settings,
                                           std::shared_ptr<const IMarkerParser> parser)
    : _loop(loop),
      _networking(networking),
      _settings(settings),
      _parser(parser ? std::move(parser) : std::make_shared<QrBarcodeParser>(settings)) {
    networking.ARSession().DidUpdateFrame.Add(*this, [this] {
        if (Ready.Empty()) return;
        Ready.Run();
        Ready.Clear();
    });
}

void ARFrameMarkerScanner::Scan() {
    if (Status() == MarkerScannerStatus::Running)
        return Log::Info("This ARFrameMarkerScanner is already running.");
    Log::Info("ARFrameMarkerScanner started.");
    SetStatus(MarkerScannerStatus::Running);
    _looking = Look();
}

void ARFrameMarkerScanner::Stop() {
    Log::Info("ARFrameMarkerScanner stopped.");
    _looking.Stop();
    SetStatus(MarkerScannerStatus::Paused);
}

Task<> ARFrameMarkerScanner::Look() {
    co_await NextFrame();  // else nobody could stop it at the first result
    for (;; co_await RealSeconds(_settings.ScannerDecodeInterval)) {
        const Frame frame = _networking.ARSession().CurrentFrame();
        const auto buffer = frame ? frame->CapturedImageBuffer() : nullptr;
        if (!buffer) continue;
        const auto seen =
            static_cast<double>(_networking.Networking().CoordinatedClock().CurrentCorrectedTime());
        auto read = [buffer, parser = _parser] {
            const std::optional<Image> picture = Luminance(*buffer);
            return picture ? parser->Decode(*picture) : std::nullopt;
        };
        std::optional<BarcodeParserResult> result;
        try {
            if (_settings.ScannerBackgroundThread)
                result = co_await InBackground(_loop, read);
            else
                result = read();
        } catch (const std::exception& error) {
            Log::Error(error.what());
        }
        if (!result) continue;
        result->Camera = frame->Camera();
        result->Timestamp = seen;
        const glm::ivec2 size = frame->Camera().CPUImageResolution();
        for (glm::vec2& point : result->DetectedPoints)
            point.y = static_cast<float>(std::min(size.x, size.y)) - point.y;
        const Ref<ARFrameMarkerScanner> self = *this;
        GotResult.Run(*result);
        if (!self) co_return;
    }
}

}  // namespace Sightframe
