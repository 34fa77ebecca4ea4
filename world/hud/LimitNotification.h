#pragma once

#include "app/screens/Screen.h"
#include "protocol/Forward.h"

namespace Orvex {

class CardApi;
class CraftingUtility;
class InventoryManager;

// Tells that the backpack is too full for some rewards, and leads to where there is more room:
//   if (LimitNotification::ShouldShow(Scope(), loot)) Fire(kLimitNotification.With(loot));
class LimitNotification : public ScreenFor<Loot::LootPackageProto> {
public:
    static bool ShouldShow(Container& scope, const Loot::LootPackageProto& loot);

    void OnCreate() override;
    void OnOpen(const Loot::LootPackageProto& loot) override;

private:
    // For which of the loot there is no room.
    struct Full {
        bool games, resources, cards;
        int Count() const { return int(games) + int(resources) + int(cards); }
    };
    static Full FindFull(Container& scope, const Loot::LootPackageProto& loot);

    Slot<Label> _title{this, "title"}, _text{this, "text"};
    Slot<Button> _shopButton{this, "shopButton"}, _okButton{this, "okButton"};
    std::string _item;
};

}  // namespace Orvex
