#include "progression/levels/LevelUpWatch.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/FrameLoop.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Event.pb.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "world/hud/MapMoments.h"

namespace Orvex {

void LevelUpWatch::OnCreate() {
    _level = Level();
    On<InventoryApiUpdatedSignal>([this] {
        if (_level == 0) _level = Level();
    });
    _moments->Add(*this, {.isDue = [this] { return _level > 0 && Level() > _level; },
                          .play = [this] { return Celebrate(_level = Level()); }});  // of several the last
    Remind();
}

int LevelUpWatch::Level() const { return _inventory->Held().Get<Inventory::PlayerStatsProto>().level(); }

int LevelUpWatch::FirstUnclaimed() const {
    int first = 0;
    for (const auto& letter : _inventory->Held().All<Inventory::PrivateMessageProto>()) {
        const int level = int(letter.additional_contents().level());
        if (letter.read_status() < Event::REDEEMED && level > 0 && level <= _level && (!first || level < first))
            first = level;
    }
    return first;
}

Task<> LevelUpWatch::Celebrate(int level) {
    Fire(kLevelUp.With(level));
    co_await Until([this] { return !_history->IsOpen(kLevelUp); });
}

Task<> LevelUpWatch::Remind() {
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    while (true) {
        co_await Seconds(3);
        const int level = FirstUnclaimed();
        if (!level || _history->IsOpen(kLevelUp)) continue;
        PromotionData promotion{.id = "levelup_" + std::to_string(level),
                                .flyout = texts.Format("Level {0} reached!", level)};
        if (co_await Offer(std::move(promotion), [this, level] { return FirstUnclaimed() == level; }))
            co_await Celebrate(level);
    }
}

}  // namespace Orvex
