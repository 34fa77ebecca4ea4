#pragma once

#include <set>
#include <span>

#include "engine/core/Node.h"
#include "guide/TutorialHandSequencer.h"

namespace Orvex {

class BottomLockupController;
class InventoryManager;
class ModuleSpawner;
class PlayerInventoryUpdate;
class PlayerProfileManager;
class QuestChainController;
class ScreenHistoryManager;
enum class Gate;
struct OpenScreenSignal;
struct QuestStarted;
struct SelectedTutorial;

// A quest of the main story that leads to a screen behind one of the buttons around the map.
struct QuestWay {
    const char *quest, *step;
    const char* feature;  // that has to be open to the player, if any
    const char* button;
    bool fromBubble = false;  // the hand begins at the quest itself
    std::optional<Gate> gate = {};
};

// A quest that the player has.
struct QuestAtHand {
    std::string id, uid;
    bool isCompleted = false, hasBubble = true;
};

// What the player is to tap now, around the map.
struct NextTap {
    std::string bubble = {};  // of a quest, by its uid
    const char* button = "";
};
// `quests`: the latest first. `selected`: the one that the player goes about, or none.
NextTap NextWay(std::span<const QuestAtHand> quests, std::string_view selected,
                const std::function<bool(const QuestWay&)>& isOpen);

// A hand on the map and in the workshop leads from a quest to where it is done, and back once it is.
class QuestHands : public Component {
public:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void OnOpenScreen(const OpenScreenSignal& opened);
    void OnQuestStarted(const QuestStarted& started);
    std::string IdOf(const std::string& uid) const;
    NextTap Next() const;
    Node* WayBack();
    void ChooseLatest();
    void PointAt(Node* target, float delay);

    Inject<BottomLockupController> _lockup;
    Inject<InventoryManager> _inventoryManager;
    Inject<ModuleSpawner> _modules;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerProfileManager> _gates;
    Inject<QuestChainController> _chain;
    Inject<ScreenHistoryManager> _screens;
    Inject<SelectedTutorial> _selected;
    std::string _starting;           // its sheet offers to begin
    std::set<std::string> _rewards;  // that wait since the player was on the map
    Ref<Node> _target;
    TutorialHand _hand;
    double _nextLook = 0;
    bool _isDue = true, _hasBegun = false;
};

}  // namespace Orvex
