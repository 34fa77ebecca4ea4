/*
 * Redeems a finished harvest and shows what it brought. OnOpen starts Redeem, which asks the
 * server until it has an answer or runs out of tries and fills _result; ShowRewards then puts the
 * outcome on screen while FindPlayers fills the ranking behind it. Collect fires the reward signal
 * and either swaps the outcome for the ranking, when the room had several players, or goes on to
 * Leave. The display methods and Collect read _result, so it has to be complete before the collect
 * button can be used.
 */
#include "minigames/fabledharvest/FabledHarvestComplete.h"

#include "app/screens/ScreenHistoryManager.h"
#include "app/startup/Tolka2DController.h"
#include "economy/cards/CardView.h"
#include "economy/rewards/Gifts.h"
#include "minigames/fabledharvest/HarvestPlayer.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/math/Random.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/Currency.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/RewardSignals.h"
#include "services/minigames/FabledHarvest.h"
#include "services/player/PlayerApi.h"
#include "services/social/SocialApi.h"
#include "world/WorldSignals.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex {

static const ShownBy<FabledHarvestComplete> kRow{kFabledHarvestComplete};

void FabledHarvestComplete::OnCreate() {
    OnTap(_collectButton, &FabledHarvestComplete::Collect);
    OnTap(_closeButton, &FabledHarvestComplete::Leave);
    // Stays dead until ShowRewards enables it, so Collect can't send out an empty _result.
    _collectButton->SetInteractable(false);
    _closeButton->Hide();
    _ranking->SetActive(false);
    _banner->Hide();
    _tolka->Hide();
    _card->Host().SetActive(false);
}
void FabledHarvestComplete::OnOpen(const HarvestRecord& record) {
    _hardness = record.difficulty();
    Redeem(record);
}
// Rewards are collected first.
void FabledHarvestComplete::OnBackKey() {
    // The button's visibility serves as the state: OnCreate hides it, and Collect shows it
    // together with the ranking.
    if (_closeButton->Host().Active()) Leave();
}

// The limits fall from top to bottom and the first one that percent reaches wins: 89 misses 100
// and 90 and stops at 75, "Excellent!". The 0 row ends the search, so percent must not be
// negative.
static const char* GradeOf(int percent) {
    constexpr std::pair<int, const char*> kGrades[] = {{100, "Legendary!"},
                                                       {90, "Outstanding!"},
                                                       {75, "Excellent!"},
                                                       {50, "Well played!"},
                                                       {0, "Good try!"}};
    return std::ranges::find_if(kGrades, [&](const auto& grade) { return percent >= grade.first; })->second;
}

// The record is taken by value because the coroutine can still be waiting when OnOpen and its
// reference are gone.
Task<> FabledHarvestComplete::Redeem(HarvestRecord record) {
    constexpr int kTries = 6;
    const auto redeem = [&] { return _harvest->CompleteFabledHarvest(record.game_id()); };
    for (int left = kTries; left > 0; --left) {
        // Checked before each try, since another deal may have begun during the pause.
        co_await Until([this] { return !_deals->Running(); });
        const auto reply = co_await _deals->Make(redeem, {}, RewardsShown::Later, Proof::Gain);
        if (reply.Success()) {
            _result = *reply;
            break;
        }
        // left runs from 6 down to 1, so the sixth failure closes the screen without showing
        // rewards. Earlier failures wait a random 0.05 to 0.4 seconds and try again.
        if (left == 1) co_return Leave();
        co_await Seconds(OrvRandom::Range(0.05f, 0.4f));
    }
    if (!_result.has_room()) {  // the answer that told of it got lost
        const auto ask = [&] {
            return _harvest->GetOrUpdateFabledHarvest(record.game_id(), {}, false, false);
        };
        // If this gets no result either, the room from the opening record is used, as the ranking
        // and the banner both read the room's players.
        const auto game = co_await UntilAnswered(*this, ask);
        *_result.mutable_room() = game.Success() ? game->room() : record.room();
        // Computed here from the room's state. int() drops any fraction, so 74.9 would become 74
        // and be graded "Well played!".
        _result.set_percentile(
            int(RoomPercent(_result.room(), _gameMaster->FabledHarvestProperties(), _hardness)));
    }
    ShowRewards();
    // Not awaited, so the rewards can be collected while the players are still being looked up.
    _finding = FindPlayers();
}

void FabledHarvestComplete::ShowRewards() {
    Scope().Get<SoundManager>().PlaySfx("wm_poi_whoosh_in");
    const auto& won = _result.rewards();
    const int percent = _result.percentile();
    _title->SetTextKey(GradeOf(percent));
    _percent->SetText(std::to_string(percent) + " %");
    // The bar takes a fraction: 75 percent becomes 0.75.
    _progress->SetValue(float(percent) / 100);

    const bool hasCard = won.dev_cards_size() > 0;
    const auto* card = hasCard ? _cards->GetCardProtoById(won.dev_cards(0).id()) : nullptr;
    // A null card, from no win or a failed lookup, keeps the view hidden. The checks further down
    // go by hasCard, not by this pointer.
    _card->Host().SetActive(card);
    // Only the first card is drawn, with the number of all cards won as its count: three cards
    // appear as one with a count of 3.
    if (card) _card->Show(*card), _card->SetCount(won.dev_cards_size());
    _tolka->Show(hasCard);
    if (hasCard) Scope().Get<SoundManager>().PlaySfxDelayed("sfx_intro_tutorial_tolkA_baa", 0.7f);
    _banner->Show(!hasCard);
    _banner->SetTextKey(_result.room().players_size() > 1 ? "Your group ran out of time"
                                                          : "You ran out of time");

    std::vector<Gift> shown;
    AddGift(shown, "xp", won.xp());
    AddGifts(shown, won.currencies());
    AddGift(shown, "gift", won.trade_boxes_size());
    _rewards->Show<Label>(shown.size(), [&](Label& reward, size_t i) {
        reward.SetStyle("tally");
        reward.SetIcon(shown[i].icon);
        reward.SetText(shown[i].text);
    });
    _rewards->Host().SetActive(!shown.empty());
    // Decides only the label; with nothing won the button still has to work, as it is the way on.
    const bool hasWon = hasCard || !shown.empty();
    _collectButton->SetTextKey(hasWon ? "Collect" : "Go on");
    _collectButton->SetInteractable(true);
}

// The busiest first. Unless the game tells all, only that one's share is told.
Task<> FabledHarvestComplete::FindPlayers() {
    const std::set<std::string> friends = co_await _social->GetFriendIds();
    // Keyed by id, because the shares come from the room and the names from a separate lookup, and
    // the two are matched again below.
    std::map<std::string, int> shares;
    std::vector<std::string> ids;
    for (const auto& player : _result.room().players()) {
        shares[player.player_id()] = player.contribution_percentile();
        ids.push_back(player.player_id());
    }
    const auto reply = co_await _playerApi->GetPlayerInfo(ids);
    // A copy, as the reply is const and the list is about to be sorted.
    auto players = reply->players();  // in whatever order
    const auto share = [&](const Core::ClientPlayerProto& player) { return shares[player.player_id()]; };
    // std::greater puts the largest share first; equal shares keep the order of the reply.
    std::ranges::stable_sort(players, std::greater(), share);
    const bool tellsAll = _gameMaster->IsFeatureEnabled(FeatureFlags::FABLED_LEADERBOARD_SHOW_ALL);
    _players->Show<HarvestPlayer>(size_t(players.size()), [&](HarvestPlayer& shown, size_t i) {
        const auto& player = players[int(i)];
        shown.Show(player);
        shown.SetFriend(friends.contains(player.player_id()));
        if (player.player_id() == _playerApi->Player().player_id()) shown.SetOwn();
        // Index 0 is the largest share after the sort. With shares of 60, 40 and 0 the notes read
        // "60 %", "40 %" and "<1 %" if all are told, otherwise just "60 %".
        if (!i || tellsAll) shown.SetNote(share(player) > 0 ? std::to_string(share(player)) + " %" : "<1 %");
        shown.Cheer();
    });
    // Of the five marks the first _hardness are golden: difficulty 3 gives three golden and two
    // plain ones.
    _difficulty->Show<Panel>(
        5, [&](Panel& mark, size_t i) { mark.SetStyle(int(i) < _hardness ? "dot dotGolden" : "dot"); });
}

Task<> FabledHarvestComplete::Collect() {
    constexpr float kAlone = 3.5f;
    // Read before _outcome is switched off, so the answer can't be changed by hiding it.
    const bool hasWon = _rewards->Host().Active() || _card->Host().Active();
    Fire(RewardsCollectedSignal{_result.rewards(), RewardsCollectedSignal::ScreenSpace});
    _outcome->SetActive(false);
    _collectButton->Hide();
    if (_result.room().players_size() > 1) {
        Scope().Get<SoundManager>().PlaySfx("gn_menu_board_slide_in_out_medium");
        _ranking->SetActive(true);
        _closeButton->Show();
        for (auto* player : _players->Host().GetAllInChildren<HarvestPlayer>()) player->Cheer();
        co_return;
    }
    // Alone there is no ranking to look at. The screen stays 3.5 seconds after a win and closes at
    // once when nothing was won.
    if (hasWon) co_await Seconds(kAlone);
    Leave();
}

// Whoever harvested through the totem is back with it.
void FabledHarvestComplete::Leave() {
    Fire(FabledHarvestCompleteClosed{});
    GoBack();
    // Asked after GoBack, so the totem world isn't opened again if going back has already led
    // there.
    if (_totems->IsTotemModeActivated() && _screens->CurrentScreenId() != kTotemWorld)
        Fire(OpenScreenSignal{kTotemWorld});
}

}  // namespace Orvex
