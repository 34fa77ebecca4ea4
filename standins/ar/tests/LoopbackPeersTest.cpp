/*
 * Runs two LoopbackPeers on one port and checks that their devices meet, that a huge and a tiny
 * message arrive in order, and that one goes on after the other has ended. Program writes what its
 * line reports into one string, a character per event, so that an expectation compares the whole
 * history at once. Hears waits for that history, because the events come in on their own time.
 */
#include "standins/ar/LoopbackPeers.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/core/tests/Eventually.h"

using namespace Orvex::StandIns;
using namespace Sightframe;

namespace {

// A program of its own, with one device.
struct Program {
    explicit Program(uint16_t port, const char* name) : peers(port) {
        ServerConfiguration configuration;
        configuration.ClientMetadata = ToBytes(name);
        line = peers.Open(configuration, [this](const PeerCall& call) {
            const std::lock_guard hold(lock);
            // Indexed by the kind's distance from Connected, which itself gives 'c'; the
            // characters have to follow the order of PeerCall's kinds.
            heard += "c!*+-="[call.kind - PeerCall::Connected];
            if (call.kind == PeerCall::Received) heard += ToText(call.data);
        });
    }
    void Join() { (*line)({.kind = PeerCall::Join, .name = ToBytes("yard")}); }
    bool Hears(const std::string& what) {
        return Orvex::Eventually([] {},
                                 [&] {
                                     const std::lock_guard hold(lock);
                                     return heard == what;
                                 });
    }
    // Members go in reverse order: the line and the peers end before the string and the lock that
    // their callback uses.
    std::mutex lock;
    std::string heard;
    LoopbackPeers peers;
    std::shared_ptr<PeerService::Line> line;
};

}  // namespace

TEST(LoopbackPeersTest, ProgramsMeetAndSurviveEachOther) {
    // From 20000 to 39999, so that test runs side by side rarely share a port: process 45123 takes
    // 25123.
    const auto port = static_cast<uint16_t>(20'000 + getpid() % 20'000);
    auto ann = std::make_unique<Program>(port, "Ann");
    Program ben(port, "Ben");
    ann->Join();
    EXPECT_TRUE(ann->Hears("c")) << ann->heard;
    ben.Join();
    EXPECT_TRUE(ben.Hears("c+") && ann->Hears("c+")) << ben.heard;
    (*ann->line)({.kind = PeerCall::Send, .data = Bytes(3'000'000, 'x')});
    (*ann->line)({.kind = PeerCall::Send, .data = ToBytes("hi")});
    EXPECT_TRUE(ben.Hears("c+*" + std::string(3'000'000, 'x') + "*hi"));

    // The one with the hall ends: the other is told, and can go on.
    ben.heard.clear();
    ann = nullptr;
    EXPECT_TRUE(ben.Hears("-!")) << ben.heard;
    ben.Join();
    EXPECT_TRUE(ben.Hears("-!c")) << ben.heard;
    ann = std::make_unique<Program>(port, "Ann");
    ann->Join();
    EXPECT_TRUE(ann->Hears("c+") && ben.Hears("-!c+")) << ben.heard;
}
