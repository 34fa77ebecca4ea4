#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace Corvane {

// An id of 16 bytes, kept in the order in which it travels: the first three groups of its text stand there
// turned round. Ids are ordered by these bytes.
struct Guid {
    std::array<uint8_t, 16> bytes{};

    static Guid New();
    static Guid HashOf(std::string_view bytes);  // the same id for the same bytes, on every device
    static constexpr std::optional<Guid> Parse(std::string_view text);
    static std::optional<Guid> From(std::string_view bytes);  // none unless there are 16

    bool IsZero() const { return *this == Guid{}; }
    std::string_view Bytes() const { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }
    std::string ToString() const;  // 36 small hexadecimal digits and hyphens
    uint32_t Hash() const;         // travels too, as a short tag

    auto operator<=>(const Guid&) const = default;

private:
    static constexpr uint8_t kPlaces[16] = {3, 2, 1, 0, 5, 4, 7, 6, 8, 9, 10, 11, 12, 13, 14, 15};
    static constexpr int Digit(char c);
};

// One id for each pair of ids.
constexpr Guid Combine(Guid guid, const Guid& other) {
    for (size_t i = 0; i < guid.bytes.size(); ++i) guid.bytes[i] ^= other.bytes[i];
    return guid;
}

constexpr int Guid::Digit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    return c >= 'A' && c <= 'F' ? c - 'A' + 10 : -1;
}

constexpr std::optional<Guid> Guid::Parse(std::string_view text) {
    if (text.size() != 36) return {};
    Guid guid;
    size_t at = 0;
    for (const uint8_t place : kPlaces) {
        if (at == 8 || at == 13 || at == 18 || at == 23)
            if (text[at++] != '-') return {};
        const int high = Digit(text[at]), low = Digit(text[at + 1]);
        if (high < 0 || low < 0) return {};
        guid.bytes[place] = static_cast<uint8_t>(high << 4 | low);
        at += 2;
    }
    return guid;
}

inline namespace Literals {
consteval Guid operator""_guid(const char* text, size_t size) { return Guid::Parse({text, size}).value(); }
}  // namespace Literals

}  // namespace Corvane

template <>
struct std::hash<Corvane::Guid> {
    size_t operator()(const Corvane::Guid& guid) const noexcept {
        return std::hash<std::string_view>()(guid.Bytes());
    }
};
