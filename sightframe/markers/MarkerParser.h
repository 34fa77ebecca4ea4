#pragma once

#include <optional>

#include "engine/render/Image.h"
#include "sightframe/kit/ARCamera.h"
#include "sightframe/serialization/Bytes.h"

namespace Sightframe {

struct MarkerScannerSettings {
    bool ScannerBackgroundThread = true;
    float ScannerDecodeInterval = 0.1f;  // seconds
    bool ParserAutoRotate = true, ParserTryInverted = true, ParserTryHarder = false;
};

// A code in a picture: what it holds, and where its corners are.
struct BarcodeParserResult {
    Bytes Data;
    std::vector<glm::vec2> DetectedPoints;  // in pixels
    std::optional<ARCamera> Camera;         // that saw it
    double Timestamp = -1;                  // by the clock of the session

    std::string ToString() const;
};

class IMarkerParser {
public:
    virtual ~IMarkerParser() = default;
    // None when there is no code in it. Any thread.
    virtual std::optional<BarcodeParserResult> Decode(const Image& pixels) const = 0;
};

class QrBarcodeParser : public IMarkerParser {
public:
    explicit QrBarcodeParser(const MarkerScannerSettings& settings = {}) : _settings(settings) {}
    std::optional<BarcodeParserResult> Decode(const Image& pixels) const override;

private:
    const MarkerScannerSettings _settings;
};

}  // namespace Sightframe
