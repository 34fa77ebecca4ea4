#include "guide/ModuleSpawner.h"

#include "engine/ui/Ui.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "runtime/text/ReplaceText.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

// Over the screens, below the questions of the whole game.
enum { kHighlight = 90, kDialogue, kHand };

template <class T>
T& ModuleSpawner::Add(int order) {
    Node& canvas = _scene->AddChild(ShortTypeName(typeid(T)));
    canvas.Add<Canvas>().SetOrder(order);
    T& added = canvas.Add<T>();
    return added;
}

std::string ModuleSpawner::WithNickname(std::string text) const {
    std::string name = _player->Player().nickname();
    std::erase_if(name, [](char c) { return c == '<' || c == '>'; });  // markup
    for (const char* tag : {"(username)", "<username>"}) Utils::ReplaceAll(text, tag, name);
    return text;
}

Flow ModuleSpawner::Dialogue(std::string key, Display display, std::string button) {
    return Say(std::move(key), display, std::move(button));
}
Task<> ModuleSpawner::Say(std::string key, Display display, std::string button) {
    auto& box = Add<TutorialDialogueTemplateController>(kDialogue);
    struct Leave {
        Ref<Component> box;
        ~Leave() {
            if (box) box->Host().Destroy();
        }
    } leave{box};
    // Not over what it speaks of.
    const Node* target = _highlight ? _highlight->Target() : nullptr;
    box.MoveToTop(target && target->AsRect()->WorldArea().Center().y < Ui::In(Scope()).ScreenSize().y * 0.4f);
    co_await box.Say(WithNickname(Ui::In(Scope()).TextFor(key)), display, std::move(button));
}

TutorialHand ModuleSpawner::Hand(Node& target, float delay) {
    if (!_hand) _hand = &Add<TutorialHandSequencer>(kHand);
    return TutorialHand(
        _handWishes, [this, target = Ref<Node>(target), delay] { _hand->Click(target, delay); },
        [this] {
            if (_hand) _hand->Stop();
        });
}
TutorialHand ModuleSpawner::Hand(Node& from, Node& to) {
    if (!_hand) _hand = &Add<TutorialHandSequencer>(kHand);
    return TutorialHand(
        _handWishes, [this, a = Ref<Node>(from), b = Ref<Node>(to)] { _hand->Swipe(a, b); },
        [this] {
            if (_hand) _hand->Stop();
        });
}

TutorialHighlight ModuleSpawner::Highlight(Node& target) {
    auto& shown = Add<TutorialHighlightController>(kHighlight);
    shown.ToTarget(&target);
    _highlight = &shown;
    return TutorialHighlight(shown);
}

Flow ModuleSpawner::Click(Button& button, float delay) { return PointUntilClicked(button, delay); }
Task<> ModuleSpawner::PointUntilClicked(Button& button, float delay) {
    TutorialHand hand = Hand(button.Host(), delay);
    co_await Next(button.Clicked);
}

Flow ModuleSpawner::Loot(std::string name, std::string key, std::string button) {
    return Offer(std::move(name), std::move(key), std::move(button));
}
Task<> ModuleSpawner::Offer(std::string name, std::string key, std::string button) {
    for (;;) {
        co_await Dialogue(key, Display::CustomButton, button);
        const auto reply = co_await _inventoryApi->GrantTutorialLoot(name);
        co_await _inventory->RequestInventoryAndPoiCollection();
        if (!reply.Success()) continue;
        Fire(RewardsCollectedSignal{reply->rewards(), RewardsCollectedSignal::ScreenSpace});
        co_await Seconds(1.5);
        co_return;
    }
}

}  // namespace Orvex
