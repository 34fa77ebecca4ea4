/*
 * Reads what a call came to out of its reply without knowing the reply's type. ResultField looks
 * up the "result" enum by protobuf reflection, and the number, its name, the error code and the
 * test made by Expected all go through it.
 */
#include "rpc/ApiResponse.h"

#include <google/protobuf/message.h>

namespace Orvex {

using google::protobuf::FieldDescriptor;

static const FieldDescriptor* ResultField(const Message* reply) {
    const auto* field = reply ? reply->GetDescriptor()->FindFieldByName("result") : nullptr;
    // GetEnumValue may only be asked for a single enum field, so a "result" of another kind counts
    // as none.
    return field && field->cpp_type() == FieldDescriptor::CPPTYPE_ENUM && !field->is_repeated() ? field
                                                                                                : nullptr;
}

static std::optional<int32_t> ResultOf(const Message* reply) {
    const auto* field = ResultField(reply);
    if (!field) return std::nullopt;
    return reply->GetReflection()->GetEnumValue(*reply, field);
}

std::optional<int32_t> BasePlatformApiResponse::ResultCode() const { return ResultOf(Result()); }

std::string_view BasePlatformApiResponse::ResultName() const {
    const auto* field = ResultField(Result());
    const auto* value = field ? field->enum_type()->FindValueByNumber(*ResultCode()) : nullptr;
    return value ? std::string_view(value->name()) : std::string_view();
}

std::string BasePlatformApiResponse::GetErrorCode() const {
    const std::string method = "r" + std::to_string(_call->Method);
    // Asked first, since a call without an answer has no Result either. Method 63 gives "r63e-1"
    // here, "r63s" and the status number for an answer that could not be read, and "r63e_" for a
    // reply without a result field.
    if (TimedOut()) return method + "e-1";
    if (!Result()) return method + "s" + std::to_string(int(Status()));
    const auto code = ResultCode();
    return method + "e" + (code ? std::to_string(*code) : "_");
}

std::string BasePlatformApiResponse::Logs() const {
    std::string logs;
    if (LoggingLevel >= BaseApiLoggingLevel::Minimal) logs += _call->ErrorLogs;
    if (LoggingLevel >= BaseApiLoggingLevel::Moderate) logs += _call->EventLogs;
    if (LoggingLevel >= BaseApiLoggingLevel::Verbose) logs += _call->GeneralLogs;
    return logs;
}

ReplyTest Expected(int32_t result) {
    return {[](const Message& reply, int32_t number) { return ResultOf(&reply) == number; }, result};
}

}  // namespace Orvex
