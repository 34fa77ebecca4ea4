#include "progression/profile/BannerEditorUI.h"

#include "app/localization/LocalizationManager.h"
#include "economy/EconomySignals.h"
#include "progression/profile/AchievementListItem.h"
#include "progression/profile/PlayerProfileUi.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

static const ShownBy<BannerEditorUI> kRow{kBannerEditor};

BannerEditorUI::BannerEditorUI() : _edited(std::make_unique<Badge::BannerProto>()) {}
BannerEditorUI::~BannerEditorUI() = default;

void BannerEditorUI::OnCreate() {
    OnTap(_backButton, &BannerEditorUI::GoBack);
    OnTap(_saveButton, &BannerEditorUI::Save);
    OnTap(_moreButton, [this] { Open(kIapShop, ShopLink()); });
}

void BannerEditorUI::OnOpen() {
    *_edited = _inventory->Held().Get<Badge::BannerProto>();
    _notice->Hide();
    Refresh();
}

void BannerEditorUI::Refresh() {
    const auto all = SortedAchievements(*this, SortType::Alphabet);
    _banner->Show(*_edited, _players->PlayerFaction(), all);
    _slots->SetText(Format("{0} / {1}", _edited->badges_size(), _edited->available_badge_slots()));

    std::vector<const Badge::BannerCustomizationProto*> patterns;
    for (const auto& owned : _edited->customizations())
        if (owned.type() == owned.PATTERN) patterns.push_back(&owned);
    _patterns->Show<Button>(patterns.size(), [&](Button& button, size_t i) {
        const std::string id = patterns[i]->id();
        button.SetStyle(id == _edited->active_pattern_id() ? "compact picked" : "compact");
        button.SetTextKey(patterns[i]->title());
        button.Clicked.Clear();
        button.Clicked.Add(*this, [this, id] {
            _edited->set_active_pattern_id(id);
            Refresh();
        });
    });

    std::vector<const Inventory::AchievementStatusProto*> reached;
    std::ranges::copy_if(all, std::back_inserter(reached),
                         [](const auto* status) { return status->level_reached() > 0; });
    _achievements->Show<AchievementListItem>(reached.size(), [&](AchievementListItem& row, size_t i) {
        const std::string id = reached[i]->achievement_status_id();
        row.Show(*reached[i], std::ranges::count(_edited->badges(), id, [](const auto& badge) {
                                  return badge.achievement_status_id();
                              }) > 0);
        row.Clicked.Clear();
        row.Clicked.Add(*this, [this, id] { Toggle(id); });
    });
}

void BannerEditorUI::Toggle(const std::string& achievement) {
    auto& badges = *_edited->mutable_badges();
    const auto worn = std::ranges::find(badges, achievement,
                                        [](const auto& badge) { return badge.achievement_status_id(); });
    const int most = int(_edited->available_badge_slots());
    if (worn != badges.end()) {
        badges.erase(worn);
    } else if (badges.size() < most) {
        int slot = 0;  // the first free one
        while (std::ranges::count(badges, slot, [](const auto& badge) { return badge.slot(); })) ++slot;
        auto& badge = *badges.Add();
        badge.set_achievement_status_id(achievement);
        badge.set_slot(slot);
    } else {
        _notice->SetTextKey("There is no room for another badge.");
        _notice->Show();
        return;
    }
    _notice->Hide();
    Refresh();
}

Task<> BannerEditorUI::Save() {
    const auto send = [this] { return _inventoryApi->SetBanner(*_edited); };
    const auto reply = co_await _deals->Make(send);
    if (reply.Success()) co_return GoBack();
    OnOpen();  // it is as the server has it
    _notice->SetTextKey("That didn't work. Nothing is lost: please try again.");
    _notice->Show();
}

}  // namespace Orvex
