/*
 * Writes and reads the numbers, fractions and texts of the net stream, and decides which
 * differences between vectors or rotations count as none. A text is its length as a NetNumber,
 * followed by its bytes.
 */
#include "sightframe/serialization/NetStream.h"

#include <glm/gtx/norm.hpp>

namespace Sightframe {

void NetNumber::Write(NetWriter& out, uint64_t value) {
    // 300 goes out as AC 02: its low seven bits, 44, with 128 added as a sign that more follows,
    // then the remaining 2.
    for (; value > 127; value >>= 7) out.bytes.push_back(static_cast<uint8_t>(value | 128));
    out.bytes.push_back(static_cast<uint8_t>(value));
}
uint64_t NetNumber::Read(NetReader& in) {
    uint64_t value = 0;
    for (int shift = 0; shift < 63; shift += 7) {
        const uint8_t byte = in.Byte();
        value |= uint64_t{byte & 127u} << shift;
        if (byte < 128) return value;
    }
    // Nine bytes have given 63 bits by now, so the tenth may only add the top one.
    const uint8_t last = in.Byte();
    if (last > 1) throw StreamError("Cannot cast higher than a 64-bit intenger.");
    return value | uint64_t{last} << 63;
}

void NetFraction::Write(NetWriter& out, float value) {
    // The cast cuts: 0.5 becomes 127.
    out.Fixed(std::isfinite(value) ? static_cast<uint8_t>(std::clamp(value * 255, 0.f, 255.f)) : uint8_t{0});
}

void Net<std::string>::Write(NetWriter& out, const std::string& text) {
    out.Put(text.size());
    out.Block({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}
std::string Net<std::string>::Read(NetReader& in) {
    const size_t prefix = in.Rest().size();
    const auto size = in.Get<uint64_t>();
    if (prefix - in.Rest().size() > 5) throw StreamError("The length of a text takes too many bytes.");
    return ToText(in.Take(size));
}

static constexpr float kMoved2 = 9.99999944e-11f, kTurned = 0.99999899f;
bool NetEqual(const glm::vec3& a, const glm::vec3& b) { return glm::distance2(a, b) < kMoved2; }
bool NetEqual(const glm::vec4& a, const glm::vec4& b) { return glm::distance2(a, b) < kMoved2; }
bool NetEqual(const glm::quat& a, const glm::quat& b) { return glm::dot(a, b) > kTurned; }

}  // namespace Sightframe
