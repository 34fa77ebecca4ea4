/*
 * Turns the server's reply about a player into one summary over their games, and picks the games
 * that a profile lists, offers or previews. The selections all go through ProfileApps::Find, which
 * hides unreleased games. They return pointers into the profile or the list of known games, so
 * those must outlive the result.
 */
#include "social/crossgame/PlayerProfileDetails.h"

#include "protocol/social/SocialV2.pb.h"

namespace Orvex {

PlayerProfileDetails::PlayerProfileDetails(const Corvane::Platform::Protos::GetProfileResponse& reply)
    : Name(reply.profile_details().profile_name()),
      Nickname(reply.profile_details().nickname()),
      AppOfName(reply.profile_details().profile_name_app_key()) {
    for (const auto& game : reply.player_profile_details()) {
        // Entries without a key are skipped, and of two with the same key the first counts.
        // Skipped ones don't touch the totals below either.
        if (game.app_key().empty() || Plays(game.app_key())) continue;
        AppPlayerDetailsList.push_back(
            {game.app_key(), game.codename(), game.level(), game.last_played_timestamp_ms()});
        // The codename in the chosen game replaces the name from the reply, which stays when that
        // codename is empty.
        if (game.app_key() == AppOfName && !game.codename().empty()) Name = game.codename();
        // The earliest known date wins, and 0 means not known yet: 0, 500 and 300 in turn give 0,
        // 500 and 300.
        if (const int64_t joined = game.signed_up_timestamp_ms(); joined > 0)
            YearJoinedMs = YearJoinedMs ? std::min(YearJoinedMs, joined) : joined;
        // The largest value counts, not the sum: 12 and 30 km give 30. For the two flags below,
        // one game that lacks the value is enough.
        DistanceWalked = std::max(DistanceWalked, game.player_total_walk_km());
        IsLastPlayedDisabled |= !game.last_played_timestamp_ms();
        IsShowCodeNamesDisabled |= game.codename().empty();
    }
}

const AppInfo* ProfileApps::Find(std::string_view appKey) const {
    return std::ranges::count(settings.UnreleasedAppKeys, appKey) ? nullptr : known.GetInfoForApp(appKey);
}

std::vector<const AppPlayerDetails*> ProfileApps::Played(const PlayerProfileDetails& profile) const {
    std::vector<const AppPlayerDetails*> played;
    for (const AppPlayerDetails& game : profile.AppPlayerDetailsList)
        if (Find(game.AppKey)) played.push_back(&game);
    return played;
}

std::vector<const AppInfo*> ProfileApps::ToSend(const PlayerProfileDetails& mine,
                                                const PlayerProfileDetails& theirs,
                                                std::span<const std::string> asked) const {
    std::vector<const AppInfo*> offers;
    for (const AppPlayerDetails* game : Played(mine))
        if (!theirs.Plays(game->AppKey) && !std::ranges::count(asked, game->AppKey) &&
            !std::ranges::count(settings.ExcludedOutgoingInviteAppKeys, game->AppKey))
            offers.push_back(Find(game->AppKey));
    return offers;
}

std::vector<const AppInfo*> ProfileApps::Previews(std::initializer_list<const PlayerProfileDetails*> players,
                                                  std::span<const std::string> invited) const {
    std::vector<const AppInfo*> previews;
    for (const AppInfo& info : known.InfoList)
        if (Find(info.AppKey) && !std::ranges::count(invited, info.AppKey) &&
            std::ranges::none_of(players, [&](const auto* player) { return player->Plays(info.AppKey); }))
            previews.push_back(&info);
    return previews;
}

}  // namespace Orvex
