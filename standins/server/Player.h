#pragma once

#include <string>
#include <vector>

#include "standins/plugin/GameServer.h"
#include "standins/server/GameWorld.h"

namespace Orvex {
namespace Inventory {
class PlayerStatsProto;
class RewardsProto;
}  // namespace Inventory
namespace Loot {
class LootPackageProto;
}
namespace Resource {
class CurrencyProto;
}
}  // namespace Orvex

namespace Orvex::StandIns {

class Account;

// Tells apart what a player holds several of: a uid, an id, or the number of a type.
struct HoldingId {
    HoldingId() = default;
    HoldingId(std::string text) : text(std::move(text)) {}
    HoldingId(const char* text) : text(text) {}
    HoldingId(std::integral auto number) : text(std::to_string(number)) {}
    std::string text;
};

// Somebody who has signed in, while the server works for them. What rules change here the client learns with
// its next look at the inventory.
class Player {
public:
    Player(GameWorld& world, std::string id, Account& account, GameClient* client, const ViewPoint& view)
        : World(world), Id(std::move(id)), Account(account), Client(client), View(view) {}

    GameWorld& World;
    const std::string Id;
    StandIns::Account& Account;
    GameClient* const Client;  // for what they must hear at once
    const ViewPoint View;      // where they last looked from

    // Records of the inventory: Find<CardItemProto>(uid), Change<PlayerStatsProto>().
    template <class T>
    const T* Find(const HoldingId& id = {}) const {
        return static_cast<const T*>(FindRecord(*T::descriptor(), id));
    }
    // Makes the record when there is none.
    template <class T>
    T& Change(const HoldingId& id = {}) {
        return static_cast<T&>(ChangeRecord(*T::descriptor(), id));
    }
    template <class T>
    bool Remove(const HoldingId& id = {}) {
        return RemoveRecord(*T::descriptor(), id);
    }
    template <class T>
    std::vector<const T*> All() const {
        std::vector<const T*> all;
        for (const Message* record : AllRecords(*T::descriptor()))
            all.push_back(static_cast<const T*>(record));
        return all;
    }
    const Inventory::PlayerStatsProto& Stats() const;

    // False, with nothing taken, when the balances do not cover it.
    bool Pay(const Resource::CurrencyProto& cost);
    void Grant(const Loot::LootPackageProto& loot, Inventory::RewardsProto& rewards);
    void GrantExperience(int amount, Inventory::RewardsProto& rewards);

    // Takes everything away and gives what a newcomer starts with.
    void StartAnew();

private:
    const Message* FindRecord(const google::protobuf::Descriptor& type, const HoldingId& id) const;
    Message& ChangeRecord(const google::protobuf::Descriptor& type, const HoldingId& id);
    bool RemoveRecord(const google::protobuf::Descriptor& type, const HoldingId& id);
    std::vector<const Message*> AllRecords(const google::protobuf::Descriptor& type) const;
};

}  // namespace Orvex::StandIns
