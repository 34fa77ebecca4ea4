#include "app/settings/NewsChoice.h"

#include "services/player/PlayerApi.h"
#include "telemetry/marketing/PelloraWrapper.h"

namespace Orvex {

void TellNewsChoice(Container& scope, bool email, bool push) {
    using enum Corvane::Platform::Marketing::PelloraNotificationSubscriptionType;
    auto& marketing = scope.Get<Corvane::Platform::Marketing::PelloraWrapper>();
    marketing.SetUserEmailNotificationSubscriptionType(email ? OPTED_IN : UNSUBSCRIBED);
    marketing.SetUserPushNotificationSubscriptionType(push ? OPTED_IN : UNSUBSCRIBED);
}

void SaveNewsChoice(Container& scope, bool email, bool push) {
    TellNewsChoice(scope, email, push);
    auto& players = scope.Get<PlayerApi>();
    players.SetMarketingEmailSubscription(email, push).Then(players, [](PlayerApi& self, const auto&) {
        self.GetPlayer();
    });
}

}  // namespace Orvex
