#include "minigames/fabledharvest/FabledHarvestComplete.h"

#include "minigames/fabledharvest/HarvestPlayer.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "services/player/PlayerApi.h"
#include "world/WorldSignals.h"

namespace Orvex {

static const ShownBy<FabledHarvestComplete> kRow{kFabledHarvestComplete};

void FabledHarvestComplete::OnCreate() {
    OnTap(_collectButton, &FabledHarvestComplete::Collect);
    _collectButton->SetInteractable(false);
}
void FabledHarvestComplete::OnOpen(const HarvestRecord& record) { Redeem(record.game_id()); }

static const char* GradeOf(int percent) {
    constexpr std::pair<int, const char*> kGrades[] = {{100, "A fabled harvest!"},
                                                       {90, "So close!"},
                                                       {75, "A good harvest"},
                                                       {50, "Half the barn is full"},
                                                       {0, "A lean year"}};
    return std::ranges::find_if(kGrades, [&](const auto& grade) { return percent >= grade.first; })->second;
}

Task<> FabledHarvestComplete::Redeem(std::string gameId) {
    for (int attempt = 0; attempt < 6; ++attempt) {
        const auto reply = co_await _harvest->CompleteFabledHarvest(gameId);
        _result = *reply;
        if (reply.Success()) break;
        co_await Seconds(0.3f);
    }
    if (_result.result() != _result.SUCCESS) co_return GoBack();
    _title->SetTextKey(GradeOf(_result.percentile()));
    _percent->SetText(std::to_string(_result.percentile()) + " %");
    _progress->SetValue(float(_result.percentile()) / 100);
    const auto& won = _result.rewards();
    const std::pair<const char*, int> all[] = {{"xp", won.xp()},
                                               {"coin", won.currencies().gold()},
                                               {"explorerPoint", won.currencies().explorer()},
                                               {"card", won.dev_cards_size()}};
    std::vector<std::pair<const char*, int>> some;
    std::ranges::copy_if(all, std::back_inserter(some), [](const auto& one) { return one.second > 0; });
    _rewards->Show<Label>(some.size(), [&](Label& reward, size_t i) {
        reward.SetStyle("tally");
        reward.SetIcon(some[i].first);
        reward.SetText(std::to_string(some[i].second));
    });
    _collectButton->SetInteractable(true);

    std::map<std::string, int> shares;
    std::vector<std::string> ids;
    for (const auto& player : _result.room().players()) {
        shares[player.player_id()] = player.contribution_percentile();
        ids.push_back(player.player_id());
    }
    const auto reply = co_await _playerApi->GetPlayerInfo(ids);
    auto players = reply->players();  // in whatever order
    const auto share = [&](const Core::ClientPlayerProto& player) { return shares[player.player_id()]; };
    std::ranges::stable_sort(players, std::greater(), share);
    _players->Show<HarvestPlayer>(size_t(players.size()), [&](HarvestPlayer& shown, size_t i) {
        shown.Show(players[int(i)]);
        shown.SetNote(std::to_string(share(players[int(i)])) + " %");
        shown.Cheer();
    });
}

Task<> FabledHarvestComplete::Collect() {
    Fire(RewardsCollectedSignal{_result.rewards(), RewardsCollectedSignal::ScreenSpace});
    co_await _inventory->RequestInventoryAndPoiCollection();
    Fire(FabledHarvestCompleteClosed{});
    GoBack();
}

}  // namespace Orvex
