#pragma once

#include "engine/core/Task.h"
#include "engine/ui/Widgets.h"

namespace Orvex::Inventory {
class RewardsProto;
}

namespace Orvex {

// Shows what a place has given, until the player takes it.
class SettlementViewRewardsCollectUi : public Component {
public:
    enum Answer { Collected, AllCollected };

    void Show(const std::string& title, const std::string& picture, const Inventory::RewardsProto& rewards,
              int cards = 0);
    // Ends with the player's answer. "All" is offered to those who may, while more is to come.
    Task<Answer> Ask(bool canCollectAll);

    void OnCreate() override;

private:
    Slot<Panel> _panel{this, "panel"};
    Slot<Label> _title{this, "title"};
    Slot<Picture> _picture{this, "picture"};
    Slot<Row> _amounts{this, "amounts"};
    Slot<Button> _collectButton{this, "collectButton"}, _collectAllButton{this, "collectAllButton"};
};

}  // namespace Orvex
