/*
 * Turns a request for a film into a full-screen player and takes that player down when the film is
 * over. StartVideo looks the file up, then calls SetFilm and Init on a new screen; film and flags
 * have to be in place before OnStart reads them. From there the player's events, the buttons and
 * the slider drive it, and both the film's end and the close button lead to FinishVideo.
 */
#include "app/media/VideoController.h"

#include "app/screens/Screen.h"
#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/Log.h"
#include "engine/motion/Tween.h"
#include "runtime/media/AndroidBackButton.h"

namespace Orvex {

static constexpr ScreenId<> kVideo{"Video"};
static const ShownBy<> kRow{kVideo, {.behind = Behind::World}};

static Tween FadeFrom(float from, Graphic& part, float to) {
    // An earlier fade of the same part is stopped first, or two tweens would both write its alpha.
    KillTweensOf(&part);
    part.SetAlpha(from);
    return Fade(part, to, 0.5f).SetUnscaled();
}

Task<> VideoController::StartVideo(const StartVideoSignal& signal) {
    // The coroutine works on its own copy, since the reference may no longer be valid after
    // co_await.
    const StartVideoSignal start = signal;
    if (start.videoType != VideoType::INTRO_TUTORIAL) co_return;
    const ContentSource source(Scope());
    ContentFile film;
    try {
        film = co_await source.Find("films/" + std::string(EnumName(start.videoType)) + ".mp4");
    } catch (...) {
        // After a failed search film stays empty, and the screen is still created, without a
        // picture or subtitles.
        Log::CaughtFailure("a film");
    }
    auto& screen = Host().Create<VideoControllerVideo>();
    screen.SetFilm(std::move(film));
    screen.DispatchSignal = start.videoType;
    screen.Init(start.forcePlay);
}

void VideoControllerVideo::OnCreate() {
    _video->ended.Add(*this, &VideoControllerVideo::FinishVideo);
    _closeButton->Clicked.Add(*this, &VideoControllerVideo::FinishVideo);
    _closeButton->Host().Add<AndroidBackButton>();
    _temporaryButton->Clicked.Add(*this, [this] {
        _temporaryButton->SetInteractable(false);
        FadeFrom(1, *_temporaryButton, 0).OnComplete([this] { _temporaryButton->Hide(); });
        _video->Play();
    });
    _screen->Clicked.Add(*this, [this] {
        if (!_complete && AllowPause) _video->IsPaused() ? VideoResume() : VideoPause();
    });
    _progressSlider->Changed.Add(*this, [this] {
        if (_complete || !AllowScrub) return;
        // The first change of a drag pauses the film, and later ones just seek.
        if (!std::exchange(_scrubbing, true)) VideoPause();
        Seek();
    });
}

void VideoControllerVideo::SetFilm(ContentFile film) {
    _film = std::move(film);
    if (_film.path.empty()) return;  // it is over as soon as it begins
    _video->SetFilm(_film.path);
    _picture->SetTexture(_video->Picture());
    auto& subtitles = _subtitle->Host().Add<VideoSubtitleController>();
    subtitles.VideoSubtitle =
        VideoSubtitle::Load(std::filesystem::path(_film.path).replace_extension(".json"));
    subtitles.Video = *_video;
}

void VideoControllerVideo::Init(bool forcePlay) {
    if (!forcePlay) {
        AllowTemporaryButton = false;
        AllowClose = AllowPause = AllowScrub = true;
    }
    Fire(OpenScreenSignal{kVideo});
}

void VideoControllerVideo::OnStart() {
    _progressSlider->SetInteractable(AllowScrub);
    _closeButton->Show(AllowClose);
    _temporaryButton->Show(AllowTemporaryButton);
    FadeFrom(0, *_temporaryButton, 1);
    _pauseIcon->SetAlpha(0);
    _playIcon->SetAlpha(0);
    _pauseBackground->SetAlpha(0);
    if (!AllowTemporaryButton) _video->Play();
}

void VideoControllerVideo::OnUpdate() {
    if (_scrubbing && !_progressSlider->IsPressed()) {
        _scrubbing = false;
        VideoResume();
    }
    // Length is checked against 0 before the division. The value is set without notice, as Changed
    // would otherwise take it for a drag; 3 seconds of 12 give 0.25.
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

void VideoControllerVideo::Flash(Slot<Picture>& icon, float background) {
    FadeFrom(1, *icon, 0);
    icon->Host().SetLocalScale({1, 1, 1});
    Scale(icon->Host(), {2, 2, 1}, 0.5f).SetUnscaled();
    FadeFrom(_pauseBackground->Alpha(), *_pauseBackground, background);
}

void VideoControllerVideo::FinishVideo() {
    // _complete is set before the signal goes out, so a second call, such as a press on close
    // after the film's end, returns here. With NONE it isn't set at all.
    if (DispatchSignal == VideoType::NONE || std::exchange(_complete, true)) return;
    Fire(EndVideoSignal{DispatchSignal});
    Scope().Get<ScreenHistoryManager>().GoBackFrom(kVideo);
    Host().Destroy();
}

}  // namespace Orvex
