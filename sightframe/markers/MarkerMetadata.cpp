#include "sightframe/markers/MarkerMetadata.h"

#include "sightframe/serialization/NetStream.h"

namespace Sightframe {

Bytes BasicMetadataSerializer::Serialize(const MarkerMetadata& metadata) const {
    NetWriter out;
    out.Put(metadata.SessionIdentifier);
    out.Fixed(static_cast<int32_t>(metadata.Source));
    out.Fixed(static_cast<int32_t>(metadata.Data.size()));
    out.Block(metadata.Data);
    return std::move(out.bytes);
}

MarkerMetadata BasicMetadataSerializer::Deserialize(BytesView bytes) const {
    NetReader in(bytes);
    MarkerMetadata metadata;
    metadata.SessionIdentifier = in.Get<std::string>();
    metadata.Source = static_cast<MarkerMetadata::MarkerSource>(in.Fixed<int32_t>());
    const auto size = in.Fixed<int32_t>();
    if (size < 0) throw StreamError("A marker can't hold less than nothing.");
    const BytesView data = in.Rest().first(std::min(in.Rest().size(), static_cast<size_t>(size)));
    metadata.Data.assign(data.begin(), data.end());
    return metadata;
}

std::string MarkerMetadata::ToString() const {
    return "MarkerMetadata (SessionIdentifier: " + SessionIdentifier +
           ", Source: " + (Source == MarkerSource::Device ? "Device" : "Stationary") +
           ", Data Length: " + std::to_string(Data.size()) + ")";
}

}  // namespace Sightframe
