/*
 * Makes, takes in and prints ids of 16 bytes. New fills one with random bytes and HashOf with the
 * start of a SHA-256 digest; both finish in Stamped, which overwrites six bits, while From keeps
 * its bytes as they come. ToString walks the same table of places as Parse, so that text and bytes
 * turn into each other without loss.
 */
#include "runtime/data/Guid.h"

#include <openssl/evp.h>

#include <algorithm>
#include <random>
#include <stdexcept>

namespace Corvane {
namespace {

// Says how the id came to be, where every reader of ids looks for it.
Guid Stamped(Guid guid, uint8_t version) {
    // The third group of the text is stored turned round, so its first digit sits in byte 7, not
    // 6: with version 4, 0xab becomes 0x4b.
    guid.bytes[7] = static_cast<uint8_t>((guid.bytes[7] & 0x0f) | version << 4);
    guid.bytes[8] = static_cast<uint8_t>((guid.bytes[8] & 0x3f) | 0x80);
    return guid;
}

}  // namespace

Guid Guid::New() {
    Guid guid;
    std::random_device source;
    for (uint8_t& byte : guid.bytes) byte = static_cast<uint8_t>(source());
    return Stamped(guid, 4);
}

Guid Guid::HashOf(std::string_view bytes) {
    unsigned char digest[32];
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, nullptr, EVP_sha256(), nullptr))
        throw std::runtime_error("no digest can be made");
    Guid guid;
    std::copy_n(digest, guid.bytes.size(), guid.bytes.begin());
    return Stamped(guid, 8);
}

std::optional<Guid> Guid::From(std::string_view bytes) {
    Guid guid;
    if (bytes.size() != guid.bytes.size()) return {};
    std::ranges::copy(bytes, guid.bytes.begin());
    return guid;
}

std::string Guid::ToString() const {
    static constexpr std::string_view kDigits = "0123456789abcdef";
    std::string text;
    text.reserve(36);
    for (const uint8_t place : kPlaces) {
        // The size counts the hyphens already written, hence 13 and not 12 for the second.
        if (text.size() == 8 || text.size() == 13 || text.size() == 18 || text.size() == 23) text += '-';
        text += kDigits[bytes[place] >> 4];
        text += kDigits[bytes[place] & 15];
    }
    return text;
}

uint32_t Guid::Hash() const {
    const auto number = [this](int high, int second, int third, int low) {
        return uint32_t{bytes[high]} << 24 | uint32_t{bytes[second]} << 16 | uint32_t{bytes[third]} << 8 |
               bytes[low];
    };
    // Bytes 8, 9 and 11 to 14 play no part: ids that differ only there share a tag.
    return number(3, 2, 1, 0) ^ number(5, 4, 7, 6) ^ (uint32_t{bytes[10]} << 24 | bytes[15]);
}

}  // namespace Corvane
