/*
 * Shows a clip with pause, scrub and close controls, and announces its end. StartVideo creates the
 * screen, Init settles the flags that OnStart reads, and OnUpdate keeps the slider in step with
 * the clip. The _scrubbing flag ties the slider's handler to OnUpdate, which resumes play once the
 * slider is released.
 */
#include "app/media/VideoScreen.h"

#include "app/screens/Screen.h"
#include "engine/motion/Tween.h"

namespace Orvex {

static const ShownBy<> kVideo{"Video"};

static Tween Fade(Graphic& part, float from, float to) {
    KillTweensOf(&part);
    part.SetAlpha(from);
    // The setter holds a reference to part, so part must exist as long as the tween runs.
    return Animate(part, from, to, 0.5f, [&part](float alpha) { part.SetAlpha(alpha); }).SetUnscaled();
}

void VideoController::StartVideo(const StartVideoSignal& signal) {
    if (signal.videoType != VideoType::INTRO_TUTORIAL) return;
    auto& screen = Host().Create<VideoControllerVideo>();
    screen.DispatchSignal = signal.videoType;
    screen.Init(signal.forcePlay);
}

void VideoControllerVideo::OnCreate() {
    _video->ended.Add(*this, &VideoControllerVideo::FinishVideo);
    _closeButton->Clicked.Add(*this, &VideoControllerVideo::FinishVideo);
    _temporaryButton->Clicked.Add(*this, [this] {
        // Disabled at once, so the button can't be pressed again during the half second in which
        // it fades.
        _temporaryButton->SetInteractable(false);
        Fade(*_temporaryButton, 1, 0).OnComplete([this] { _temporaryButton->Hide(); });
        _video->Play();
    });
    _screen->Clicked.Add(*this, [this] {
        if (!_complete && AllowPause) _video->IsPaused() ? VideoResume() : VideoPause();
    });
    _progressSlider->Changed.Add(*this, [this] {
        if (_complete || !AllowScrub) return;
        if (!std::exchange(_scrubbing, true)) VideoPause();
        Seek();
    });
}

void VideoControllerVideo::Init(bool forcePlay) {
    // Without forcePlay the flags are overwritten, whatever the caller set before; with it they
    // stay as they are.
    if (!forcePlay) {
        AllowTemporaryButton = false;
        AllowClose = AllowPause = AllowScrub = true;
    }
    Fire(OpenScreenSignal{"Video"});
}

void VideoControllerVideo::OnStart() {
    _picture->SetSprite(&_video->Clip().picture);
    _progressSlider->SetInteractable(AllowScrub);
    _closeButton->Show(AllowClose);
    _temporaryButton->Show(AllowTemporaryButton);
    Fade(*_temporaryButton, 0, 1);
    // The casts give the list one element type, as the slots hold pictures and a panel.
    for (Graphic* graphic : {static_cast<Graphic*>(_pauseIcon.Get()), static_cast<Graphic*>(_playIcon.Get()),
                             static_cast<Graphic*>(_pauseBackground.Get())})
        graphic->SetAlpha(0);
    // With the temporary button shown, play waits for a press on it.
    if (!AllowTemporaryButton) _video->Play();
}

void VideoControllerVideo::OnUpdate() {
    if (_scrubbing && !_progressSlider->IsPressed()) {
        _scrubbing = false;
        VideoResume();
    }
    if (!_complete && !_video->IsPaused() && _video->Length() > 0)
        _progressSlider->SetValueWithoutNotify(_video->Time() / _video->Length());
}

void VideoControllerVideo::VideoPause() {
    _video->Pause();
    Flash(_pauseIcon, 1);
}
void VideoControllerVideo::VideoResume() {
    _video->Play();
    Flash(_playIcon, 0);
}

// The icon fades out while it grows to double size. The background starts from its present alpha,
// so a quick change between pause and resume doesn't make it jump.
void VideoControllerVideo::Flash(Slot<Picture>& icon, float background) {
    Fade(*icon, 1, 0);
    icon->Host().SetLocalScale({1, 1, 1});
    Scale(icon->Host(), {2, 2, 1}, 0.5f).SetUnscaled();
    Fade(*_pauseBackground, _pauseBackground->Alpha(), background);
}

void VideoControllerVideo::FinishVideo() {
    if (DispatchSignal == VideoType::NONE || std::exchange(_complete, true)) return;
    Fire(EndVideoSignal{DispatchSignal});
    Fire(GoBackScreenSignal{"Video"});
    Host().Destroy();
}

}  // namespace Orvex
