#pragma once

#include <array>
#include <glm/vec3.hpp>

#include "engine/render/Image.h"
#include "sightframe/markers/MarkerMetadata.h"

namespace Sightframe {

struct MarkerGenerationResult {
    Image RawPixels;
    std::string EncodedText;
};

struct QrMarkerGenerator {
    // Makes codes to print from their text; a setting.
    static inline std::string PrintingSite = "https://localhost/qr";

    // A code that others can scan. Raises a failure when it would hold too much.
    static MarkerGenerationResult GenerateBarcode(const MarkerMetadata& metadata, int width, int height);

    // Where the corners of a code on a screen are, in metres around its middle.
    static std::array<glm::vec3, 4> GetRealWorldPointPositions(glm::vec2 center,
                                                               const std::array<glm::vec2, 4>& points,
                                                               float dotsPerInch);
};

}  // namespace Sightframe
