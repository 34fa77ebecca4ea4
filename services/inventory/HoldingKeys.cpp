/*
 * Ties the schemas of items, keys and records together, so that a record and the key that deletes
 * it lead to the same text id. An item's field leads to its key's field, whose type tells whether
 * there is an id at all; the id is then read by reflection. Nothing is stored here.
 */
#include "services/inventory/HoldingKeys.h"

#include "protocol/inventory/OrvexInventory.pb.h"

namespace Orvex::HoldingKeys {

using namespace google::protobuf;
using namespace Inventory;

const FieldDescriptor& ItemField(const Descriptor& type) {
    const Descriptor& items = *OrvexInventoryItemProto::descriptor();
    for (int i = 0; i < items.field_count(); ++i)
        if (items.field(i)->message_type() == &type) return *items.field(i);
    throw std::invalid_argument(type.full_name() + " is nothing that players hold");
}

const FieldDescriptor& KeyField(const FieldDescriptor& item) {
    // Items and keys are numbered almost alike.
    constexpr int kFirst[] = {0, 1, 4, 27, 3, 5, 6};
    const int number = item.number();
    // Item 2 has key 4, item 8 has key 7, and from 28 on the numbers agree. Items 6 and 7 both
    // lead to key 6, so a key does not always point back to a single item.
    const int key = number < 7 ? kFirst[number] : number <= 27 ? number - 1 : number;
    return *OrvexInventoryKeyProto::descriptor()->FindFieldByNumber(key);
}

const FieldDescriptor* IdField(const FieldDescriptor& item) {
    if (KeyField(item).type() == FieldDescriptor::TYPE_BOOL) return nullptr;
    const Descriptor& record = *item.message_type();
    const FieldDescriptor* uid = record.FindFieldByName("uid");
    return uid && &record != QuestStatusProto::descriptor() ? uid : record.field(0);
}

std::string ReadId(const Message& key, const FieldDescriptor& field) {
    const Reflection& fields = *key.GetReflection();
    switch (field.type()) {
        case FieldDescriptor::TYPE_STRING:
            return fields.GetString(key, &field);
        case FieldDescriptor::TYPE_ENUM:
            return std::to_string(fields.GetEnumValue(key, &field));
        case FieldDescriptor::TYPE_UINT64:
            return std::to_string(fields.GetUInt64(key, &field));
        // A bool key ends here: its empty text is also what IdOf gives the only record of a kind.
        default:
            return {};
    }
}

std::string IdOf(const Message& record, const FieldDescriptor* idField) {
    if (!idField) return {};
    // Several characters may have given the same quest.
    const auto* quest = dynamic_cast<const QuestStatusProto*>(&record);
    return quest ? quest->id() + quest->npc_id() : ReadId(record, *idField);
}

}  // namespace Orvex::HoldingKeys
