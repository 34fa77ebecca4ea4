#pragma once

#include <optional>
#include <span>

#include "rpc/calls/Game.h"
#include "runtime/messages/Message.h"
#include "standins/server/Player.h"

namespace Corvane::Social::Protos {
enum class SocialAction : int32_t;
}
namespace Corvane::Chat::Protos {
enum class ChatAction : int32_t;
}

namespace Orvex::StandIns {

// A Method, a PlatformClientAction, a SocialAction or a ChatAction. Their numbers overlap.
struct ActionId {
    template <class Id>
    constexpr ActionId(Id id) : value(static_cast<int32_t>(id)) {
        constexpr int32_t kChatProxy = 1000;  // is asked of the game server itself
        if (std::is_same_v<Id, Corvane::Social::Protos::SocialAction>) service = 1;
        if (std::is_same_v<Id, Corvane::Chat::Protos::ChatAction> && value != kChatProxy) service = 2;
    }
    bool operator==(const ActionId&) const = default;

    int32_t service = 0, value;
};

// Who may ask: everybody who has signed in, or only those who have a player.
enum Who { Players, Anybody };

struct ActionRow {
    ActionId id;
    // None for a payload that is no such request.
    std::optional<std::string> (*answer)(Player& player, std::string_view payload);
    Who who = Players;
};
using Actions = std::span<const ActionRow>;

const ActionRow* FindAction(ActionId id);
// None, with a line in the log, for what the server doesn't know, can't read or doesn't allow.
std::optional<std::string> Answer(Player& player, ActionId id, std::string_view payload);

// Ends an action: outcome and rewards go into the reply, a refusal puts everything back as it was.
std::string Finish(Player& player, Message& reply, int outcome, std::initializer_list<int> alsoSuccess);

// What the game does when a client sends a call of rpc/calls/. The outcome is a result of the reply, or
// whether it went well. Rewards that the player was given go into the reply by themselves, and a refusal
// takes back what the rule had already taken or given.
//
//   On<Method::REVEAL_CARD>([](Player& player, const auto& request, auto& reply) {
//       if (!player.Find<CardItemProto>(request.card_uid())) return reply.NOT_FOUND;
//       player.Change<CardItemProto>(request.card_uid()).set_revealed(true);
//       return reply.SUCCESS;
//   }),
template <auto Id, Who who = Players, class Rule>
constexpr ActionRow On(Rule) {
    return {Id,
            [](Player& player, std::string_view payload) -> std::optional<std::string> {
                RequestOf<Id> request;
                ReplyOf<Id> reply;
                if (!ParseMessage(payload, request)) return {};
                player.World.Keep();
                const int outcome = Rule{}(player, request, reply);
                return Finish(player, reply, outcome, CallOf<Id>::template kAlsoSuccess<ReplyOf<Id>>);
            },
            who};
}
// The same for what scores in a season: refused while none is running.
template <auto Id, class Rule>
constexpr ActionRow InSeason(Rule) {
    return On<Id>([](Player& player, const auto& request, auto& reply) -> int {
        if (!player.World.IsSeasonRunning()) return reply.NO_SEASON_FOUND;
        return Rule{}(player, request, reply);
    });
}

void Say(Player& speaker, const std::string& channel, const std::string& text);

}  // namespace Orvex::StandIns
