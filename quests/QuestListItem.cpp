/*
 * Draws one quest and carries out what the player chooses to do with it. Show keeps the ids and
 * the display type; Refresh then looks the quest up in the inventory by id and fills the texts,
 * rows and buttons from it. Which action is offered comes from one table, read by Next, and both
 * the drawing and the tap ask it, so the label and the deed agree. The actions are coroutines that
 * share _acting, so one runs at a time, and Chosen and Finished tell the owner how far things have
 * come.
 */
#include "quests/QuestListItem.h"

#include "app/features/UnlockMappings.h"
#include "app/localization/LocalizationManager.h"
#include "app/screens/UiGenericConfirmation.h"
#include "economy/rewards/Gifts.h"
#include "guide/TutorialSteps.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "quests/QuestDeals.h"
#include "quests/QuestObjectives.h"
#include "quests/people/NPCSpawner.h"
#include "quests/sidebar/QuestBubbles.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/messages/Entries.h"
#include "runtime/text/NumberText.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventorySignals.h"
#include "services/player/DailyReset.h"
#include "world/objects/OwnPlaces.h"

namespace Orvex {

using Display = QuestItemDisplayType;

// Either the flag in the message or the counted progress is enough. A goal of 0 never counts by
// numbers, or 0 of 0 would be done from the start.
static bool IsDone(const Quest::QuestObjectiveProto& objective) {
    const ObjectiveProgress progress = ProgressOf(objective);
    return objective.goal_reached() || (progress.Goal > 0 && progress.Current >= progress.Goal);
}

void QuestListItemObjective::Show(const Quest::QuestObjectiveProto& objective, bool isHeld, bool isNext) {
    const ObjectiveProgress progress = ProgressOf(objective);
    const float unit = float(UnitOf(objective));
    const bool isDone = IsDone(objective);
    // A count makes sense only while the player is at it: a quest still on offer, a finished
    // objective or one without a goal shows none.
    const bool isCounted =
        isHeld && !isDone && progress.Goal > 0 && objective.description_loc_key() != "FRIENDSHIP_RETURN_CUE";
    _icon->SetIcon(IconOf(objective));
    _text->SetText(TextOf(*_texts, objective));
    _count->Show(isCounted);
    // Both numbers are divided by the same unit: with a unit of 100, 250 of 300 pieces reads as
    // 2.5 of 3.
    _count->SetText(
        Utils::FormatNumberAbbreviated(float(std::min(progress.Current, progress.Goal)) / unit, 2) + "/" +
        Utils::FormatNumberAbbreviated(float(progress.Goal) / unit, 1));
    // With a goal of 1 the bar could only be empty, since a full one is already replaced by the
    // check mark.
    _progress->Show(isCounted && progress.Goal > 1);
    _progress->SetValue(progress.Fraction());
    _check->Show(isDone);
    // Full strength is kept for what can be done now; finished rows and those still waiting for an
    // earlier one are dimmed.
    _group->SetAlpha(isDone || !isNext ? 0.6f : 1.f);
}

// What the button does, by the quest's state.
struct QuestListItem::Action {
    // Pointers to members keep each row plain data: Next calls this on the quest, and Act calls
    // `act` on the item.
    bool (NpcQuest::*applies)() const;
    const char* text;
    Task<> (QuestListItem::*act)();
    Display only = Display::Unassigned;  // where it is shown in that way
};
// The order counts, as Next takes the first row that fits. The two rows for accepted quests are
// each bound to one display type, so an accepted quest has no action button in the other displays.
const QuestListItem::Action QuestListItem::kActions[] = {
    {&NpcQuest::IsAvailable, "I'll do it!", &QuestListItem::Accept},
    {&NpcQuest::IsDone, "Take reward", &QuestListItem::Complete},
    {&NpcQuest::IsAccepted, "Let's go!", &QuestListItem::Start, Display::MainQuestStart},
    {&NpcQuest::IsAccepted, "To your settlement", &QuestListItem::GoToSettlement, Display::QuestQuickView},
};

void QuestListItem::OnCreate() {
    const auto run = [this](Task<> (QuestListItem::*act)()) {
        return [this, act] {
            // Both buttons go through the same task, so a second tap, or a tap on the other
            // button, does nothing until the first action has ended.
            if (!_acting.Running()) _acting = (this->*act)();
        };
    };
    _actionButton->Clicked.Add(*this, run(&QuestListItem::Act));
    _abandonButton->Clicked.Add(*this, run(&QuestListItem::Abandon));
    On<InventoryApiUpdatedSignal>([this] {
        // An update that arrives in the middle of an action is not drawn, as it would switch the
        // action button on again while the action still waits.
        if (!_questId.empty() && !_acting.Running()) Refresh();
    });
}

void QuestListItem::Show(std::string questId, std::string npcId, Display display) {
    _questId = std::move(questId);
    _npcId = std::move(npcId);
    _display = display;
    Refresh();
}

void QuestListItem::Refresh() {
    const auto* quest = FindById(_inventoryApi->QuestList->quests(), _questId);
    // A quest that is no longer in the list leaves the last drawing in place.
    if (!quest) return;
    const NpcQuest found = _people->DetailsForQuest(_npcId, *quest);
    _title->SetTextKey(TitleOf(*quest));
    const std::string& text =
        quest->description_loc_key().empty() ? quest->description() : quest->description_loc_key();
    _text->SetTextKey(text);
    _text->Show(!text.empty() && _display != Display::QuestComplete);
    ShowNote(found);
    ShowObjectives(found);
    ShowUnlocks(*quest);
    ShowRewards(*quest);

    const Action* next = Next(found);
    _actionButton->Show(next);
    // Act switches the button off before it starts an action, so every drawing has to switch it on
    // again.
    _actionButton->SetInteractable(true);
    if (next) _actionButton->SetTextKey(next->text);
    // The comparison relies on the order of the enum: it lets through Unassigned, PlayerProfile
    // and NpcStore. A new value placed before DailyRecap would get the abandon button too.
    _abandonButton->Show(quest->type() == "NORMAL" && found.IsAccepted() &&
                         (_display < Display::DailyRecap || _display == Display::QuestQuickView));
}

// Who gave it, and since when or until when the player has it.
void QuestListItem::ShowNote(const NpcQuest& found) {
    std::string note;
    // The separator goes only between parts, so a single part stands alone and no part at all
    // leaves the note empty and hidden.
    const auto add = [&](const std::string& part) { note += (note.empty() ? "" : " · ") + part; };
    const auto* giver = _people->Find(_npcId);
    if (giver && _display == Display::PlayerProfile) add(_people->Describe(*giver).name);
    // A completed daily quest has no end worth telling; in the player's profile it falls through
    // to the start time below.
    if (found.status && found.quest->type() == "DAILY" && !found.status->completed()) {
        const int hour = int(_gameMaster->PlayerProperties().daily_stats_starting_hour());
        const DateTime end =
            Utils::Epoch::FromEpochTime(QuestBubbles::DailyEnd(found.status->start_time(), hour)).ToLocal();
        // The dates are compared in local time, because the day changes for the player at their
        // own midnight. Any end that is not on today's date reads as tomorrow.
        const bool isToday = end.Date() == Utils::Epoch::GetCurrentLocalTime().Date();
        add(_texts->Format("Ends at {0} {1}", DailyResetText(hour),
                           _texts->Text(isToday ? "today" : "tomorrow")));
    } else if (found.status && _display == Display::PlayerProfile) {
        add(_texts->Format("Started {0}", _texts->HumanizeTimespan(found.status->start_time())));
    }
    _note->SetText(note);
    _note->Show(!note.empty());
}

void QuestListItem::ShowObjectives(const NpcQuest& found) {
    // One that was accepted just now has none of its own yet.
    const bool hasOwn = found.status && found.status->objectives_size() > 0;
    const auto& objectives = hasOwn ? found.status->objectives() : found.quest->objectives();
    const bool isSequence = found.quest->completion_order() == Quest::SEQUENTIAL;
    bool isNext = true;
    _objectives->Show<QuestListItemObjective>(size_t(objectives.size()), [&](auto& row, size_t i) {
        row.Show(objectives[int(i)], found.status, isNext);
        // In a sequence the first unfinished row closes the way for those after it. With the first
        // of three done, rows one and two are shown as next and row three is not. This needs the
        // rows to be filled in order.
        if (isSequence) isNext = isNext && IsDone(objectives[int(i)]);
    });
}

void QuestListItem::ShowUnlocks(const Quest::QuestProto& quest) {
    std::vector<UnlockMapping> unlocks;
    for (const std::string& name : quest.client_ui_unlock_id()) {
        const auto flag = ParseEnum<ClientUiFeatureFlags>(name);
        const auto found = flag ? _unlockMappings->find(*flag) : _unlockMappings->end();
        // Names that don't parse and flags without a mapping are left out, so the server may name
        // unlocks that this client doesn't know.
        if (found == _unlockMappings->end()) continue;
        unlocks.push_back(found->second);
        const bool areBundles = _gameMaster->IsFeatureEnabled(FeatureFlags::RESOURCE_BUNDLES);
        // The new title goes to the copy in `unlocks`; the shared mapping keeps its own.
        if (*flag == ClientUiFeatureFlags::MAP_VIEW_SHRUBS && areBundles)
            unlocks.back().Title = "Resource Bundles";
    }
    _unlocksTitle->Show(!unlocks.empty());
    _unlocks->Show(!unlocks.empty());
    _unlocks->Show<Label>(unlocks.size(), [&](Label& label, size_t i) {
        label.SetStyle("chip");
        label.SetIcon(unlocks[i].Icon);
        label.SetTextKey(unlocks[i].Title);
    });
}

void QuestListItem::ShowRewards(const Quest::QuestProto& quest) {
    auto gifts = GiftsOf(Scope(), _quests->LootOf(_npcId, quest), quest.rewards());
    // The friendship itself is not among the rewards of the quest, so it is added as a gift of its
    // own.
    if (quest.type() == "FRIENDSHIP") gifts.push_back({"people", "+1"});
    ShowGifts(*_rewards, gifts);
}

// --- What the player can do

const QuestListItem::Action* QuestListItem::Next(const NpcQuest& found) const {
    for (const Action& action : kActions) {
        if (!(found.*action.applies)()) continue;
        if (action.only != Display::Unassigned && action.only != _display) continue;
        // This condition depends on the item and its services, not on the quest alone, so it can't
        // be expressed in the table.
        if (action.act == &QuestListItem::GoToSettlement && !CanGoToSettlement()) continue;
        return &action;
    }
    return nullptr;
}

// Quests that are done at home.
bool QuestListItem::CanGoToSettlement() const {
    constexpr const char* kAtHome[] = {MainQuestIds.VICTORY_POINTS, MainQuestIds.UNLOCKING_CARDS,
                                       MainQuestIds.CRAFTING_CARDS};
    return std::ranges::count(kAtHome, _questId) && Scope().Find<OwnPlaces>() &&
           _gameMaster->IsFeatureEnabled(FeatureFlags::ACCESS_PERSONAL_SETTLEMENT_ANYWHERE);
}

Task<> QuestListItem::Act() {
    const auto* quest = FindById(_inventoryApi->QuestList->quests(), _questId);
    // The action is worked out anew at the tap, since the quest may have changed after it was
    // drawn. If nothing applies any more, the tap has no effect and Chosen is not run.
    const Action* next = quest ? Next(_people->DetailsForQuest(_npcId, *quest)) : nullptr;
    if (!next) co_return;
    _actionButton->SetInteractable(false);
    Chosen.Run();
    co_await (this->*next->act)();
}

Task<> QuestListItem::Accept() {
    co_await _quests->Accept(_npcId, _questId);
    // Updates were held back while the action ran, so the new state is drawn here, whatever the
    // outcome.
    Refresh();
}

Task<> QuestListItem::Start() {
    const auto* quest = FindById(_inventoryApi->QuestList->quests(), _questId);
    const NpcQuest found = _people->DetailsForQuest(_npcId, *quest);
    // The uid is copied before Finished runs, so the call after it doesn't lean on the inventory's
    // status object. Without a status it is empty.
    const std::string uid = found.status ? found.status->uid() : "";
    Finished.Run();  // the guide may open something
    _quests->Start(uid);
    co_return;
}

// A refusal leaves all as it was.
Task<> QuestListItem::Complete() {
    const bool isTaken = co_await _quests->Complete(_npcId, _questId);
    // After a refusal the drawing also makes the button usable again, which Act had switched off.
    isTaken ? Finished.Run() : Refresh();
}

Task<> QuestListItem::GoToSettlement() {
    Finished.Run();
    // The handlers of Finished get the rest of the frame to put their screens away before the
    // settlement opens.
    co_await EndOfFrame();
    Scope().Get<OwnPlaces>().OpenSoloSettlementFromAnywhere();
}

Task<> QuestListItem::Abandon() {
    const bool isSure =
        co_await Confirm(*this, _title->Text(),
                         "Are you sure you want to abandon this Quest? This cannot be undone.", "Abandon");
    if (!isSure) co_return;
    const bool isGone = co_await _quests->Abandon(_npcId, _questId);
    isGone ? Finished.Run() : Refresh();
}

}  // namespace Orvex
