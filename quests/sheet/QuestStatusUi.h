#pragma once

#include "app/screens/Screen.h"
#include "guide/Speaker.h"
#include "quests/QuestListItem.h"

namespace Orvex {

class CommonSkipButton;
class InventoryApi;
class InventoryManager;
class PlayerInventoryUpdate;

// The world all but stands still as long as this is kept.
class StillWorld {
public:
    StillWorld(Clock& clock, CommonSkipButton& skipping);
    StillWorld(const StillWorld&) = delete;
    ~StillWorld();

private:
    Clock& _clock;
    CommonSkipButton& _skipping;
};

// One of the player's quests over the map, told by whoever gave it.
class QuestStatusUi : public ScreenFor<ShowQuest> {
public:
    void OnCreate() override;
    void OnOpen(const ShowQuest& wish) override;
    void OnUpdate() override;
    void OnDisable() override { _stillness.reset(); }

private:
    bool CanLeave(QuestItemDisplayType display) const;
    Task<> Celebrate();

    Slot<TouchArea> _blocker{this, "blocker"};
    Slot<Speaker> _speaker{this, "speaker"};
    Slot<Picture> _emblem{this, "emblem"};  // in their place, where the quest has one
    Slot<QuestListItem> _quest{this, "quest"};
    Slot<Button> _closeButton{this, "closeButton"};
    Slot<Label> _done{this, "done"};
    Inject<CommonSkipButton> _skipping;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<NPCSpawner> _people;
    Inject<PlayerInventoryUpdate> _inventory;
    std::optional<StillWorld> _stillness;
    Tween _talk;
    Task<> _celebration;
};

}  // namespace Orvex
