/*
 * Fills the three tabs of the journal from what the inventory holds. Turning a tab on, enabling
 * the screen and a change of the inventory lead to Refresh, which shows the chosen tab's scroll
 * view and builds its rows anew. Quests are split into a special and a normal list, which Fill
 * puts in order; people are sorted under headings of their rarity. What the screen is opened with
 * only picks a tab or starts a delayed scroll to a row.
 */
#include "quests/journal/QuestNpcInboxController.h"

#include "avatar/ProfileTextureGenerator.h"
#include "economy/Goods.h"
#include "guide/QuestChainController.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Feature.pb.h"
#include "protocol/player/Rarity.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "quests/QuestObjectives.h"
#include "quests/people/NPCSpawner.h"
#include "quests/people/NpcDetailView.h"
#include "quests/sheet/QuestExpandUi.h"
#include "quests/sidebar/QuestBubbles.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/messages/Entries.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerProfileManager.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

using Inventory::QuestStatusProto;

static const ShownBy<QuestNpcInboxController> kRow{kQuestInbox, {.title = "Journal", .icon = "journal"}};

// It only refers to records of the quest list and the inventory, so use it within the refresh that
// made it and don't store it.
struct QuestNpcInboxController::Entry {
    const Quest::QuestProto& quest;
    const QuestStatusProto& status;
};

void QuestNpcInboxController::OnCreate() {
    _letters->CountOnlyLetters();
    OnTap(_backButton, &QuestNpcInboxController::GoBack);
    OnTap(_roomButton, &QuestNpcInboxController::Expand);
    _inbox->Selected.Add(*this, [this](const std::string& id) { Open(kInbox, id); });
    _portraits = Host().Create<ProfileTextureGenerator>();
    _questsToggle->SetOnWithoutNotify(true);
    _pages->SetTabs(*_tabs);
    for (Toggle* toggle : {_questsToggle.Get(), _peopleToggle.Get(), _lettersToggle.Get()})
        toggle->Changed.Add(*this, [this](bool on) {
            // The handler also hears a toggle going off; by skipping that, a switch of tabs
            // refreshes once.
            if (on) Refresh();
        });
}

// The letters' constant is tried first, then a person's id, and what is left counts as a quest's
// uid or key. An empty string changes nothing.
void QuestNpcInboxController::OnOpen(const std::string& quest) {
    if (quest == kLettersOfJournal)
        _lettersToggle->SetOn(true);
    else if (_npcs->Find(quest))
        _peopleToggle->SetOn(true);
    else if (!quest.empty())
        _scrolling = ScrollTo(quest);
}

void QuestNpcInboxController::OnEnable() {
    On<InventoryApiUpdatedSignal>(&QuestNpcInboxController::Refresh);
    Refresh();
}

void QuestNpcInboxController::Refresh() {
    _scroll->Show(_questsToggle->IsOn());
    _peopleScroll->Show(_peopleToggle->IsOn());
    _lettersScroll->Show(_lettersToggle->IsOn());
    _noPeople->Hide();
    if (_questsToggle->IsOn()) ShowQuests();
    if (_peopleToggle->IsOn()) ShowPeople();
}

// By how rare they are, then by their names. Each rarity has its heading, also while nobody is known.
void QuestNpcInboxController::ShowPeople() {
    // Rarity, name, id: the tuple's order is the sort order, and an empty id marks a rarity
    // without people.
    std::vector<std::tuple<int, std::string, std::string>> known;
    for (const auto& friendship : _inventory->Held().All<Inventory::NpcFriendshipProto>())
        if (const auto* npc = _npcs->Find(friendship.npc_id()))
            known.emplace_back(int(npc->rarity()), npc->name(), npc->id());
    // This has to come before the placeholders below, which would make the list look filled. With
    // nobody known it hides the scroll view that Refresh has just shown.
    _peopleScroll->Show(!known.empty());
    if (known.empty())
        _noPeople->ShowEmpty("people", "You don't know anybody yet",
                             KnowsPeople()
                                 ? "People stand in the streets. Tap them when they are near."
                                 : "Follow the story, and people on the map will have quests for you.");
    for (int rarity = Rarity::COMMON; rarity <= Rarity::LEGENDARY; ++rarity)
        if (!std::ranges::count(known, rarity, [](const auto& row) { return std::get<0>(row); }))
            known.emplace_back(rarity, "", "");
    std::ranges::sort(known);
    _people->Show<NpcListViewItem>(known.size(), [&](NpcListViewItem& row, size_t i) {
        const std::string& id = std::get<2>(known[i]);
        if (id.empty())
            row.ShowNobody(Rarity::Rarity(std::get<0>(known[i])));
        else
            row.Show(id, *_portraits);
        // Only the first row of a rarity carries the heading: with sorted rarities 1, 1, 2 it
        // shows on rows 0 and 2.
        row.group->Show(i == 0 || std::get<0>(known[i]) != std::get<0>(known[i - 1]));
        // A row may have served somebody else before, and its old handler would open them too. The
        // id is captured as a copy, because the list is gone when the tap comes.
        row.selectButton->Clicked.Clear();
        row.selectButton->Clicked.Add(*this, [this, id] { Open(kNpcDetail, id); });
    });
}

// Until then their quests stay a secret.
bool QuestNpcInboxController::KnowsPeople() const {
    // Players on the V3 story are let in by a feature flag, the others by a gate in their profile.
    return _chain->Version() == MainQuestVersion::V3
               ? _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::NPC_DETAIL)
               : Scope().Get<PlayerProfileManager>().IsOpen(Gate::People);
}

void QuestNpcInboxController::ShowQuests() {
    std::vector<Entry> special, normal;
    const int resetHour = int(_gameMaster->PlayerProperties().daily_stats_starting_hour());
    for (const QuestStatusProto& status : _inventory->Held().All<QuestStatusProto>()) {
        // A status whose quest isn't in the catalogue is left out.
        const auto* quest = FindById(_inventoryApi->QuestList->quests(), status.id());
        if (quest && !QuestBubbles::IsOver({*quest, status}, Utils::Epoch::CurrentLong(), resetHour))
            (quest->type() == "NORMAL" ? normal : special).push_back({*quest, status});
    }
    const bool knowsPeople = KnowsPeople();
    // Cleared before the count is taken, so that ShowRoom doesn't count quests that stay hidden.
    if (!knowsPeople) normal.clear();
    ShowRoom(normal.size());
    _noSpecial->Show(special.empty());
    _noNormal->Show(normal.empty());
    _noNormal->SetTextKey(knowsPeople ? "People on the map have more for you."
                                      : "Follow the story, and people on the map will have quests for you.");
    Fill(*_special, std::move(special));
    Fill(*_normal, std::move(normal));
}

// How many of them the player can have.
void QuestNpcInboxController::ShowRoom(size_t quests) {
    const auto& limits = _inventory->Held().Get<Inventory::PlayerStatsProto>().limits();
    _room->Show(KnowsPeople());
    _room->SetText(NumberText(int(quests)) + "/" + NumberText(int(limits.quest_limit())));
    _roomButton->Show(KnowsPeople() && !_inventoryManager->QuestCapacityCapped());
}
Task<> QuestNpcInboxController::Expand() { co_await Ask<QuestExpandUi>(*this, QuestExpandUi::Normal); }

// Those that are done stand first, then those that the player has had for longest.
void QuestNpcInboxController::Fill(Column& list, std::vector<Entry> entries) {
    // Entries hold references and can't be assigned, so pointers to them are sorted instead.
    std::vector<const Entry*> order;
    for (const Entry& entry : entries) order.push_back(&entry);
    std::ranges::stable_sort(order, [](const Entry* a, const Entry* b) {
        // Swapping the types between the two sides turns just that comparison round: if a has type
        // B and b has type A, rank(b, a) holds A and rank(a, b) holds B, so a comes first.
        // Completion and start time stay with their own entry; false, for completed, sorts before
        // true.
        const auto rank = [](const Entry* other, const Entry* entry) {
            return std::tuple(!entry->status.completed(), std::string_view(other->quest.type()),
                              entry->status.start_time());
        };
        return rank(b, a) < rank(a, b);  // types from Z to A
    });
    list.Show<QuestRow>(order.size(), [&](QuestRow& row, size_t i) {
        const auto& [quest, status] = *order[i];
        row.uid = status.uid();
        row.key = (quest.type() == "NORMAL" ? "normal_" : "special_") + quest.id() + "_" + status.npc_id();
        row.quest->Show(quest.id(), status.npc_id(), QuestItemDisplayType::PlayerProfile);
        // This handler is the same for whichever quest the row shows, so one is enough; another on
        // each refresh would run ShowQuests several times.
        if (row.quest->Finished.Empty()) row.quest->Finished.Add(*this, [this] { ShowQuests(); });
    });
}

// The id is taken by value, as the coroutine goes on when the caller's string may be gone.
Task<> QuestNpcInboxController::ScrollTo(std::string quest) {
    // Rows are looked up only after the wait, so that a refresh can make them first; if none
    // matches, nothing moves.
    co_await RealSeconds(0.5);
    for (const QuestRow* row : _scroll->Host().GetAllInChildren<QuestRow>())
        if (row->uid == quest || row->key == quest) _scroll->ScrollToTop(*row->Host().AsRect(), 0.25f);
}

}  // namespace Orvex
