#pragma once

#include <span>

#include "sightframe/kit/ImageBuffer.h"

namespace Sightframe {

// One over the distance of what each point of a picture shows, a float each, the top row first; with the view
// from which it was seen.
class DisparityBuffer : public ImageBuffer {
public:
    struct SubSerialized {
        bool isKeyframe = false;
        ImageBuffer::Serialized serializedImage;
        glm::mat4 viewMatrix{1};

        static constexpr std::string_view kName = "Sightframe.AR.Depth.DisparityBuffer+SubSerialized";
        static void Fields(auto field, auto& self) {
            field("isKeyframe", self.isKeyframe);
            field("serializedImage", self.serializedImage);
            field("viewMatrix", self.viewMatrix);
        }
    };

    DisparityBuffer(std::vector<float> disparities, glm::ivec2 size, const glm::mat4& viewMatrix,
                    bool isKeyframe);
    // Raises a failure when it isn't one whole plane of floats.
    explicit DisparityBuffer(SubSerialized copy);

    static constexpr float ExtentNear = 0.5f, ExtentFar = 100;

    glm::mat4 ViewMatrix;
    bool IsKeyframe;  // else it only repeats an earlier one

    glm::ivec2 Size() const { return {AllPlanes()[0].width, AllPlanes()[0].height}; }
    std::span<const float> GetAsFloatArray() const;
    SubSerialized SubSerialize() const;
};

}  // namespace Sightframe
