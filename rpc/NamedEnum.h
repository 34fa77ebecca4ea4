#pragma once

#include <string>

// An enumeration whose names are data: LIST(X) writes X(NAME, number) for each value. Name(value) gives the
// name, or the number in decimal for a value that has none.
#define ORVEX_NAMED_ENUM(Enum, LIST)                    \
    enum class Enum : int { LIST(ORVEX_ENUMERATOR_) };  \
    inline std::string Name(Enum value) {               \
        using enum Enum;                                \
        switch (value) { LIST(ORVEX_ENUMERATOR_NAME_) } \
        return std::to_string(int(value));              \
    }
#define ORVEX_ENUMERATOR_(name, number) name = number,
#define ORVEX_ENUMERATOR_NAME_(name, number) \
    case name:                               \
        return #name;
