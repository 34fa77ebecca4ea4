#include "quests/people/FriendLevelMeter.h"

#include "app/localization/LocalizationManager.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "quests/people/NPCSpawner.h"
#include "runtime/data/ProtoUtils.h"
#include "services/inventory/InventoryManager.h"

namespace Orvex {

void FriendLevelMeter::Show(const std::string& npcId) {
    const auto* friendship = _people->FriendshipWith(npcId);
    const int level = std::max(friendship ? friendship->level() : 1, 1);
    _title->SetText(ProtoUtils::FriendName(*_texts, level));
    _pulse.Kill();
    constexpr size_t kLevels = 5;
    Ref<Node> last;
    _hearts->Show<Picture>(kLevels, [&](Picture& heart, size_t i) {
        const bool isReached = int(i) < level;
        heart.SetStyle(isReached ? "heart" : "muted");
        heart.SetIcon("heart");
        heart.SetAlpha(isReached ? 1 : 0.3f);
        heart.Transform().SetSize(glm::vec2(30));
        if (isReached) last = &heart.Host();
    });
    const int needed = friendship && friendship->next_level_xp() > 0 ? friendship->next_level_xp() : 100;
    _progress->SetValue(friendship ? float(friendship->current_xp()) / float(needed) : 0);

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
    _pulse = DelayedCall(*this, pause, [last] {
        if (last) PunchScale(*last, glm::vec3(0.2f), 0.4f);
    });
    _pulse.SetLoops(-1);
}

}  // namespace Orvex
