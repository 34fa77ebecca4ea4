/*
 * Fills the side menu with buttons and flies them in from the left. OnCreate checks which screens
 * can be opened now and has AddEntry make a see-through button for each of those and for the
 * forum. FlyIn then brings them to light in the order in which _entries holds them. The entries
 * must be complete by then, as FlyIn pauses in the middle of its walk through that vector.
 */
#include "world/hud/SlideOutPanelController.h"

#include "app/support/HelpDeskManager.h"
#include "avatar/AvatarSignals.h"
#include "avatar/PersonRow.h"
#include "engine/device/Device.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "world/hud/HudSignals.h"
#include "world/hud/NotificationBadge.h"

namespace Orvex {

static const ShownBy<SlideOutPanelController> kRow{kSlideOut, {.behind = Behind::Screen}};

// Those that can be opened show.
static constexpr ScreenId<> kWays[] = {kFriends,         kInbox,       kSettlementNavigation,
                                       kBuildingTracker, kTutorials,   kSettings,
                                       kAlmanac,         kNameSelector};

void SlideOutPanelController::OnCreate() {
    OnTap(_closeButton, &SlideOutPanelController::GoBack);
    OnTap(_getSupportButton, [this] { _helpDesk->ShowSupport(); });
    _getSupportButton->Show(_helpDesk->LoggedIn());
    for (const ScreenId<> way : kWays) {
        // The feature switch concerns the settlements alone; the other ways depend on CanOpen.
        const bool isOff =
            way == kSettlementNavigation && !_gameMaster->IsFeatureEnabled("NEAREST_SETTLEMENT_FEATURE");
        if (isOff || !CanOpen(*this, way)) continue;
        const ScreenRow& row = ScreenEntry::Of(way);
        Button& button = AddEntry(row.icon, row.title, [this, way] {
            // The menu leaves first, so that the chosen screen isn't opened on top of it.
            GoBack();
            Open(way);
        });
        if (way != kInbox) continue;
        auto& badge = button.Host().Create<NotificationBadge>();
        badge.SetStyle("badge");
        badge.CountOnlyLetters();
    }
    AddEntry("chat", "Forum", [this] { Scope().Get<Device>().OpenUrl("https://forum.orvex.invalid"); });
    FlyIn();
}

// The title serves twice, as the name of the new node and as the key of its text. Alpha 0 hides
// the button until FlyIn fades it in.
Button& SlideOutPanelController::AddEntry(const char* icon, const char* title, std::function<void()> action) {
    auto& button = _nodes->Host().AddChild(title).Add<Button>();
    button.SetIcon(icon);
    button.SetTextKey(title);
    button.SetAlpha(0);
    button.Clicked.Add(*this, std::move(action));
    _entries.push_back(button);
    return button;
}

// Entries start 0.1 s apart. The third starts at 0.36 s, is in place at 0.66 s and has sprung to
// full size at 1.16 s, since scaling waits for the flight to end.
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
