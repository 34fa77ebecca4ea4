#pragma once

#include <initializer_list>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/text/Culture.h"
#include "engine/text/DateTime.h"
#include "engine/text/EnumNames.h"

namespace Engine {

// A pattern that cannot be read or asks for more arguments than there are.
struct FormatError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// One value to be written: numbers, texts, bool, named enums, time spans, DateTime, and every type with a
// ToText(value) beside it. Holds no copy of texts.
class FormatArg {
public:
    template <class T>
    FormatArg(const T& value) {
        if constexpr (std::is_same_v<T, bool>) {
            SetText(value ? "True" : "False");
        } else if constexpr (std::is_same_v<T, char>) {
            SetText({&value, 1});
        } else if constexpr (std::is_integral_v<T>) {
            SetInteger(value);
        } else if constexpr (std::is_enum_v<T>) {
            SetInteger(std::underlying_type_t<T>(value));
            if constexpr (requires { ToText(value); })
                SetCustom(value);
            else if constexpr (NamedEnum<T>)
                _text = EnumName(value);
        } else if constexpr (std::is_floating_point_v<T>) {
            _kind = std::is_same_v<T, float> ? Kind::Float : Kind::Double;
            _number = double(value);
        } else if constexpr (std::is_same_v<T, DateTime>) {
            _kind = Kind::Date;
            _date = value;
        } else if constexpr (std::is_convertible_v<const T&, const char*>) {
            const char* text = value;
            SetText(text ? std::string_view(text) : std::string_view());
        } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
            SetText(value);
        } else if constexpr (requires { std::chrono::duration_cast<Ticks>(value); }) {
            _kind = Kind::Span;
            _integer = std::chrono::duration_cast<Ticks>(value).count();
        } else {
            SetCustom(value);
        }
    }

    // Appends the value; an empty format gives its plain text.
    void AppendTo(std::string& out, std::string_view format, const Culture& culture) const;

private:
    enum class Kind : uint8_t { Signed, Unsigned, Float, Double, Text, Span, Date, Custom };

    void SetText(std::string_view text) {
        _kind = Kind::Text;
        _text = text;
    }
    template <class T>
    void SetInteger(T value) {
        _kind = std::is_signed_v<T> ? Kind::Signed : Kind::Unsigned;
        _bytes = sizeof(T);
        _integer = int64_t(value);
    }
    template <class T>
    void SetCustom(const T& value) {
        _kind = Kind::Custom;
        _object = &value;
        _append = [](std::string& out, const void* object) { out += ToText(*static_cast<const T*>(object)); };
    }

    Kind _kind;
    uint8_t _bytes = 0;
    std::string_view _text;
    union {
        int64_t _integer = 0;
        double _number;
        DateTime _date;
        const void* _object;
    };
    void (*_append)(std::string&, const void*) = nullptr;
};

// Appends the pattern with "{index[,width][:format]}" replaced; "{{" and "}}" stand for single braces.
// Throws FormatError, and then leaves `out` as it was.
void AppendFormat(std::string& out, const Culture& culture, std::string_view pattern,
                  std::span<const FormatArg> args);

template <class... Args>
std::string Format(const Culture& culture, std::string_view pattern, const Args&... args) {
    std::string out;
    AppendFormat(out, culture, pattern, std::initializer_list<FormatArg>{FormatArg(args)...});
    return out;
}

// For the player: under the current culture.
template <class... Args>
std::string Format(std::string_view pattern, const Args&... args) {
    return Format(Culture::Current(), pattern, args...);
}

// For patterns that come from outside (translations, settings): a faulty one is logged and returned as it is.
std::string FormatForeign(const Culture& culture, std::string_view pattern, std::span<const FormatArg> args);

template <class... Args>
std::string FormatForeign(std::string_view pattern, const Args&... args) {
    return FormatForeign(Culture::Current(), pattern, std::initializer_list<FormatArg>{FormatArg(args)...});
}

// One value alone: FormatValue(1234.5, "N1").
template <class T>
std::string FormatValue(const T& value, std::string_view format = {},
                        const Culture& culture = Culture::Current()) {
    std::string out;
    FormatArg(value).AppendTo(out, format, culture);
    return out;
}

}  // namespace Engine
