#pragma once

#include "sightframe/kit/records/Record.h"
#include "sightframe/serialization/Bytes.h"

namespace Engine {
struct Image;
}

namespace Sightframe {

enum class ImageFormat : int32_t { Grayscale, BGRA, YCbCr12, YCbCr21, Incomplete };
constexpr std::string_view WireName(ImageFormat) { return "Sightframe.AR.Image.ImageFormat"; }

// A picture as bytes, in one or more planes. A camera's has its brightness in the first and, at half the
// size, its colours in the second.
class ImageBuffer {
public:
    struct SerializedPlane {
        int32_t width = 0, height = 0;
        uint64_t bytesPerRow = 0, bytesPerPixel = 0;
        Bytes data;

        static constexpr std::string_view kName = "Sightframe.AR.Image.ImageBuffer+SerializedPlane";
        static void Fields(auto field, auto& self) {
            field("bytesPerPixel", self.bytesPerPixel);
            field("bytesPerRow", self.bytesPerRow);
            field("data", self.data);
            field("height", self.height);
            field("width", self.width);
        }
    };
    using Planes = std::vector<SerializedPlane>;

    struct CompressedImage {
        Bytes compressedData;

        static constexpr std::string_view kName = "Sightframe.AR.Image.ImageBuffer+CompressedImage";
        static void Fields(auto field, auto& self) { field("compressedData", self.compressedData); }
    };

    // As it travels: the planes are packed into one piece.
    struct Serialized {
        enum class SerializationMode : int32_t { Raw, Compressed };
        friend constexpr std::string_view WireName(SerializationMode) {
            return "Sightframe.AR.Image.ImageBuffer+Serialized+SerializationMode";
        }
        SerializationMode serializationMode = SerializationMode::Raw;
        ImageFormat format = ImageFormat::Grayscale;
        Planes serializedPlanes;
        std::optional<CompressedImage> compressedImage;

        static constexpr std::string_view kName = "Sightframe.AR.Image.ImageBuffer+Serialized";
        static void Fields(auto field, auto& self) {
            field("compressedImage", self.compressedImage);
            field("format", self.format);
            field("serializationMode", self.serializationMode);
            field("serializedPlanes", self.serializedPlanes);
        }
    };

    ImageBuffer(ImageFormat format, Planes planes);
    // Raises a failure when the copy says more than it holds.
    explicit ImageBuffer(Serialized copy);
    // What the engine has drawn, as its camera would tell it.
    static ImageBuffer FromColors(const Image& image);

    ImageFormat Format() const { return _format; }
    const Planes& AllPlanes() const { return _planes; }

    Serialized SerializeWithCompression(bool compress, int compressionQuality) const;
    Serialized Serialize() const { return SerializeWithCompression(true, 70); }

private:
    ImageFormat _format;
    Planes _planes;
    EngineMemory::Share _held;
};

}  // namespace Sightframe
