#include "services/inventory/Holdings.h"

#include "engine/core/Log.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/platform/Inventory.pb.h"

namespace Orvex {

namespace {

using namespace google::protobuf;
using namespace Inventory;

// The key that names an item of this kind: the two lists are numbered almost alike.
int KeyNumber(int item) {
    return item < 5 ? std::array{0, 1, 4, 27, 3}[item] : item < 7 || item > 27 ? item : item - 1;
}

std::string Text(const Message& message, const FieldDescriptor& field) {
    const Reflection& fields = *message.GetReflection();
    switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_STRING:
            return fields.GetString(message, &field);
        case FieldDescriptor::CPPTYPE_ENUM:
            return std::to_string(fields.GetEnumValue(message, &field));
        case FieldDescriptor::CPPTYPE_UINT64:
            return std::to_string(fields.GetUInt64(message, &field));
        default:
            return {};  // players hold only one of its kind
    }
}

// Where a record keeps its id: "uid", or else its first field.
std::string IdOf(const Message& record, int kind) {
    const auto* key = OrvexInventoryKeyProto::descriptor()->FindFieldByNumber(KeyNumber(kind));
    if (key->type() == FieldDescriptor::TYPE_BOOL) return {};
    if (const auto* quest = dynamic_cast<const QuestStatusProto*>(&record))
        return quest->id() + quest->npc_id();
    const FieldDescriptor* uid = record.GetDescriptor()->FindFieldByName("uid");
    return Text(record, uid ? *uid : *record.GetDescriptor()->field(0));
}

}  // namespace

int Holdings::KindOf(const Descriptor& type) {
    const Descriptor& items = *OrvexInventoryItemProto::descriptor();
    for (int i = 0; i < items.field_count(); ++i)
        if (items.field(i)->message_type() == &type) return items.field(i)->number();
    throw std::invalid_argument(type.full_name() + " is nothing that players hold");
}

const Message* Holdings::Find(int kind, const std::string& id) const {
    const auto found = std::ranges::find(_kinds[kind], id, &Record::id);
    return found == _kinds[kind].end() ? nullptr : found->message.get();
}

void Holdings::Put(const OrvexInventoryItemProto& item) {
    const int kind = item.type_case();
    if (!kind) return;
    const Message& record =
        item.GetReflection()->GetMessage(item, item.GetDescriptor()->FindFieldByNumber(kind));
    const std::string id = IdOf(record, kind);
    std::erase_if(_kinds[kind], [&](const Record& held) { return held.id == id; });
    _kinds[kind].push_back({id, CloneMessage(record)});
}

void Holdings::Remove(const OrvexInventoryKeyProto& key) {
    if (!key.type_case()) return;
    const std::string id = Text(key, *key.GetDescriptor()->FindFieldByNumber(key.type_case()));
    for (size_t kind = 1; kind <= 42; ++kind)  // a building's key names its meter and its clock
        if (KeyNumber(int(kind)) == key.type_case())
            std::erase_if(_kinds[kind], [&](const Record& held) { return held.id == id; });
}

void Holdings::Apply(const Corvane::Platform::Inventory::InventoryDeltaProto& delta) {
    if (!delta.original_timestamp()) *this = {};
    for (const auto& change : delta.inventory_item()) {
        const auto item = ParseMessage<OrvexInventoryItemProto>(change.item());
        const auto key = ParseMessage<OrvexInventoryKeyProto>(change.deleted_item_key());
        if (!item || !key) Log::Error("An entry of the inventory cannot be read");
        if (item && change.has_item()) Put(*item);
        if (key && change.has_deleted_item_key()) Remove(*key);
    }
}

}  // namespace Orvex
