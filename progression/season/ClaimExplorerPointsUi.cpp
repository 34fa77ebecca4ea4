#include "progression/season/ClaimExplorerPointsUi.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/Tapped.h"
#include "progression/season/FinalStandings.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/media/SoundManager.h"
#include "services/RegionMapApi.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

template <class Places>
std::array<int, 3> ClaimExplorerPointsUi::WorthOf(const Places& lootIds) const {
    std::array<int, 3> worth{10, 5, 1};
    for (size_t i = 0; i < worth.size(); ++i)
        if (const auto id = lootIds.find(uint32_t(i + 1)); id != lootIds.end())
            if (const auto* loot = _harvest->FindLootPackage(id->second))
                worth[i] = int(loot->currencies().explorer());
    return worth;
}

Task<> ClaimExplorerPointsUi::Claim(std::string seasonId) {
    _tally = 0;
    _points->SetText("0");
    _nextButton->SetInteractable(false);
    const auto& rules = _gameMaster->SeasonEndSettings();
    const auto own = co_await _players->GetPlayerScoreByType(seasonId);
    const auto score = own->player_scores().find("VP_GAINED");
    _hasContributed =
        score != own->player_scores().end() && score->second >= int64_t(rules.min_player_vp_for_ep());
    _notice->Show(!_hasContributed);
    _notice->SetText(_texts->Format("Who earns {0} victory points in a season gets a share.",
                                    rules.min_player_vp_for_ep()));

    _globe->Host().SetActive(true);
    _region->Hide();
    const auto world = co_await FinalStandings(*this, LeaderboardRankingType::Global, "", seasonId);
    co_await Show(world, _texts->Text("The whole world"), WorthOf(rules.global_faction_reward_loot_id_map()));
    const std::string home = _inventory->Held().Get<Inventory::PlayerStatsProto>().region_id();
    if (home.empty()) co_return;
    const auto region = co_await _regions->GetRegionById(home);
    if (!region) co_return;
    _globe->Host().SetActive(false);
    _region->Show();
    const auto around = co_await FinalStandings(*this, LeaderboardRankingType::Local, home, seasonId);
    co_await Show(around, region->chat_poi_name(), WorthOf(rules.local_faction_reward_loot_id_map()));
}

Task<> ClaimExplorerPointsUi::Show(Standings standings, std::string place, std::array<int, 3> worth) {
    _title->SetText(place);
    FactionScore* const scores[] = {_first.Get(), _second.Get(), _third.Get()};
    Label* const labels[] = {_firstWorth.Get(), _secondWorth.Get(), _thirdWorth.Get()};
    const size_t own = standings.PlaceOf(_players->PlayerFaction());
    for (size_t i = 0; i < worth.size(); ++i) {
        scores[i]->Show(standings.places[i].faction, standings.places[i].score);
        labels[i]->SetText(_texts->Format("Earns {0}", worth[i]));
        labels[i]->SetAlpha(_hasContributed && i == own ? 1 : 0);
    }
    const int earned = _hasContributed && own < worth.size() ? worth[own] : 0;
    for (int i = 0; i < earned; ++i) {
        constexpr float kTallyDelay = 0.1f;
        co_await Seconds(kTallyDelay);
        _sound->PlaySfx("gn_season_end_reward_counter");
        _points->SetText(std::to_string(++_tally));
        PunchScale(_points->Host(), glm::vec3(0.05f), 0.1f);
    }
    _nextButton->SetInteractable(true);
    co_await Tapped(*this, *_nextButton);
    _nextButton->SetInteractable(false);
}

}  // namespace Orvex
