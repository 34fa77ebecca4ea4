/*
 * Turns raw pixels or an encoded picture into an upright four-byte image and has the engine make a
 * reference image of it. Each way in goes through Prepare, which touches no member and can
 * therefore run in the background, and then through Finish, which needs the engine and the log.
 * Failures travel as a Prepared without a picture and end as an empty result. Files and web
 * addresses are first loaded into bytes and then take the same path as an encoded picture.
 */
#include "sightframe/kit/ARReferenceImages.h"

#include "engine/core/Background.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/net/Http.h"
#include "engine/render/Image.h"

namespace Sightframe {

// Goes over the pixels of the result and looks up where each comes from, so none is left unfilled.
// The orientation must be one of the eight values, as it picks the row of the table.
static Image Upright(const Image& picture, ARReferenceImages::Orientation orientation) {
    // One row for each Orientation, in the order of the enum. Right is 6 and takes the sixth row,
    // {1, 0, 1}: a picture of 4 by 3 becomes 3 by 4, and its top left pixel comes from (0, 2), the
    // bottom left of the source.
    static constexpr struct {
        bool swaps, mirrorsX, mirrorsY;
    } kTurns[] = {{0, 0, 0}, {0, 1, 0}, {0, 1, 1}, {0, 0, 1}, {1, 0, 0}, {1, 0, 1}, {1, 1, 1}, {1, 1, 0}};
    const auto [swaps, mirrorsX, mirrorsY] = kTurns[size_t(orientation) - 1];
    Image upright(swaps ? glm::ivec2(picture.size.y, picture.size.x) : picture.size);
    for (int y = 0; y < upright.size.y; ++y)
        for (int x = 0; x < upright.size.x; ++x) {
            // The swap comes first and the mirroring after it, so mirrorsX and mirrorsY refer to
            // the axes of the source.
            const glm::ivec2 from = swaps ? glm::ivec2(y, x) : glm::ivec2(x, y), last = picture.size - 1;
            memcpy(upright.At(x, y),
                   picture.At(mirrorsX ? last.x - from.x : from.x, mirrorsY ? last.y - from.y : from.y), 4);
        }
    return upright;
}

// What can be done away from the main thread. Without a picture, why there is none.
struct ARReferenceImages::Prepared {
    std::optional<Image> upright;
    std::string error;
};

ARReferenceImages::Prepared ARReferenceImages::Prepare(const RawPicture& raw, Orientation orientation) {
    // A negative count becomes 0, which the check below refuses. Cast directly, it would wrap to a
    // huge number.
    const auto components = size_t(std::max(raw.componentsPerPixel, 0));
    // Width and height are known to be positive before they are cast, and the product is taken in
    // size_t so that it can't overflow an int. More bytes than needed are accepted.
    const bool isSound = raw.width > 0 && raw.height > 0 &&
                         std::max(raw.width, raw.height) <= Image::kMaxSide &&
                         (components == 1 || components == 3 || components == 4) &&
                         raw.rawBytes.size() >= size_t(raw.width) * size_t(raw.height) * components;
    if (!isSound) return {.error = "its size doesn't fit its pixels"};
    // With little32 the four bytes of a pixel lie in reverse. For fewer components the byte order
    // has no effect.
    const bool isTurned = components == 4 && raw.byteOrderInfo == ByteOrderInfo::little32;
    // Colours start at byte 1 when alpha comes first. Together with little32 the positions 1, 2, 3
    // become 2, 1, 0, so red is read from byte 2.
    const size_t red = components == 4 && raw.alphaInfo == AlphaInfo::First;
    Image picture({raw.width, raw.height});
    for (size_t i = 0; i < picture.pixels.size() / 4; ++i) {
        const uint8_t* pixel = &raw.rawBytes[i * components];
        for (size_t c = 0; c < 3; ++c) {
            // A single component is grey and goes into all three colours.
            const size_t at = components == 1 ? 0 : red + c;
            picture.pixels[i * 4 + c] = pixel[isTurned ? 3 - at : at];
        }
        // The alpha of the source is dropped and the picture made opaque.
        picture.pixels[i * 4 + 3] = 255;
    }
    return {Upright(picture, orientation)};
}

ARReferenceImages::Prepared ARReferenceImages::Prepare(std::span<const uint8_t> rawBytesOfJpg,
                                                       Orientation orientation) {
    Prepared prepared;
    // On failure upright stays empty and the decoder's error is passed on for Finish to log.
    if (const auto picture = Image::Decode(rawBytesOfJpg, prepared.error))
        prepared.upright = Upright(*picture, orientation);
    return prepared;
}

ARReferenceImages::Result ARReferenceImages::Finish(std::string name, const Prepared& prepared,
                                                    float physicalWidth) {
    if (!prepared.upright) {
        Log::Error("The picture " + name + " can't be looked for: " + prepared.error);
        return {};
    }
    auto engine = _engine->CreateReferenceImage(*prepared.upright, physicalWidth);
    // The engine may refuse a picture that was prepared well, and that too gives an empty result.
    if (!engine) return {};
    // Taken from the upright picture, so width and height are already swapped for one that lay on
    // its side. As floats they divide without rounding: 0.2 wide at 1000 by 500 pixels gives a
    // height of 0.1.
    const glm::vec2 size = prepared.upright->size;
    return ARReferenceImage{
        std::move(name), {physicalWidth, physicalWidth * size.y / size.x}, std::move(engine)};
}

ARReferenceImages::Result ARReferenceImages::Create(std::string name, const RawPicture& picture,
                                                    float physicalWidth, Orientation orientation) {
    return Finish(std::move(name), Prepare(picture, orientation), physicalWidth);
}
ARReferenceImages::Result ARReferenceImages::Create(std::string name, std::span<const uint8_t> rawBytesOfJpg,
                                                    float physicalWidth, Orientation orientation) {
    return Finish(std::move(name), Prepare(rawBytesOfJpg, orientation), physicalWidth);
}

Task<ARReferenceImages::Result> ARReferenceImages::CreateAsync(std::string name, RawPicture picture,
                                                               float physicalWidth, Orientation orientation) {
    // Raw pixels are taken only upright here, unlike in Create and for encoded pictures.
    if (orientation != Orientation::Up) {
        Log::Error("ARReferenceImage only supports Orientation.Up at the moment");
        co_return Result();
    }
    // The caller's bytes may be gone once this is suspended, so they are copied before the await.
    auto prepare = [picture, bytes = std::vector(picture.rawBytes.begin(), picture.rawBytes.end())] {
        RawPicture own = picture;
        // The captured picture still points at the caller's bytes. It is pointed at the copy here,
        // inside the call, where the vector has reached its final place.
        own.rawBytes = bytes;
        return Prepare(own, Orientation::Up);
    };
    const Prepared prepared = co_await InBackground(Loop(), std::move(prepare));
    co_return Finish(std::move(name), prepared, physicalWidth);
}

Task<ARReferenceImages::Result> ARReferenceImages::CreateAsync(std::string name,
                                                               std::span<const uint8_t> rawBytesOfJpg,
                                                               float physicalWidth, Orientation orientation) {
    auto prepare = [bytes = std::vector(rawBytesOfJpg.begin(), rawBytesOfJpg.end()), orientation] {
        return Prepare(bytes, orientation);
    };
    const Prepared prepared = co_await InBackground(Loop(), std::move(prepare));
    co_return Finish(std::move(name), prepared, physicalWidth);
}

Task<ARReferenceImages::Result> ARReferenceImages::CreateAsync(std::string name, std::string filePath,
                                                               float physicalWidth, Orientation orientation) {
    std::string bytes;
    // Anything with "://" in it is fetched over HTTP, the rest is read as a file.
    if (filePath.find("://") == std::string::npos) {
        auto read = [filePath] { return Files::Read(filePath).value_or(""); };
        bytes = co_await InBackground(Loop(), read);
    } else {
        HttpReply reply = co_await _http->Send(filePath);
        // A failed request, like a failed read above, leaves the bytes empty. They go on to the
        // decoder, which turns them down.
        if (reply.Success()) bytes = std::move(reply.body);
    }
    // Only a view: bytes lives in this coroutine until the inner call is done.
    const std::span jpg(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
    co_return co_await CreateAsync(std::move(name), jpg, physicalWidth, orientation);
}

}  // namespace Sightframe
