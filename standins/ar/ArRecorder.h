/*
 * Gathers camera pictures with their time and pose into one deque of moments, and makes films from
 * such moments. Preview, research and unpack each have a Work object, through which the getters
 * read progress and the cancel calls raise a flag. Futures of running jobs are held in _working.
 */
#pragma once

#include <deque>
#include <future>

#include "engine/render/Image.h"
#include "sightframe/kit/Engine.h"

namespace Orvex::StandIns {

// Keeps the last pictures of the phone's camera and where it was, and makes real films of them.
class ArRecorder : public Sightframe::EngineRecorder {
public:
    // Stands in that place as long as it is there.
    explicit ArRecorder(ArRecorder*& place) : _place(place) { _place = this; }
    ~ArRecorder() override;

    // With every frame of the phone.
    void See(const Sightframe::EngineFrame& frame, float seconds);

    void Start(const Sightframe::ARRecorderConfig& config) override;
    void Stop(const Sightframe::ARRecordingPreviewConfig& preview,
              const Sightframe::ARRecordingResearchConfig& research,
              const Sightframe::ARRecordingUnpackConfig& unpack, Answers answers) override;
    // Can be asked while a job writes to it, as the number is atomic. It is 0 until something has
    // been written.
    float PreviewProgress() const override { return _preview->progress; }
    float ResearchProgress() const override { return _research->progress; }
    float UnpackProgress() const override { return _unpack->progress; }
    // Only raises a flag and returns at once. A job stops when it looks at the flag itself.
    void CancelPreview() override { _preview->isCancelled = true; }
    void CancelResearch() override { _research->isCancelled = true; }
    void CancelUnpack() override { _unpack->isCancelled = true; }
    // As a tar file.
    void ArchiveWorkingDirectory(const std::filesystem::path& source,
                                 const std::filesystem::path& destination) override;
    void SetApplicationName(const std::string& name) override { _applicationName = name; }
    void SetPointOfInterest(const std::string& name) override { _pointOfInterest = name; }

private:
    struct Moment {
        double time;
        glm::mat4 pose;
        Engine::Image picture;
    };
    // Held by shared pointers, so a job can keep its own progress and flag for as long as it needs
    // them.
    struct Work {
        std::atomic<float> progress = 0;
        std::atomic<bool> isCancelled = false;
    };
    using Moments = std::shared_ptr<const std::deque<Moment>>;

    std::string Data(const std::deque<Moment>& moments) const;
    // Static, and given its moments as a shared pointer to a const deque, so it needs nothing of
    // the recorder's own _moments.
    static Sightframe::ARRecordingStatus Encode(const Moments& moments,
                                                const Sightframe::AREncodingConfig& config, int framerate,
                                                Work& work, std::filesystem::path& video, std::string& psnr);

    // Bound to the caller's pointer itself and not to a copy of it, so writing here changes what
    // the caller sees.
    ArRecorder*& _place;
    Sightframe::ARRecorderConfig _config;
    std::string _applicationName, _pointOfInterest;
    std::deque<Moment> _moments;
    double _time = 0, _next = 0;
    bool _isRecording = false;
    std::shared_ptr<Work> _preview = std::make_shared<Work>(), _research = std::make_shared<Work>(),
                          _unpack = std::make_shared<Work>();
    std::vector<std::future<void>> _working;
};

}  // namespace Orvex::StandIns
