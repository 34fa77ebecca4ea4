#pragma once

#include <array>
#include <list>
#include <memory>
#include <ranges>
#include <string>
#include <unordered_map>

#include "protocol/Forward.h"
#include "runtime/messages/Message.h"

namespace google::protobuf {
class Descriptor;
}

namespace Orvex {

// Everything that a player holds, by kind; what changed last stands last.
//   for (const CardItemProto& card : held.All<CardItemProto>()) ...
//   const auto* quest = held.Find<QuestStatusProto>(questId + npcId);
// Records last until the next refresh: copy what is needed longer.
class Holdings {
public:
    Holdings() = default;
    Holdings(const Holdings&) = delete;

    template <class T>
    auto All() const {
        return std::views::transform(_kinds[KindOf<T>()].records, [](const Record& record) -> const T& {
            return static_cast<const T&>(*record.message);
        });
    }
    // By its uid, its id, or the number of its type; null when the player has none.
    template <class T>
    const T* Find(std::string_view id = {}) const {
        return static_cast<const T*>(Find(KindOf<T>(), id));
    }
    template <class T>
    const T* Find(int64_t number) const {
        return Find<T>(std::to_string(number));
    }
    // The only one of its kind, or an empty record.
    template <class T>
    const T& Get() const {
        const auto all = All<T>();
        return all.empty() ? T::default_instance() : all.back();
    }

    void Put(Inventory::OrvexInventoryItemProto item);
    void Remove(const Inventory::OrvexInventoryKeyProto& key);
    // What the server sends: everything, or what has changed. Entries that cannot be read are left out.
    void Apply(const Corvane::Platform::Inventory::InventoryDeltaProto& delta);

private:
    struct Record {
        std::string id;
        std::shared_ptr<const Message> message;
    };
    struct Kind {
        std::list<Record> records;
        std::unordered_map<std::string_view, std::list<Record>::iterator> byId;
    };

    template <class T>
    static size_t KindOf() {
        static const size_t kind = KindOf(*T::descriptor());
        return kind;
    }
    static size_t KindOf(const google::protobuf::Descriptor& type);
    const Message* Find(size_t kind, std::string_view id) const;

    std::array<Kind, 64> _kinds;  // by the item's number
};

}  // namespace Orvex
