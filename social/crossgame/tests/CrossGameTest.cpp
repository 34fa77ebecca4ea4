/*
 * Checks the rules behind the shared social screens with small made-up replies: how profiles are
 * summed up, which games are offered, which settings are accepted, how names are cut and how days
 * are counted. Profile builds a server reply from a few Played rows and reads it back as
 * PlayerProfileDetails. Most cases need no running game; the one on sorting sets up a container
 * with a list of its own.
 */
#include <gtest/gtest.h>

#include "protocol/social/SocialV2.pb.h"
#include "social/crossgame/PlayerProfileDetails.h"
#include "social/crossgame/SocialTexts.h"
#include "social/crossgame/SubmitDialog.h"

namespace Orvex {
namespace {

using namespace Corvane::Platform::Protos;
using Features = SocialClientFeatures::CrossGameSocialClientSettingsProto;

struct Played {
    const char *app, *name = "";
    int64_t since = 0, last = 0;
    double walked = 0;
};
PlayerProfileDetails Profile(std::string appOfName, std::initializer_list<Played> games) {
    GetProfileResponse reply;
    reply.mutable_profile_details()->set_profile_name("stored");
    reply.mutable_profile_details()->set_profile_name_app_key(appOfName);
    for (const Played& game : games) {
        auto& entry = *reply.add_player_profile_details();
        entry.set_app_key(game.app);
        entry.set_codename(game.name);
        entry.set_signed_up_timestamp_ms(game.since);
        entry.set_last_played_timestamp_ms(game.last);
        entry.set_player_total_walk_km(game.walked);
    }
    return PlayerProfileDetails(reply);
}

TEST(CrossGameTest, ReadsAProfile) {
    // The second "b" and the row without a key carry values that would show if they counted: a
    // start of 1 and a distance of 99. Of the rest, the earliest start that isn't zero is 20 and
    // the longest walk is 9, not the sum.
    const auto profile = Profile("b", {{"a", "Ann", 0, 5, 1.5},
                                       {"b", "Bea", 30, 5, 9},
                                       {"b", "again", 1, 0, 99},
                                       {"", "", 1, 0, 99},
                                       {"c", "Cleo", 20, 5, 2}});
    EXPECT_EQ(profile.Name, "Bea");
    EXPECT_EQ(profile.AppPlayerDetailsList.size(), 3u) << "a game counts once";
    EXPECT_EQ(profile.YearJoinedMs, 20);
    EXPECT_EQ(profile.DistanceWalked, 9);
    EXPECT_FALSE(profile.IsLastPlayedDisabled || profile.IsShowCodeNamesDisabled);
    // One game without a last played time and one without a name are enough to set the two flags.
    // The game that should give the name has none, so the stored name is used.
    const auto hidden = Profile("b", {{"a", "Ann", 1, 0, 1}, {"b", "", 1, 5, 1}});
    EXPECT_EQ(hidden.Name, "stored");
    EXPECT_TRUE(hidden.IsLastPlayedDisabled && hidden.IsShowCodeNamesDisabled);
    EXPECT_EQ(Profile("", {}).DistanceWalked, 0);
}

TEST(CrossGameTest, SortsTheGamesOfTwoPlayers) {
    FrameLoop loop;
    Container scope(loop);
    Files files;
    scope.Instance(files);
    scope.Single<AppInfoList>();
    auto& known = scope.Get<AppInfoList>();
    // Emptied first, so that the six letters are all the games there are.
    known.InfoList.clear();
    for (const char* key : {"a", "b", "c", "d", "e", "f"}) known.InfoList.push_back({.AppKey = key});
    ClientSettings settings;
    settings.UnreleasedAppKeys = {"e"};
    settings.ExcludedOutgoingInviteAppKeys = {"b"};
    const ProfileApps apps{known, settings};
    const auto mine = Profile("", {{"a"}, {"b"}, {"c"}, {"d"}, {"e"}, {"unknown"}}),
               theirs = Profile("", {{"a"}});
    const auto keys = [](const auto& apps) {
        std::string all;
        for (const auto* app : apps) all += app->AppKey;
        return all;
    };
    const std::vector<std::string> asked{"c"};
    // "e" is unreleased and "unknown" isn't in the list, so neither counts as played.
    EXPECT_EQ(keys(apps.Played(mine)), "abcd");
    // Of "abcd", the friend has "a", "b" is excluded from invites and "c" was asked about already.
    EXPECT_EQ(keys(apps.ToSend(mine, theirs, asked)), "d");
    // "b" is back, as the exclusion is for invites that are sent. With both players given, only
    // "f" is new to both.
    EXPECT_EQ(keys(apps.Previews({&theirs}, asked)), "bdf");
    EXPECT_EQ(keys(apps.Previews({&theirs, &mine})), "f");
}

TEST(CrossGameTest, TakesNumbersFromTheServerThatMakeSense) {
    GetClientFeatureFlagsResponse reply;
    EXPECT_EQ(ClientSettings(reply).ContactListSyncPageSize, 20);
    EXPECT_TRUE(ClientSettings(reply).Allows(Features::NICKNAME));
    auto& all = *reply.mutable_global_settings()->mutable_cross_game_social_settings();
    // A negative size is ignored in favour of 20, while the 2 below is taken as it is.
    all.set_contact_list_sync_page_size(-3);
    all.set_contact_list_concurrent_rpc_size(2);
    reply.mutable_feature_flags()->mutable_cross_game_social_settings()->add_disabled_features(
        Features::SHARED_FRIEND_GRAPH);
    const ClientSettings settings(reply);
    EXPECT_EQ(settings.ContactListSyncPageSize, 20);
    EXPECT_EQ(settings.MaxConcurrentRpcs, 2);
    EXPECT_FALSE(settings.Allows(Features::SHARED_FRIEND_GRAPH));
    EXPECT_TRUE(settings.Allows(Features::GAME_INVITE_SENDER));
}

TEST(CrossGameTest, LeavesOutWhatNamesCanNotHave) {
    // The "x" goes with the joiner before it, and the spaces on both sides of the flower stay,
    // hence two in a row.
    EXPECT_EQ(FilterOutEmojis("Zoë 🌻 山\u200Dx!\uFE0F"), "Zoë  山!");
    EXPECT_EQ(FilterOutEmojis("a\u200D\u200Dbc"), "ac");
    // "ä" takes two bytes but one unit. The flower takes two units: it fits after "a" with a limit
    // of 3, but not after "ab".
    EXPECT_EQ(FirstUnits("äbc", 2), "äb");
    EXPECT_EQ(FirstUnits("a🌻b", 3), "a🌻");
    EXPECT_EQ(FirstUnits("ab🌻", 3), "ab");
}

TEST(CrossGameTest, CountsDaysByThePlayersCalendar) {
    const char* old = std::getenv("TZ");
    // Copied, since setenv may invalidate what getenv returned.
    const std::string kept = old ? old : "";
    // In this notation the sign is reversed: the zone is ten hours ahead of UTC.
    setenv("TZ", "AEST-10", 1);
    tzset();
    // Five past midnight, so one hour ago is already yesterday here, though it is still the same
    // day in UTC.
    const DateTime now = DateTime::FromDate(2026, 5, 10, std::chrono::minutes(5), DateTime::Kind::Local);
    const auto ago = [&](int hours) {
        const auto played = now.ToUtc().Reading - std::chrono::hours(hours);
        return KeyForLastPlayed(std::chrono::duration_cast<std::chrono::milliseconds>(played).count(), now);
    };
    EXPECT_EQ(ago(-50), "last_played_today");
    EXPECT_EQ(ago(0), "last_played_today");
    EXPECT_EQ(ago(1), "last_played_yesterday");
    EXPECT_EQ(ago(25), "last_played_two_plus_days_ago");
    old ? setenv("TZ", kept.c_str(), 1) : unsetenv("TZ");
    tzset();
}

}  // namespace
}  // namespace Orvex
