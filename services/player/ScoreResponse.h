#pragma once

#include <map>
#include <string>

#include "engine/core/HandlerList.h"
#include "protocol/Forward.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

// The victory points of the three factions for a season, in one region or in the whole world. The highest
// known counts: what the player has just earned is there before the server tells. The last ones known are
// kept on the device.
class ScoreResponse {
public:
    static constexpr const char* GLOBAL_SCORE_ID = "GLOBAL_ID";

    ScoreResponse(Engine::StoredSettings& settings, std::string seasonId, std::string regionId);

    const std::string SeasonId, RegionId;
    double FreshUntil = 0;  // on the real clock
    int64_t Score(Faction::FactionColor faction) const;
    Engine::HandlerList<const ScoreResponse&> Updated;

    void AddFactionScore(Faction::FactionColor faction, int64_t vpAmount);
    void UpdateScore(const Leaderboard::FactionScoreProto& scores);

private:
    void Changed();

    Engine::StoredSettings& _settings;
    const std::string _settingsKey;
    std::map<Faction::FactionColor, int64_t> _scores;
};

}  // namespace Orvex
