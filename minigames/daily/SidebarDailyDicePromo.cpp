/*
 * Keeps a bubble beside the map while there are dice to roll. Live polls the server and hands over
 * to Offer, which swaps the bubble when the room for cards changes and passes a tap on to Play.
 * Play opens the screen and waits until it is closed; then Live asks again, so dice left unthrown
 * bring the bubble back.
 */
#include "minigames/daily/SidebarDailyDicePromo.h"

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/FrameLoop.h"
#include "minigames/daily/DailyDiceToss.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/PlayerProfileManager.h"
#include "world/hud/IQuestSidebar.h"

namespace Orvex {

void SidebarDailyDicePromo::OnCreate() {
    // The sidebar is optional, and without one the polling doesn't even start.
    if (_sidebar) Live();
}

Task<> SidebarDailyDicePromo::Live() {
    constexpr double kFirstLook = 3, kLooksApart = 60;
    co_await Seconds(kFirstLook);
    while (true) {
        while (!_gates->IsOpen(Gate::DailyDice)) co_await Seconds(1);
        // After a failed check the wait is 60 seconds; with 7200 seconds left to the next roll it
        // is 7200, and with 10 left it is still 60.
        const auto check = co_await _harvest->CheckDailyDiceStatus();
        if (check.Success() && check->dice_toss_info().can_roll())
            co_await Offer();
        else
            co_await RealSeconds(
                std::max(check.Success() ? double(check->dice_toss_info().seconds_until_next_roll()) : 0,
                         kLooksApart));
    }
}

// Until the player has been there. Without room for what the dice bring, the bubble says so.
Task<> SidebarDailyDicePromo::Offer() {
    constexpr double kToldApart = 4;
    while (true) {
        const bool isFull = _inventoryManager->ResourceCardsFull();
        const std::string id = isFull ? "dailydicedisabled" : "dailydice";
        const char* text = isFull ? "Disabled: Resources Full" : "Daily Dice";
        _isTapped = false;
        _sidebar->AddPromotion({.id = id, .callback = [this] { _isTapped = true; }, .flyout = text});
        double told = 0;
        while (true) {
            co_await Until(
                [this, isFull] { return _isTapped || _inventoryManager->ResourceCardsFull() != isFull; });
            // The exchange uses up the tap, so one tap shakes a full bubble once. The loop ends
            // when the room has changed or a tap finds room.
            if (!std::exchange(_isTapped, false) || !isFull) break;
            _sidebar->ShakeBubble(id);
            if (const double now = Loop().clock.realTime; now - told >= kToldApart) {
                told = now;
                _sidebar->QueueFlyout(id, text);
            }
        }
        _sidebar->RemovePromotion(id);
        if (!isFull && !_inventoryManager->ResourceCardsFull()) co_return co_await Play();
    }
}

Task<> SidebarDailyDicePromo::Play() {
    // The bubble may have stood for a long time, so the status is fetched afresh.
    const auto check = co_await _harvest->CheckDailyDiceStatus();
    if (!check.Success() || !check->dice_toss_info().can_roll()) co_return;
    Fire(kDailyDiceToss.With(check->dice_toss_info()));
    co_await Until([this] { return !_history->IsOpen(kDailyDiceToss); });
}

}  // namespace Orvex
