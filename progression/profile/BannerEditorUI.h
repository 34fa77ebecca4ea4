#pragma once

#include "app/screens/Screen.h"
#include "avatar/banner/BannerContainer.h"
#include "protocol/Forward.h"

namespace Orvex {

class Deals;
class InventoryApi;
class PlayerApi;
class PlayerInventoryUpdate;

// The player's banner: a pattern, and badges of what they have achieved. It is worked on as a whole, and sent
// when it is done.
class BannerEditorUI : public Screen {
public:
    ~BannerEditorUI() override;
    BannerEditorUI();
    void OnCreate() override;
    void OnOpen() override;

private:
    void Refresh();
    void Toggle(const std::string& achievement);
    Task<> Save();

    Slot<Button> _backButton{this, "backButton"}, _saveButton{this, "saveButton"},
        _moreButton{this, "moreButton"};
    Slot<BannerContainer> _banner{this, "banner"};
    Slot<Label> _slots{this, "slots"}, _notice{this, "notice"};
    Slot<Grid> _patterns{this, "patterns"};
    Slot<Column> _achievements{this, "achievements"};
    Inject<Deals> _deals;
    Inject<InventoryApi> _inventoryApi;
    Inject<PlayerApi> _players;
    Inject<PlayerInventoryUpdate> _inventory;
    const std::unique_ptr<Badge::BannerProto> _edited;
};

}  // namespace Orvex
