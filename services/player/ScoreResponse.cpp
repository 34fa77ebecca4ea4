/*
 * Keeps the factions' scores of one season and region, and mirrors them in the device settings as
 * JSON. The constructor takes up what was stored, AddFactionScore and UpdateScore change it, and
 * both end in Changed, which stores first and then tells the listeners.
 */
#include "services/player/ScoreResponse.h"

#include <nlohmann/json.hpp>

#include "engine/device/StoredSettings.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/progression/Leaderboard.pb.h"

namespace Orvex {

static constexpr std::pair<Faction::FactionColor, const char*> kStored[] = {
    {Faction::RED, "RedVp"}, {Faction::BLUE, "BlueVp"}, {Faction::YELLOW, "YellowVp"}};

ScoreResponse::ScoreResponse(StoredSettings& settings, std::string seasonId, std::string regionId)
    : SeasonId(std::move(seasonId)),
      RegionId(std::move(regionId)),
      _settings(settings),
      _settingsKey("SCORE_RESPONSE_" + RegionId) {
    // Broken or empty text gives a discarded value instead of an exception, and then all scores
    // start from 0.
    const auto stored = nlohmann::json::parse(settings.GetString(_settingsKey), nullptr, false);
    const bool current = stored.is_object() && stored.value("SeasonId", nlohmann::json()) == SeasonId;
    for (const auto& [faction, name] : kStored) {
        const auto score = current ? stored.value(name, nlohmann::json()) : nlohmann::json();
        _scores[faction] = score.is_number_integer() ? std::max<int64_t>(score.get<int64_t>(), 0) : 0;
    }
}

int64_t ScoreResponse::Score(Faction::FactionColor faction) const {
    const auto score = _scores.find(faction);
    return score == _scores.end() ? 0 : score->second;
}

void ScoreResponse::AddFactionScore(Faction::FactionColor faction, int64_t vpAmount) {
    const auto score = _scores.find(faction);
    if (score == _scores.end()) return;
    // Never below 0: a score of 5 and an amount of -8 give 0.
    score->second = std::max<int64_t>(score->second + vpAmount, 0);
    Changed();
}

void ScoreResponse::UpdateScore(const Leaderboard::FactionScoreProto& scores) {
    for (auto& [faction, score] : _scores) {
        const auto told = scores.faction_scores().find(Faction::FactionColor_Name(faction));
        // With 120 known and 100 told, 120 stays.
        if (told != scores.faction_scores().end()) score = std::max(score, told->second);
    }
    Changed();
}

void ScoreResponse::Changed() {
    nlohmann::ordered_json stored{{"SeasonId", SeasonId}, {"RegionId", RegionId}};
    for (const auto& [faction, name] : kStored) stored[name] = _scores[faction];
    _settings.SetString(_settingsKey, stored.dump());
    _settings.Save();
    Updated(*this);
}

}  // namespace Orvex
