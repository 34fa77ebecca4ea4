#pragma once

#include "sightframe/kit/Viewport.h"
#include "sightframe/kit/records/Record.h"

namespace Sightframe {

class EngineCamera;

enum class TrackingState : uint8_t { NotAvailable, Limited, Normal };
constexpr std::string_view WireName(TrackingState) { return "Sightframe.AR.Camera.TrackingState"; }
enum class TrackingStateReason : uint8_t {
    None,
    Initializing,
    ExcessiveMotion,
    InsufficientFeatures,
    Relocalizing,
};
constexpr std::string_view WireName(TrackingStateReason) {
    return "Sightframe.AR.Camera.TrackingStateReason";
}

// The phone's camera at one moment: where it was, in the scene, and how it sees.
class ARCamera {
public:
    struct Serialized {
        Sightframe::TrackingState trackingState{};
        Sightframe::TrackingStateReason trackingStateReason{};
        glm::ivec2 imageResolution{0}, cpuImageResolution{0};
        glm::mat4 transform{0}, projectionMatrix{0};
        float worldScale = 1;
        // For the screen of the device that tells it.
        glm::mat4 estimatedProjectionMatrix{0}, estimatedViewMatrix{0};

        static constexpr std::string_view kName = "Sightframe.AR.Camera.ARCamera+Serialized";
        static void Fields(auto field, auto& self) {
            field("cpuImageResolution", self.cpuImageResolution);
            field("estimatedProjectionMatrix", self.estimatedProjectionMatrix);
            field("estimatedViewMatrix", self.estimatedViewMatrix);
            field("imageResolution", self.imageResolution);
            field("projectionMatrix", self.projectionMatrix);
            field("trackingState", self.trackingState);
            field("trackingStateReason", self.trackingStateReason);
            field("transform", self.transform);
            field("worldScale", self.worldScale);
        }
    };

    ARCamera(std::shared_ptr<const EngineCamera> engine, float worldScale);
    // Of another device. Whatever is asked about a screen, it answers for its own.
    explicit ARCamera(const Serialized& copy) : _copy(copy) {}

    Sightframe::TrackingState TrackingState() const { return _copy.trackingState; }
    Sightframe::TrackingStateReason TrackingStateReason() const { return _copy.trackingStateReason; }
    glm::ivec2 ImageResolution() const { return _copy.imageResolution; }        // of the textures
    glm::ivec2 CPUImageResolution() const { return _copy.cpuImageResolution; }  // of the ImageBuffer
    const glm::mat4& Transform() const { return _copy.transform; }
    const glm::mat4& ProjectionMatrix() const { return _copy.projectionMatrix; }
    float WorldScale() const { return _copy.worldScale; }
    // Focal lengths on the diagonal, the middle of the picture in the last column.
    glm::mat4 Intrinsics() const;
    glm::mat4 CPUIntrinsics() const;

    // How a camera of the scene sees what this one does, over the whole viewport.
    glm::mat4 CalculateProjectionMatrix(const Viewport& viewport, float nearClipPlane,
                                        float farClipPlane) const;
    glm::mat4 GetViewMatrix(ScreenOrientation orientation) const;
    // In pixels, from the bottom left.
    glm::vec2 ProjectPoint(const glm::vec3& point, const Viewport& viewport) const;

    Serialized Serialize(const Viewport& screen) const;

private:
    std::shared_ptr<const EngineCamera> _engine;
    Serialized _copy;
    EngineMemory::Share _held;
};

}  // namespace Sightframe
