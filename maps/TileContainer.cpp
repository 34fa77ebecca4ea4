#include "maps/TileContainer.h"

#include <openssl/sha.h>
#include <zlib.h>

#include <charconv>
#include <nlohmann/json.hpp>

#include "engine/device/Json.h"
#include "engine/text/Format.h"
#include "maps/ByteReader.h"
#include "runtime/text/Base64.h"

namespace Corvane::Platform::Maps {

namespace {

constexpr int32_t kMagic = 0x44524154;
constexpr uint16_t kVersion = 9;
constexpr size_t kMostBytes = 64 << 20;  // of an opened container

template <size_t N>
void ReadHex(const nlohmann::json& from, std::array<uint8_t, N>& bytes) {
    const std::string text = from;
    if (text.size() != N * 2) throw std::invalid_argument("maps.json: a key of another length");
    for (size_t i = 0; i < N; ++i) bytes[i] = uint8_t(std::stoi(text.substr(i * 2, 2), nullptr, 16));
}

class TileCrypt {
public:
    TileCrypt(const TileSecrets& secrets, const TileCoord& tile, int epoch, int64_t tileKey)
        : _state(secrets.initialState) {
        std::string key;
        for (size_t i = 0; i < 16; ++i)
            key += char(secrets.keyPart1[i] * secrets.multiplier ^ secrets.keyPart2[i]);
        ByteWriter writer{key};
        writer.Write(int32_t(tile.x));
        writer.Write(int32_t(tile.y));
        writer.Write(int32_t(tile.zoom));
        writer.Write(kVersion);
        writer.Write(uint16_t(epoch));
        writer.Write(tileKey);
        uint8_t j = 0;
        for (size_t i = 0; i < 256; ++i) {
            j = uint8_t(j + _state[i] + uint8_t(key[i % key.size()]));
            std::swap(_state[i], _state[j]);
        }
        for (int i = 0; i < 256; ++i) Next();
    }
    std::string Run(std::string_view text) {
        std::string result(text);
        for (char& byte : result) byte = char(uint8_t(byte) ^ Next());
        return result;
    }

private:
    uint8_t Next() {
        _j = uint8_t(_j + _state[++_i]);
        std::swap(_state[_i], _state[_j]);
        return _state[uint8_t(_state[_i] + _state[_j])];
    }
    std::array<uint8_t, 256> _state;
    uint8_t _i = 0, _j = 0;
};

std::string Inflate(std::string_view packed) {
    z_stream stream{};
    if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) throw std::bad_alloc();
    const std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, inflateEnd);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = uInt(packed.size());
    std::string plain;
    for (int result = Z_OK; result != Z_STREAM_END;) {
        const size_t done = plain.size();
        plain.resize(done + std::max<size_t>(packed.size() * 4, 4096));
        stream.next_out = reinterpret_cast<Bytef*>(plain.data() + done);
        stream.avail_out = uInt(plain.size() - done);
        result = inflate(&stream, Z_NO_FLUSH);
        if (result != Z_OK && result != Z_STREAM_END) throw std::invalid_argument("corrupted tile data");
        plain.resize(stream.total_out);
        if (plain.size() > kMostBytes) throw std::invalid_argument("a tile that is too large");
    }
    return plain;
}

std::string Deflate(std::string_view plain) {
    z_stream stream{};
    if (deflateInit2(&stream, 6, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    const std::unique_ptr<z_stream, decltype(&deflateEnd)> end(&stream, deflateEnd);
    std::string packed(deflateBound(&stream, uLong(plain.size())), 0);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(plain.data()));
    stream.avail_in = uInt(plain.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = uInt(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    return packed;
}

}  // namespace

TileSecrets TileSecrets::Load(const std::filesystem::path& shipped) {
    const nlohmann::json file = Engine::LoadJson(shipped / "maps.json");
    TileSecrets secrets;
    secrets.salt = file.at("salt");
    secrets.multiplier = file.at("multiplier");
    ReadHex(file.at("initialState"), secrets.initialState);
    ReadHex(file.at("keyPart1"), secrets.keyPart1);
    ReadHex(file.at("keyPart2"), secrets.keyPart2);
    return secrets;
}

std::string OpenContainer(const TileSecrets& secrets, const TileCoord& tile, std::string_view container) {
    ByteReader reader(container);
    if (const auto magic = reader.Read<int32_t>(); magic != kMagic)
        throw std::invalid_argument(Engine::Format("corrupted tile data, bad magic. {0}", magic));
    if (const auto version = reader.Read<uint16_t>(); version != kVersion)
        throw std::invalid_argument(Engine::Format("unexpected tile format, wanted v3, got {0}", version));
    const auto epoch = reader.Read<int32_t>();
    const auto tileKey = reader.Read<int64_t>();
    return Inflate(TileCrypt(secrets, tile, epoch, tileKey).Run(reader.Rest()));
}

std::string CloseContainer(const TileSecrets& secrets, const TileCoord& tile, int epoch, int64_t tileKey,
                           std::string_view payload) {
    std::string container;
    ByteWriter writer{container};
    writer.Write(kMagic);
    writer.Write(kVersion);
    writer.Write(int32_t(epoch));
    writer.Write(tileKey);
    return container + TileCrypt(secrets, tile, epoch, tileKey).Run(Deflate(payload));
}

std::string TileName(const TileSecrets& secrets, const TileCoord& tile, int epoch,
                     std::optional<int> bundledLevel) {
    std::string text = secrets.salt;
    for (const int part : {epoch, tile.zoom, tile.x, tile.y}) text += "/" + std::to_string(part);
    if (bundledLevel) text += "/" + std::to_string(*bundledLevel);
    char hash[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const uint8_t*>(text.data()), text.size(), reinterpret_cast<uint8_t*>(hash));
    std::string name;
    for (const char letter : ToBase64({hash, sizeof hash}))
        name += letter == '/' ? "-" : letter == '+' ? "%2B" : letter == '=' ? "%3D" : std::string(1, letter);
    return name;
}

std::string FormatPrintf(std::string_view pattern, int epoch, std::string_view name) {
    constexpr size_t kMostDigits = 3;
    const std::string arguments[] = {std::to_string(epoch), std::string(name)};
    std::string result;
    size_t used = 0;
    for (;; ++used) {
        const size_t place = pattern.find('%');
        result += pattern.substr(0, place);
        if (place == pattern.npos) break;
        pattern.remove_prefix(place + 1);
        const bool hasZeros = pattern.starts_with('0');
        pattern.remove_prefix(hasZeros);
        const size_t digits = std::min(pattern.find_first_not_of("0123456789"), pattern.size());
        size_t width = 0;
        std::from_chars(pattern.data(), pattern.data() + std::min(digits, kMostDigits), width);
        pattern.remove_prefix(digits);
        if (!pattern.starts_with('d') && !pattern.starts_with('s'))
            throw std::invalid_argument("Unrecognized string formatting parameter");
        const std::string argument = used < 2 ? arguments[used] : "";
        if (pattern[0] == 'd' && argument.size() < width)
            result.append(width - argument.size(), hasZeros ? '0' : ' ');
        result += argument;
        pattern.remove_prefix(1);
    }
    if (used != 2)
        throw std::invalid_argument(
            Engine::Format("Found {0} parameters in format string, expected {1}", used, 2));
    return result;
}

}  // namespace Corvane::Platform::Maps
