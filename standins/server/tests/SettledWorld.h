/*
 * Sets up a populated world for tests to derive from, with one player in it and a clock that
 * stands still until a test moves it. Ask turns a typed request into bytes, hands them to Answer
 * as the player and parses the bytes that come back, so a test covers the wire format too. The
 * members depend on their order of declaration: the world reads the clock, and the player is
 * entered in the world together with the client.
 */
#pragma once

#include <gmock/gmock.h>

#include "standins/server/Actions.h"
#include "standins/server/Neighbourhood.h"

namespace Orvex::StandIns {

// A newcomer of the red faction in a settled neighbourhood, and what they can ask of the server.
struct SettledWorld : testing::Test {
    struct Client : GameClient {
        std::vector<std::string> pushed;
        void Push(int32_t, std::string payload) override { pushed.push_back(payload); }
        void PushSettings(std::string) override {}
        void PushAuthEvent(NativeChannelAuthEvent) override {}
    };
    static constexpr ViewPoint kHome{8.5, 47.4, 500, 100};

    const std::string town = "oakbridge-0";
    // In milliseconds. The world asks for it through the lambda below, so adding to it lets time
    // pass.
    int64_t now = 1'800'000'000'000;
    GameWorld world{"content", "", [this] { return now; }};
    Client client;
    Player player{Newcomer("ada", Faction::RED)};

    SettledWorld() { Populate(world, kHome); }
    Player Newcomer(const std::string& id, Faction::FactionColor faction) {
        (*world.MutableState().mutable_accounts())[id].mutable_player()->set_player_id(id);
        // Newcomers share the one client, so its list of pushes doesn't tell them apart.
        world.Visitors[id] = {&client, kHome};
        Player player(world, id);
        player.StartAnew();
        player.Edit(&Account::mutable_player).set_faction(faction);
        return player;
    }

    template <auto Id>
    ReplyOf<Id> Ask(const RequestOf<Id>& request) {
        ReplyOf<Id> reply;
        EXPECT_TRUE(reply.ParseFromString(Answer(player, Id, MessageBytes(request)).value()));
        return reply;
    }
    template <auto Id, std::invocable<RequestOf<Id>&> Fill>
    ReplyOf<Id> Ask(Fill fill) {
        RequestOf<Id> request;
        fill(request);
        return Ask<Id>(request);
    }
    template <auto Id>
    ReplyOf<Id> Ask() {
        return Ask<Id>(RequestOf<Id>());
    }

    const Rpc::SettlementProto& Town() const {
        return world.Place(town)->object().static_object().settlement_info();
    }
    // The first of the town's plots or tiles that passes.
    template <class Entries>
    static auto First(const Entries& entries, const auto& fits) {
        return std::ranges::find_if(entries, [&](const auto& entry) { return fits(entry.value()); })->value();
    }
    const Resource::CurrencyProto& Balances() const { return player.Account.balances(); }
};

}  // namespace Orvex::StandIns
