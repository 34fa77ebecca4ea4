#pragma once

#include <optional>
#include <span>

#include "runtime/messages/Message.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {

// A Method, a PlatformClientAction or a SocialAction.
struct ActionId {
    template <class Id>
    constexpr ActionId(Id id) : value(static_cast<int32_t>(id)) {}
    int32_t value;
};

struct ActionRow {
    ActionId id;
    // None for a payload that is no such request.
    std::optional<std::string> (*answer)(Player& player, std::string_view payload);
};
using Actions = std::span<const ActionRow>;

const ActionRow* FindAction(Actions actions, int32_t id);

namespace Internal {

template <class Outcome, class Request, class Reply>
std::optional<std::string> Run(Outcome (*rule)(Player&, const Request&, Reply&), Player& player,
                               std::string_view payload) {
    Request request;
    Reply reply;
    if (!ParseMessage(payload, request)) return {};
    if constexpr (std::is_void_v<Outcome>)
        rule(player, request, reply);
    else if constexpr (requires { reply.set_result(Outcome()); })
        reply.set_result(rule(player, request, reply));
    else if constexpr (requires { reply.set_status(Outcome()); })
        reply.set_status(rule(player, request, reply));
    else
        reply.set_success(rule(player, request, reply));
    return MessageBytes(reply);
}

}  // namespace Internal

// Rules are functions `Outcome Rule(Player&, const Request&, Reply&)`; the outcome becomes the reply's
// result, status or success. A row of a table: `{Method::JOIN_TEAM, Answer<JoinTeam>}`.
template <auto Rule>
std::optional<std::string> Answer(Player& player, std::string_view payload) {
    return Internal::Run(Rule, player, payload);
}

// What everybody who has signed in may ask for, and what takes a player.
Actions AccountActions();
Actions CatalogActions();
Actions MapActions();
Actions PlayerActions();

}  // namespace Orvex::StandIns
