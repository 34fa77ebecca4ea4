#pragma once

#include "engine/core/Task.h"
#include "sightframe/kit/ARSession.h"
#include "sightframe/markers/MarkerParser.h"

namespace Sightframe {

class IARNetworking;

enum class MarkerScannerStatus : int32_t { Initialized, Running, Paused };

// Looks for codes, again and again.
class IMarkerScanner : public Owner {
public:
    HandlerList<> Ready;  // once, when there is something to look at
    HandlerList<> StatusChanged;
    HandlerList<const BarcodeParserResult&> GotResult;

    MarkerScannerStatus Status() const { return _status; }
    virtual void Scan() = 0;
    virtual void Stop() = 0;

protected:
    void SetStatus(MarkerScannerStatus status) {
        _status = status;
        StatusChanged.Run();
    }

private:
    MarkerScannerStatus _status = MarkerScannerStatus::Initialized;
};

// In what the phone's camera sees.
class ARFrameMarkerScanner : public IMarkerScanner {
public:
    // Without a parser it looks for QR codes.
    ARFrameMarkerScanner(FrameLoop& loop, IARNetworking& networking,
                         const MarkerScannerSettings& settings = {},
                         std::shared_ptr<const IMarkerParser> parser = nullptr);
    ~ARFrameMarkerScanner() override { EndOwned(); }

    const IMarkerParser& MarkerParser() const { return *_parser; }
    void Scan() override;
    void Stop() override;

private:
    Task<> Look();

    FrameLoop& _loop;
    IARNetworking& _networking;
    const MarkerScannerSettings _settings;
    const std::shared_ptr<const IMarkerParser> _parser;
    Task<> _looking;
};

// The brightness of a camera's picture, as a picture. None when it has no such plane.
std::optional<Image> Luminance(const ImageBuffer& buffer);

}  // namespace Sightframe
