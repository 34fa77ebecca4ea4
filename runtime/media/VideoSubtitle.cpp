/*
 * Loads timed lines from JSON and shows the one that is due. Each update looks up the line for the
 * film's time, and the label is touched only when that line differs from the last.
 */
#include "runtime/media/VideoSubtitle.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/device/Json.h"

namespace Orvex {

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(Subtitle, Text, StartTime, EndTime)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(VideoSubtitle, Subtitles)

VideoSubtitle VideoSubtitle::Load(const std::filesystem::path& file) {
    VideoSubtitle subtitles;
    if (std::filesystem::exists(file))
        Log::Guard(file.string(), [&] { subtitles = LoadJson(file).get<VideoSubtitle>(); });
    return subtitles;
}

const Subtitle* VideoSubtitle::At(float time) const {
    // The end is exclusive: of two lines that meet at 2.5, the second shows at 2.5.
    const auto line = std::ranges::find_if(
        Subtitles, [time](const Subtitle& line) { return line.StartTime <= time && time < line.EndTime; });
    return line == Subtitles.end() ? nullptr : &*line;
}

void VideoSubtitleController::OnEnable() {
    if (auto* label = Host().Get<Label>()) label->SetAlpha(0);
}

void VideoSubtitleController::OnUpdate() {
    const Subtitle* const line = Video ? VideoSubtitle.At(Video->Time()) : nullptr;
    auto* label = Host().Get<Label>();
    // Without a label _shown stays as it was, so a label added later still gets the current line.
    // Lines are compared by address, not by text.
    if (!label || line == std::exchange(_shown, line)) return;
    if (line) label->SetTextKey(line->Text);
    label->SetAlpha(line ? 1 : 0);
}

}  // namespace Orvex
