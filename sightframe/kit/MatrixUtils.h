/*
 * Reads position and rotation out of a matrix, which must carry no scale, as the rotation's sizes
 * come from its diagonal.
 */
#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>

namespace Sightframe {

struct MatrixUtils {
    static glm::vec3 ToPosition(const glm::mat4& matrix) { return glm::vec3(matrix[3]); }
    static glm::quat ToRotation(const glm::mat4& matrix) {
        const float x = matrix[0][0], y = matrix[1][1], z = matrix[2][2];
        // Rounding can bring the square slightly below 0, where the root would be NaN.
        const auto half = [](float square, float sign) {
            return std::copysign(std::sqrt(std::max(0.f, square)) / 2, sign == 0 ? 1 : sign);
        };
        return {half(1 + x + y + z, 1), half(1 + x - y - z, matrix[1][2] - matrix[2][1]),
                half(1 - x + y - z, matrix[2][0] - matrix[0][2]),
                half(1 - x - y + z, matrix[0][1] - matrix[1][0])};
    }
};

}  // namespace Sightframe
