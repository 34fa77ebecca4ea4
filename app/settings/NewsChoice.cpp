#include "app/settings/NewsChoice.h"

#include "services/Choices.h"
#include "services/player/PlayerApi.h"
#include "telemetry/marketing/PelloraWrapper.h"

namespace Orvex {

void TellNewsChoice(Container& scope, bool email, bool push) {
    using enum Corvane::Platform::Marketing::PelloraNotificationSubscriptionType;
    auto& marketing = scope.Get<Corvane::Platform::Marketing::PelloraWrapper>();
    marketing.SetUserEmailNotificationSubscriptionType(email ? OPTED_IN : UNSUBSCRIBED);
    marketing.SetUserPushNotificationSubscriptionType(push ? OPTED_IN : UNSUBSCRIBED);
}

static Task<> Save(PlayerApi& players, Choices& choices, bool email, bool push) {
    const auto send = [&players, email, push] { return players.SetMarketingEmailSubscription(email, push); };
    const auto reply = co_await choices.Send("news", send);
    if (!reply.IsLost()) players.GetPlayer();
}

void SaveNewsChoice(Container& scope, bool email, bool push) {
    TellNewsChoice(scope, email, push);
    Save(scope.Get<PlayerApi>(), scope.Get<Choices>(), email, push);
}

}  // namespace Orvex
