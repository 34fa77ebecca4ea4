#pragma once

#include <charconv>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

namespace google::protobuf {
class EnumDescriptor;
template <typename T>
struct is_proto_enum;
template <typename E>
const EnumDescriptor* GetEnumDescriptor();
}  // namespace google::protobuf

namespace Engine {

struct EnumEntry {
    // Takes the member as it was declared, "Name" or "Name = value".
    constexpr EnumEntry(int64_t value, std::string_view declared)
        : Value(value), Name(declared.substr(0, declared.find_first_of(" ="))) {}
    int64_t Value;
    std::string_view Name;
};

namespace Detail {

struct EnumValue {
    template <class E>
    constexpr explicit EnumValue(E value) : Value(int64_t(value)) {}
    constexpr const EnumValue& operator=(int64_t) const { return *this; }
    constexpr operator int64_t() const { return Value; }
    int64_t Value;
};

template <class E>
concept ProtoEnum = std::is_enum_v<E> && requires {
    requires google::protobuf::is_proto_enum<E>::value;
};

std::string_view ProtoEnumName(const google::protobuf::EnumDescriptor* type, int value);
std::optional<int64_t> ProtoEnumValue(const google::protobuf::EnumDescriptor* type, std::string_view name);

}  // namespace Detail

// Enums whose names are known: those declared with NAMED_ENUM or ENUM_NAMES, and those of messages.
template <class E>
concept NamedEnum = Detail::ProtoEnum<E> || requires(E value) {
    EnumEntries(value);
};

// Empty when no member has the value.
template <NamedEnum E>
std::string_view EnumName(E value) {
    if constexpr (Detail::ProtoEnum<E>) {
        return Detail::ProtoEnumName(google::protobuf::GetEnumDescriptor<E>(), int(value));
    } else {
        for (const EnumEntry& entry : EnumEntries(value))
            if (entry.Value == int64_t(value)) return entry.Name;
        return {};
    }
}

// The name, or the decimal number when no member has the value.
template <NamedEnum E>
std::string EnumText(E value) {
    const std::string_view name = EnumName(value);
    return name.empty() ? std::to_string(std::underlying_type_t<E>(value)) : std::string(name);
}

// From a name, exactly as declared, or from a decimal number.
template <NamedEnum E>
std::optional<E> ParseEnum(std::string_view text) {
    if constexpr (Detail::ProtoEnum<E>) {
        if (auto value = Detail::ProtoEnumValue(google::protobuf::GetEnumDescriptor<E>(), text))
            return E(*value);
    } else {
        for (const EnumEntry& entry : EnumEntries(E{}))
            if (entry.Name == text) return E(entry.Value);
    }
    std::underlying_type_t<E> number{};
    const char* end = text.data() + text.size();
    if (auto [rest, error] = std::from_chars(text.data(), end, number); error == std::errc() && rest == end)
        return E(number);
    return std::nullopt;
}

}  // namespace Engine

#define ENUM_NAMES_AGAIN() ENUM_NAMES_EACH
#define ENUM_NAMES_EACH(Type, member, ...)                                   \
    ::Engine::EnumEntry((::Engine::Detail::EnumValue)Type::member, #member), \
        __VA_OPT__(ENUM_NAMES_AGAIN ENUM_NAMES_PARENS(Type, __VA_ARGS__))
#define ENUM_NAMES_PARENS ()
#define ENUM_NAMES_SCAN4(...) __VA_ARGS__
#define ENUM_NAMES_SCAN3(...) \
    ENUM_NAMES_SCAN4(ENUM_NAMES_SCAN4(ENUM_NAMES_SCAN4(ENUM_NAMES_SCAN4(__VA_ARGS__))))
#define ENUM_NAMES_SCAN2(...) \
    ENUM_NAMES_SCAN3(ENUM_NAMES_SCAN3(ENUM_NAMES_SCAN3(ENUM_NAMES_SCAN3(__VA_ARGS__))))
#define ENUM_NAMES_SCAN1(...) \
    ENUM_NAMES_SCAN2(ENUM_NAMES_SCAN2(ENUM_NAMES_SCAN2(ENUM_NAMES_SCAN2(__VA_ARGS__))))
#define ENUM_NAMES_SCAN(...) \
    ENUM_NAMES_SCAN1(ENUM_NAMES_SCAN1(ENUM_NAMES_SCAN1(ENUM_NAMES_SCAN1(__VA_ARGS__))))

// Names for an enum that stands elsewhere, such as one nested in a class:
// ENUM_NAMES(Player::State, Idle, Busy = 4)
#define ENUM_NAMES(Type, ...)                                       \
    inline std::span<const ::Engine::EnumEntry> EnumEntries(Type) { \
        static constexpr ::Engine::EnumEntry kEntries[] = {         \
            ENUM_NAMES_SCAN(ENUM_NAMES_EACH(Type, __VA_ARGS__))};   \
        return kEntries;                                            \
    }

// An enum class that knows its names: NAMED_ENUM(LogLevel, int32_t, Off, Fatal, Error = 5)
#define NAMED_ENUM(Type, Underlying, ...)         \
    enum class Type : Underlying { __VA_ARGS__ }; \
    ENUM_NAMES(Type, __VA_ARGS__)
