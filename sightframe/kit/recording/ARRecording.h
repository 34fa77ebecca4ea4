/*
 * Holds plain data for recording: settings for the recorder and for the preview, research and
 * unpacking outputs, with a result type for each of those three. The settings go in when a
 * recorder starts or stops; the results come back with a status and paths.
 */
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

// What a recording is to be, and what became of it.
namespace Sightframe {

enum class RecordingVideoFormat : uint8_t { None, VP8, VP9, VP9TwoPass, VP9Lossless, VP9LosslessTwoPass };
enum class ARRecordingStatus : uint8_t {
    Uninitialized,
    Processing,
    Completed,
    Canceled,
    FileCorrupted,
    ConfigError,
    RecordingError,
    EncoderError,
};

struct ARRecorderConfig {
    uint32_t Framerate = 6;
    std::filesystem::path WorkingPath;
};

// Held by value, so the preview and the research film can be encoded differently.
struct AREncodingConfig {
    RecordingVideoFormat VideoFormat = RecordingVideoFormat::VP8;
    uint32_t WindowTime = 10;  // seconds, up to the end
    std::filesystem::path TargetPath;
    int32_t NumThreads = -1;
    uint32_t EncodingDeadline = 0;
    uint32_t TargetBitrateKbits = 100000;
    bool CalculatePSNR = false;
};

struct ARRecordingPreviewConfig {
    AREncodingConfig EncodingConfig;
};
struct ARRecordingResearchConfig {
    // Looked up whenever a configuration is made without a path of its own; temp_directory_path
    // throws if the system has no usable directory.
    std::filesystem::path TargetARDataPath = std::filesystem::temp_directory_path() / "target_ar_data";
    std::filesystem::path WorkingDirectory = std::filesystem::temp_directory_path() / "ar_working_data";
    AREncodingConfig EncodingConfig;
};
struct ARRecordingUnpackConfig {
    std::filesystem::path UnpackDestination;
};

struct ARRecordingPreviewResults {
    std::filesystem::path VideoPath;
    std::string PSNR;
    // Until an outcome is written here, a result can't pass for Completed.
    ARRecordingStatus Status = ARRecordingStatus::Uninitialized;
};
struct ARRecordingResearchResults {
    std::filesystem::path VideoPath, ARDataPath;
    std::string PSNR;
    ARRecordingStatus Status = ARRecordingStatus::Uninitialized;
};
struct ARRecordingUnpackResults {
    std::filesystem::path UnpackPath;
    ARRecordingStatus Status = ARRecordingStatus::Uninitialized;
};

}  // namespace Sightframe
