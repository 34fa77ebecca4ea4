#pragma once

#include <optional>
#include <span>

#include "rpc/Calls.h"
#include "runtime/messages/Message.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {

// A Method, a PlatformClientAction, a SocialAction or a ChatAction. Their numbers overlap.
struct ActionId {
    template <class Id>
    constexpr ActionId(Id id)
        : service(std::is_same_v<Id, SocialAction> ? 1
                  : std::is_same_v<Id, ChatAction> ? 2
                                                   : 0),
          value(static_cast<int32_t>(id)) {}
    bool operator==(const ActionId&) const = default;

    int32_t service, value;
};

struct ActionRow {
    ActionId id;
    // None for a payload that is no such request.
    std::optional<std::string> (*answer)(Player& player, std::string_view payload);
};
using Actions = std::span<const ActionRow>;

const ActionRow* FindAction(Actions actions, ActionId id);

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

// Rule by rule: the account can be put back, and afterwards outcome and rewards go into the reply.
void Begin(Player& player);
std::string Finish(Player& player, Message& reply, int outcome, std::initializer_list<int> alsoSuccess);

// What the game does when a client sends a call of rpc/Calls.h. The outcome is a result of the reply, or
// whether it went well. Rewards that the player was given go into the reply by themselves, and a refusal
// takes back what the rule had already taken or given.
//
//   On<Method::REVEAL_CARD>([](Player& player, const auto& request, auto& reply) {
//       if (!player.Find<CardItemProto>(request.card_uid())) return reply.NOT_FOUND;
//       player.Change<CardItemProto>(request.card_uid()).set_revealed(true);
//       return reply.SUCCESS;
//   }),
template <auto Id, class Rule>
constexpr ActionRow On(Rule) {
    return {Id, [](Player& player, std::string_view payload) -> std::optional<std::string> {
                RequestOf<Id> request;
                ReplyOf<Id> reply;
                if (!ParseMessage(payload, request)) return {};
                Begin(player);
                const int outcome = Rule{}(player, request, reply);
                return Finish(player, reply, outcome, CallOf<Id>::template kAlsoSuccess<ReplyOf<Id>>);
            }};
}

// Copies the fields that both messages name alike.
void CopyAlike(const Message& from, Message& to);

void Say(Player& speaker, const std::string& channel, const std::string& text);

// What everybody who has signed in may ask for, and what takes a player.
Actions AccountActions();
Actions CatalogActions();
Actions MapActions();
Actions PlayerActions();

// By area of the game.
Actions CardRules();
Actions SettlementRules();
Actions PeopleRules();
Actions SocialRules();
Actions SeasonRules();

}  // namespace Orvex::StandIns
