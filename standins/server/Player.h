#pragma once

#include "protocol/server/World.pb.h"
#include "runtime/messages/Entries.h"
#include "standins/server/GameWorld.h"

namespace Orvex::StandIns {

// Tells apart what a player holds several of: a uid, an id, or the number of a type.
struct HoldingId {
    HoldingId() = default;
    HoldingId(std::string text) : text(std::move(text)) {}
    HoldingId(const char* text) : text(text) {}
    HoldingId(std::integral auto number) : text(std::to_string(number)) {}
    std::string text;
};

// Somebody with an account, while the server works for them. What rules change here the client learns with
// its next look at the inventory; a refused action takes it back. References to records end with the action.
class Player {
public:
    Player(GameWorld& world, const std::string& id);

    GameWorld& World;
    const std::string Id;
    const Orvex::StandIns::Account& Account;
    const ViewPoint View;  // where they last looked from

    // A part of the account, to change it: player.Edit(&Account::mutable_player).set_faction(...)
    template <class Part>
    Part& Edit(Part* (Orvex::StandIns::Account::*part)()) {
        Part& edited = *(_account.*part)();
        World.OnRefusal([&edited, before = edited] { edited = before; });
        return edited;
    }

    // Records of the inventory: Find<CardItemProto>(uid). Null when there is none.
    template <class T>
    const T* Find(const HoldingId& id = {}) const {
        return static_cast<const T*>(FindRecord(*T::descriptor(), id));
    }
    template <class T>
    std::vector<const T*> All() const {
        std::vector<const T*> all;
        for (const Message* record : AllRecords(*T::descriptor()))
            all.push_back(static_cast<const T*>(record));
        return all;
    }
    // To change it: Change<PlayerStatsProto>(). Makes the record when there is none.
    template <class T>
    T& Change(const HoldingId& id = {}) {
        return static_cast<T&>(ChangeRecord(*T::descriptor(), id));
    }
    // What a player can have only one of, whatever its id, to change it; null when there is none.
    template <class T>
    T* Own() {
        const auto all = All<T>();
        return all.empty() ? nullptr : &Change<T>(all[0]->id());
    }
    template <class T>
    bool Remove(const HoldingId& id = {}) {
        return RemoveRecord(*T::descriptor(), id);
    }
    // Uses something up: what it was, or none.
    template <class T>
    std::optional<T> Take(const HoldingId& id) {
        const T* held = Find<T>(id);
        if (!held) return std::nullopt;
        std::optional<T> taken(*held);
        Remove<T>(id);
        return taken;
    }
    const Inventory::PlayerStatsProto& Stats() const;
    // Which of the two they are, 0 or 1; -1 in the friendships of others.
    int SideOf(const Friendship& friendship) const;
    Coordinates::Point Here() const;

    // False, with nothing taken, when the balances do not cover it or a part of it is negative.
    bool Pay(const Resource::CurrencyProto& cost, int times = 1);
    bool Pay(Resource::ResourceType type, int amount);

    // Whatever the player is given shows in the reply as a reward. What they have no room for is kept for
    // them as lost rewards.
    void Give(const Resource::CurrencyProto& amounts);
    void Give(Resource::ResourceType type, int amount);
    void Give(const Loot::LootPackageProto& loot);
    void Give(const Quest::QuestRewardsProto& rewards);
    // The loot package of that id, if there is one.
    void GiveLoot(std::string_view id);
    // What stays closed to newcomers. They have it once.
    void Unlock(const google::protobuf::RepeatedPtrField<std::string>& ids);
    // Its rewards, and what it opens.
    void FinishQuest(const Quest::QuestProto& quest);
    // Its uid; none without such a card or room for it.
    std::string GiveCard(std::string_view id, bool revealed = true);
    // Uses it for what it is good for.
    std::optional<Inventory::CardItemProto> PlayCard(const std::string& uid);
    Inventory::QuestStatusProto& GiveQuest(const Quest::QuestProto& quest, const std::string& npcId = "");
    // It tells where it was found.
    void GiveTradeBox(Resource::ResourceType type, const MapObject* place = nullptr);
    // The research points that a card of this rarity is worth.
    void GiveSalvage(Rarity::Rarity rarity);
    void GiveVictoryPoints(int points);
    void GiveExperience(int amount);
    // Friendship with somebody on the map grows up to the level where they want a favour first.
    void GiveFriendship(const std::string& npcId, int amount);
    // Gold that lies about, up to what a day has for everybody.
    void GiveFoundGold(int amount);
    // With a loot package for whoever reads it.
    Inventory::PrivateMessageProto& SendLetter(std::string title, const std::string& lootId);
    bool HasRoomFor(const Card::CardProto& card) const;
    Inventory::RewardsProto Rewards;  // of the running action
    // Only what the player is given meanwhile.
    Inventory::RewardsProto Noting(const std::function<void()>& give);

    // Harvests a place, unless that was done less than so many seconds ago.
    bool Harvest(const std::string& placeId, int64_t cooldown, Quest::PoiType type);

    // Counts a deed: for quests, achievements and the numbers of the day, the season and private games.
    //   player.Did<PurchaseTilesObjective>(1, [&](auto& goal) { return goal.poi_type() == kind; });
    template <class Objective>
    void Did(int times = 1, const std::function<bool(const Objective&)>& fits = {},
             const std::string& name = "") {
        Count({*Objective::descriptor(), times,
               [&](const Message& goal) { return !fits || fits(static_cast<const Objective&>(goal)); },
               name});
    }
    struct Deed {
        const google::protobuf::Descriptor& kind;
        int times;
        std::function<bool(const Message&)> fits;
        const std::string& name;  // for goals that are a list of names
    };
    // Has got through that lesson.
    void Learn(const std::string& tutorialStep);
    // What only the numbers know.
    void Score(Leaderboard::ScoreType score, int times);

    // Takes everything away and gives what a newcomer starts with.
    void StartAnew();
    // For somebody who has just seen everything.
    void ForgetDeletions();

private:
    void Count(const Deed& deed);
    void CountFriendship(const Inventory::NpcFriendshipProto& friendship);
    void ReachedLevel(const Inventory::AchievementStatusProto& status, uint32_t level);
    const Message* FindRecord(const google::protobuf::Descriptor& type, const HoldingId& id) const;
    Message& ChangeRecord(const google::protobuf::Descriptor& type, const HoldingId& id);
    bool RemoveRecord(const google::protobuf::Descriptor& type, const HoldingId& id);
    std::vector<const Message*> AllRecords(const google::protobuf::Descriptor& type) const;
    Holding& Touch(int index);
    void Draw(const Loot::RandomLootRevuProto& lot);

    Orvex::StandIns::Account& _account;
};

// Buildings, unless only a Fabled Harvest gives them.
bool CanBeResearched(const Card::CardProto& card);

// False when the list had it.
template <class List>
bool AddOnce(List& list, const std::string& text) {
    if (std::ranges::find(list, text) != list.end()) return false;
    *list.Add() = text;
    return true;
}

}  // namespace Orvex::StandIns
