/*
 * Joins three sources about the people on the map: the catalogue, the inventory with its
 * friendships and quest statuses, and the counters and times stored on the device. RequestQuest
 * chooses which quest somebody talks about, and DetailsForQuest finds out its state. The device's
 * records matter to that choice: RecordQuest stamps the time from which a quest's cooldown runs,
 * and without that stamp none begins. The records returned by pointer belong to the catalogue and
 * the inventory, not to this class.
 */
#include "quests/people/NPCSpawner.h"

#include <nlohmann/json.hpp>

#include "app/localization/LocalizationManager.h"
#include "engine/device/StoredSettings.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "runtime/Epoch.h"
#include "runtime/data/Pieces.h"
#include "runtime/messages/Entries.h"
#include "runtime/text/ReplaceText.h"
#include "services/inventory/CurrencyApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/PurchaseApi.h"

namespace Orvex {

using Inventory::QuestStatusProto;
using Quest::QuestProto;
using State = NpcQuestState;

bool NpcQuest::IsAvailable() const {
    return state == State::QuestAvailable || state == State::FriendshipAvailable;
}
bool NpcQuest::IsAccepted() const {
    return state == State::QuestAccepted || state == State::FriendshipAccepted;
}
bool NpcQuest::IsDone() const { return state == State::QuestReturn || state == State::FriendshipReturn; }

// --- The catalogue

// What of it somebody names, in their order.
template <class List, class Ids>
static auto Pick(const List& all, const Ids& ids) {
    // Ids without a record are skipped, so the result can be shorter than the list of ids and
    // never holds null.
    std::vector<decltype(FindById(all, ""))> found;
    for (const std::string& id : ids)
        if (auto* record = FindById(all, id)) found.push_back(record);
    return found;
}

const Npc::NpcProto* NPCSpawner::Find(std::string_view id) const {
    return id.empty() ? nullptr : FindById(_currencies->AllNpcs->npcs(), id);
}
std::vector<const Npc::NpcTradeProto*> NPCSpawner::TradesOf(const Npc::NpcProto& npc) const {
    auto trades = Pick(_currencies->AllNpcTrades->trades(), npc.inventory().trades());
    std::erase_if(trades, [](const auto* trade) { return !IsInPieces(trade->resource_type()); });
    return trades;
}
std::vector<const Npc::StoreItemProto*> NPCSpawner::OffersOf(const Npc::NpcProto& npc) const {
    return Pick(_purchases->StoreItems->items(), npc.inventory().offers());
}
const Inventory::NpcFriendshipProto* NPCSpawner::FriendshipWith(std::string_view id) const {
    return _inventory->Held().Find<Inventory::NpcFriendshipProto>(id);
}
int NPCSpawner::FriendshipLevel(std::string_view id) const {
    const auto* friendship = FriendshipWith(id);
    return friendship ? friendship->level() : 0;
}

// Descriptions may hold an object with more about them; what of it can't be read is left out.
static void ReadMore(const std::string& description, NPCSpawner::Words& words) {
    // With false as the last argument, broken text throws nothing but gives a value that is no
    // object, and the words stay as they were.
    const auto more = nlohmann::json::parse(description, nullptr, false);
    const auto text = [&](const char* name) {
        const auto found = more.is_object() ? more.find(name) : more.end();
        return found != more.end() && found->is_string() ? found->get<std::string>() : std::string();
    };
    if (!more.is_object()) return;
    words.title = text("title");
    words.description = text("description");
    std::istringstream favorites(text("favorites"));
    for (std::string number; std::getline(favorites, number, ',');) {
        std::istringstream digits(number);
        int type = 0;
        // Whitespace around a number is fine, anything else drops it: "1, 3,4a" yields 1 and 3.
        if (digits >> type && (digits >> std::ws).eof())
            words.favoriteResources.push_back(Resource::ResourceType(type));
    }
}

NPCSpawner::Words NPCSpawner::Describe(const Npc::NpcProto& npc) const {
    const auto text = [this](const std::string& key, const std::string& english) {
        // Without a key the English text itself is looked up.
        return _texts->Text(key.empty() ? english : key);
    };
    Words words{text(npc.name_loc_key(), npc.name()), text(npc.title_loc_key(), npc.title()),
                text(npc.description_loc_key(), npc.description())};
    // An object replaces title and description, with an empty word for a field that it lacks. A
    // plain description has the title cut out of it instead.
    if (npc.description().starts_with('{') && npc.description().ends_with('}'))
        ReadMore(npc.description(), words);
    else if (!words.title.empty())
        Utils::ReplaceAll(words.description, words.title, "");
    if (words.name.empty()) words.name = "Wendra";
    return words;
}

// --- Quests

const QuestProto* NPCSpawner::FriendshipQuest(const Npc::NpcProto& npc) const {
    // The value is the friendship level at which the quest named by the key is due: at level 3 the
    // first entry with value 3 counts. Without such an entry the result is null.
    for (const auto& entry : npc.inventory().friendship_quest_ids())
        if (int(entry.value()) == FriendshipLevel(npc.id()))
            return FindById(_inventoryApi->QuestList->quests(), entry.key());
    return nullptr;
}

NpcQuest NPCSpawner::RequestQuest(const Npc::NpcProto& npc, bool ignoreFriendshipOffering) const {
    if (!ignoreFriendshipOffering && _inventoryManager->FriendQuestAvailable(npc)) {
        const QuestProto* quest = FriendshipQuest(npc);
        // The quest can be null here though the state says available, so callers must check it.
        return quest ? DetailsForQuest(npc.id(), *quest) : NpcQuest{State::FriendshipAvailable};
    }
    auto quests = Pick(_inventoryApi->QuestList->quests(), npc.inventory().quest_ids());
    if (quests.empty()) return {};
    std::ranges::stable_sort(quests, {}, [](const QuestProto* quest) { return quest->rarity(); });
    // The better the friends, the rarer the quest.
    const int level = FriendshipLevel(npc.id());
    // The quests are sorted by rising rarity. With three of them, levels below 3 get the first, 3
    // and 4 the second, 5 and up the last. With a single quest the wish at level 3 is 1, and the
    // clamp below brings it back to 0.
    const size_t wish = level < 3 ? 0 : level < 5 ? 1 : quests.size() - 1;
    const NpcQuest found = DetailsForQuest(npc.id(), *quests[std::min(wish, quests.size() - 1)]);
    // A quest that cools down counts as none here; DetailsForQuest itself still reports the
    // cooldown.
    return found.state == State::QuestCooldown ? NpcQuest{} : found;
}

NpcQuest NPCSpawner::DetailsForQuest(std::string_view npcId, const QuestProto& quest) const {
    // A status is found by both ids joined without a separator, as in "bakers-dozenrosalind".
    const auto* status = _inventory->Held().Find<QuestStatusProto>(quest.id() + std::string(npcId));
    const bool isFriendship = quest.type() == "FRIENDSHIP";
    const auto state = [&](State friendship, State normal) { return isFriendship ? friendship : normal; };
    // What the inventory says comes before the cooldown, which is only asked about for quests not
    // taken.
    if (status && status->completed())
        return {state(State::FriendshipReturn, State::QuestReturn), &quest, status};
    if (status) return {state(State::FriendshipAccepted, State::QuestAccepted), &quest, status};
    if (npcId.empty()) return {State::NoQuests, &quest};
    // Friendship quests have no cooldown.
    const bool isReady = isFriendship || EligibleForQuest(npcId, quest.id());
    return {isReady ? state(State::FriendshipAvailable, State::QuestAvailable) : State::QuestCooldown,
            &quest};
}

// --- What the device remembers

static std::string Key(std::string_view id, std::string_view what) {
    // These keys name what is already stored, such as "NPC.rosalind.trades.yes"; in another form
    // the old values would no longer be found.
    return "NPC." + std::string(id) + "." + std::string(what);
}
static std::string QuestKey(std::string_view id, const std::string& questId) {
    // For example "NPC.rosalind.quest.bakers-dozen_rosalind".
    return Key(id, "quest." + questId + "_" + std::string(id));
}
static void CountUp(StoredSettings& settings, const std::string& key) {
    settings.SetInt(key, settings.GetInt(key) + 1);
}

bool NPCSpawner::EligibleForQuest(std::string_view npcId, const std::string& questId) const {
    constexpr int kCooldown = 2 * Utils::Epoch::HOUR;
    // The comparison is strict: after exactly two hours the quest still rests.
    return Utils::Epoch::SecondsElapsed(_settings->GetInt(QuestKey(npcId, questId))) > kCooldown;
}

int NPCSpawner::TradesYes(const std::string& id) const { return _settings->GetInt(Key(id, "trades.yes")); }
int NPCSpawner::TradesNo(const std::string& id) const { return _settings->GetInt(Key(id, "trades.no")); }
int NPCSpawner::QuestsComplete(const std::string& id) const {
    return _settings->GetInt(Key(id, "quests.complete"));
}
int64_t NPCSpawner::Discovered(const std::string& id) const {
    return _settings->GetInt(Key(id, "discovered"));
}
int64_t NPCSpawner::LastSeen(const std::string& id) const { return _settings->GetInt(Key(id, "last.seen")); }
// A friendship in the inventory is enough, even if this device has stored no visit.
bool NPCSpawner::HasMet(const std::string& id) const { return LastSeen(id) > 0 || FriendshipWith(id); }

void NPCSpawner::RecordTrade(const std::string& id, bool successful) {
    CountUp(*_settings, Key(id, successful ? "trades.yes" : "trades.no"));
}
void NPCSpawner::RecordQuest(const std::string& id, const std::string& questId) {
    _settings->SetInt(QuestKey(id, questId), Utils::Epoch::Current());
    CountUp(*_settings, Key(id, "quests.complete"));
}
void NPCSpawner::RecordVisit(const std::string& id) {
    const std::string first = Key(id, "discovered");
    // The first visit is written once and kept, while the last one is overwritten each time.
    if (!_settings->HasKey(first)) _settings->SetInt(first, Utils::Epoch::Current());
    _settings->SetInt(Key(id, "last.seen"), Utils::Epoch::Current());
}

}  // namespace Orvex
