/*
 * Fills a short note about a quest and plays it from its entrance to its end. Init does so for one
 * objective and InitAccepted for the quest as a whole; both finish in Start, which works out the
 * journal card and runs the movement. The sequence ends by destroying its own host, so an instance
 * serves for a single note.
 */
#include "quests/sidebar/QuestProgressToast.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/Screen.h"
#include "engine/motion/Tween.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "quests/QuestObjectives.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/quests/ObjectiveProgress.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

static constexpr float kAway = 1000;

void QuestProgressToast::OnCreate() {
    // Put aside before the note is filled, so that Start has a way to slide it in.
    _group->Transform().SetAnchoredPosition({kAway, 0});
    _dismissButton->Clicked.Add(*this, &QuestProgressToast::OpenQuest);
}

void QuestProgressToast::Init(const Quest::QuestProto& quest, const Inventory::QuestStatusProto& status,
                              const Quest::QuestObjectiveProto& objective) {
    const float part = ProgressOf(objective).Fraction();
    const std::string caption = CaptionOf(*_texts, objective);
    // At exactly 0 or 1 neither the count nor the tip is shown; at 1 the checkmark takes over.
    const bool isUnderWay = part > 0 && part < 1;
    _complete->Hide();
    _friendLevel->Hide();
    _questIcon->SetIcon(IconOf(objective));
    _objective->SetText(caption.empty() ? TextOf(*_texts, objective) : caption);
    _progress->SetValue(part);
    _count->SetText(CountText(objective));
    _count->Show(isUnderWay);
    _tip->Show(isUnderWay);
    // The tip ends where the filled part ends: at a quarter of a bar 200 wide, a tip 20 wide gets
    // x = 50 - 20 = 30.
    _tip->Transform().SetAnchoredPosition(
        {part * _progress->Transform().Width() - _tip->Transform().Width(), 0});
    _checkmark->Show(part >= 1);
    Start(quest, status);
}

void QuestProgressToast::InitAccepted(const Quest::QuestProto& quest,
                                      const Inventory::QuestStatusProto& status, ToastType type) {
    static const std::map<std::string_view, const char*> kIcons = {
        {"FRIENDSHIP", "heart"}, {"TUTORIAL", "star"}, {"LEVEL_GATED", "star"}, {"DAILY", "star"}};
    const auto icon = kIcons.find(quest.type());
    _questIcon->SetIcon(icon == kIcons.end() ? "quest" : icon->second);
    _complete->SetTextKey(TitleOf(quest));
    _objective->SetTextKey(type == ToastType::QuestAccepted ? "New Quest!" : "Quest progress");
    _progressPanel->Hide();
    // Without a friendship entry for the giver this is null, and the level stays hidden.
    const auto* giver = _inventory->Held().Find<Inventory::NpcFriendshipProto>(status.npc_id());
    _friendLevel->Show(giver);
    if (giver) _friendLevel->SetFriendLevel(giver->level());
    _checkmark->Show(type == ToastType::QuestCompleted);
    Start(quest, status);
}

void QuestProgressToast::Start(const Quest::QuestProto& quest, const Inventory::QuestStatusProto& status) {
    // A NORMAL quest q7 from n2 gives "normal_q7_n2"; any other type starts with "special_".
    _cardId = (quest.type() == "NORMAL" ? "normal_" : "special_") + quest.id() + "_" + status.npc_id();
    // Takes 3.2 seconds in all: 0.5 in, 2.2 at rest, 0.5 out, with the fade joined to the way out.
    // The uid is copied into the last step because that runs long after this call has returned.
    Sequence(*this)
        .Append(MoveAnchored(*_group, {0, 0}, 0.5f).SetEase(Ease::InOutQuad))
        .Interval(2.2f)
        .Append(MoveAnchored(*_group, {0, -50}, 0.5f).SetEase(Ease::InOutQuad))
        .Join(Fade(*_group, 0, 0.3f).SetEase(Ease::InOutQuad))
        .Call([this, key = status.uid()] {
            Fire(ToastResignedSignal{key});
            Host().Destroy();
        })
        .Run();
}

void QuestProgressToast::OpenQuest() {
    if (CanOpen(*this, kQuestInbox)) Fire(kQuestInbox.With(_cardId));
}

}  // namespace Orvex
