#pragma once

#include <functional>
#include <glm/mat3x2.hpp>

#include "sightframe/kit/ARCamera.h"
#include "sightframe/kit/recording/ARRecording.h"
#include "sightframe/kit/records/ARAnchor.h"
#include "sightframe/kit/records/ARConfiguration.h"
#include "sightframe/kit/records/ARHitTestResult.h"
#include "sightframe/kit/records/ARLightEstimate.h"
#include "sightframe/kit/records/ARMap.h"
#include "sightframe/kit/records/ARPointCloud.h"

namespace Engine {
class Texture;
struct Image;
struct LocationReading;
}  // namespace Engine

// What finds out where the phone is and what lies around it. It stands outside of the game: on a phone its
// maker's, on this machine a stand-in. In its frame y points down; lengths are metres. Whoever holds one of
// its objects owns it; the last one to let go, on any thread, gives it back.
namespace Sightframe {

class DisparityBuffer;
class ImageBuffer;

enum class ARHardwareCapability : int32_t {
    NotCapable,
    CheckFailedWithError,
    CheckFailedWithTimeout,
    Capable = 4
};
constexpr std::string_view WireName(ARHardwareCapability) {
    return "Sightframe.AR.Configuration.ARHardwareCapability";
}
enum class ARSoftwareSupport : int32_t { NotSupported, SupportedNeedsUpdate, Supported };
constexpr std::string_view WireName(ARSoftwareSupport) {
    return "Sightframe.AR.Configuration.ARSoftwareSupport";
}

enum class ARError : int32_t {
    UnsupportedConfiguration = 100,
    SensorUnavailable,
    SensorFailed,
    CameraUnauthorized,
    WorldTrackingFailed = 200,
    InvalidReferenceImage = 300,
    AvailabilityFailure = 400,
};
constexpr std::string_view WireName(ARError) { return "Sightframe.AR.ARError"; }

// What becomes of an earlier run; any of them together.
enum class RunOptions : int32_t { None, ResetTracking, RemoveExistingAnchors };
constexpr std::string_view WireName(RunOptions) { return "Sightframe.AR.ARSession+RunOptions"; }
constexpr RunOptions operator|(RunOptions a, RunOptions b) { return RunOptions(int32_t(a) | int32_t(b)); }
constexpr bool Includes(RunOptions options, RunOptions option) { return int32_t(options) & int32_t(option); }

// What it knows of a picture that it looks for.
class EngineReferenceImage {
public:
    virtual ~EngineReferenceImage() = default;

private:
    const EngineMemory::Share _held{524'496};
};

enum class MonoDepthError : int32_t {
    None,
    Unknown,
    InternalError,
    InvalidArgument,
    InvalidFormat,
    InvalidImage,
    InvalidModel,
    InvalidOperation,
    InvalidOption,
    IoError,
    MissingOption,
    NotImplemented,
    OperationFailed,
    OutOfBounds,
    OutOfMemory,
    RequestCancelled,
    UnsupportedRevision,
};
constexpr std::string_view WireName(MonoDepthError) { return "Sightframe.AR.Depth.MonoDepth+Error"; }

class EngineCamera {
public:
    virtual ~EngineCamera() = default;

    // For no screen in particular.
    Sightframe::TrackingState trackingState = TrackingState::Normal;
    Sightframe::TrackingStateReason trackingStateReason = TrackingStateReason::None;
    glm::ivec2 imageResolution{0}, cpuImageResolution{0};
    glm::mat3 intrinsics{1}, cpuIntrinsics{1};
    glm::mat4 transform{1}, projectionMatrix{1};

    virtual glm::mat4 CalculateProjectionMatrix(const Viewport& viewport, float near, float far) const = 0;
    virtual glm::mat4 GetViewMatrix(ScreenOrientation orientation) const = 0;
    virtual glm::vec2 ProjectPoint(const glm::vec3& point, const Viewport& viewport) const = 0;
};

// One moment: what the camera saw and what was known then. Costly things are made when they are first asked
// for, and are null when there are none.
class EngineFrame {
public:
    virtual ~EngineFrame() = default;
    virtual std::shared_ptr<const EngineCamera> GetCamera() const = 0;
    // The picture in colour, or its brightness and its colours apart.
    virtual std::vector<std::shared_ptr<Texture>> GetGPUTextures() const = 0;
    virtual std::shared_ptr<const ImageBuffer> GetCPUImage() const = 0;
    virtual std::shared_ptr<const DisparityBuffer> GetDisparityBuffer() const = 0;
    virtual std::optional<ARLightEstimate> GetLightEstimate() const = 0;
    virtual Anchors GetAnchors() const = 0;
    virtual Maps GetMaps() const = 0;
    virtual std::optional<ARPointCloud> GetFeaturePoints() const = 0;
    // The point runs from 0 to 1, from the bottom left. The nearest comes first.
    virtual std::vector<ARHitTestResult> HitTest(const Viewport& viewport, glm::vec2 point,
                                                 ARHitTestResultType types) const = 0;
    // From a point of the viewport to one of the picture, both from 0 to 1 and from the top left.
    virtual glm::mat3x2 CalculateDisplayTransform(const Viewport& viewport) const = 0;
    // Gives back picture and depth before the rest.
    virtual void ReleaseImageAndTextures() = 0;
};

// Called on any thread.
struct EngineEvents {
    std::function<void(std::shared_ptr<EngineFrame>)> didUpdateFrame;
    std::function<void(Anchors)> didAddAnchors, didUpdateAnchors, didRemoveAnchors;
    std::function<void(Maps)> didAddMaps, didUpdateMaps;
    std::function<void(std::shared_ptr<const EngineCamera>)> cameraDidChangeTrackingState;
    std::function<void()> wasInterrupted, interruptionEnded;
    std::function<void(ARError)> didFailWithError;
    std::function<bool()> shouldAttemptRelocalization;
};

// Ends with its owner; no event comes afterwards.
class EngineSession {
public:
    virtual ~EngineSession() = default;
    virtual void Run(const ARWorldTrackingConfiguration& configuration, RunOptions options) = 0;
    virtual void Pause() = 0;
    virtual void AddAnchor(const ARAnchor& anchor) = 0;
    virtual void RemoveAnchor(const Guid& identifier) = 0;
    // None while it doesn't know its depth model.
    virtual std::optional<ModelParams> GetMonoDepthModelParams() const = 0;
};

// Its large files: fetched in the background and kept.
enum class FilePreloadStatus : int32_t { Invalid, NotStarted, Downloading, Finished, Failed };
constexpr std::string_view WireName(FilePreloadStatus) {
    return "Sightframe.Utilities.Downloader.FilePreloadStatus";
}
class EngineFilePreloader {
public:
    virtual ~EngineFilePreloader() = default;
    virtual void Download(const std::vector<std::string>& urls) = 0;
    virtual bool ExistsInCache(const std::string& url) const = 0;
    virtual bool IsDownloadFinished(const std::string& url) const = 0;
    virtual float CurrentProgress(const std::string& url) const = 0;
    virtual FilePreloadStatus GetStatus(const std::string& url) const = 0;
};

// Records the session of its stage. Answers come on any thread, each once.
class EngineRecorder {
public:
    struct Answers {
        std::function<void(ARRecordingPreviewResults)> preview;
        std::function<void(ARRecordingResearchResults)> research;
        std::function<void(ARRecordingUnpackResults)> unpack;
    };
    virtual ~EngineRecorder() = default;
    virtual void Start(const ARRecorderConfig& config) = 0;
    virtual void Stop(const ARRecordingPreviewConfig& preview, const ARRecordingResearchConfig& research,
                      const ARRecordingUnpackConfig& unpack, Answers answers) = 0;
    virtual float PreviewProgress() const = 0;
    virtual float ResearchProgress() const = 0;
    virtual float UnpackProgress() const = 0;
    virtual void CancelPreview() = 0;
    virtual void CancelResearch() = 0;
    virtual void CancelUnpack() = 0;
    virtual void ArchiveWorkingDirectory(const std::filesystem::path& source,
                                         const std::filesystem::path& destination) = 0;
    virtual void SetApplicationName(const std::string& name) = 0;
    virtual void SetPointOfInterest(const std::string& name) = 0;
};

// Hears where the device is.
class EngineLocationSession {
public:
    virtual ~EngineLocationSession() = default;
    virtual void StatusUpdate(int32_t status) = 0;
    virtual void LocationUpdate(const LocationReading& reading) = 0;
};

class ArEngine {
public:
    virtual ~ArEngine() = default;
    // Whether the phone can track the world. The answer comes on any thread.
    virtual void CheckCapabilityAndSupport(
        std::function<void(ARHardwareCapability, ARSoftwareSupport)> answer) = 0;
    virtual std::unique_ptr<EngineSession> Open(const Guid& stageIdentifier, EngineEvents events) = 0;
    virtual std::vector<ARVideoFormat> GetSupportedVideoFormats() const = 0;
    // For sessions to look for; it is so wide in the real world. Null when it can't be told from others.
    virtual std::shared_ptr<const EngineReferenceImage> CreateReferenceImage(const Image& picture,
                                                                             float physicalWidth) = 0;

    // Its depth model, for single pictures. All answers come on any thread.
    using DepthAnswer = std::function<void(MonoDepthError, std::shared_ptr<const DisparityBuffer>)>;
    virtual void LoadDepthModel(std::function<void(MonoDepthError, ModelParams)> answer) = 0;
    virtual void PredictDepth(std::shared_ptr<EngineFrame> frame, DepthAnswer answer) = 0;
    virtual void PredictDepth(std::shared_ptr<Texture> picture, DepthAnswer answer) = 0;

    virtual std::unique_ptr<EngineFilePreloader> OpenFilePreloader() = 0;
    virtual std::unique_ptr<EngineRecorder> OpenRecorder(const Guid& stageIdentifier) = 0;
    virtual std::unique_ptr<EngineLocationSession> OpenLocationSession(const Guid& stageIdentifier) = 0;

    // Where it gets two files from: its words for what it recognises, and its depth model. Addresses have up
    // to 200 letters; false when it doesn't take one.
    virtual bool SetDbowUrl(std::string url) = 0;
    virtual std::string GetDbowUrl() const = 0;
    virtual bool SetMonodepthUrl(std::string url) = 0;
    virtual std::string GetMonodepthUrl() const = 0;
};

}  // namespace Sightframe
