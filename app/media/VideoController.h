#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/ui/Widgets.h"
#include "runtime/assets/ContentBundles.h"
#include "runtime/media/VideoSubtitle.h"

namespace Orvex {

// Each but NONE is a film in content/films, with its subtitles beside it if it has any.
NAMED_ENUM(VideoType, int32_t, NONE, INTRO_TUTORIAL)

struct StartVideoSignal {
    VideoType videoType;
    bool forcePlay = false;  // only what the screen allows by itself; else all, and it starts at once
};
struct EndVideoSignal {
    VideoType videoType;
};

// Plays one film over the whole screen.
class VideoControllerVideo : public Component {
public:
    VideoType DispatchSignal = VideoType::NONE;  // told at the end; without any the screen stays open
    bool AllowPause = true, AllowScrub = true, AllowClose = true, AllowTemporaryButton = true;

    void SetFilm(ContentFile film);
    void Init(bool forcePlay);
    VideoPlayer& Video() { return *_video; }

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    void VideoPause();
    void VideoResume();
    void Seek() { _video->Seek(_progressSlider->Value() * _video->Length()); }
    void Flash(Slot<Picture>& icon, float background);
    void FinishVideo();

    Slot<VideoPlayer> _video{this, "video"};
    Slot<Picture> _picture{this, "picture"};
    Slot<Label> _subtitle{this, "subtitle"};
    Slot<TouchArea> _screen{this, "screen"};
    Slot<Panel> _pauseBackground{this, "pauseBackground"};
    Slot<Picture> _pauseIcon{this, "pauseIcon"}, _playIcon{this, "playIcon"};
    Slot<Slider> _progressSlider{this, "progressSlider"};
    Slot<Button> _closeButton{this, "closeButton"}, _temporaryButton{this, "temporaryButton"};
    ContentFile _film;
    bool _complete = false, _scrubbing = false;
};

// Opens that screen when a film is asked for.
class VideoController : public Component {
public:
    void OnEnable() override { On(&VideoController::StartVideo); }

private:
    Task<> StartVideo(const StartVideoSignal& signal);
};

}  // namespace Orvex
