/*
 * Gathers timed camera poses and pictures while a recording runs and, when it stops, turns them
 * into films, pose data and loose pictures. See adds moments between Start and Stop; Stop hands
 * them over as one unchanging list to three background jobs, which report through their answers on
 * their own threads. Each job has its own Work, which carries its progress out and a cancel flag
 * in. Packing a directory into a tar archive stands apart from all this and needs no recording.
 */
#include "standins/ar/ArRecorder.h"

#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/device/Files.h"
#include "engine/render/GpuHandle.h"
#include "engine/render/Texture.h"
#include "engine/text/Format.h"
#include "engine/video/Film.h"
#include "engine/video/FilmWriter.h"

namespace Orvex::StandIns {

using namespace Sightframe;

// At 30 a second these span about four seconds, so a longer WindowTime gets no more.
static constexpr size_t kMost = 120;  // pictures that are kept

ArRecorder::~ArRecorder() {
    // Another recorder may have taken the place since; that one must stay.
    if (_place == this) _place = nullptr;
    // Destroying a future from std::async waits for its thread, so the flags go up first to
    // shorten that wait.
    for (const auto& work : {_preview, _research, _unpack}) work->isCancelled = true;
}

void ArRecorder::Start(const ARRecorderConfig& config) {
    _config = config;
    // With a rate of 0 the step in See would be infinite, and nothing after the first moment would
    // be taken.
    _config.Framerate = std::max(config.Framerate, 1u);
    _moments.clear();
    _time = _next = 0;
    _isRecording = true;
}

void ArRecorder::See(const EngineFrame& frame, float seconds) {
    _time += seconds;
    if (!_isRecording || _time < _next) return;
    // Counted from the moment just taken, so the rate is a ceiling: at 30 with frames 0.02 s
    // apart, one taken at 0.02 makes the next due at 0.053, and it is taken at 0.06.
    _next = _time + 1.0 / _config.Framerate;
    Moment moment{_time, frame.GetCamera()->transform};
    // Without a graphics context the pose is still kept, with an empty picture that the jobs pass
    // over.
    if (GpuHandle::HasContext()) moment.picture = frame.GetGPUTextures()[0]->Read();
    _moments.push_back(std::move(moment));
    if (_moments.size() > kMost) _moments.pop_front();
}

std::string ArRecorder::Data(const std::deque<Moment>& moments) const {
    nlohmann::json frames = nlohmann::json::array();
    // glm stores matrices by column, so the pose's translation is at indices 12 to 14 of the
    // sixteen.
    for (const Moment& moment : moments)
        frames.push_back({{"time", moment.time},
                          {"pose", std::vector<float>(&moment.pose[0][0], &moment.pose[0][0] + 16)}});
    return nlohmann::json{
        {"application", _applicationName}, {"pointOfInterest", _pointOfInterest}, {"frames", frames}}
        .dump();
}

// How much of the pictures is left in the film, in decibels.
static double MeasurePSNR(const std::filesystem::path& video, const std::vector<const Image*>& pictures) {
    std::string error;
    const auto film = Film::Open(video, error);
    double squares = 0, count = 0;
    for (size_t i = 0; film && i < pictures.size();) {
        const auto piece = film->Read(0, pictures[i]->size);
        if (!piece) break;
        // A piece without a picture doesn't advance i, so film and originals stay in step.
        if (piece->picture.pixels.empty()) continue;
        const auto &before = pictures[i++]->pixels, &after = piece->picture.pixels;
        for (size_t at = 0; at < before.size(); ++at)
            squares += (before[at] - after[at]) * (before[at] - after[at]);
        // Three of the four bytes of a pixel count: alpha is left out of the mean.
        count += double(before.size()) * 3 / 4;
    }
    // A mean squared error of 65.025 gives 65025 / 65.025 = 1000, so 30 dB. The floor of 1 avoids
    // dividing by zero when the film is identical.
    return count > 0 ? 10 * std::log10(255 * 255 * count / std::max(squares, 1.0)) : 0;
}

ARRecordingStatus ArRecorder::Encode(const Moments& moments, const AREncodingConfig& config, int framerate,
                                     Work& work, std::filesystem::path& video, std::string& psnr) {
    // Wanting no film counts as success, so the research job still writes its data.
    if (config.VideoFormat == RecordingVideoFormat::None) return ARRecordingStatus::Completed;
    if (config.TargetPath.empty()) return ARRecordingStatus::ConfigError;
    std::vector<const Image*> pictures;
    // With the last moment at 10 s and a window of 4, those after 6 s stay; a window of 0 leaves
    // none and ends in RecordingError.
    for (const Moment& moment : *moments)
        if (!moment.picture.pixels.empty() && moment.time > moments->back().time - config.WindowTime)
            pictures.push_back(&moment.picture);
    if (pictures.empty()) return ARRecordingStatus::RecordingError;
    std::string error;
    auto film = FilmWriter::Create(config.TargetPath, pictures[0]->size, framerate, error);
    if (!film) return ARRecordingStatus::EncoderError;
    for (size_t i = 0; i < pictures.size(); ++i) {
        if (work.isCancelled) {
            // The writer goes before its file is deleted, so that it can't still be using it.
            film = nullptr;
            Files::Delete(config.TargetPath);
            return ARRecordingStatus::Canceled;
        }
        film->Add(*pictures[i]);
        work.progress = float(i + 1) / float(pictures.size());
    }
    if (!film->Finish()) return ARRecordingStatus::EncoderError;
    video = config.TargetPath;
    // Reads the film back from disk, so it has to follow Finish.
    if (config.CalculatePSNR) psnr = Format("{0:F1}", MeasurePSNR(video, pictures));
    return ARRecordingStatus::Completed;
}

void ArRecorder::Stop(const ARRecordingPreviewConfig& preview, const ARRecordingResearchConfig& research,
                      const ARRecordingUnpackConfig& unpack, Answers answers) {
    _isRecording = false;
    const int framerate = int(_config.Framerate);
    // Shared and const: the jobs read it without a lock, and it lives until the last of them lets
    // go.
    const auto moments = std::make_shared<const std::deque<Moment>>(std::move(_moments));
    const std::string data = Data(*moments);
    _moments.clear();
    // Fresh for this Stop; jobs from an earlier one hold on to their own.
    for (auto* work : {&_preview, &_research, &_unpack}) *work = std::make_shared<Work>();
    const auto begin = [this](auto action) {
        // The future must be kept: dropped here, it would block Stop until the job ended.
        _working.push_back(std::async(std::launch::async, std::move(action)));
    };

    begin([=, work = _preview, answer = answers.preview] {
        ARRecordingPreviewResults results;
        results.Status =
            Encode(moments, preview.EncodingConfig, framerate, *work, results.VideoPath, results.PSNR);
        answer(std::move(results));
    });
    begin([=, work = _research, answer = answers.research] {
        ARRecordingResearchResults results;
        results.Status =
            Encode(moments, research.EncodingConfig, framerate, *work, results.VideoPath, results.PSNR);
        if (results.Status == ARRecordingStatus::Completed) {
            results.ARDataPath = research.TargetARDataPath;
            if (!Files::Write(results.ARDataPath, data)) results.Status = ARRecordingStatus::RecordingError;
        }
        answer(std::move(results));
    });
    begin([=, work = _unpack, answer = answers.unpack] {
        ARRecordingUnpackResults results{unpack.UnpackDestination, ARRecordingStatus::Completed};
        if (results.UnpackPath.empty())
            results.Status = ARRecordingStatus::ConfigError;
        else if (!Files::Write(results.UnpackPath / "frames.json", data))
            results.Status = ARRecordingStatus::RecordingError;
        // Pictures are named by their moment's index, which matches "frames" in the JSON; a moment
        // without one leaves a gap. Cancelling leaves what was already written.
        for (size_t i = 0; i < moments->size() && results.Status == ARRecordingStatus::Completed; ++i) {
            const Image& picture = (*moments)[i].picture;
            if (work->isCancelled)
                results.Status = ARRecordingStatus::Canceled;
            else if (!picture.pixels.empty())
                picture.SavePng(results.UnpackPath / (std::to_string(i) + ".png"));
            work->progress = float(i + 1) / float(moments->size());
        }
        answer(std::move(results));
    });
}

void ArRecorder::ArchiveWorkingDirectory(const std::filesystem::path& source,
                                         const std::filesystem::path& destination) {
    std::string archive;
    std::error_code failed;
    for (const auto& file : std::filesystem::recursive_directory_iterator(source, failed)) {
        // An archive already lying inside the source must not be packed into itself.
        if (!file.is_regular_file() || equivalent(file.path(), destination, failed)) continue;
        const std::string name = relative(file.path(), source),
                          content = Files::Read(file.path()).value_or("");
        std::string header(512, '\0');
        const auto put = [&](size_t at, const std::string& text) { header.replace(at, text.size(), text); };
        char number[13];
        // The name field has 100 bytes, one kept for the closing zero; files with longer paths are
        // left out.
        if (name.size() > 99) continue;
        put(0, name);
        put(100, "0000600");
        // Sizes are octal: 1000 bytes become 00000001750.
        snprintf(number, sizeof number, "%011zo", content.size());
        put(124, number);
        put(136, "00000000000");
        // The checksum is summed with its own field as eight spaces; the 0 after them marks a
        // regular file.
        put(148, "        0");
        // The length is given because the text has a zero byte inside, after "ustar".
        put(257, std::string("ustar\00000", 8));
        unsigned sum = 0;
        for (const char c : header) sum += uint8_t(c);
        snprintf(number, sizeof number, "%06o", sum);
        put(148, std::string(number) + '\0');
        // Content is filled up to whole blocks of 512: 1000 bytes get 24 zeros, 1024 get none.
        archive += header + content + std::string((512 - content.size() % 512) % 512, '\0');
    }
    // Two empty blocks end a tar archive.
    Files::Write(destination, archive + std::string(1024, '\0'));
}

}  // namespace Orvex::StandIns
