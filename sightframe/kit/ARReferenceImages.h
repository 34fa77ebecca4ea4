#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "sightframe/kit/Engine.h"

namespace Engine {
class Http;
}

namespace Sightframe {

// Makes the pictures that sessions look for. None come of what the engine can't use.
class ARReferenceImages : public Service {
public:
    // As cameras note it: where the top row and the left side of a picture belong.
    enum class Orientation : int32_t {
        Up = 1,
        UpMirrored,
        Down,
        DownMirrored,
        LeftMirrored,
        Right,
        RightMirrored,
        Left
    };
    friend constexpr std::string_view WireName(Orientation) {
        return "Sightframe.AR.ReferenceImage.ARReferenceImage+Orientation";
    }
    enum class AlphaInfo : uint32_t { None = 1, First, Last };
    friend constexpr std::string_view WireName(AlphaInfo) {
        return "Sightframe.AR.ReferenceImage.ARReferenceImage+AlphaInfo";
    }
    enum class ByteOrderInfo : uint32_t { little32 = 1, big32 };
    friend constexpr std::string_view WireName(ByteOrderInfo) {
        return "Sightframe.AR.ReferenceImage.ARReferenceImage+ByteOrderInfo";
    }
    // Rows without gaps; a byte for each component.
    struct RawPicture {
        std::span<const uint8_t> rawBytes;
        int32_t width = 0, height = 0;
        ByteOrderInfo byteOrderInfo = ByteOrderInfo::big32;
        AlphaInfo alphaInfo = AlphaInfo::Last;
        int32_t componentsPerPixel = 4;
    };

    using Result = std::optional<ARReferenceImage>;
    Result Create(std::string name, const RawPicture& picture, float physicalWidth, Orientation orientation);
    Result Create(std::string name, std::span<const uint8_t> rawBytesOfJpg, float physicalWidth,
                  Orientation orientation);
    // The same without holding up the game. The bytes are copied first.
    Task<Result> CreateAsync(std::string name, RawPicture picture, float physicalWidth,
                             Orientation orientation);
    Task<Result> CreateAsync(std::string name, std::span<const uint8_t> rawBytesOfJpg, float physicalWidth,
                             Orientation orientation);
    // From a file, or a web address.
    Task<Result> CreateAsync(std::string name, std::string filePath, float physicalWidth,
                             Orientation orientation);

private:
    struct Prepared;
    static Prepared Prepare(const RawPicture& picture, Orientation orientation);
    static Prepared Prepare(std::span<const uint8_t> rawBytesOfJpg, Orientation orientation);
    Result Finish(std::string name, const Prepared& prepared, float physicalWidth);

    Inject<ArEngine> _engine;
    Inject<Http> _http;
};

}  // namespace Sightframe
