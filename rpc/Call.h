#pragma once

#include <array>
#include <initializer_list>

#include "engine/text/EnumNames.h"

// What a service can be asked stands in a file of its own in rpc/calls/, a row for each thing: its number and
// name, and for what the client asks also its messages and what counts as success besides SUCCESS. A reply
// with a Success flag succeeds by that, one without results by having come.
namespace Orvex {

template <auto Id>
struct CallOf;

constexpr int kAnyResult = -1;

template <auto Id>
using RequestOf = typename CallOf<Id>::Request;
template <auto Id>
using ReplyOf = typename CallOf<Id>::Reply;

}  // namespace Orvex

// The enumeration of a list, and CallsOf(Service()) with all that the client asks of it.
#define CALL_NAMES(Service, List)                                                                     \
    enum class Service : int32_t { List(CALL_NUMBER, CALL_NUMBER, CALL_NUMBER) };                     \
    inline std::span<const ::Engine::EnumEntry> EnumEntries(Service) {                                \
        static constexpr ::Engine::EnumEntry kEntries[] = {List(CALL_ENTRY, CALL_ENTRY, CALL_ENTRY)}; \
        return kEntries;                                                                              \
    }                                                                                                 \
    constexpr auto CallsOf(Service) {                                                                 \
        using enum Service;                                                                           \
        return std::array{List(CALL_NOTHING, CALL_NAME, CALL_NAME)};                                  \
    }
#define CALL_NUMBER(number, name, ...) name = number,
#define CALL_ENTRY(number, name, ...) ::Engine::EnumEntry(number, #name),
#define CALL_NAME(number, name, ...) name,
#define CALL_NOTHING(...)

// The messages of a row, each with its package.
#define CALL_MESSAGES(Id, RequestPackage, RequestName, ReplyPackage, ReplyName, ...) \
    namespace RequestPackage {                                                       \
    class RequestName;                                                               \
    }                                                                                \
    namespace ReplyPackage {                                                         \
    class ReplyName;                                                                 \
    }                                                                                \
    template <>                                                                      \
    struct Orvex::CallOf<Orvex::Id> {                                                \
        using Request = RequestPackage::RequestName;                                 \
        using Reply = ReplyPackage::ReplyName;                                       \
        template <class R>                                                           \
        static constexpr std::initializer_list<int> kAlsoSuccess{__VA_ARGS__};       \
    };
