/*
 * Shows the rewards that found no room and lets the player salvage them for research points or
 * make room and collect them. The buttons that lead away set _isAway, and OnEnable takes it as the
 * sign to try collecting again. Each attempt goes through Collect, which ends in Refresh; that
 * redraws what is left or closes the screen. CollectLostRewards needs only a scope, so it also
 * works without this screen.
 */
#include "economy/rewards/LostRewards.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenHistoryManager.h"
#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/text/IconText.h"
#include "services/inventory/Currency.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"

namespace Orvex {

static const ShownBy<LostRewards> kRow{kLostRewards, {.behind = Behind::Screen}};

void LostRewards::OnCreate() {
    OnTap(_closeButton, &LostRewards::GoBack);
    OnTap(_salvageButton, [this] { return Collect(true); });
    // The flag is set before the other screen opens, so it is already there when this one is
    // enabled again.
    OnTap(_inventoryButton, [this] { _isAway = true, Open(kBackpack); });
    OnTap(_cardRoomButton, [this] { _isAway = true, Open(kIapShopDetail, {Known::ShopItems.RoomForCards}); });
    OnTap(_resourceRoomButton,
          [this] { _isAway = true, Open(kIapShopDetail, {Known::ShopItems.RoomForResources}); });
    On<InventoryApiUpdatedSignal>(&LostRewards::Refresh);
}

// Not over a game that runs.
void LostRewards::OnOpen() {
    const auto history = _history->ScreenHistory();
    const auto self = std::ranges::find(history, Id());
    // Looks at the entry just before this screen. The check against begin guards std::prev; if
    // this screen isn't in the history yet, self is the end and the last entry is the one tested.
    if (self != history.begin() && ScreenEntry::Of(*std::prev(self)).isBusy) return Close();
    Refresh();
}

void LostRewards::OnEnable() {
    // exchange clears the flag, so one trip away leads to one attempt, and enabling the screen for
    // the first time does nothing.
    if (std::exchange(_isAway, false)) Collect(false);
}

void LostRewards::Refresh() {
    // An inventory update may arrive while a deal is still under way. Redrawing, or closing, then
    // waits for the Refresh at the end of Collect.
    if (_deals->Running()) return;
    const auto& lost = _inventory->Held().Get<Inventory::ForfeitingRewardsProto>();
    struct Row {
        std::string icon, amount;
    };
    std::vector<Row> rows;
    for (const auto type :
         {Resource::LUMBER, Resource::BRICK, Resource::WOOL, Resource::GRAIN, Resource::ORE, Resource::GOLD})
        if (const int amount = Amount(lost.currencies(), type); amount >= 1)
            rows.push_back({GoodOf(type)->icon, AmountText(type, amount)});
    const bool hasResources = !rows.empty(), hasCards = lost.dev_cards_size() > 0;
    // The rate is a percentage and the result is rounded down: a rate of 50 on 7 resources gives
    // 3.
    int worth = hasResources ? int(std::floor(_gameMaster->ResearchPointPerSalvagedResourceCard() * 0.01 *
                                              ResourceTotal(lost.currencies())))
                             : 0;
    // Cards are grouped by rarity, with one row for each that occurs. Rarity 0 shows as "rank1",
    // and 2 cards worth 30 each add 60.
    for (int rarity = 0; rarity < 5; ++rarity) {
        const auto count = int(std::ranges::count(lost.dev_cards(), rarity,
                                                  [](const auto& card) { return int(card.rarity()); }));
        if (!count) continue;
        rows.push_back({"rank" + std::to_string(rarity + 1), IconText("cards") + " " + NumberText(count)});
        worth += count * _gameMaster->GetSalvagedCardRp(Rarity::Rarity(rarity));
    }
    // This is also how the screen goes away once everything was collected or salvaged.
    if (rows.empty()) return Close();

    _rewards->Show<Label>(rows.size(), [&](Label& label, size_t i) {
        label.SetStyle("well tally");
        label.SetIcon(rows[i].icon);
        label.SetText(rows[i].amount);
    });
    _worth->SetText(_texts->Format("You will receive <b>{0}\nResearch Points</b>", worth));
    // Only when both kinds are waiting and both stores are full do the two offers for more room
    // replace the button to the backpack.
    const bool needsRoom = hasCards && hasResources && _inventoryManager->DevCardsFull() &&
                           _inventoryManager->ResourceCardsFull();
    const auto& limits = _inventory->Held().Get<Inventory::PlayerStatsProto>().limits();
    _inventoryButton->Show(!needsRoom);
    _cardRoomButton->Show(needsRoom);
    _cardRoomButton->SetText(
        Format("<b>{0}</b>/{1}", _inventoryManager->DevCardAffectsLimitCount(), limits.dev_card_limit()));
    _resourceRoomButton->Show(needsRoom);
    _resourceRoomButton->SetText(
        Format("<b>{0}</b>/{1}", TotalResourceCards(_inventory->Balances()), limits.resource_limit()));
}

Task<> CollectLostRewards(Scoped& by, bool salvage) {
    // Captures by reference are fine here, as salvage lives in the coroutine until the deal is
    // done; by must outlive the task.
    const auto collect = [&] { return by.Scope().Get<InventoryApi>().CollectForfeitingRewards(salvage); };
    auto& deals = by.Scope().Get<Deals>();
    const auto reply = co_await deals.Make(collect, {}, RewardsShown::OverScreen, Proof::Gain);
    deals.TellIfLost(reply);
    // A part counts as a failure, but has come all the same.
    if (reply.Result() &&
        reply->result() == Event::CollectForfeitingRewardsResponseProto::SUCCESS_INVENTORY_FULL)
        by.Fire(RewardsCollectedSignal{reply->rewards(), RewardsCollectedSignal::ScreenSpace});
}

// What still has no room stays here.
Task<> LostRewards::Collect(bool salvage) {
    // Keeps a second tap on these buttons from sending another request while the first is open.
    for (Button* button : {_salvageButton.Get(), _inventoryButton.Get(), _closeButton.Get()})
        button->SetInteractable(false);
    co_await CollectLostRewards(*this, salvage);
    for (Button* button : {_salvageButton.Get(), _inventoryButton.Get(), _closeButton.Get()})
        button->SetInteractable(true);
    // Needed even if the inventory signal came, since Refresh returns early during a deal.
    Refresh();
}

}  // namespace Orvex
