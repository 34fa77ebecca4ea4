#pragma once

#include <array>
#include <concepts>
#include <memory>
#include <ranges>
#include <string>
#include <vector>

#include "runtime/messages/Message.h"

namespace google::protobuf {
class Descriptor;
}
namespace Corvane::Platform::Inventory {
class InventoryDeltaProto;
}
namespace Orvex::Inventory {
class OrvexInventoryItemProto;
class OrvexInventoryKeyProto;
}  // namespace Orvex::Inventory

namespace Orvex {

// Tells apart what a player holds several of: a uid, an id, or the number of a type.
struct HoldingId {
    HoldingId() = default;
    HoldingId(std::string text) : text(std::move(text)) {}
    HoldingId(const char* text) : text(text) {}
    HoldingId(std::integral auto number) : text(std::to_string(number)) {}
    std::string text;
};

// Everything that a player holds, by kind: All<CardItemProto>(), Find<CardItemProto>(uid). What changed last
// stands last. Records are never changed in place, so whoever keeps one keeps it as it was.
class Holdings {
public:
    template <class T>
    auto All() const {
        return std::views::transform(_kinds[KindOf(*T::descriptor())], [](const Record& record) -> const T& {
            return static_cast<const T&>(*record.message);
        });
    }
    template <class T>
    const T* Find(const HoldingId& id = {}) const {
        return static_cast<const T*>(Find(KindOf(*T::descriptor()), id.text));
    }
    // The only one of its kind, or an empty record.
    template <class T>
    const T& Get() const {
        const auto all = All<T>();
        return all.empty() ? T::default_instance() : all.back();
    }

    void Put(const Inventory::OrvexInventoryItemProto& item);
    void Remove(const Inventory::OrvexInventoryKeyProto& key);
    // What the server sends: everything, or what has changed. Entries that nobody can read are left out.
    void Apply(const Corvane::Platform::Inventory::InventoryDeltaProto& delta);

private:
    struct Record {
        std::string id;
        std::shared_ptr<const Message> message;
    };
    static int KindOf(const google::protobuf::Descriptor& type);
    const Message* Find(int kind, const std::string& id) const;

    std::array<std::vector<Record>, 64> _kinds;  // by the item's number
};

}  // namespace Orvex
