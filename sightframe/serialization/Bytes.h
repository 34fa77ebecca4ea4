#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Names.h"
#include "runtime/data/Guid.h"

namespace Sightframe {

using namespace Engine;
using Corvane::Guid;
using namespace Corvane::Literals;

using Bytes = std::vector<uint8_t>;
using BytesView = std::span<const uint8_t>;

// What came from outside can't be read, or what should go out can't be written.
struct StreamError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

inline Bytes ToBytes(std::string_view text) { return {text.begin(), text.end()}; }
inline std::string_view AsChars(BytesView bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
// Bytes that are no valid UTF-8 become replacement characters.
std::string ToText(BytesView bytes);

// Takes bytes from the front.
class ByteReader {
public:
    explicit ByteReader(BytesView bytes) : _rest(bytes) {}

    BytesView Rest() const { return _rest; }
    BytesView Take(uint64_t size) {
        if (size > _rest.size()) throw StreamError("Could not read the entire required buffer.");
        const BytesView taken = _rest.first(size);
        _rest = _rest.subspan(size);
        return taken;
    }
    uint8_t Byte() {
        if (_rest.empty()) throw StreamError("End of stream encountered when we still needed more data.");
        return Take(1)[0];
    }

private:
    BytesView _rest;
};

}  // namespace Sightframe
