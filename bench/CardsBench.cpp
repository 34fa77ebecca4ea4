// What it costs to scroll through many cards: the game's frame with a grid of them less that without.
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "economy/cards/CardView.h"
#include "standins/PlayedGame.h"

using namespace Orvex;

namespace {

struct CardGrid : Component {
    Slot<ListView> list{this, "list"};
};

void ScrollingCards(benchmark::State& state) {
    StandIns::PlayedGame game;
    game.Run(3);
    Own<Node> root = Node::MakeRoot(game.game.Scene(), "cards");
    root->Add<Canvas>().SetOrder(2000);
    auto& grid = root->Create<CardGrid>();
    grid.list->SetColumns(3);
    static constexpr const char* kPictures[] = {"mill", "hall", "tower", "market", "sawmill", "school"};
    std::vector<CardLook> looks;
    // With an argument of 0 the list stays empty, and that run is the one to subtract from the
    // others.
    for (int i = 0; i < state.range(0); ++i)
        looks.push_back({std::to_string(i), "Card", kPictures[i % 6], "art", "frame isRare", "rank3"});
    // The lambda refers to `looks`, which is therefore filled before and not touched again while
    // the list may ask for a card.
    grid.list->Show<CardView>(looks.size(), [&](CardView& view, size_t i) { view.Show(looks[i]); });
    // A second of frames lets the grid settle, so that building it is not measured.
    for (int frame = 0; frame < 60; ++frame) game.Step();

    const int64_t before = Allocations();
    for (auto _ : state) {
        grid.list->ScrollUp(4);
        game.game.loop.Step(1.0 / 60);
    }
    // Compared between 50 and 5000 cards, this tells whether the list makes views for what is in
    // sight or for all there is.
    state.counters["views"] = double(grid.list->Content().Children().size());
    // An average over all frames, so a rare frame with many allocations raises it too.
    state.counters["allocations"] = double(Allocations() - before) / double(state.iterations());
}
BENCHMARK(ScrollingCards)->Arg(0)->Arg(50)->Arg(5000)->Unit(benchmark::kMicrosecond);

}  // namespace
