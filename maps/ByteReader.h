#pragma once

#include <concepts>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Corvane::Platform::Maps {

// Reads numbers that begin with their highest byte. Raises a failure at the end of the bytes.
class ByteReader {
public:
    explicit ByteReader(std::string_view bytes) : _left(bytes) {}

    template <std::integral T>
    T Read() {
        std::make_unsigned_t<T> value = 0;
        for (const char byte : Bytes(sizeof(T)))
            value = std::make_unsigned_t<T>(uint64_t(value) << 8 | uint8_t(byte));
        return T(value);
    }
    // Seven bits a byte, the lowest first.
    uint64_t ReadVarInt() {
        uint64_t value = 0;
        for (int shift = 0; shift < 70; shift += 7) {
            const auto byte = Read<uint8_t>();
            value |= uint64_t(byte & 0x7F) << shift;
            if (byte < 0x80) break;
        }
        return value;
    }
    // How many entries follow, of so many bytes each at least.
    size_t ReadCount(size_t least = 1) {
        const uint64_t count = ReadVarInt();
        if (count > _left.size() / least) throw std::out_of_range("a list that is longer than its tile");
        return size_t(count);
    }
    std::string_view ReadString() { return Bytes(Read<uint16_t>()); }
    std::string_view Bytes(size_t count) {
        if (count > _left.size()) throw std::out_of_range("the tile ends too early");
        const std::string_view bytes = _left.substr(0, count);
        _left.remove_prefix(count);
        return bytes;
    }
    std::string_view Rest() { return Bytes(_left.size()); }

private:
    std::string_view _left;
};

// Writes what ByteReader reads.
struct ByteWriter {
    template <std::integral T>
    void Write(T value) {
        for (int shift = int(sizeof(T)) * 8 - 8; shift >= 0; shift -= 8)
            bytes += char(uint64_t(value) >> shift);
    }
    void WriteVarInt(uint64_t value) {
        for (; value > 0x7F; value >>= 7) bytes += char(value | 0x80);
        bytes += char(value);
    }
    void WriteString(std::string_view text) {
        Write(uint16_t(text.size()));
        bytes += text;
    }
    std::string& bytes;
};

}  // namespace Corvane::Platform::Maps
