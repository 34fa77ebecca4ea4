/*
 * Turns planes into one run of bytes and back, in two layouts. For transferring, a count comes
 * first, then each plane's four numbers and its bytes; for video, one width and height, then the
 * bytes of two planes, whose other sizes the reader works out. Nothing in the bytes names a field
 * or a layout, so each reader must take them in just the order its writer put them.
 */
#include "sightframe/kit/VideoStreamHelper.h"

#include <bit>

#include "sightframe/serialization/Bytes.h"

namespace Sightframe::VideoStreamHelper {

// Put and Number copy numbers as they lie in memory, so the packed order is the machine's own.
static_assert(std::endian::native == std::endian::little);

namespace {

template <class T>
void Put(Bytes& bytes, T value) {
    const auto* first = reinterpret_cast<const uint8_t*>(&value);
    bytes.insert(bytes.end(), first, first + sizeof value);
}

struct Reader : ByteReader {
    using ByteReader::ByteReader;

    template <class T>
    T Number() {
        T value;
        memcpy(&value, Take(sizeof value).data(), sizeof value);
        return value;
    }
    Bytes Rows(uint64_t bytesPerRow, int32_t height) {
        // Both factors stay below 2^31, so the product fits in 64 bits and can't wrap round to a
        // small size.
        if (height < 0 || bytesPerRow > uint64_t(std::numeric_limits<int32_t>::max()))
            throw StreamError("The picture's sizes are out of range.");
        const BytesView rows = Take(bytesPerRow * uint64_t(height));
        return {rows.begin(), rows.end()};
    }
};

}  // namespace

std::optional<CompressedImage> PackForTransferring(const Planes& planes) {
    if (planes.empty()) return {};
    CompressedImage image;
    auto& bytes = image.compressedData;
    // 4 bytes for the count, then 24 for each plane's numbers, two of 4 and two of 8: one plane of
    // 10 bytes makes 38.
    size_t size = 4;
    for (const auto& plane : planes) size += 24 + plane.data.size();
    bytes.reserve(size);
    Put(bytes, int32_t(planes.size()));
    for (const auto& plane : planes) {
        Put(bytes, plane.width);
        Put(bytes, plane.height);
        Put(bytes, plane.bytesPerRow);
        Put(bytes, plane.bytesPerPixel);
        bytes.insert(bytes.end(), plane.data.begin(), plane.data.end());
    }
    return image;
}

Planes UnpackForTransferring(const CompressedImage& image) {
    if (image.compressedData.size() < 4) return {};
    Reader reader(image.compressedData);
    Planes planes;
    for (auto count = reader.Number<int32_t>(); count > 0; --count) {
        auto& plane = planes.emplace_back();
        plane.width = reader.Number<int32_t>();
        plane.height = reader.Number<int32_t>();
        plane.bytesPerRow = reader.Number<uint64_t>();
        plane.bytesPerPixel = reader.Number<uint64_t>();
        plane.data = reader.Rows(plane.bytesPerRow, plane.height);
    }
    return planes;
}

// Row lengths aren't written, and DecompressForVideo takes width bytes for a row of either plane,
// so the rows must come without padding. Fewer than two planes raise std::out_of_range.
CompressedImage PackForVideo(const Planes& planes) {
    const auto &brightness = planes.at(0), &colors = planes.at(1);
    CompressedImage image;
    auto& bytes = image.compressedData;
    bytes.reserve(8 + brightness.data.size() + colors.data.size());
    Put(bytes, brightness.width);
    Put(bytes, brightness.height);
    bytes.insert(bytes.end(), brightness.data.begin(), brightness.data.end());
    bytes.insert(bytes.end(), colors.data.begin(), colors.data.end());
    return image;
}

Planes DecompressForVideo(const CompressedImage& image) {
    Reader reader(image.compressedData);
    const auto width = reader.Number<int32_t>(), height = reader.Number<int32_t>();
    // A negative width becomes the largest number, which Rows turns down.
    const auto row = width < 0 ? ~uint64_t(0) : uint64_t(width);
    // Braces are evaluated from left to right, so brightness is read before colors: at 4 by 2,
    // first 8 bytes, then one row of 4.
    Planes planes{{width, height, row, 1, reader.Rows(row, height)},
                  {width / 2, height / 2, row, 2, reader.Rows(row, height / 2)}};
    return planes;
}

}  // namespace Sightframe::VideoStreamHelper
