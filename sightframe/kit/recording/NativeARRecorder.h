#pragma once

#include "engine/core/Task.h"
#include "sightframe/kit/ARSession.h"
#include "sightframe/kit/recording/ARRecording.h"

namespace Sightframe {

// Keeps what a session sees, and makes a film or a package for research of it.
class NativeARRecorder {
public:
    // Null for a session that isn't this device's own.
    static std::unique_ptr<NativeARRecorder> CreateRecorder(IARSession& session, Container& scope);

    void Start(const ARRecorderConfig& config = {}) { _engine->Start(config); }

    // Each result is made in the background, and can be given up.
    struct Results {
        Task<ARRecordingPreviewResults> preview;
        Task<ARRecordingResearchResults> research;
        Task<ARRecordingUnpackResults> unpack;
    };
    Results Stop(const ARRecordingPreviewConfig& preview, const ARRecordingResearchConfig& research,
                 const ARRecordingUnpackConfig& unpack);
    float PreviewProgress() const { return _engine->PreviewProgress(); }  // up to 1
    float ResearchProgress() const { return _engine->ResearchProgress(); }
    float UnpackProgress() const { return _engine->UnpackProgress(); }
    void CancelPreview() { _engine->CancelPreview(); }
    void CancelResearch() { _engine->CancelResearch(); }
    void CancelUnpack() { _engine->CancelUnpack(); }

    void ArchiveWorkingDirectory(const std::filesystem::path& sourceDirectoryPath,
                                 const std::filesystem::path& destinationArchivePath) {
        _engine->ArchiveWorkingDirectory(sourceDirectoryPath, destinationArchivePath);
    }
    void SetApplicationName(const std::string& applicationName) {
        _engine->SetApplicationName(applicationName);
    }
    void SetPointOfInterest(const std::string& pointOfInterest) {
        _engine->SetPointOfInterest(pointOfInterest);
    }

private:
    NativeARRecorder(std::unique_ptr<EngineRecorder> engine, FrameLoop& loop)
        : _engine(std::move(engine)), _loop(loop) {}

    const std::unique_ptr<EngineRecorder> _engine;
    FrameLoop& _loop;
};

}  // namespace Sightframe
