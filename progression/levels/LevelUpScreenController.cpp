#include "progression/levels/LevelUpScreenController.h"

#include "app/screens/Tapped.h"
#include "progression/levels/LevelUpWatch.h"
#include "protocol/gamemaster/HexLevelRpc.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/NewsApi.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

static const ShownBy<LevelUpScreenController> kRow{kLevelUp, {.behind = Behind::World, .isBusy = true}};

const Inventory::PrivateMessageProto* LevelUpScreenController::FindLetter(int level) const {
    for (const auto& letter : _inventory->Held().All<Inventory::PrivateMessageProto>())
        if (letter.additional_contents().has_level() && int(letter.additional_contents().level()) == level &&
            letter.read_status() != Event::REDEEMED && letter.read_status() != Event::DELETED)
            return &letter;
    return nullptr;
}

Task<> LevelUpScreenController::Play(int level) {
    constexpr int kMustOpen = 3;  // until then the player is led through it
    _unlocks->Hide();
    _openButton->Hide();
    _laterButton->Hide();
    _chest->Turn("treasure");
    _sound->PlaySfx("stg_player_levelup");
    _banner->Reveal(level, _players->PlayerFaction());
    if (!FindLetter(level)) co_await _inventory->RequestInventoryAndPoiCollection();
    const auto* letter = FindLetter(level);
    const std::string uid = letter ? letter->uid() : "", loot = letter ? letter->loot_package_id() : "";
    if (letter) {
        _openButton->Show();
        _laterButton->Show(level > kMustOpen);
        const Button* tapped = co_await Tapped(*this, *_openButton, *_laterButton);
        if (tapped == _laterButton.Get()) co_return GoBack();
        _openButton->SetInteractable(false);
        _laterButton->Hide();
        PunchRotation(_chest->Host(), {0, 0, 8}, 0.6f);
        const auto open = [&] { return _letters->SetPrivateMessageStatus(uid, Event::REDEEMED); };
        const auto reply = co_await _deals->Make(open);
        if (!reply.Success()) {
            _text->SetTextKey("Your reward waits for you in the inbox.");
        } else {
            _sound->PlaySfx("tut_scrolls_show");
            ShowUnlocks(level, loot);
        }
    } else {
        ShowUnlocks(level, loot);
    }
    _openButton->Show();
    _openButton->SetTextKey("Go on");
    _openButton->SetInteractable(true);
    co_await Tapped(*this, *_openButton);
    co_await _banner->Wipe();
    GoBack();
}

void LevelUpScreenController::ShowUnlocks(int level, const std::string& lootId) {
    std::vector<UnlockMapping> news;
    for (const auto& row : _players->LevelProtos->levels())
        if (int(row.level()) == level)
            for (const int feature : row.level_rewards().unlocked_features())
                if (const auto known = _features->find(Feature::Feature(feature)); known != _features->end())
                    news.push_back(known->second);
    if (const auto* loot = _harvest->FindLootPackage(lootId))
        for (const std::string& id : loot->client_ui_unlock_id())
            if (const auto flag = Engine::ParseEnum<ClientUiFeatureFlags>(id))
                if (const auto known = _interface->find(*flag); known != _interface->end())
                    news.push_back(known->second);
    _chest->Show(news.empty());
    _text->SetTextKey(news.empty() ? "Well done!" : "New for you:");
    _unlocks->Show(!news.empty());
    _unlocks->Show<Label>(news.size(), [&](Label& label, size_t i) {
        label.SetStyle("well tally");
        label.SetIcon(news[i].Icon);
        label.SetTextKey(news[i].Title);
    });
}

}  // namespace Orvex
