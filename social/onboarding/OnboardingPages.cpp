/*
 * Runs a dialog of pages in a carousel and returns the answer given on the last one. Run builds
 * the page views, fixes one size for them and then waits for taps, while ShowPlace brings dots and
 * buttons in line with the centered page.
 */
#include "social/onboarding/OnboardingPages.h"

#include "engine/device/Device.h"
#include "social/crossgame/AppLinkManager.h"

namespace Orvex {

void OnboardingPageView::Show(const OnboardingPage& page) {
    _emblem->SetIcon(page.picture);
    _title->SetTextKey(page.title);
    _text->SetTextKey(page.text);
    _note->SetTextKey(page.note);
    _note->Show(!page.note.empty());
    _sample->Show(page.hasSample);
    setting->SetTextKey(page.setting);
    // Matches the initial value in Run, so a switch that nobody touches is reported as on.
    setting->SetOnWithoutNotify(true);
    setting->Show(!page.setting.empty());
    learnMoreButton->Show(!page.link.empty());
    // Showing another page in the same view would otherwise leave the old link's handler in place.
    // The new handler holds its own copy of the link, as the page is only borrowed.
    learnMoreButton->Clicked.Clear();
    learnMoreButton->Clicked.Add(
        *this, [this, link = page.link] { Scope().Get<Device>().OpenUrl(GetSafeUrl(link)); });
}

void OnboardingPages::ShowPlace() {
    const int page = _carousel->Current();
    _dots->Show<Panel>(_pages.size(),
                       [&](Panel& dot, size_t i) { dot.SetStyle(int(i) == page ? "dot dotLit" : "dot"); });
    _dots->Show(_pages.size() > 1);
    _backButton->SetAlpha(page > 0 ? 1 : 0);
    _yesButton->SetTextKey(_pages[page].yes);
    _noButton->SetTextKey(_pages[page].no);
    _noButton->Show(!_pages[page].no.empty());
}

// Needs at least one page, since ShowPlace reads the current one at once.
Task<OnboardingPages::Answer> OnboardingPages::Run(std::vector<OnboardingPage> pages) {
    _pages = std::move(pages);
    constexpr float kWidth = 824;  // of the dialog, without its sides
    const int last = int(_pages.size()) - 1;
    bool isSettingOn = true;
    _carousel->Carousel::Show<OnboardingPageView>(last + 1, [&](OnboardingPageView& view, int i) {
        view.Show(_pages[i]);
        // Refers to a local of this coroutine, so it may be called only while Run lasts.
        if (!_pages[i].setting.empty())
            view.setting->Changed.Add(*this, [&isSettingOn](bool on) { isSettingOn = on; });
    });
    float highest = 0;
    for (int i = 0; i <= last; ++i)
        highest = std::max(highest, _carousel->View(i)->AsRect()->PreferredSize(kWidth).y);
    _carousel->Transform().SetSize({kWidth, highest});
    _carousel->Centered.Add(*this, [this](int) { ShowPlace(); });
    _backButton->Host().Add<AndroidBackButton>();
    _backButton->Clicked.Add(*this, [this] { _carousel->GlideTo(_carousel->Current() - 1); });
    ShowPlace();
    for (;;) {
        const Button* tapped = co_await Tapped(*this, *_yesButton, *_noButton);
        // Before the last page both buttons lead on; only there does it matter which was tapped.
        if (_carousel->Current() == last) co_return Answer{tapped == &*_yesButton, isSettingOn};
        _carousel->GlideTo(_carousel->Current() + 1);
    }
}

}  // namespace Orvex
