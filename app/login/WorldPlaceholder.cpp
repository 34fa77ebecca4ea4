/*
 * Shows the first news post of the server's reply, on opening and again at a tap on the news
 * button. Opening also asks for the player, but does not wait for the answer.
 */
#include "app/login/WorldPlaceholder.h"

#include "protocol/quests/EventRpc.pb.h"
#include "services/NewsApi.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

static const ShownBy<WorldPlaceholder> kWorldPlaceholder{"WorldPlaceholder"};

void WorldPlaceholder::OnCreate() {
    OnTap(_newsButton, &WorldPlaceholder::ReadNews);
    OnTap(_backButton, &WorldPlaceholder::GoBack);
    OnTap(_nameButton, [this] { OpenScreen("NameSelector"); });
}

void WorldPlaceholder::OnOpen(const OpenScreenSignal&) {
    _playerApi->GetPlayer(true);
    ReadNews();
}

Task<> WorldPlaceholder::ReadNews() {
    const auto reply = co_await _newsApi->GetAllNewsPosts();
    // Without posts the labels keep what they showed, and index 0 is not touched.
    if (reply->news_posts().empty()) co_return;
    _title->SetText(reply->news_posts(0).name());
    _text->SetText(reply->news_posts(0).contents());
}

}  // namespace Orvex
