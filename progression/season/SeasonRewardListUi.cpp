/*
 * Lists the days of the season with their gifts and lets the player collect today's. Refresh
 * rebuilds the rows, the button and the notice from the season and the held logins; it runs on
 * opening, on InventoryApiUpdatedSignal and after Collect. GiftsOf turns one reward into the gifts
 * of a row. Collect sends the request through Deals and shows the outcome by way of Refresh.
 */
#include "app/localization/LocalizationManager.h"
#include "app/screens/Screen.h"
#include "economy/rewards/Gifts.h"
#include "progression/season/BetweenSeasonsUi.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/progression/Season.pb.h"
#include "protocol/progression/SeasonRpc.pb.h"
#include "runtime/Epoch.h"
#include "runtime/text/IconText.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/season/SeasonUtility.h"

namespace Orvex {

// What one day of the season brings.
class SeasonRewardListItem : public Component {
public:
    // Comes from comparing the row's day with today; whether the gift was collected is told
    // separately, as a past day can have been missed.
    enum SeasonRewardState { Past, Present, Future };
    void Show(int day, SeasonRewardState state, bool isCollected, const std::vector<Gift>& gifts) {
        _face->SetStyle(state == Present ? "item picked" : "item");
        _face->SetAlpha(state == Present ? 1 : 0.5f);
        // Days count from 0 in the code and from 1 on the screen.
        _day->SetText(_texts->Format("Day {0}", day + 1));
        _collected->Show(isCollected);
        ShowGifts(*_gifts, gifts);
    }

private:
    Slot<Panel> _face{this, "face"};
    Slot<Label> _day{this, "day"};
    Slot<Picture> _collected{this, "collected"};
    Slot<Row> _gifts{this, "gifts"};
    Inject<PlatformAPI::LocalizationManager> _texts;
};

// The gifts of a season, one for each day on which the player comes.
class SeasonRewardListUi : public Screen {
    void OnCreate() override {
        OnTap(_backButton, &SeasonRewardListUi::GoBack);
        OnTap(_collectButton, &SeasonRewardListUi::Collect);
    }
    void OnEnable() override { On<InventoryApiUpdatedSignal>(&SeasonRewardListUi::Refresh); }
    void OnOpen() override {
        Refresh();
        DelayedCall(*this, 0.1f, [this] {
            if (_today) _scroll->ScrollToTop(*_today->Host().AsRect(), 0.25f);
        });
    }
    void Refresh();
    Task<> Collect();

    Slot<Button> _backButton{this, "backButton"}, _collectButton{this, "collectButton"};
    Slot<Label> _seasonName{this, "seasonName"}, _notice{this, "notice"};
    Slot<ScrollView> _scroll{this, "scroll"};
    Slot<Column> _days{this, "days"};
    Inject<Deals> _deals;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SeasonUtility> _season;
    Ref<SeasonRewardListItem> _today;
};
static const ShownBy<SeasonRewardListUi> kRow{kSeasonRewards};

// Cards that are drawn later have no name yet: "RANDOM:RARE".
static std::vector<Gift> GiftsOf(Container& scope, const Season::SeasonalRewardProto& reward) {
    Loot::LootPackageProto loot;
    *loot.mutable_currencies() = reward.currencies();
    // The first entry of card_ids goes before the single card_id; both may be empty, and then only
    // the currencies remain.
    const std::string& card = reward.card_ids().empty() ? reward.card_id() : reward.card_ids(0);
    const bool isDrawn =
        card.find("RANDOM") != std::string::npos || card.find("UNREVEALED") != std::string::npos;
    // Only the part before the colon is used as the card's id; without a colon, find gives npos
    // and substr keeps the whole string.
    if (!isDrawn && !card.empty()) loot.add_card_id(card.substr(0, card.find(':')));
    auto gifts = GiftsOf(scope, loot);
    if (!isDrawn) return gifts;
    // "RANDOM:RARE" is parsed as "RARE". Without a colon, npos + 1 wraps to 0, so the whole string
    // is tried; what is no rarity just leaves the icon out.
    const auto rarity = ParseEnum<Rarity::Rarity>(card.substr(card.rfind(':') + 1));
    const std::string rank = rarity ? " " + IconText("rank" + std::to_string(*rarity + 1)) : "";
    gifts.push_back({"card", scope.Get<PlatformAPI::LocalizationManager>().Text("Mystery Card") + rank});
    return gifts;
}

void SeasonRewardListUi::Refresh() {
    const auto& season = _season->Current();
    const auto& logins = _inventory->Held().Get<Inventory::SeasonalLoginsProto>();
    const int today = _season->CalculateSeasonDay(), gifts = season.rewards_size();
    const auto isCollected = [&](int day) {
        // The logins may still belong to another season, whose day numbers would mark the wrong
        // rows.
        return logins.season_id() == season.id() && std::ranges::count(logins.login_days(), day);
    };
    _seasonName->SetTextKey(season.title());
    // Without gifts there are no rows, which also keeps day % gifts below from dividing by zero.
    // When the days outnumber the gifts, these start over: with 7 gifts, day 9 shows the gift at
    // index 2.
    const size_t days = gifts ? size_t((season.end_time() - season.start_time()) / Utils::Epoch::DAY) : 0;
    _days->Show<SeasonRewardListItem>(days, [&](SeasonRewardListItem& row, size_t i) {
        const int day = int(i);
        row.Show(day,
                 day < today    ? SeasonRewardListItem::Past
                 : day == today ? SeasonRewardListItem::Present
                                : SeasonRewardListItem::Future,
                 isCollected(day), GiftsOf(Scope(), season.rewards(day % gifts)));
        if (day == today) _today = row;
    });
    _collectButton->SetInteractable(_season->HasDailyReward());
    _notice->SetTextKey(!gifts                      ? "This season has no gifts."
                        : _season->HasDailyReward() ? "A gift for today!"
                                                    : "Come back tomorrow for the next one.");
}

Task<> SeasonRewardListUi::Collect() {
    // Blocks a second tap during the request; Refresh sets the button again.
    _collectButton->SetInteractable(false);
    const auto send = [this] { return _playerApi->RedeemSeasonRewards(); };
    const auto reply = co_await _deals->Make(send, {}, RewardsShown::OverScreen, Proof::Gain);
    Refresh();
    // Comes after Refresh, which writes the same notice. An unset result alone is not taken as
    // failure: the gift must also still be due.
    if (reply->result() == reply->UNSET && _season->HasDailyReward())
        _notice->SetTextKey("That didn't work. Nothing is lost: please try again.");
}

}  // namespace Orvex
