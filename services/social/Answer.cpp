/*
 * Reads the outcome of a reply through protobuf reflection, so that one function serves message
 * types which share no base but Message.
 */
#include "services/social/Answer.h"

#include <google/protobuf/message.h>

namespace Orvex {

std::string RefusalOf(const google::protobuf::Message& reply) {
    constexpr int kSuccess = 1;
    const auto& type = *reply.GetDescriptor();
    const auto* field = type.FindFieldByName("result");
    if (!field) field = type.FindFieldByName("status");
    if (!field || !field->enum_type()) return "";
    const int result = reply.GetReflection()->GetEnumValue(reply, field);
    if (result == kSuccess) return "";
    const auto* name = field->enum_type()->FindValueByNumber(result);
    // A number that this build's enum doesn't know still counts as a refusal and is given in
    // digits.
    return name ? std::string(name->name()) : std::to_string(result);
}

}  // namespace Orvex
