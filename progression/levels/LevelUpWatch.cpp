/*
 * Notices when the player's level rises and sees to it that it is celebrated. Follow compares
 * levels at each inventory update and stores a new one in the settings, so it survives a restart;
 * a moment on the map then opens the level-up screen. Remind runs beside this and offers chests
 * whose letters are still open. Both ways end in Celebrate, which clears the stored level.
 */
#include "progression/levels/LevelUpWatch.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenHistoryManager.h"
#include "app/support/HelpDeskManager.h"
#include "engine/core/FrameLoop.h"
#include "engine/device/StoredSettings.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Event.pb.h"
#include "protocol/telemetry/OrvexClientTelemetry.pb.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/hud/MapMoments.h"

namespace Orvex {

static constexpr const char* kPending = "ShowLevelUpKey";
static constexpr int kNone = -1;

static int LevelOf(const Inventory::PrivateMessageProto& letter) {
    return int(letter.additional_contents().level());
}
// Letters already redeemed are ignored. With level 0 the lowest level wins: of letters for 7 and 5
// it returns the one for 5. The result points into the inventory and should not be kept across a
// wait.
const Inventory::PrivateMessageProto* FindLevelLetter(const PlayerInventoryUpdate& inventory, int level) {
    const Inventory::PrivateMessageProto* first = nullptr;
    for (const auto& letter : inventory.Held().All<Inventory::PrivateMessageProto>()) {
        if (!letter.additional_contents().has_level() || letter.read_status() >= Event::REDEEMED) continue;
        if (level ? LevelOf(letter) == level : !first || LevelOf(letter) < LevelOf(*first)) first = &letter;
    }
    return first;
}

void LevelUpWatch::OnCreate() {
    _level = Level();
    if (Pending() > 0 && !FindLevelLetter(*_inventory, Pending())) SetPending(kNone);  // told elsewhere
    On<InventoryApiUpdatedSignal>(&LevelUpWatch::Follow);
    _moments->Add(*this, {.isDue = [this] { return Pending() > 0 && Pending() == _level; },
                          .play = [this] { return TellOfNew(); }});
    Remind();
}

int LevelUpWatch::Level() const { return _inventory->Held().Get<Inventory::PlayerStatsProto>().level(); }
int LevelUpWatch::Pending() const { return _settings->GetInt(kPending, kNone); }
void LevelUpWatch::SetPending(int level) {
    _settings->SetInt(kPending, level);
    _settings->Save();
}

void LevelUpWatch::Follow() {
    const int before = std::exchange(_level, Level());
    if (before == _level) return;
    _helpDesk->SetLevel(_level);
    // A rise from 0 is the first loading of the player, not a new level. Going from 4 to 6 stores
    // only 6.
    if (before > 0 && before < _level) SetPending(_level);  // of several the last
}

Task<> LevelUpWatch::TellOfNew() {
    const auto fill = [this](auto& event) { event.set_current_level(_level); };
    _telemetry->Record<Ledgerline::Proto::LevelUpTelemetryProto>(fill);
    return Celebrate(_level);
}

Task<> LevelUpWatch::Celebrate(int level) {
    // Cleared before the screen opens, so the moment is not due again. A level gained meanwhile is
    // stored anew and survives the check below while its letter is open.
    SetPending(kNone);
    Fire(kLevelUp.With(level));
    co_await Until([this] { return !_history->IsOpen(kLevelUp); });
    if (!FindLevelLetter(*_inventory, Pending())) SetPending(kNone);  // opened with the others
}

Task<> LevelUpWatch::Remind() {
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    while (true) {
        co_await Seconds(3);
        const auto* letter = FindLevelLetter(*_inventory);
        // A stored level has its own moment, so the reminder holds back until that is over.
        if (!letter || Pending() > 0 || _history->IsOpen(kLevelUp)) continue;
        const int level = LevelOf(*letter);
        PromotionData promotion{.id = "levelup_" + std::to_string(level),
                                .flyout = texts.Format("Level {0} reached!", level)};
        // Looks the letter up afresh each time, so the offer lapses once the chest has been opened
        // elsewhere.
        const auto isDue = [this, level] { return FindLevelLetter(*_inventory, level) != nullptr; };
        if (co_await Offer(std::move(promotion), isDue)) co_await Celebrate(level);
    }
}

}  // namespace Orvex
