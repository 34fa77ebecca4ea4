/*
 * Carries a picture's planes to and from one packed piece, and counts the bytes of planes it is
 * given directly. SerializeWithCompression notes in its copy which of two ways packed it, and the
 * constructor that takes a copy unpacks by that note. FromColors builds the planes from drawn
 * pixels and ends in the counting constructor.
 */
#include "sightframe/kit/ImageBuffer.h"

#include "engine/render/Image.h"
#include "sightframe/kit/VideoStreamHelper.h"

namespace Sightframe {

using SerializationMode = ImageBuffer::Serialized::SerializationMode;

ImageBuffer::ImageBuffer(ImageFormat format, Planes planes) : _format(format), _planes(std::move(planes)) {
    int64_t bytes = 0;
    for (const auto& plane : _planes) bytes += int64_t(plane.bytesPerRow) * plane.height;
    _held = EngineMemory::Share(bytes);
}

ImageBuffer::ImageBuffer(Serialized copy) : _format(copy.format), _planes(std::move(copy.serializedPlanes)) {
    if (copy.compressedImage)
        _planes = copy.serializationMode == SerializationMode::Compressed
                      ? VideoStreamHelper::DecompressForVideo(*copy.compressedImage)
                      : VideoStreamHelper::UnpackForTransferring(*copy.compressedImage);
    for (const auto& plane : _planes) {
        const auto width = uint64_t(plane.width), height = uint64_t(plane.height);
        // Negative sizes are caught first, as the casts make huge numbers of them. Dividing can't
        // overflow as a product could: 640 by 480 with 307199 bytes gives 639, less than a row of
        // 640, and raises.
        if (plane.width < 0 || plane.height < 0 || plane.bytesPerPixel == 0 || plane.bytesPerPixel > 16 ||
            width * plane.bytesPerPixel > plane.bytesPerRow ||
            (height > 0 && plane.bytesPerRow > plane.data.size() / height))
            throw StreamError("The picture's planes are larger than their data.");
    }
}

ImageBuffer::Serialized ImageBuffer::SerializeWithCompression(bool compress,
                                                              int /*compressionQuality*/) const {
    Serialized copy{.format = _format};
    if (compress) {
        copy.serializationMode = SerializationMode::Compressed;
        copy.compressedImage = VideoStreamHelper::PackForVideo(_planes);
    } else {
        copy.compressedImage = VideoStreamHelper::PackForTransferring(_planes);
    }
    return copy;
}

// Brightness and colours as BT.601 has them, over the whole range of a byte.
ImageBuffer ImageBuffer::FromColors(const Image& image) {
    // An odd last column or row is dropped, 641 becoming 640, since a pair of colours stands for
    // two by two pixels.
    const int width = image.size.x & ~1, height = image.size.y & ~1;
    Planes planes{
        {width, height, uint64_t(width), 1, std::vector<uint8_t>(size_t(width) * height)},
        {width / 2, height / 2, uint64_t(width), 2, std::vector<uint8_t>(size_t(width) * height / 2)}};
    uint8_t *bright = planes[0].data.data(), *colors = planes[1].data.data();
    for (int y = 0; y < height; ++y) {
        const uint8_t* pixel = image.At(0, y);
        // The brightness weights add up to 256, so white stays 255. Those of either colour add up
        // to 0, so grey gives 32895 >> 8 = 128.
        for (int x = 0; x < width; ++x, pixel += 4) {
            *bright++ = uint8_t((77 * pixel[0] + 150 * pixel[1] + 29 * pixel[2] + 128) >> 8);
            if ((x | y) & 1) continue;
            *colors++ = uint8_t((-43 * pixel[0] - 85 * pixel[1] + 128 * pixel[2] + 32895) >> 8);
            *colors++ = uint8_t((128 * pixel[0] - 107 * pixel[1] - 21 * pixel[2] + 32895) >> 8);
        }
    }
    return {ImageFormat::YCbCr12, std::move(planes)};
}

}  // namespace Sightframe
