#pragma once

#include <filesystem>

#include "engine/ui/Widgets.h"
#include "engine/video/VideoPlayer.h"

namespace Orvex {

struct Subtitle {
    std::string Text;  // or the key of one
    float StartTime = 0, EndTime = 0;
};
struct VideoSubtitle {
    std::vector<Subtitle> Subtitles;

    // From a file such as {"Subtitles": [{"Text": "Hello!", "StartTime": 1, "EndTime": 2.5}]}; without one a
    // film has none.
    static VideoSubtitle Load(const std::filesystem::path& file);
    // The first line that is to be read at that time; null if none is.
    const Subtitle* At(float time) const;
};

// Beside a label: shows in it what is said in a film.
class VideoSubtitleController : public Component {
public:
    Orvex::VideoSubtitle VideoSubtitle;
    Ref<VideoPlayer> Video;

    void OnEnable() override;
    void OnUpdate() override;

private:
    const Subtitle* _shown = nullptr;
};

}  // namespace Orvex
