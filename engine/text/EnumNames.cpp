/*
 * Looks up names and numbers of protobuf enums in their descriptors, so that the header needs only
 * a forward declaration; unknown numbers give an empty name, unknown names nullopt.
 */
#include "engine/text/EnumNames.h"

#include <google/protobuf/descriptor.h>

namespace Engine::Detail {

std::string_view ProtoEnumName(const google::protobuf::EnumDescriptor* type, int value) {
    const auto* entry = type->FindValueByNumber(value);
    return entry ? std::string_view(entry->name()) : std::string_view();
}

std::optional<int64_t> ProtoEnumValue(const google::protobuf::EnumDescriptor* type, std::string_view name) {
    const auto* entry = type->FindValueByName(std::string(name));
    return entry ? std::optional<int64_t>(entry->number()) : std::nullopt;
}

}  // namespace Engine::Detail
