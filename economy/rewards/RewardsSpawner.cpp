/*
 * Takes a rewards signal through its stages: sound, flight, callback, then the counters at the
 * side. Show fires such a signal itself and waits until nothing is flying or being counted, which
 * includes rewards announced by others in the meantime. _flying counts the signals still in their
 * first stages, so several can overlap.
 */
#include "economy/rewards/RewardsSpawner.h"

#include "economy/rewards/RewardsManagerController.h"
#include "engine/core/Log.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/media/SoundManager.h"

namespace Orvex {

Task<> RewardsSpawner::Show(const Inventory::RewardsProto& rewards) {
    Fire(RewardsCollectedSignal{rewards, RewardsCollectedSignal::ScreenSpace});
    co_await Until([this] { return HaveAllBeenSeen(); });
}

bool RewardsSpawner::HaveAllBeenSeen() const { return !_flying && !(_panel && _panel->Showing()); }

Task<> RewardsSpawner::OnRewards(const RewardsCollectedSignal& signal) {
    ++_flying;
    // Copied because this coroutine goes on after the flight, when the signal it was handed by
    // reference may be gone.
    const Inventory::RewardsProto rewards = signal.Rewards;
    const std::function<void()> onVisualsComplete = signal.OnVisualsComplete;
    _sound->PlayRewardSfx(rewards);
    // The medal's flight is not waited for, so counting can start while it is still in the air.
    if (signal.Achievement && _medalVisuals) _medalVisuals->Fly(signal);
    if (signal.Mode != RewardsCollectedSignal::SidebarOnly) co_await Fly(signal, rewards);

    // The callback runs while _flying still counts this signal. There is no wait between the
    // decrement and Add, so HaveAllBeenSeen can't turn true between flight and counting.
    if (onVisualsComplete) onVisualsComplete();
    --_flying;
    Panel().Add(rewards);
}

Task<> RewardsSpawner::Fly(const RewardsCollectedSignal& signal, const Inventory::RewardsProto& rewards) {
    std::vector<Task<>> flights;
    if (signal.Mode == RewardsCollectedSignal::ScreenSpace) {
        if (_screenVisuals) flights.push_back(_screenVisuals->Fly(signal));
    } else {
        if (signal.TokenVisuals) flights.push_back(signal.TokenVisuals->Fly(signal));
        if (signal.CardVisuals)
            flights.push_back(signal.CardVisuals->Fly(signal));
        else if (rewards.dev_cards_size())
            Log::Error("RewardsProto included a dev card but no CollectibleCardVisuals was provided.");
    }
    // A flight also ends with the place that it comes from; what was won counts all the same.
    while (std::ranges::any_of(flights, &Task<>::Running)) {
        co_await NextFrame();
        if (std::ranges::none_of(flights, &Task<>::Running)) _sound->StopRewardSfx(rewards);
    }
    if (_skip->Enabled()) co_return;
    _skip->StopSkipping();
    _skip->SetEnabled(true);
}

RewardsManagerController& RewardsSpawner::Panel() {
    if (!_panel) {
        Node& canvas = _scene->AddChild("rewards");
        canvas.Add<Canvas>().SetOrder(900);
        // The canvas lies over the screens, whose buttons must still get the touches.
        canvas.Get<Canvas>()->SetTouchable(false);
        _panel = canvas.Create<RewardsManagerController>();
    }
    return *_panel;
}

}  // namespace Orvex
