#include "maps/TileCoord.h"

namespace Corvane::Platform::Maps {

TileCoord::TileCoord(int zoom, int64_t x, int64_t y) : zoom(zoom) {
    const int64_t count = int64_t(1) << std::clamp(zoom, 0, 30);
    this->x = int((x % count + count) % count);
    this->y = int(std::clamp<int64_t>(y, 0, count - 1));
}

TileCoord TileCoord::Parent(int levels) const {
    return levels > zoom ? TileCoord() : TileCoord(zoom - levels, x >> levels, y >> levels);
}

uint64_t TileCoord::Index() const {
    constexpr uint64_t kPattern = 0x0155400000000000;  // between the parts, so that mixed-up ids stand out
    return uint64_t(zoom) << 58 | kPattern | uint64_t(y) << 23 | uint64_t(x);
}

std::string TileCoord::ToString() const {
    return std::to_string(zoom) + ", " + std::to_string(x) + ", " + std::to_string(y);
}

std::vector<RingTileCoord> NeighborRing(int radius) {
    const auto sign = [](int value) { return (value > 0) - (value < 0); };
    const auto isOn = [radius](int x, int y) { return int(std::sqrt(double(x * x + y * y))) == radius; };
    std::vector<RingTileCoord> ring;
    if (radius < 0) return ring;
    int x = radius, y = 0;
    do {
        ring.push_back({x, y, radius});
        const int down = sign(y), right = sign(x);
        if (down != 0 && isOn(x - down, y)) {
            x -= down;
            continue;
        }
        y += right;
        if (right == 0 || !isOn(x, y)) x -= down;
    } while (y != 0 || x != radius);
    return ring;
}

}  // namespace Corvane::Platform::Maps
