#include "standins/server/Actions.h"

#include "protocol/server/World.pb.h"

namespace Orvex::StandIns {

using google::protobuf::FieldDescriptor;

const ActionRow* FindAction(Actions actions, ActionId id) {
    const auto row = std::ranges::find(actions, id, &ActionRow::id);
    return row == actions.end() ? nullptr : &*row;
}

void Begin(Player& player) { player.World.Edit(player.Account); }

std::string Finish(Player& player, Message& reply, int outcome, std::initializer_list<int> alsoSuccess) {
    const auto& fields = *reply.GetReflection();
    const auto& type = *reply.GetDescriptor();
    const bool refused = outcome != 1 && std::ranges::find(alsoSuccess, outcome) == alsoSuccess.end() &&
                         std::ranges::find(alsoSuccess, kAnyResult) == alsoSuccess.end();
    player.World.EndAction(refused);
    for (const char* name : {"result", "status", "moderation_status", "success"}) {
        const FieldDescriptor* field = type.FindFieldByName(name);
        if (!field) continue;
        if (field->type() == FieldDescriptor::TYPE_BOOL) {
            fields.SetBool(&reply, field, !refused);
        } else {
            const auto* forbidden = field->enum_type()->FindValueByName("FORBIDDEN");
            fields.SetEnumValue(&reply, field, outcome ? outcome : forbidden ? forbidden->number() : 2);
        }
        break;
    }
    const FieldDescriptor* rewards = type.FindFieldByName("rewards");
    if (rewards && !refused && player.Rewards->ByteSizeLong())
        fields.MutableMessage(&reply, rewards)->CopyFrom(*player.Rewards);
    player.Rewards->Clear();
    return MessageBytes(reply);
}

void CopyAlike(const Message& from, Message& to) {
    std::vector<const FieldDescriptor*> set;
    from.GetReflection()->ListFields(from, &set);
    for (const FieldDescriptor* source : set) {
        const FieldDescriptor* target = to.GetDescriptor()->FindFieldByName(source->name());
        if (!target || target->cpp_type() != source->cpp_type() || target->is_repeated() ||
            source->is_repeated())
            continue;
        const auto &in = *from.GetReflection(), &out = *to.GetReflection();
        switch (source->cpp_type()) {
            case FieldDescriptor::CPPTYPE_STRING:
                out.SetString(&to, target, in.GetString(from, source));
                break;
            case FieldDescriptor::CPPTYPE_INT32:
                out.SetInt32(&to, target, in.GetInt32(from, source));
                break;
            case FieldDescriptor::CPPTYPE_INT64:
                out.SetInt64(&to, target, in.GetInt64(from, source));
                break;
            default:
                break;
        }
    }
}

}  // namespace Orvex::StandIns
