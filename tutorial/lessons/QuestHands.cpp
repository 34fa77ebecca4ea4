/*
 * Works out what the player should tap next for a main quest and keeps one tutorial hand on it.
 * Signals merely mark the answer as out of date; OnUpdate looks at that mark about once a second
 * and then asks WayBack, which leads out to a new reward, and Next, which gathers the held quests
 * for NextWay. NextWay decides from its arguments and the table of ways alone. The chosen quest
 * lives in SelectedTutorial and follows the quest sheets that the player opens.
 */
#include "tutorial/lessons/QuestHands.h"

#include "app/screens/ScreenHistoryManager.h"
#include "economy/cards/RoomToCraft.h"
#include "guide/ModuleSpawner.h"
#include "guide/SelectedTutorial.h"
#include "guide/Tutorial.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "quests/QuestSignals.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerProfileManager.h"
#include "settlement/SettlementSignals.h"
#include "world/hud/BottomLockupController.h"

namespace Orvex {

using Inventory::QuestStatusProto;

// Named arrays rather than loose literals, because OnUpdate compares the address of a button's
// name and not its letters.
static constexpr char kBackpackButton[] = "backpackButton", kProfileButton[] = "profileButton";
// An empty feature asks for nothing. Where the flag is true, the hand may point at the quest's
// bubble before the quest is chosen. For instance, GOLDEN_SETTLEMENTS starts at its bubble and
// also needs Gate::Hometown.
static constexpr QuestWay kWays[] = {
    {MainQuestIds.CRAFTING_CARDS, MainTutorialSteps::CRAFT_CARD, "BACKPACK_CRAFT_TAB", kBackpackButton},
    {MainQuestIds.WENDRA_TRADE, MainTutorialSteps::WENDRA_TRADE, "WENDRA_TRADE", kBackpackButton},
    {MainQuestIds.GOLDEN_SETTLEMENTS, MainTutorialSteps::GOLDEN_SETTLEMENT_PLACEMENT, "GOLDEN_SETTLEMENT",
     kBackpackButton, true, Gate::Hometown},
    {MainQuestIds.RESOURCE_GARDENS, MainTutorialSteps::PERSONAL_PARK_PLACEMENT, "", kBackpackButton, true},
    {MainQuestIds.UNLOCKING_CARDS_2, MainTutorialSteps::UNLOCK_BUILDING_CARDS, "BUILDING_CARDS_DECK",
     kBackpackButton},
    {MainQuestIds.UNLOCKING_CARDS, MainTutorialSteps::UNLOCK_CARD, "BACKPACK_UNLOCK_TAB", kBackpackButton},
    {MainQuestIds.GET_ROLLING, MainTutorialSteps::PLAY_3_DICE_MINIGAMES, "", kBackpackButton, true},
    {MainQuestIds.ACHIEVEMENTS, MainTutorialSteps::PLAYER_PROFILE_ACHIEVEMENTS, "", kProfileButton, false,
     Gate::Achievements},
};

// Take a garden quest under way with a bubble. While nothing is selected, the answer is its
// bubble; once it is selected, the answer is the backpack button, provided isOpen agrees. If
// isOpen refuses, the answer is empty and no other quest steps in.
NextTap NextWay(std::span<const QuestAtHand> quests, std::string_view selected,
                const std::function<bool(const QuestWay&)>& isOpen) {
    const auto wayOf = [](std::string_view quest) -> const QuestWay* {
        const auto way = std::ranges::find(kWays, quest, &QuestWay::quest);
        return way == std::end(kWays) ? nullptr : way;
    };
    const auto isLed = [&](const QuestAtHand& quest) {
        const QuestWay* way = wayOf(quest.id);
        return way && way->fromBubble && quest.hasBubble;
    };
    // A selected quest that the player no longer holds counts as none. This changes the local
    // view, not the stored choice.
    if (std::ranges::find(quests, selected, &QuestAtHand::id) == quests.end()) selected = {};
    for (const QuestAtHand& quest : quests)  // a reward comes first
        if (quest.isCompleted && isLed(quest) && (selected.empty() || selected == quest.id))
            return {.bubble = quest.uid};
    // The latest come first, so with nothing selected the newest quest that is led from its bubble
    // wins.
    for (const QuestAtHand& quest : quests) {
        if (quest.isCompleted) continue;
        if (selected.empty() && isLed(quest)) return {.bubble = quest.uid};
        const QuestWay* way = selected == quest.id ? wayOf(selected) : nullptr;
        if (way && isOpen(*way)) return {.button = way->button};
    }
    return {};
}

static bool IsHome(std::string_view screen) { return screen == kWorldView || screen == kWorkshop; }

void QuestHands::OnCreate() {
    On(&QuestHands::OnOpenScreen);
    On(&QuestHands::OnQuestStarted);
    On<InventoryApiUpdatedSignal>([this] { _isDue = true; });
}

// The sheets and bubbles go by uid, the selection and the table by id. A quest that isn't held
// gives an empty string.
std::string QuestHands::IdOf(const std::string& uid) const {
    for (const QuestStatusProto& quest : _inventory->Held().All<QuestStatusProto>())
        if (quest.uid() == uid) return quest.id();
    return "";
}

// Looking at a quest chooses it.
void QuestHands::OnOpenScreen(const OpenScreenSignal& opened) {
    // The hand goes at once, as its target may belong to what was just left; a new one is worked
    // out at the next look.
    PointAt(nullptr, 0);
    _isDue = true;
    // Given a pointer, any_cast answers null for another type instead of throwing, so a sheet
    // without a ShowQuest is passed over.
    const auto* sheet = opened.Screen == kQuestStatus ? std::any_cast<ShowQuest>(&opened.With) : nullptr;
    if (!sheet) return;
    using enum QuestItemDisplayType;
    // Forgets an offer that wasn't taken up. A finished quest then clears the choice, an offered
    // one is only remembered until QuestStarted comes for it, and any other is chosen at once if
    // the player holds it.
    _starting.clear();
    if (sheet->DisplayType == QuestComplete)
        _selected->QuestId.clear();
    else if (sheet->DisplayType == MainQuestStart)
        _starting = IdOf(sheet->QuestId);
    else if (const std::string id = IdOf(sheet->QuestId); !id.empty())
        _selected->QuestId = id;
}
void QuestHands::OnQuestStarted(const QuestStarted& started) {
    if (_starting == started.QuestId) _selected->QuestId = std::exchange(_starting, "");
    _isDue = true;
}

// Whoever comes back goes on with what they were about.
void QuestHands::ChooseLatest() {
    if (!_selected->QuestId.empty()) return;
    int64_t latest = 0;
    // With start times 100, 300 and 200, the second completed, 100 is taken first, 300 is skipped
    // and 200 replaces 100. A start time of 0 is never chosen, and of two equal ones the first
    // stays.
    for (const auto& quest : _inventoryManager->MainQuests()) {
        const QuestStatusProto& status = quest.Status;
        if (status.completed() || int64_t(status.start_time()) <= latest) continue;
        latest = int64_t(status.start_time());
        _selected->QuestId = status.id();
    }
}

void QuestHands::OnUpdate() {
    const double now = Loop().clock.realTime;
    if (now < _nextLook) return;
    _nextLook = now + 1;
    // The mark stays set throughout a tutorial, so that the hand comes back once it is over.
    if (Tutorial::IsRunning()) {
        PointAt(nullptr, 0);
        _isDue = true;
    } else if (std::exchange(_isDue, false)) {
        // Thanks to the order of the two tests, _hasBegun is spent on the first look at home and
        // not on one elsewhere.
        if (IsHome(_screens->CurrentScreenId()) && !std::exchange(_hasBegun, true)) ChooseLatest();
        const NextTap next = Next();
        // The way back goes before a bubble, and a bubble before a button. An empty button name
        // gives a null target, which takes the hand away.
        if (Node* back = WayBack())
            PointAt(back, 3);
        else if (!next.bubble.empty())
            PointAt(_lockup->GetQuestBubbleObj(next.bubble), 2);
        else
            PointAt(*next.button ? _lockup->Host().Find(next.button) : nullptr, 1);
        const char* step = MainTutorialSteps::PLAYER_PROFILE_ACHIEVEMENTS;
        // Compares pointers. This holds because NextWay passes on the very pointer that the table
        // took from kProfileButton.
        if (next.button == kProfileButton && !_chain->HasStartedTutorialStep(step))
            _chain->StartTutorialStep(step);
    }
}

// A reward waits outside for what has been done in here.
Node* QuestHands::WayBack() {
    std::set<std::string> rewards;
    for (const auto& quest : _inventoryManager->MainQuests())
        if (quest.Status.completed()) rewards.insert(quest.Status.uid());
    const std::string screen = _screens->CurrentScreenId();
    // At home the rewards count as seen. Say {a} was stored there: a screen where b is completed
    // too has {a, b}, which _rewards does not include, so the exit is sought.
    if (IsHome(screen)) _rewards = rewards;
    // Needs sorted ranges, which std::set provides.
    if (std::ranges::includes(_rewards, rewards)) return nullptr;
    for (const char* exit : {"backButton", "exitButton"}) {
        const Node* shown = Host().Root().Find(screen);
        Node* button = shown ? shown->Find(exit) : nullptr;
        // A button that is there but can't be touched is passed over for the next name.
        if (button && TutorialTarget(*button).CanBeTouched()) return button;
    }
    return nullptr;
}

NextTap QuestHands::Next() const {
    if (!IsHome(_screens->CurrentScreenId())) return {};
    std::vector<const QuestStatusProto*> held;
    for (const QuestStatusProto& quest : _inventory->Held().All<QuestStatusProto>()) held.push_back(&quest);
    // NextWay expects the latest first. Pointers are sorted, so the messages stay where they are
    // in the inventory.
    std::ranges::stable_sort(held, std::greater(), &QuestStatusProto::start_time);
    std::vector<QuestAtHand> quests;
    for (const QuestStatusProto* quest : held)
        quests.push_back({quest->id(), quest->uid(), quest->completed(),
                          _lockup->GetQuestBubbleObj(quest->uid()) != nullptr});
    // A chosen quest gets its button only if all of this holds. Crafting also waits while room has
    // to be made for it first.
    return NextWay(quests, _selected->QuestId, [this](const QuestWay& way) {
        const bool hasNoRoom =
            way.quest == MainQuestIds.CRAFTING_CARDS && NeedsRoomToCraft(*_chain, *_inventoryManager);
        return !hasNoRoom && (!way.gate || _gates->IsOpen(*way.gate)) &&
               _chain->CanTutorialStepStart(way.step) &&
               (!*way.feature || _inventoryManager->IsClientFeatureAvailable(way.feature));
    });
}

void QuestHands::PointAt(Node* target, float delay) {
    // The same target again leaves the hand alone; otherwise each new look would start its delay
    // afresh.
    if (_target.Get() == target) return;
    _target = target;
    _hand.End();
    if (target) _hand = _modules->Hand(*target, delay);
}

}  // namespace Orvex
