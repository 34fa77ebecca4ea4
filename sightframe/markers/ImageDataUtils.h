#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/core/Log.h"

namespace Sightframe {

struct ImageDataUtils {
    enum class TransformType : int32_t {
        FlipHorizontal,
        FlipVertical,
        RotateClockwise,
        RotateCounterclockwise
    };
    friend constexpr std::string_view WireName(TransformType) {
        return "Sightframe.Utilities.Marker.ImageDataUtils+TransformType";
    }

    // A picture turned or mirrored, row by row; a turned one has as many columns as the other had rows. None
    // when the size isn't that of the picture.
    template <class T>
    static std::optional<std::vector<T>> Transform(std::span<const T> original, TransformType type,
                                                   size_t width, size_t height) {
        if (original.size() != width * height) {
            Engine::Log::Error("Dimensions of transformed array must match length of the original array.");
            return {};
        }
        std::vector<T> turned(original.size());
        for (size_t y = 0; y < height; ++y)
            for (size_t x = 0; x < width; ++x) {
                const size_t left = width - 1 - x, below = height - 1 - y;
                const size_t places[] = {x + below * width, left + y * width, below + x * height,
                                         y + left * height};
                turned[places[static_cast<size_t>(type)]] = original[x + y * width];
            }
        return turned;
    }
};

}  // namespace Sightframe
