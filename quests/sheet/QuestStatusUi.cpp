#include "quests/sheet/QuestStatusUi.h"

#include "app/widgets/ButtonBurstVFX.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "quests/people/NPCSpawner.h"
#include "runtime/media/CommonSkipButton.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

using Inventory::QuestStatusProto;

static const ShownBy<QuestStatusUi> kRow{kQuestStatus,
                                         {.behind = Behind::Screen, .hud = HudState::QuestStatus}};

StillWorld::StillWorld(Clock& clock, CommonSkipButton& skipping) : _clock(clock), _skipping(skipping) {
    _skipping.SetEnabled(false);
    _clock.scale = 0.003f;
}
StillWorld::~StillWorld() {
    _clock.scale = 1;
    _skipping.SetEnabled(true);
}

void QuestStatusUi::OnCreate() {
    OnTap(_closeButton, &QuestStatusUi::GoBack);
    OnTap(_blocker, [this] {
        if (_closeButton->Host().Active()) GoBack();
    });
    _quest->Chosen.Add(*this, [this] {
        if (_stillness) _quest->Host().Create<ButtonBurstVFX>();
        _stillness.reset();
        _closeButton->Show();  // should it be refused
    });
    _quest->Finished.Add(*this, [this] { GoBack(); });
}

void QuestStatusUi::OnOpen(const ShowQuest& wish) {
    const auto held = _inventory->Held().All<QuestStatusProto>();
    const auto status = std::ranges::find(held, wish.QuestId, &QuestStatusProto::uid);
    if (status == held.end()) return GoBack();
    const std::string giver = (*status).npc_id();
    if (const auto* npc = _people->Find(giver)) _speaker->SetAvatar(npc->avatar());  // else the guide
    _quest->Show((*status).id(), giver, wish.DisplayType);
    _speaker->SetTalks(true);
    _talk.Kill();
    _talk = DelayedCall(*this, 3, [this] { _speaker->SetTalks(false); });
    _talk.SetUnscaled();
    const bool isDone = wish.DisplayType == QuestItemDisplayType::QuestComplete;
    if (isDone)
        _stillness.emplace(Loop().clock, *_skipping);
    else
        _stillness.reset();
    // Newcomers take their reward at once: it opens what comes next.
    _closeButton->Show(!isDone || _features->IsClientFeatureAvailable("MAP_VIEW_RESOURCE_CENTERS"));
}

// Whoever speaks lives on.
void QuestStatusUi::OnUpdate() {
    AvatarContainer* figure = _stillness ? _speaker->CharacterContainer() : nullptr;
    if (figure) figure->Step(Loop().clock.realDelta);
}

}  // namespace Orvex
