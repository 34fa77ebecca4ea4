/*
 * Opens other screens from the map's buttons and shows a news post on a sheet. The sheet starts
 * ReadNews as it is created and doesn't wait for it, so it can be in sight before its texts are
 * filled.
 */
#include "world/hud/WorldMenu.h"

#include "app/screens/ScreenHistoryManager.h"
#include "protocol/quests/EventRpc.pb.h"
#include "services/NewsApi.h"

namespace Orvex {

static const ShownBy<WorldMenu> kWorldMenu{ScreenHistoryManager::kHome};
static const ShownBy<NewsSheet> kNews{"News", ScreenEntry::Visible};

void WorldMenu::OnCreate() {
    OnTap(_newsButton, [this] { OpenScreen("News"); });
    OnTap(_nameButton, [this] { OpenScreen("NameSelector"); });
    OnTap(_backpackButton, [this] { OpenScreen("DevCardInventory"); });
    OnTap(_shopButton, [this] { OpenScreen("IapShop"); });
}

void NewsSheet::OnCreate() {
    OnTap(_backButton, &NewsSheet::GoBack);
    ReadNews();
}

Task<> NewsSheet::ReadNews() {
    const auto reply = co_await _newsApi->GetAllNewsPosts();
    // Without this, an empty reply would be read at index 0. The labels then keep what they hold.
    if (reply->news_posts().empty()) co_return;
    _title->SetText(reply->news_posts(0).name());
    _text->SetText(reply->news_posts(0).contents());
}

}  // namespace Orvex
