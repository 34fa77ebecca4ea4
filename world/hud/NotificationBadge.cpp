#include "world/hud/NotificationBadge.h"

#include "app/screens/Screen.h"
#include "economy/Goods.h"
#include "guide/TutorialSteps.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/NewsApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "world/hud/HudSignals.h"
#include "world/hud/Letters.h"

namespace Orvex {

using namespace Inventory;

void NotificationBadge::OnCreate() {
    On<InventoryApiUpdatedSignal>(&NotificationBadge::Refresh);
    Refresh();
}

void NotificationBadge::Refresh() {
    const int count = GetNotifications();
    SetText(NumberText(count));
    Show(count > 0);
}

int NotificationBadge::GetNotifications() const {
    int count = 0;
    if (CountInboxNotifications && _inventory->HasInventory())
        count += UnreadLetters() + ReturningPlayerLetters() + UnreadNews();
    return CountCompletedQuests ? count + CompletedQuests() : count;
}

int NotificationBadge::UnreadLetters() const {
    return int(std::ranges::count_if(_inventory->Held().All<PrivateMessageProto>(), [](const auto& letter) {
        return !letter.additional_contents().has_level() &&
               IsNew(letter.read_status(), letter.loot_package_id());
    }));
}

// Those who played before some things were there are told of them, in the journal's own screen.
int NotificationBadge::ReturningPlayerLetters() const {
    if (!CanOpen(*this, kQuestInbox)) return 0;
    if (_inventoryManager->IsTutorialStepCompleted(MainTutorialSteps::CORE_FTUE)) return 0;
    const auto& stats = _inventory->Held().Get<PlayerStatsProto>();
    const auto has = [&](const char* pack) {
        return std::ranges::count(stats.tutorial_loot_collected(), pack) > 0;
    };
    return int(!has(Known::Loot.MoveSoloSettlement)) +
           int(_gameMaster->IsFeatureEnabled(FeatureFlags::PERSONAL_PARK_PLAY) &&
               !has(Known::Loot.MoveGarden)) +
           int(_gameMaster->IsFeatureEnabled(FeatureFlags::EXPLORER_POINTS) &&
               !_inventoryManager->IsTutorialStepCompleted("EXPLORER_POINTS_INTRO") &&
               _inventoryManager->IsFeatureUnlocked(Feature::EXPLORER_POINT_FEATURES));
}

int NotificationBadge::UnreadNews() const {
    const auto& posts = _news->LastResponse->news_posts();
    return int(std::ranges::count_if(posts, [this](const auto& post) {
        return IsNew(StatusOf(post, *_inventory), post.loot_package_id());
    }));
}

int NotificationBadge::CompletedQuests() const {
    const auto& known = _inventoryApi->QuestList->quests();
    return int(std::ranges::count_if(_inventory->Held().All<QuestStatusProto>(), [&](const auto& status) {
        return status.completed() &&
               std::ranges::any_of(known, [&](const auto& quest) { return quest.id() == status.id(); });
    }));
}

}  // namespace Orvex
