#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

#include "maps/TileCoord.h"

namespace Corvane::Platform::Maps {

// What client and tile server have in common: "maps.json" among the shipped files.
struct TileSecrets {
    static TileSecrets Load(const std::filesystem::path& shipped);

    std::string salt;  // of the tiles' names
    std::array<uint8_t, 256> initialState{};
    std::array<uint8_t, 16> keyPart1{}, keyPart2{};
    uint8_t multiplier = 0;
};

// Tiles travel compressed and enciphered, with a key that depends on their place. Raises a failure for what
// is no such container.
std::string OpenContainer(const TileSecrets& secrets, const TileCoord& tile, std::string_view container);
std::string CloseContainer(const TileSecrets& secrets, const TileCoord& tile, int epoch, int64_t tileKey,
                           std::string_view payload);

// The name of a tile on its server; that of a bundle also says for which level it is wanted.
std::string TileName(const TileSecrets& secrets, const TileCoord& tile, int epoch,
                     std::optional<int> bundledLevel = {});
// Fills a pattern such as "?v=%d&t=%s", also with widths: "%05d".
std::string FormatPrintf(std::string_view pattern, int epoch, std::string_view name);

}  // namespace Corvane::Platform::Maps
