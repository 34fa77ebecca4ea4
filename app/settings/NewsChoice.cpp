/*
 * Keeps a choice about news on this device until the server has answered, and tells the marketing
 * library at once. Saving writes the choice under a key that ends in the player's id and then
 * sends it; a reply that wasn't lost removes the entry. Reading prefers such an entry to the
 * player's data, so a choice still on its way wins.
 */
#include "app/settings/NewsChoice.h"

#include "engine/device/StoredSettings.h"
#include "protocol/player/ClientEntity.pb.h"
#include "services/Choices.h"
#include "services/player/PlayerApi.h"
#include "telemetry/marketing/PelloraWrapper.h"

namespace Orvex {

// Of what the server hasn't heard yet.
static std::string Key(Container& scope) {
    return std::string(StoredSettings::kKept) + "News." + scope.Get<PlayerApi>().Player().player_id();
}

NewsChoice NewsChoiceOf(Container& scope) {
    const auto& stored = scope.Get<StoredSettings>();
    const std::string key = Key(scope);
    // Push counts as 2 and e-mail as 1: a stored 2 has no remainder, so no e-mail, but reaches 2,
    // so push.
    if (stored.HasKey(key)) return {stored.GetInt(key) % 2 == 1, stored.GetInt(key) >= 2};
    const auto& player = scope.Get<PlayerApi>().Player();
    return {player.send_marketing_emails(), player.send_push_notifications()};
}

static void TellMarketing(Container& scope, NewsChoice choice) {
    using enum Corvane::Platform::Marketing::PelloraNotificationSubscriptionType;
    auto& marketing = scope.Get<Corvane::Platform::Marketing::PelloraWrapper>();
    marketing.SetUserEmailNotificationSubscriptionType(choice.email ? OPTED_IN : UNSUBSCRIBED);
    marketing.SetUserPushNotificationSubscriptionType(choice.push ? OPTED_IN : UNSUBSCRIBED);
}

static Task<> Send(PlayerApi& players, Choices& choices, StoredSettings& stored, std::string key,
                   NewsChoice choice) {
    const auto send = [&players, choice] {
        return players.SetMarketingEmailSubscription(choice.email, choice.push);
    };
    const auto reply = co_await choices.Send("news", send);
    if (reply.IsLost()) co_return;  // a newer one counts, or it goes on when the player is back
    // A refusal ends up here too. Without the entry the player's data decides again, so it is
    // asked for anew.
    stored.DeleteKey(key);
    stored.Save();
    players.GetPlayer();
}

void SaveNewsChoice(Container& scope, NewsChoice choice) {
    TellMarketing(scope, choice);
    auto& stored = scope.Get<StoredSettings>();
    const std::string key = Key(scope);
    stored.SetInt(key, int(choice.email) + 2 * int(choice.push));
    // Saved before the sending starts, so a game that quits in between finds the choice at the
    // next sign-in.
    stored.Save();
    Send(scope.Get<PlayerApi>(), scope.Get<Choices>(), stored, key, choice);
}

void TellNewsChoice(Container& scope) {
    const NewsChoice choice = NewsChoiceOf(scope);
    if (scope.Get<StoredSettings>().HasKey(Key(scope)))
        SaveNewsChoice(scope, choice);
    else
        TellMarketing(scope, choice);
}

}  // namespace Orvex
