#include "rpc/ApiResponse.h"

#include <google/protobuf/message.h>

namespace Orvex {

using google::protobuf::FieldDescriptor;

static const FieldDescriptor* ResultField(const Message* reply) {
    const auto* field = reply ? reply->GetDescriptor()->FindFieldByName("result") : nullptr;
    return field && field->cpp_type() == FieldDescriptor::CPPTYPE_ENUM && !field->is_repeated() ? field
                                                                                                : nullptr;
}

std::optional<int32_t> BasePlatformApiResponse::ResultCode() const {
    const auto* field = ResultField(Result());
    if (!field) return std::nullopt;
    return Result()->GetReflection()->GetEnumValue(*Result(), field);
}

std::string_view BasePlatformApiResponse::ResultName() const {
    const auto* field = ResultField(Result());
    const auto* value = field ? field->enum_type()->FindValueByNumber(*ResultCode()) : nullptr;
    return value ? std::string_view(value->name()) : std::string_view();
}

std::string BasePlatformApiResponse::GetErrorCode() const {
    const std::string method = "r" + std::to_string(_call->Method);
    if (TimedOut()) return method + "e-1";
    if (!Result()) return method + "s" + std::to_string(int(Status()));
    const auto code = ResultCode();
    return method + "e" + (code ? std::to_string(*code) : "_");
}

}  // namespace Orvex
