#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class InventoryManager;
class NPCSpawner;

// How far the player has come with somebody on the map, and what it takes to become better friends.
class FriendLevelMeter : public Component {
public:
    void Show(const std::string& npcId);

private:
    class Heart;
    Slot<Label> _title{this, "title"}, _questStatus{this, "questStatus"};
    Slot<Row> _hearts{this, "hearts"};  // one for each level; that of the present one fills
    Slot<ProgressBar> _progress{this, "progress"};
    Inject<InventoryManager> _inventoryManager;
    Inject<NPCSpawner> _people;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Tween _pulse;
};

}  // namespace Orvex
