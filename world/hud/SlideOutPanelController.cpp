#include "world/hud/SlideOutPanelController.h"

#include "app/support/HelpDeskManager.h"
#include "engine/device/Device.h"
#include "world/hud/NotificationBadge.h"

namespace Orvex {

static const ShownBy<SlideOutPanelController> kSlideOut{"SlideOut", ScreenEntry::Visible};

struct SlideOutPanelController::Entry {
    const char *name, *icon, *text;
    const char* screen;  // while nobody shows it, the entry stays away
    const char* link = nullptr;
};
const SlideOutPanelController::Entry SlideOutPanelController::kEntries[] = {
    {"inboxButton", "mail", "Inbox", "Inbox"},  // with the number of new letters
    {"settlementsButton", "townHall", "Settlements nearby", "SettlementNavigation"},
    {"buildingsButton", "hammer", "Building sites", "BuildingTracker"},
    {"tutorialsButton", "help", "Tutorials", "Tutorials"},
    {"settingsButton", "settings", "Settings", "Settings"},
    {"almanacButton", "almanac", "Almanac", "Almanac"},
    {"nameButton", "person", "Name", "NameSelector"},
    {"forumButton", "people", "Forum", nullptr, "https://forum.orvex.invalid"},
};

void SlideOutPanelController::OnCreate() {
    OnTap(_closeButton, &SlideOutPanelController::GoBack);
    OnTap(_getSupportButton, [this] { _helpDesk->ShowSupport(); });
    _getSupportButton->Show(_helpDesk->LoggedIn());
    for (const Entry& entry : kEntries) {
        if (entry.screen && !ScreenEntry::Find(entry.screen)) continue;
        auto& button = _nodes->Host().AddChild(entry.name).Add<Button>();
        button.SetStyle("button item");
        button.SetIcon(entry.icon);
        button.SetTextKey(entry.text);
        button.SetAlpha(0);
        button.Clicked.Add(*this, [this, &entry] { Take(entry); });
        _entries.push_back(button);
        if (&entry != kEntries) continue;
        auto& badge = button.Host().Create<NotificationBadge>();
        badge.SetStyle("badge");
        badge.CountCompletedQuests = false;
    }
    FlyIn();
}

void SlideOutPanelController::Take(const Entry& entry) {
    if (entry.link) {
        Scope().Get<Device>().OpenUrl(entry.link);
        return;
    }
    GoBack();
    OpenScreen(entry.screen);
}

Task<> SlideOutPanelController::FlyIn() {
    constexpr float kFlySeconds = 0.3f, kApart = 0.1f;
    co_await Seconds(0.16);
    for (const Ref<Button>& entry : _entries) {
        entry->Transform().SetAnchoredPosition({-300, 0});
        Fade(*entry, 1, kFlySeconds);
        MoveAnchored(*entry, {0, 0}, kFlySeconds).SetEase(Ease::OutSine);
        entry->Host().SetLocalScale(glm::vec3(0.9f));
        Scale(entry->Host(), glm::vec3(1), 0.5f).SetEase(Ease::OutElastic).SetDelay(kFlySeconds);
        co_await Seconds(kApart);
    }
}

}  // namespace Orvex
