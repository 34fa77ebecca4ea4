// A frame of a chat room with 10,000 lines, without drawing: while the player reads, and while they pull them
// by as fast as a finger can. To stay under 4 ms.
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "chat/ChatApi.h"
#include "engine/ui/ListView.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

using namespace Orvex;

namespace {

void ChatRoomOf10000Lines(benchmark::State& state) {
    StandIns::PlayedGame game;
    game.outside.server.World().WelcomeOldHand("zoe");
    game.outside.accounts.account = "zoe";
    game.LogIn();
    game.WaitFor("chatButton");
    // Each press waits for its part to appear and then half a second more, since the next part
    // comes up only after the press before it.
    for (const char* part : {"chatButton", "acceptButton", "generalRoom/face"}) {
        game.WaitFor(part);
        game.Run(0.5);
        game.ui.Press(part);
    }
    auto& chat = game.game.Scene().Get<ChatApi>();
    game.WaitUntil([&] {
        return std::ranges::any_of(chat.Rooms(), [](const auto& room) { return !room->log.Empty(); });
    });
    const auto room = *std::ranges::find_if(chat.Rooms(), [](const auto& one) { return !one->log.Empty(); });
    // The lines are written straight into the server's state for this room, which spares sending
    // thousands of messages.
    auto& lines =
        *(*game.outside.server.World().MutableState().mutable_chat())[room->channel].mutable_messages();
    // Repeats the lines from the start, so there must be at least one: of 20 lines, the 21st
    // copies the first and the 41st copies the 21st. Each gets its position as its id, so the
    // newest ends up as 10,000, which is what the wait below compares with.
    for (int i = 0; lines.size() < 10'000; ++i) {
        auto& line = *lines.Add() = lines[i];
        line.set_message_id(lines.size());
    }
    game.WaitUntil([&] { return room->log.Newest() == lines.size(); });
    // The history comes page by page. Each page has to be in before the next is asked for, until
    // nothing older is left.
    while (room->log.Older()) {
        chat.LoadOlder(room);
        game.WaitUntil([&] { return !room->isPaging; });
    }
    game.Run(1);

    auto& list = game.ui.Get<ListView>("messages");
    SteadyFrames frames;
    for (auto _ : state) {
        // Pulls by 80 a frame until the position reaches 1, then jumps back by far more than the
        // list is long. So the list keeps moving however many frames are measured.
        if (state.range(0)) list.ScrollUp(list.NormalizedPosition().y < 1 ? -80.f : 1e9f);
        frames.Run([&] { game.game.loop.Step(1.0 / 60); });
    }
    state.counters["allocations"] = frames.Median();
}
BENCHMARK(ChatRoomOf10000Lines)->Arg(0)->Arg(1)->Iterations(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
