/*
 * Keeps the player's records in one list and one index per kind, and brings them up to date from
 * the server's deltas. Apply reads each entry and hands it to Put or Remove, which find the kind
 * by field number and the record by its text id. The index refers into the list, so the two must
 * change together.
 */
#include "services/inventory/Holdings.h"

#include "engine/core/Log.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "services/inventory/HoldingKeys.h"

namespace Orvex {

using namespace Inventory;

size_t Holdings::KindOf(const google::protobuf::Descriptor& type) {
    return size_t(HoldingKeys::ItemField(type).number());
}

const Message* Holdings::Find(size_t kind, std::string_view id) const {
    const auto found = _kinds[kind].byId.find(id);
    return found == _kinds[kind].byId.end() ? nullptr : found->second->message.get();
}

void Holdings::Put(OrvexInventoryItemProto item) {
    if (!item.type_case()) return;
    const auto& field = *item.GetDescriptor()->FindFieldByNumber(item.type_case());
    // Ownership passes from the item to the shared pointer; the item is left without its record.
    std::shared_ptr<const Message> message(item.GetReflection()->ReleaseMessage(&item, &field));
    std::string id = HoldingKeys::IdOf(*message, HoldingKeys::IdField(field));

    auto& [records, byId] = _kinds[size_t(field.number())];
    if (const auto held = byId.find(id); held != byId.end()) {
        // Splicing moves the node to the end without copying it, so the iterator and the text that
        // the index views stay valid.
        records.splice(records.end(), records, held->second);
        records.back().message = std::move(message);
    } else {
        records.push_back({std::move(id), std::move(message)});
        // The index must view the id inside the list node, which never moves, and not the local
        // one, which has been moved from.
        byId[records.back().id] = std::prev(records.end());
    }
}

void Holdings::Remove(const OrvexInventoryKeyProto& key) {
    if (!key.type_case()) return;
    const auto& keyField = *key.GetDescriptor()->FindFieldByNumber(key.type_case());
    const std::string id = HoldingKeys::ReadId(key, keyField);
    const auto& items = *OrvexInventoryItemProto::descriptor();
    for (int i = 0; i < items.field_count(); ++i) {
        // A building's key names its meter and its clock.
        if (&HoldingKeys::KeyField(*items.field(i)) != &keyField) continue;
        auto& [records, byId] = _kinds[size_t(items.field(i)->number())];
        const auto held = byId.find(id);
        if (held == byId.end()) continue;
        const auto record = held->second;
        // The index entry goes first, as its key views the id that dies with the record.
        byId.erase(held);
        records.erase(record);
    }
}

void Holdings::Apply(const Corvane::Platform::Inventory::InventoryDeltaProto& delta) {
    // A delta that starts from time 0 holds everything, so what is missing from it must not
    // linger.
    if (!delta.original_timestamp())
        for (size_t kind = 0; kind < _kinds.size(); ++kind)
            if (kind != OrvexInventoryItemProto::kAvatar) _kinds[kind] = {};  // a look stays until the next

    for (const auto& change : delta.inventory_item()) {
        auto item = ParseMessage<OrvexInventoryItemProto>(change.item());
        const auto key = ParseMessage<OrvexInventoryKeyProto>(change.deleted_item_key());
        if (!item || !key)
            Log::Error("An entry of the inventory cannot be read");
        else if (change.has_item())
            Put(std::move(*item));
        else
            Remove(*key);
    }
}

}  // namespace Orvex
