/*
 * Shows how the factions finished a season and counts the explorer points that the player's
 * faction place brings. A claim resets the counter, fetches the final standings of the world and
 * then of the home region, and hands each with its worth by place to Show. Show lets Count send
 * one icon per point to the counter, which rises as they land. The tally isn't reset between the
 * two, so it ends as their sum: 10 for the world and 5 for the region make 15.
 */
#include "progression/season/ClaimExplorerPointsUi.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/Tapped.h"
#include "app/widgets/FactionVisuals.h"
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
#include "world/effects/ScreenFlight.h"

namespace Orvex {

// Index 0 is first place, stored under key 1 in the settings. A place missing there falls back to
// a built-in loot id, and if no package is found the starting values 10, 5 and 1 stand.
std::array<int, 3> ExplorerPointsCounter::Worth(bool isWorld) const {
    static constexpr const char *kWorld[] = {"36829995", "161d7da5", "38120090"},
                                *kRegion[] = {"222e3ec7", "25ec5ddf", "23bda5c2"};
    const auto& rules = _gameMaster->SeasonEndSettings();
    const auto& lootIds =
        isWorld ? rules.global_faction_reward_loot_id_map() : rules.local_faction_reward_loot_id_map();
    std::array<int, 3> worth{10, 5, 1};
    for (size_t i = 0; i < worth.size(); ++i) {
        const auto id = lootIds.find(uint32_t(i + 1));
        const auto* loot =
            _harvest->FindLootPackage(id != lootIds.end() ? id->second : (isWorld ? kWorld : kRegion)[i]);
        if (loot) worth[i] = int(loot->currencies().explorer());
    }
    return worth;
}

// Belongs at the start of a claim, before any Count. The button stays disabled until the counting
// is over.
void ExplorerPointsCounter::Reset() {
    _tally = 0;
    _points->SetText("0");
    _nextButton->SetInteractable(false);
}

Task<> ExplorerPointsCounter::Count(int points, float apart, const Element& from) {
    // Worked out once, before the first wait, so the flights don't need the element afterwards.
    const glm::vec2 start = _effects->ViewportOf(FlightTarget{.element = from.Transform()});
    std::vector<Task<>> flights;
    for (int i = 0; i < points; ++i) {
        co_await Seconds(apart);
        // Flights overlap: each is launched without waiting for the one before. Ten points 0.1
        // seconds apart take about 1 second to launch, and the last lands 0.25 seconds later.
        flights.push_back(Receive(start));
    }
    // Returns after the last landing, so whoever awaits Count can rely on the final number being
    // shown.
    for (Task<>& flight : flights) co_await flight;
}

Task<> ExplorerPointsCounter::Receive(glm::vec2 from) {
    const FlightTarget counter{.element = _points->Transform()};
    ScreenFlight point{.icon = "explorerPoint", .size = 96, .start = from, .seconds = 0.25f, .to = counter};
    point.middle = (from + _effects->ViewportOf(counter)) / 2.f;
    point.control = {0, 0};
    co_await Fly(*_effects, std::move(point));
    _sound->PlaySfx("gn_season_end_reward_counter");
    // Raised on landing rather than at launch, so the number matches the icons that have arrived.
    _points->SetText(std::to_string(++_tally));
}

Task<> ClaimExplorerPointsUi::Claim(std::string seasonId) {
    Reset();
    const int64_t least = _gameMaster->SeasonEndSettings().min_player_vp_for_ep();
    auto own = co_await _playerApi->GetPlayerScoreByType(seasonId);
    if (!own.Success()) own = co_await _playerApi->GetPlayerScoreByType(seasonId);
    const auto score = own->player_scores().find("VP_GAINED");
    // No entry for victory points counts as no contribution; reaching the minimum exactly is
    // enough.
    _hasContributed = score != own->player_scores().end() && score->second >= least;
    _notice->Show(!_hasContributed);
    _notice->SetText(_texts->Format(
        "Earn at least {0} victory points in a season to share in your faction's explorer points.", least));

    _globe->Host().SetActive(true);
    _region->Hide();
    const auto world = co_await FinalStandings(*this, LeaderboardRankingType::Global, "", seasonId);
    co_await Show(world, _texts->Text("The whole world"), Worth(true));
    const std::string home = _inventory->Held().Get<Inventory::PlayerStatsProto>().region_id();
    // Without a home region, or if it can't be found below, the claim ends after the world page.
    if (home.empty()) co_return;
    const auto region = co_await _regions->GetRegionById(home);
    if (!region) co_return;
    _globe->Host().SetActive(false);
    _region->Show();
    _photo->ShowImage(region->chat_poi_image_url());
    const auto around = co_await FinalStandings(*this, LeaderboardRankingType::Local, home, seasonId);
    co_await Show(around, region->chat_poi_name(), Worth(false));
}

// Standings and place are taken by value, since the page waits for a tap long after the call.
Task<> ClaimExplorerPointsUi::Show(Standings standings, std::string place, std::array<int, 3> worth) {
    constexpr float kTallyDelay = 0.1f;
    _title->SetText(place);
    FactionScore* const scores[] = {_first.Get(), _second.Get(), _third.Get()};
    Label* const labels[] = {_firstWorth.Get(), _secondWorth.Get(), _thirdWorth.Get()};
    Panel* const rows[] = {_firstRow.Get(), _secondRow.Get(), _thirdRow.Get()};
    // Zero-based, like the worth: first place is 0. Anything from 3 on has no row here and earns
    // nothing.
    const size_t own = standings.PlaceOf(_playerApi->PlayerFaction());
    for (size_t i = 0; i < worth.size(); ++i) {
        scores[i]->Show(standings.places[i].faction, standings.places[i].score);
        labels[i]->Show(_hasContributed);
        labels[i]->SetText(_texts->Format("Earns {0}", worth[i]));
        labels[i]->SetStyle(i == own ? "strong" : "strong light");
        rows[i]->SetFill(i == own ? Ui::In(Scope()).theme->FindColor("soft").value_or(kWhite) : kClear);
    }
    // Players below the minimum still see the standings, but no worth and no counting.
    const bool hasShare = _hasContributed && own < worth.size();
    if (hasShare) co_await Count(worth[own], kTallyDelay, *labels[own]);
    _nextButton->SetInteractable(true);
    co_await Tapped(*this, *_nextButton);
    // Disabled again, so the region page can't be skipped while its points are still being
    // counted.
    _nextButton->SetInteractable(false);
}

// Unlike the paged version it asks for no minimum score, and it waits for a single tap after both
// counts.
Task<> ClaimExplorerPointsUi_V1::Claim(std::string seasonId) {
    Reset();
    for (Slot<Label>* place : {&_placeInWorld, &_placeAround}) (*place)->SetText("");
    const std::string home = _inventory->Held().Get<Inventory::PlayerStatsProto>().region_id();
    // Stays null without a home region, so one check covers both a missing home and a failed
    // lookup.
    RegionMapApi::Region region;
    if (!home.empty()) region = co_await _regions->GetRegionById(home);
    _around->Show(region != nullptr);
    _photo->ShowImage(region ? region->chat_poi_image_url() : "");
    if (region) _region->SetText(region->chat_poi_name());
    const auto world = co_await FinalStandings(*this, LeaderboardRankingType::Global, "", seasonId);
    co_await Show(world, _placeInWorld, Worth(true));
    if (region) {
        const auto around = co_await FinalStandings(*this, LeaderboardRankingType::Local, home, seasonId);
        co_await Show(around, _placeAround, Worth(false));
    }
    _nextButton->SetInteractable(true);
    co_await Tapped(*this, *_nextButton);
}

// The label is a reference to a slot of this component and is used after waits, so the component
// must outlive the task.
Task<> ClaimExplorerPointsUi_V1::Show(Standings standings, Slot<Label>& place, std::array<int, 3> worth) {
    static constexpr const char* kPlaces[] = {"First place", "Second place", "Third place"};
    const auto faction = _playerApi->PlayerFaction();
    const size_t own = standings.PlaceOf(faction);
    // A faction outside the first three leaves its label blank, as Claim cleared it, and adds no
    // delay.
    if (own >= worth.size()) co_return;
    place->SetIcon(UI::FactionColors::Icon(faction));
    place->SetText(_texts->Text(kPlaces[own]));
    PunchScale(place->Host(), glm::vec3(0.1f), 0.4f);
    co_await Seconds(0.5f);
    // The icons start from the place label. For 5 points this takes about 1.25 seconds, between
    // two pauses of half a second.
    co_await Count(worth[own], 0.2f, *place);
    co_await Seconds(0.5f);
}

}  // namespace Orvex
