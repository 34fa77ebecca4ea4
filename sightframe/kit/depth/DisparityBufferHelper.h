/*
 * Arithmetic for depth pictures that keeps no state: a float is brought down to 16 bits by moving
 * its bits, and matrices for texture coordinates are put together from two aspects and an angle in
 * degrees.
 */
#pragma once

#include <bit>
#include <cmath>
#include <cstdint>
#include <glm/mat4x4.hpp>

namespace Sightframe {

struct DisparityBufferHelper {
    // In half the bits, cut off rather than rounded; what is too large becomes infinite.
    static constexpr uint16_t SingleToHalf(float single) {
        const auto bits = std::bit_cast<uint32_t>(single);
        const uint32_t sign = bits >> 16 & 0x8000, mantissa = bits & 0x7FFFFF;
        const int exponent = int(bits >> 23 & 0xFF) - 127;
        if (exponent == 128) return uint16_t(sign | 0x7C00 | mantissa >> 13);
        if (exponent > 15) return uint16_t(sign | 0x7C00);
        // The exponent's offset changes from 127 to 15 and the mantissa loses its low 13 bits: 1.5
        // has exponent 0 and becomes 0x3E00.
        if (exponent >= -14) return uint16_t(sign | uint32_t(exponent + 15) << 10 | mantissa >> 13);
        // Too small for a normal half: the leading 1, otherwise implied, is written out and moved
        // down along with the mantissa. 2^-15 becomes 0x0200 and 2^-24 becomes 1; what is smaller
        // still ends as a zero with its sign.
        if (exponent >= -24)
            return uint16_t(sign | (0x0400u >> (-exponent - 14)) | mantissa >> (-exponent - 1));
        return uint16_t(sign);
    }

    // Turn texture coordinates about the middle of a picture, from one with the first sides to one with the
    // second.
    static glm::mat4 GetForwardTransform(float sourceAspect, float destinationAspect, float rotationDegrees) {
        const float k = destinationAspect / sourceAspect, c = Cos(rotationDegrees), s = Sin(rotationDegrees);
        return Affine(c, s, -k * s, k * c, 0.5f * k * s - 0.5f * c + 0.5f, -0.5f * s - 0.5f * k * c + 0.5f);
    }
    static glm::mat4 GetBackwardTransform(float sourceAspect, float destinationAspect,
                                          float rotationDegrees) {
        const float k = sourceAspect / destinationAspect, c = Cos(rotationDegrees), s = Sin(rotationDegrees);
        // The last two numbers keep (0.5, 0.5) where it is. With k = 0.5 and no turn, y becomes
        // 0.5 * y + 0.25.
        return Affine(c, -s, k * s, k * c, 0.5f * s - 0.5f * c + 0.5f, -0.5f * k * s - 0.5f * k * c + 0.5f);
    }

private:
    static float Cos(float degrees) { return std::cos(glm::radians(degrees)); }
    static float Sin(float degrees) { return std::sin(glm::radians(degrees)); }
    static glm::mat4 Affine(float m00, float m01, float m10, float m11, float m03, float m13) {
        // glm takes columns, so the numbers of one row stand apart here.
        return {m00, m10, 0, 0, m01, m11, 0, 0, 0, 0, 1, 0, m03, m13, 0, 1};
    }
};

}  // namespace Sightframe
