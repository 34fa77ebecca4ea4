#pragma once

#include "social/crossgame/AppInfoList.h"
#include "social/crossgame/ClientSettings.h"

namespace Corvane::Platform::Protos {
class GetProfileResponse;
}

namespace Orvex {

// One of the games that somebody plays. What they don't show is empty.
struct AppPlayerDetails {
    std::string AppKey, Codename;
    int Level = 0;
    int64_t LastPlayed = 0;  // milliseconds
};

// Somebody across the maker's games.
struct PlayerProfileDetails {
    PlayerProfileDetails() = default;
    explicit PlayerProfileDetails(const Corvane::Platform::Protos::GetProfileResponse& reply);
    bool Plays(std::string_view appKey) const {
        return std::ranges::count(AppPlayerDetailsList, appKey, &AppPlayerDetails::AppKey) > 0;
    }

    std::string Name, Nickname;
    std::string AppOfName;  // the game that the name comes from
    std::vector<AppPlayerDetails> AppPlayerDetailsList;
    int64_t YearJoinedMs = 0;   // when they began the first; 0 when nobody knows
    double DistanceWalked = 0;  // kilometres
    bool IsLastPlayedDisabled = false, IsShowCodeNamesDisabled = false;
};

// Which of the games stand where on a profile. One that isn't out yet stands nowhere.
struct ProfileApps {
    const AppInfoList& known;
    const ClientSettings& settings;

    const AppInfo* Find(std::string_view appKey) const;
    std::vector<const AppPlayerDetails*> Played(const PlayerProfileDetails& profile) const;
    // What `mine` play and `theirs` don't, and nobody has asked about.
    std::vector<const AppInfo*> ToSend(const PlayerProfileDetails& mine, const PlayerProfileDetails& theirs,
                                       std::span<const std::string> asked) const;
    // What is new to all of them.
    std::vector<const AppInfo*> Previews(std::initializer_list<const PlayerProfileDetails*> players,
                                         std::span<const std::string> invited = {}) const;
};

}  // namespace Orvex
