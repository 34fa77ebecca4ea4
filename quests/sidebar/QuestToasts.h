#pragma once

#include <deque>

#include "quests/sidebar/QuestProgressToast.h"

namespace Orvex {

class InventoryApi;
class PlayerInventoryUpdate;
class ScreenHistoryManager;

// Where there is no sidebar it tells on the map what becomes of the player's quests: one note after the
// other, each time that a good part of an objective is done.
class QuestToasts : public Component {
public:
    void OnCreate() override;

private:
    using ToastType = QuestProgressToast::ToastType;
    struct Known {
        bool isCompleted = false;
        std::vector<int> tenths;  // done of each objective
    };
    struct Notice {
        std::string quest;  // and whose it is
        ToastType type;
        int objective = 0;
    };

    std::map<std::string, Known> Look() const;
    void Compare();
    void Add(Notice notice);
    Task<> ShowAll();
    Ref<QuestProgressToast> Show(const Notice& notice);

    Slot<Column> _notes{this, "notes"};
    Inject<InventoryApi> _inventoryApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<ScreenHistoryManager> _screens;
    std::map<std::string, Known> _known;
    std::deque<Notice> _notices;
    Task<> _showing;
};

}  // namespace Orvex
