#pragma once

#include <memory>

#include "sightframe/serialization/BinaryFormat.h"

namespace Sightframe {

struct MarkerMetadata;

// How what a marker tells becomes bytes.
class IMetadataSerializer {
public:
    virtual ~IMetadataSerializer() = default;
    virtual Bytes Serialize(const MarkerMetadata& metadata) const = 0;
    // Raises a failure when the bytes are something else. What comes after them is left alone.
    virtual MarkerMetadata Deserialize(BytesView bytes) const = 0;
};

class BasicMetadataSerializer : public IMetadataSerializer {
public:
    Bytes Serialize(const MarkerMetadata& metadata) const override;
    MarkerMetadata Deserialize(BytesView bytes) const override;
};

// What a marker tells the devices that see it: which session to join.
struct MarkerMetadata {
    enum class MarkerSource : int32_t { Device, Stationary };
    friend constexpr std::string_view WireName(MarkerSource) {
        return "Sightframe.Utilities.Marker.MarkerMetadata+MarkerSource";
    }

    std::string SessionIdentifier;
    MarkerSource Source = MarkerSource::Device;  // shown on a screen, or printed
    Bytes Data;                                  // the app's own
    std::shared_ptr<const IMetadataSerializer> Serializer = std::make_shared<BasicMetadataSerializer>();

    Bytes Serialize() const { return Serializer->Serialize(*this); }
    std::string ToString() const;

    static constexpr std::string_view kName = "Sightframe.Utilities.Marker.MarkerMetadata";
    static void Fields(auto field, auto& self) {
        Unsent serializer;
        field("Data", self.Data);
        field("Serializer", serializer);
        field("SessionIdentifier", self.SessionIdentifier);
        field("Source", self.Source);
    }
};

}  // namespace Sightframe
