/*
 * Shows a quest the player holds as a sheet, with its emblem or a talking figure, and stamps it
 * when it is complete. OnOpen finds the quest by its uid and sets up everything, including what an
 * earlier opening left behind. For a completed quest _stillness holds the game clock almost still
 * until the player chooses, so the stamp, the talk timer and the speaker all run on real time.
 */
#include "quests/sheet/QuestStatusUi.h"

#include "app/widgets/ButtonBurstVFX.h"
#include "engine/core/Euler.h"
#include "engine/paint/Sprite.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "quests/people/NPCSpawner.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/messages/Entries.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

using Inventory::QuestStatusProto;

static const ShownBy<QuestStatusUi> kRow{kQuestStatus,
                                         {.behind = Behind::Screen, .hud = HudState::QuestStatus}};

StillWorld::StillWorld(Clock& clock, CommonSkipButton& skipping) : _clock(clock), _skipping(skipping) {
    _skipping.SetEnabled(false);
    // One real second moves the game by only 3 milliseconds.
    _clock.scale = 0.003f;
}
StillWorld::~StillWorld() {
    // Goes back to 1 and not to an earlier value, so two of these must not overlap.
    _clock.scale = 1;
    _skipping.SetEnabled(true);
}

void QuestStatusUi::OnCreate() {
    OnTap(_closeButton, &QuestStatusUi::GoBack);
    OnTap(_blocker, [this] {
        // A tap beside the sheet closes it only when the close button would.
        if (_closeButton->Host().Active()) GoBack();
    });
    _quest->Chosen.Add(*this, [this] {
        // Filled only for a completed quest before the first choice, so a repeated choice brings
        // no second burst.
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
    const auto* quest = FindById(_inventoryApi->QuestList->quests(), (*status).id());
    const std::string emblem = quest ? quest->large_quest_bubble_icon() : "";
    _emblem->Show(FindSprite(emblem));
    _emblem->SetIcon(emblem);
    // The same lookup decides both, so either the emblem or the speaker is shown, never both.
    _speaker->Show(!FindSprite(emblem));
    const auto* npc = _people->Find(giver);
    _speaker->SetAvatar(npc ? npc->avatar() : Speaker::Look(Scope()));
    _quest->Show((*status).id(), giver, wish.DisplayType);
    _closeButton->Show(CanLeave(wish.DisplayType));
    _blocker->Show(wish.DisplayType != QuestItemDisplayType::QuestQuickView);  // the map goes on
    _speaker->SetTalks(true);
    // Otherwise the timer of an earlier opening could silence the new speaker too soon.
    _talk.Kill();
    _talk = DelayedCall(*this, 3, [this] { _speaker->SetTalks(false); });
    // On the slowed clock these 3 seconds would last 1000.
    _talk.SetUnscaled();
    const bool isDone = wish.DisplayType == QuestItemDisplayType::QuestComplete;
    _done->Show(isDone);
    if (isDone) {
        _stillness.emplace(Loop().clock, *_skipping);
        _celebration = Celebrate();
    } else {
        // The sheet can be opened again for another quest, so a stamp still in motion is stopped
        // and the clock released.
        _celebration.Stop();
        _stillness.reset();
    }
}

// The guide's quests begin at once. The first rewards are taken before there is anything else to do.
bool QuestStatusUi::CanLeave(QuestItemDisplayType display) const {
    return display == QuestItemDisplayType::QuestComplete
               ? _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW_RESOURCE_CENTERS)
               : display != QuestItemDisplayType::MainQuestStart;
}

// Stamped onto the sheet.
Task<> QuestStatusUi::Celebrate() {
    constexpr float kSeconds = 0.6f;
    Node& stamp = _done->Host();
    stamp.SetLocalScale(glm::vec3(4));
    stamp.SetLocalRotation(FromEuler({0, 0, 30}));
    _done->SetAlpha(0);
    Fade(*_done, 1, kSeconds).SetEase(Ease::InExpo).SetUnscaled();
    RotateLocal(stamp, glm::quat(1, 0, 0, 0), kSeconds).SetEase(Ease::InExpo).SetUnscaled();
    // All three tweens last 0.6 seconds, so waiting for this one is enough for the burst to come
    // as the stamp lands.
    co_await Scale(stamp, glm::vec3(1), kSeconds).SetEase(Ease::InExpo).SetUnscaled();
    stamp.Create<ButtonBurstVFX>();
}

// Whoever speaks lives on.
void QuestStatusUi::OnUpdate() {
    // The slowed clock would freeze the figure, so it is stepped by real time. Without stillness
    // this is null and the figure gets no extra step.
    AvatarContainer* figure = _stillness ? _speaker->CharacterContainer() : nullptr;
    if (figure) figure->Step(Loop().clock.realDelta);
}

}  // namespace Orvex
