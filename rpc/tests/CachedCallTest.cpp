/*
 * Lets a server refuse, answer, refuse and answer again, and checks when a cached call asks it
 * anew and what it holds meanwhile.
 */
#include "protocol/quests/NpcRpc.pb.h"
#include "rpc/CachedCall.h"
#include "rpc/calls/Game.h"
#include "rpc/tests/ScriptedServer.h"

namespace Orvex {
namespace {

struct Lists : BasePlatformApi {
    CachedCall<Method::GET_ALL_NPCS> AllNpcs;
    auto GetAllNpcs(bool refresh = false) { return AllNpcs.Get(*this, refresh); }
};

TEST(CachedCall, KeepsTheLastGoodAnswer) {
    ScriptedServer server;
    auto lists = server.scope.Make<Lists>();
    std::vector<int> answers{0, 1, 0, 2};  // characters, or none for a refusal
    size_t calls = 0;
    server.On<Method::GET_ALL_NPCS>([&](const auto&, auto& reply) {
        const int count = answers.at(calls++);
        reply.set_result(count ? reply.SUCCESS : reply.FORBIDDEN);
        for (int i = 0; i < count; ++i) reply.add_npcs();
    });
    EXPECT_FALSE(server.Finish(lists->GetAllNpcs()).Success());
    EXPECT_EQ(lists->AllNpcs->npcs_size(), 0);

    // This call is still under way when the next one is made, so both share one request; the third
    // finds the answer in the cache.
    lists->GetAllNpcs();
    int seen = 0;
    server.Finish(lists->GetAllNpcs().Then([&] { seen = lists->AllNpcs->npcs_size(); }));
    EXPECT_EQ(seen, 1) << "there for whoever hears of the answer";
    server.Finish(lists->GetAllNpcs());
    EXPECT_EQ(calls, 2u) << "one for the failure, one for all the others";

    // A forced refresh that is refused leaves the one character in place, yet the next plain call
    // asks again and gets two.
    EXPECT_FALSE(server.Finish(lists->GetAllNpcs(true)).Success());
    EXPECT_EQ(lists->AllNpcs->npcs_size(), 1);
    server.Finish(lists->GetAllNpcs());
    EXPECT_EQ(lists->AllNpcs->npcs_size(), 2);
}

}  // namespace
}  // namespace Orvex
