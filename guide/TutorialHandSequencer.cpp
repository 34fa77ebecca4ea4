/*
 * Leads the hand through a repeated click or swipe. Begin replaces the running routine; Run waits,
 * scrolls the goal into sight and fills _way, which switches on the checks in OnUpdate. While a
 * target can't be touched the hand is hidden, and Covered is called each time that has lasted
 * another second.
 */
#include "guide/TutorialHandSequencer.h"

#include "engine/ui/ScrollView.h"

namespace Orvex {

void TutorialHandSequencer::Click(const TutorialTarget& target, float delay, int loops) {
    Begin({target}, delay, loops);
}
void TutorialHandSequencer::Swipe(const TutorialTarget& from, const TutorialTarget& to, float delay,
                                  int loops) {
    Begin({from, to}, delay, loops);
}
void TutorialHandSequencer::Begin(std::vector<TutorialTarget> way, float delay, int loops) {
    Stop();
    if (!_hand) _hand = Host().Create<TutorialHandController>();
    // Stays hidden until Run has filled _way and OnUpdate finds the targets touchable.
    _hand->Hide();
    _routine = Run(std::move(way), delay, loops);
}

void TutorialHandSequencer::Stop() {
    _routine.Stop();
    _way.clear();
    if (_hand) _hand->StopTracking(), _hand->FadeOut().SetUnscaled();
}

const Node* TutorialHandSequencer::Target() const {
    return !_way.empty() && _hand && _hand->Host().Active() ? _way.back().GetNode().Get() : nullptr;
}

void TutorialHandSequencer::OnUpdate() {
    if (_way.empty()) return;
    const bool isInSight = std::ranges::all_of(_way, &TutorialTarget::CanBeTouched);
    _hand->Show(isInSight);
    _covered = isInSight ? 0 : _covered + Loop().clock.delta;
    if (_covered < 1) return;
    _covered = 0;
    Covered();
}

static void BringIntoSight(const Ref<Node>& node) {
    // Goes on past the first scroll view, so that nested ones reveal the node too.
    for (Node* above = node && node->AsRect() ? node->Parent() : nullptr; above; above = above->Parent())
        if (auto* scroll = above->Get<ScrollView>()) scroll->Reveal(*node->AsRect());
}

Task<> TutorialHandSequencer::Run(std::vector<TutorialTarget> way, float delay, int loops) {
    co_await Seconds(delay);
    BringIntoSight(way.back().GetNode());
    // Filled after the delay, so Target is null until then.
    _way = std::move(way);
    const bool swipes = _way.size() > 1;
    _hand->SetPosition(_way.front());
    if (!swipes) _hand->Track(_way.front(), 0);
    co_await _hand->FadeIn();
    for (int n = 0; n < loops; ++n) {
        if (swipes) {
            _hand->SetPosition(_way.front());
            co_await _hand->Swipe(_way.back());
            co_await Seconds(4);
        } else {
            co_await Seconds(0.25f);
            co_await _hand->Click();
            co_await Seconds(1);
        }
        // Rests after rounds 4, 7, 10 and so on, where n is 3, 6, 9.
        if (n == 0 || n % 3) continue;
        co_await _hand->FadeOut();
        co_await Seconds(4);
        co_await _hand->FadeIn();
    }
    co_await _hand->FadeOut();
    // Ends the checks in OnUpdate and makes Target null again.
    _way.clear();
}

}  // namespace Orvex
