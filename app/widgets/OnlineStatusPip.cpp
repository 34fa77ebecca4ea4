/*
 * Fades a dot in or out, either by a given flag or by the player's consent setting fetched from
 * the server.
 */
#include "app/widgets/OnlineStatusPip.h"

#include "engine/ui/Tweens.h"
#include "protocol/social/Social.pb.h"
#include "services/social/SocialApi.h"

namespace Orvex {

Task<> OnlineStatusPip::ShowMeOnline() {
    // Only the first call subscribes, since the handler is this method itself.
    if (!std::exchange(_isMe, true)) On<ConsentStatusChanged>(&OnlineStatusPip::ShowMeOnline);
    const auto answer = co_await _social->GetAccountSettings();
    if (!answer) co_return;
    using Corvane::Platform::Protos::SocialSettings;
    ShowFriendOnline(answer->settings().online_status_consent() == SocialSettings::OPT_IN);
}

void OnlineStatusPip::ShowFriendOnline(bool isOnline) {
    _fade.Kill();
    _fade = Fade(*this, isOnline ? 1.f : 0.f, 1);
}

}  // namespace Orvex
