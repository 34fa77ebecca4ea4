/*
 * Puts what a flow shows onto canvases of its own under the scene: the dialogue box, the hand and
 * the highlight, stacked in that fixed order from highlight to hand. Texts pass through InitTags,
 * which fills in parameters and the nickname. Say looks at the latest highlight to keep its box
 * out of the way, and the hand is shared through a queue of wishes. Loot joins a dialogue to a
 * grant from the server.
 */
#include "guide/ModuleSpawner.h"

#include "engine/ui/Ui.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "runtime/text/Highlights.h"
#include "runtime/text/ReplaceText.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/RewardSignals.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

using namespace std::string_literals;

// Over the screens, below the questions of the whole game.
enum { kHighlight = 90, kDialogue, kHand };

template <class T>
T& ModuleSpawner::Add(int order) {
    Node& canvas = _scene->AddChild(ShortTypeName(typeid(T)));
    canvas.Add<Canvas>().SetOrder(order);
    T& added = canvas.Add<T>();
    return added;
}

std::string ModuleSpawner::InitTags(std::string text) const {
    std::string name = _playerApi->Player().nickname();
    // A nickname such as a<b>c is shown as abc.
    std::erase_if(name, [](char c) { return c == '<' || c == '>'; });  // markup
    // Goes in the order in which the parameters were first set, so a value may itself name a
    // parameter that was set later.
    for (const auto& [parameter, value] : _paramValues) {
        Utils::ReplaceAll(text, "(" + parameter + ")", value);
        Utils::ReplaceAll(text, "<" + parameter + ">", value);
    }
    // Texts may write these marks in round brackets; they must have their final form before
    // SwapHighlights.
    for (const char* tag : {"tag", "off"}) Utils::ReplaceAll(text, "("s + tag + ")", "<"s + tag + ">");
    text = SwapHighlights(std::move(text));
    // Comes last, so that a player who is called (tag) sees that name and not a mark.
    for (const char* tag : {"(username)", "<username>"}) Utils::ReplaceAll(text, tag, name);
    return text;
}

void ModuleSpawner::SetParamValue(const std::string& name, std::string value) {
    // A known name keeps its place and gets the new value, which holds until it is set again.
    const auto known = std::ranges::find(_paramValues, name, &std::pair<std::string, std::string>::first);
    if (known == _paramValues.end())
        _paramValues.emplace_back(name, std::move(value));
    else
        known->second = std::move(value);
}

Flow ModuleSpawner::Dialogue(std::string key, Display display, std::string button, bool atTop,
                             Ref<Figure> speaker) {
    return Say(std::move(key), display, std::move(button), atTop, std::move(speaker));
}
// From the edge at which it stays.
static void SlideIn(Element& banner, bool fromTop) {
    constexpr float kFar = 70, kSeconds = 0.25f;
    banner.Transform().SetAnchoredPosition({0, fromTop ? kFar : -kFar});
    MoveAnchored(banner, {0, 0}, kSeconds).SetEase(Ease::OutCubic);
}

Task<> ModuleSpawner::Say(std::string key, Display display, std::string button, bool atTop,
                          Ref<Figure> speaker) {
    // A box that is just leaving is taken over, so lines that follow one another don't slide in
    // each time. One that isn't leaving still belongs to another flow and is left alone.
    const bool isNew = !_dialogue || !_dialogue->IsLeaving();
    if (isNew) _dialogue = Add<TutorialDialogueTemplateController>(kDialogue);
    auto& box = *_dialogue;
    // Sends the box away however this ends, also when the flow is dropped halfway. It holds its
    // own reference, as _dialogue may point to another box by then.
    struct Leave {
        Ref<TutorialDialogueTemplateController> box;
        ~Leave() {
            if (box) box->Leave();
        }
    } leave{box};
    // Not over what it speaks of.
    const HighlightTarget* light = _highlight ? _highlight->Target() : nullptr;
    const auto area = light ? light->target.Area() : std::nullopt;
    // Heights count from the bottom. On a screen 1000 high, a lit target centred at 300 lies below
    // 400 and sends the box to the top; one at 500, or without an area, leaves the caller's
    // choice.
    atTop |= area && area->Center().y < Ui::In(Scope()).ScreenSize().y * 0.4f;
    box.MoveToTop(atTop);
    if (isNew) SlideIn(*box.Host().Find("banner")->Get<Element>(), atTop);
    co_await box.Say(InitTags(Ui::In(Scope()).TextFor(key)), display, std::move(button), std::move(speaker));
}

TutorialHand ModuleSpawner::Show(std::function<void(TutorialHandSequencer&)> gesture, int priority) {
    // Made at the first wish and then kept for all later ones.
    if (!_hand) {
        _hand = &Add<TutorialHandSequencer>(kHand);
        // What lies behind a screen doesn't keep it from what is in front.
        _hand->Covered.Add(*this, [this] { _handWishes->Postpone(); });
    }
    return TutorialHand(
        _handWishes,
        [this, gesture = std::move(gesture)] {
            if (_hand) gesture(*_hand);  // gone before the wishes when the scene closes
        },
        [this] {
            if (_hand) _hand->Stop();
        },
        priority);
}
TutorialHand ModuleSpawner::Hand(const TutorialTarget& target, float delay, int priority) {
    // Copies the target and the delay, because the gesture runs when its wish gets its turn, which
    // can be after this call has returned.
    return Show([=](TutorialHandSequencer& hand) { hand.Click(target, delay); }, priority);
}
TutorialHand ModuleSpawner::Swipe(const TutorialTarget& from, const TutorialTarget& to, float delay) {
    return Show([=](TutorialHandSequencer& hand) { hand.Swipe(from, to, delay); });
}

TutorialHighlight ModuleSpawner::Highlight(std::vector<HighlightTarget> targets) {
    auto& shown = Add<TutorialHighlightController>(kHighlight);
    shown.SetTargets(std::move(targets));
    // Only the latest highlight is remembered, and so only that one moves the dialogue.
    _highlight = &shown;
    return TutorialHighlight(shown);
}

Flow ModuleSpawner::Click(Button& button, float delay) { return PointUntilClicked(button, delay); }
Task<> ModuleSpawner::PointUntilClicked(Button& button, float delay) {
    // Needs its name: the hand stays as long as this variable, until the click or until the flow
    // is dropped.
    TutorialHand hand = Hand(button.Host(), delay);
    co_await Next(button.Clicked);
}

Flow ModuleSpawner::Loot(std::string name, std::string key, std::string button, Ref<Figure> speaker) {
    return Offer(std::move(name), std::move(key), std::move(button), speaker);
}
Task<> ModuleSpawner::Offer(std::string name, std::string key, std::string button, Ref<Figure> speaker) {
    // What can't be had doesn't hold anybody up for ever.
    for (int refusals = 0; refusals < 3;) {
        co_await Dialogue(key, Display::CustomButton, button, false, speaker);
        // Has to be known before the request. If the answer is lost, Settle compares with it and
        // takes a gain as proof that the loot arrived.
        const auto before = co_await _deals->KnowHoldings();
        const auto reply = _inventoryApi->GrantTutorialLoot(name);
        co_await _deals->Follow(reply);
        if (reply.IsLost()) _deals->Settle(reply, before, Proof::Gain);
        if (!reply.Success()) {
            refusals += !reply.TimedOut();
            continue;
        }
        Fire(RewardsCollectedSignal{reply->rewards(), RewardsCollectedSignal::ScreenSpace});
        // Leaves time for the rewards to be seen before the flow goes on.
        co_await Seconds(1.5);
        co_return;
    }
}

}  // namespace Orvex
