/*
 * Shows people as rows of a list and, one at a time, on a screen of their own. Both look the
 * person up through NPCSpawner on each call, and the screen adds a cell for each of five
 * friendship levels. A row can be shown again for another person or for nobody, so each of its two
 * calls has to undo what the other has hidden or shown.
 */
#include "quests/people/NpcDetailView.h"

#include "app/localization/LocalizationManager.h"
#include "avatar/ProfileTextureGenerator.h"
#include "economy/Goods.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "quests/people/NPCSpawner.h"
#include "runtime/data/ProtoUtils.h"

namespace Orvex {

static const ShownBy<NpcDetailView> kRow{kNpcDetail};

void NpcListViewItem::Show(const std::string& npcId, ProfileTextureGenerator& portraits) {
    const auto* npc = _people->Find(npcId);
    if (!npc) return;
    _nobody->Hide();
    selectButton->Show();
    const auto words = _people->Describe(*npc);
    _name->SetText(words.name);
    _title->SetText(words.title);
    _lastSeen->SetText(_texts->HumanizeTimespan(_people->LastSeen(npcId)));
    // Level 0, for somebody without a friendship, reads as level 1.
    _level->SetText(ProtoUtils::FriendName(*_texts, std::max(_people->FriendshipLevel(npcId), 1)));
    group->SetRarity(npc->rarity(), true);
    _rarity->SetRarity(npc->rarity());
    // The exchange stores the new id and returns the old one, so a portrait is requested only when
    // the row changes to another person, not on each refresh.
    if (std::exchange(_shown, npcId) != npcId)
        portraits.SetProfileImage(*_portrait, npc->avatar(), Faction::FactionColor(0));
}

void NpcListViewItem::ShowNobody(Rarity::Rarity rarity) {
    group->SetRarity(rarity, true);
    selectButton->Hide();
    _nobody->Show();
}

void NpcDetailFriendLevelCell::Show(int level, const char* gives, bool isUnlocked) {
    _name->SetText(ProtoUtils::FriendName(*_texts, level));
    _gives->SetTextKey(gives);
    _state->SetIcon(isUnlocked ? "check" : "lock");
    _state->SetTextKey(isUnlocked ? "Unlocked" : "Locked");
}

void NpcDetailView::OnCreate() { OnTap(_backButton, &NpcDetailView::GoBack); }

void NpcDetailView::OnOpen(const std::string& npcId) {
    const auto* npc = _people->Find(npcId);
    // An id that isn't in the catalogue closes the screen before anything is filled.
    if (!npc) return GoBack();
    const auto words = _people->Describe(*npc);
    const auto* friendship = _people->FriendshipWith(npcId);
    // The target falls back to 100 if no positive one is given, so the progress is never divided
    // by zero.
    const int level = std::max(friendship ? friendship->level() : 1, 1),
              points = friendship ? friendship->current_xp() : 0,
              needed = friendship && friendship->next_level_xp() > 0 ? friendship->next_level_xp() : 100;
    _avatar->SetAvatar(npc->avatar());
    _name->SetText(words.name);
    _title->SetText(words.title);
    _about->SetText(words.description);
    _questsDone->SetText(NumberText(_people->QuestsComplete(npcId)));
    _tradesAccepted->SetText(NumberText(_people->TradesYes(npcId)));
    _tradesDeclined->SetText(NumberText(_people->TradesNo(npcId)));
    _progress->SetValue(float(points) / float(needed));
    _points->SetText(
        _texts->Format("<b>{0}</b>/{1} to {2}", points, needed, ProtoUtils::FriendName(*_texts, level + 1)));
    static constexpr const char* kGives[] = {"A first trade, and a quest", "A second trade", "Better quests",
                                             "Offers of your own", "All that they have"};
    // Cell i stands for level i + 1: at level 3 the test holds for i from 0 to 2, so the first
    // three are unlocked.
    _levels->Show<NpcDetailFriendLevelCell>(
        std::size(kGives), [&](auto& cell, size_t i) { cell.Show(int(i) + 1, kGives[i], level > int(i)); });
}

}  // namespace Orvex
