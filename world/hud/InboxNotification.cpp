/*
 * Unfolds a banner when the number of unread letters grows. Each inventory update recounts them
 * and, on a rise, may start Announce, which waits for the world view and then runs Animate. The
 * task is kept in _announcement, so updates that come while it waits or plays start no second one.
 */
#include "world/hud/InboxNotification.h"

#include "app/screens/ScreenHistoryManager.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Event.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "world/hud/IQuestSidebar.h"

namespace Orvex {

static constexpr float kWidth = 405, kFoldedY = -156;

void InboxNotification::OnCreate() {
    _main->SetShown(false);
    // Folded, just as the second Fold in Animate leaves it.
    _text->Transform().SetWidth(0);
    _icon->Host().SetLocalScale(glm::vec3(0));
    _icon->Transform().SetAnchoredPosition({_icon->Transform().AnchoredPosition().x, kFoldedY});
    _letters = CountLetters();
    On<InventoryApiUpdatedSignal>(&InboxNotification::OnInventoryUpdated);
}

int InboxNotification::CountLetters() const {
    return int(std::ranges::count_if(_inventory->Held().All<Inventory::PrivateMessageProto>(),
                                     [](const auto& letter) { return letter.read_status() < Event::READ; }));
}

void InboxNotification::OnInventoryUpdated() {
    // The count is replaced whether or not a banner follows: going from 2 to 3 may announce, going
    // from 3 to 2 only lowers the mark.
    const int before = std::exchange(_letters, CountLetters());
    if (_letters > before && !IQuestSidebar::In(Scope()) && !_announcement.Running())
        _announcement = Announce();
}

Task<> InboxNotification::Announce() {
    co_await Until([this] { return _screens->CurrentScreenId() == kWorldView; });
    co_await Animate();
}

void InboxNotification::Fold(float width, float iconScale, float iconY, float textDelay, float iconDelay,
                             Ease ease) {
    const float from = _text->Transform().Width(), x = _icon->Transform().AnchoredPosition().x;
    // Named in full, since the member Animate hides the other one here.
    Engine::Animate(*_text, from, width, 0.5f, [this](float to) { _text->Transform().SetWidth(to); })
        .SetEase(ease)
        .SetDelay(textDelay);
    Scale(_icon->Host(), glm::vec3(iconScale), 0.5f).SetEase(ease).SetDelay(iconDelay);
    MoveAnchored(*_icon, {x, iconY}, 0.5f).SetEase(ease).SetDelay(iconDelay);
}

Task<> InboxNotification::Animate() {
    _sound->PlaySfx("wm_inventory_notification");
    for (Element* part : std::initializer_list<Element*>{_main.Get(), _text.Get(), _icon.Get()})
        CompleteTweensOf(part);
    _main->SetShown(true);
    _main->SetAlpha(0);
    Fade(*_main, 1, 0.125f);
    Fold(kWidth, 1, 0, 0.5f, 0, Ease::InQuad);
    // Unfolding takes 1 second, the icon from 0 to 0.5 and the text from 0.5 to 1, which leaves 1
    // second fully open.
    co_await Seconds(2);
    Fold(0, 0, kFoldedY, 0, 0.5f, Ease::OutQuad);
    // Long enough for the text and then the icon to fold before all is hidden.
    co_await Seconds(1);
    _main->SetShown(false);
}

}  // namespace Orvex
