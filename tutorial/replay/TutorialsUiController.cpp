/*
 * Fills a screen with one button for each tutorial, in the order in which they are read. A
 * tutorial of several pages, or without a film, is handed on by a ShowTutorialButton; a single
 * film is opened from here in a TutorialVideo.
 */
#include "tutorial/replay/TutorialsUiController.h"

#include "engine/device/Files.h"
#include "tutorial/replay/TutorialController.h"
#include "tutorial/replay/TutorialVideo.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

static const ShownBy<TutorialsUiController> kRow{
    kTutorials, {.behind = Behind::Sun, .title = "Tutorials", .icon = "video"}};

void TutorialsUiController::OnCreate() {
    OnTap(_closeButton, &TutorialsUiController::GoBack);
    for (const auto& tutorial : TutorialObject::All(Scope().Get<Files>())) AddEntry(tutorial);
}

void TutorialsUiController::AddEntry(const std::shared_ptr<const TutorialObject>& tutorial) {
    // Each tutorial needs at least one page, else this throws.
    const auto& page = tutorial->TutorialPages.at(0);
    auto& entry = _entries->Host().Create<Button>();
    entry.Host().SetName(page.Clip.empty() ? tutorial->icon : page.Clip);
    entry.SetStyle("button item");
    entry.SetIcon(tutorial->icon);
    entry.SetTextKey(tutorial->title);
    if (tutorial->TutorialPages.size() > 1 || page.Clip.empty()) {
        entry.Host().Add<ShowTutorialButton>().Tutorial = tutorial;
        return;
    }
    // page refers into the tutorial, so the lambda holds the shared pointer as well: that keeps
    // the page alive until the click.
    entry.Clicked.Add(*this, [this, &page, tutorial] {
        _activeTutorial.Begin(
            [&]() -> Task<> { return Ask<TutorialVideo>(*this, page.Clip, page.Title, page.Content); });
    });
}

}  // namespace Orvex
