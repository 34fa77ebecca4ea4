/*
 * Answers requests on the device from a table of handlers, keyed by method. The constructor fills
 * the table with a basic player, one card, a season and an empty inventory and wallet; derived
 * classes can prepare more. Answer looks up the method, runs its handler on the payload and passes
 * the bytes to the request's callback. The player is the state that handlers share, so a new
 * nickname shows up in later player replies.
 */
#include "tutorial/offline/PreparedAnswers.h"

#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "protocol/platform/Wallet.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/SeasonRpc.pb.h"
#include "rpc/calls/Game.h"
#include "rpc/calls/Platform.h"

namespace Orvex {

using Corvane::Platform::Mimeo::RpcManager;
using Corvane::Platform::Mimeo::RpcStatus;

// About 3,170 years.
static constexpr int64_t kNever = 1e11;  // seconds

PreparedAnswers::PreparedAnswers() : _player(std::make_unique<Core::ClientPlayerProto>()) {
    _player->set_player_id("introTutorial");
    _player->set_nickname("(Unset)");
    _player->set_faction(Faction::RED);
    Prepare<Method::GET_OR_CREATE_PLAYER>([this](const auto&) {
        ReplyOf<Method::GET_OR_CREATE_PLAYER> reply;
        reply.set_success(true);
        *reply.mutable_player() = *_player;
        return reply;
    });
    // Writes to the shared player and not just to the reply, so that fetching the player
    // afterwards gives the new name.
    Prepare<Method::SET_PLAYER_NICKNAME>([this](const auto& request) {
        _player->set_nickname(request.nickname());
        ReplyOf<Method::SET_PLAYER_NICKNAME> reply;
        reply.set_result(reply.SUCCESS);
        return reply;
    });
    Prepare<Method::GET_ALL_CARDS>([](const auto&) {
        ReplyOf<Method::GET_ALL_CARDS> reply;
        reply.set_result(reply.SUCCESS);
        Card::CardProto& card = *reply.add_cards();
        card.set_id("OreDiceToss");
        card.set_title("Ore Dice Toss");
        card.set_type(Card::MINIGAME_CARD);
        card.set_minigame_type(Card::ORE_0);
        return reply;
    });
    Prepare<Method::GET_CURRENT_SEASON>([](const auto&) {
        ReplyOf<Method::GET_CURRENT_SEASON> reply;
        reply.set_result(reply.SUCCESS);
        reply.mutable_current_season()->set_id("TutorialSeason");
        reply.mutable_current_season()->set_end_time(kNever);
        return reply;
    });
    Prepare<PlatformClientAction::GET_INVENTORY>([](const auto&) {
        ReplyOf<PlatformClientAction::GET_INVENTORY> reply;
        // An empty inventory is still a success; without this flag it would read as a failed
        // request.
        reply.set_success(true);
        return reply;
    });
    Prepare<PlatformClientAction::GET_WALLET>([](const auto&) {
        ReplyOf<PlatformClientAction::GET_WALLET> reply;
        reply.set_success(true);
        return reply;
    });
}
// Defined here, where ClientPlayerProto is a complete type, as the unique_ptr needs that to delete
// it.
PreparedAnswers::~PreparedAnswers() = default;

// The callback runs before this returns, so callers get their reply within the call itself. A
// method without a handler is refused with AccessDenied and an empty body, not left waiting.
void PreparedAnswers::Answer(const Corvane::Platform::Mimeo::ActionRequest& action) {
    const auto known = _answers.find(action.Method);
    if (known == _answers.end())
        return action.OnResponse({RpcManager::InvalidRpcId, RpcStatus::AccessDenied, ""});
    const std::string reply = known->second(*action.Payload);
    action.OnResponse({RpcManager::InvalidRpcId, RpcStatus::Success, reply});
}

}  // namespace Orvex
