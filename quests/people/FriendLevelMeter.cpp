/*
 * Draws the friendship with one person as five hearts, a progress bar and, when a friendship quest
 * is to be had, a line about it with a beating heart. Show works everything out anew from the
 * present friendship; only the pulse lives on after the call.
 */
#include "quests/people/FriendLevelMeter.h"

#include "app/localization/LocalizationManager.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "quests/people/NPCSpawner.h"
#include "runtime/data/ProtoUtils.h"
#include "services/inventory/InventoryManager.h"

namespace Orvex {

class FriendLevelMeter::Heart : public Component {
public:
    void Show(float amount, bool isCurrent) {
        _full->SetFillAmount(amount);
        Style style = _face->GetStyle();
        style.width = style.height = isCurrent ? 50 : 40;
        _face->SetStyle(style);
    }

private:
    Slot<Panel> _face{this, "face"};
    Slot<Picture> _full{this, "full"};
};

void FriendLevelMeter::Show(const std::string& npcId) {
    const auto* friendship = _people->FriendshipWith(npcId);
    const int level = friendship ? friendship->level() : 0;
    // Without a positive target 100 stands in, so the division below never has a zero under it.
    const int needed = friendship && friendship->next_level_xp() > 0 ? friendship->next_level_xp() : 100;
    const float progress = friendship ? float(friendship->current_xp()) / float(needed) : 0;
    _title->SetText(ProtoUtils::FriendName(*_texts, std::max(level, 1)));
    _progress->SetValue(progress);
    // The pulse of the last call has to stop even if no new one starts below.
    _pulse.Kill();
    constexpr size_t kLevels = 5;
    Ref<Node> current;
    _hearts->Show<Heart>(kLevels, [&](Heart& heart, size_t i) {
        // At level 3 with progress 0.4, hearts 1 and 2 are full, heart 3 is larger and filled to
        // 0.4, and 4 and 5 are empty. At level 0 none is current, so none beats.
        const bool isCurrent = int(i) + 1 == level;
        heart.Show(isCurrent ? progress : int(i) < level, isCurrent);
        if (isCurrent) current = &heart.Host();
    });

    // At the top of what can be reached, a quest leads on.
    const auto* npc = _people->Find(npcId);
    const bool hasQuest = npc && _inventoryManager->FriendQuestAvailable(*npc);
    const NpcQuest quest = hasQuest ? _people->RequestQuest(*npc) : NpcQuest();
    const auto [text, pause] = quest.IsDone()       ? std::pair("Thank you for your help!", 0.4f)
                               : quest.IsAccepted() ? std::pair("How is my quest going?", 2.05f)
                                                    : std::pair("I have a quest for you.", 2.3f);
    _questStatus->Show(hasQuest);
    _questStatus->SetTextKey(text);
    if (!hasQuest) return;
    _pulse = DelayedCall(*this, pause, [current] {
        if (current) PunchScale(*current, glm::vec3(0.2f), 0.4f);
    });
    _pulse.SetLoops(-1);
}

}  // namespace Orvex
