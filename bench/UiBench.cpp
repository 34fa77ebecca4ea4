/*
 * Measures the UI in frames of its loop: nothing changes, one label changes, everything is
 * painted, the screen is built anew, or a long list scrolls by. All of them start from the same
 * Screen, a canvas of cards whose nodes belong to one root.
 */
#include <benchmark/benchmark.h>

#include "engine/paint/Painter.h"
#include "engine/render/Texture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Stack.h"
#include "engine/ui/Ui.h"

using namespace Engine;

namespace {

struct Screen {
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
    // Not owned: it points into the tree below root and is valid as long as that is.
    Label* last = nullptr;

    // 500 elements: cards with rows of a picture, a label and a button.
    Screen() {
        Node& canvas = root->Create<Canvas>().Host();
        canvas.Add<Column>().SetMostColumns(4);
        // 25 cards with 5 rows make 125 rows; each counts as four elements, the row and its three
        // parts, which gives the 500. The panels come on top.
        for (int card = 0; card < 25; ++card) {
            Node& panel = canvas.Create<Panel>().Host();
            panel.Add<Column>();
            for (int i = 0; i < 5; ++i) {
                Node& row = panel.Create<Row>().Host();
                row.Create<Picture>().SetIcon("star");
                last = &row.Create<Label>();
                last->SetText("Row " + std::to_string(i));
                row.Create<Button>().SetText("Trade");
            }
        }
    }
};

void UiFrame(benchmark::State& state) {
    Screen screen;
    for (auto _ : state) screen.loop.Step(0.016);
}
BENCHMARK(UiFrame)->Unit(benchmark::kMicrosecond);

void UiFrameWithAChange(benchmark::State& state) {
    Screen screen;
    int count = 0;
    for (auto _ : state) {
        // The number differs each frame, so the label never gets the text it already has, while
        // the other 124 stay as they are.
        screen.last->SetText(std::to_string(++count));
        screen.loop.Step(0.016);
    }
}
BENCHMARK(UiFrameWithAChange)->Unit(benchmark::kMicrosecond);

void UiPainting(benchmark::State& state) {
    Screen screen;
    auto target = Texture::CreateTarget({1080, 1920});
    Painter painter;
    for (auto _ : state) {
        // Painting follows a step, as it would in a real frame, so the time contains both.
        screen.loop.Step(0.016);
        painter.Begin(*target);
        Ui::In(screen.scope).Draw(painter);
        painter.End();
    }
}
BENCHMARK(UiPainting)->Unit(benchmark::kMicrosecond);

void UiOpening(benchmark::State& state) {
    for (auto _ : state) {
        // Lives for one round, so the time holds building the tree, its first frame and taking it
        // down.
        Screen screen;
        screen.loop.Step(0.016);
    }
}
BENCHMARK(UiOpening)->Unit(benchmark::kMicrosecond);

// Rows of texts that nobody has measured yet, as fast as a finger can pull them by.
void ScrollingLongList(benchmark::State& state) {
    Screen screen;
    auto& list = screen.root->Create<Canvas>().Host().Create<ListView>();
    list.Transform().SetSize({1000, 1800});
    list.SetOwnHeights();
    // Lengths go from 0 to 199 and letters from a to z, so neighbouring rows differ in size. Row
    // 30 has 30 * 37 % 200 = 110 times the letter e.
    list.Show<Label>(10'000, [](Label& row, size_t index) {
        row.SetText(std::string(index * 37 % 200, 'a' + char(index % 26)));
    });
    list.ScrollTo(9'999);
    for (auto _ : state) {
        // Pulls by 150 a frame until the normalized position reaches 1, then jumps far the other
        // way, so that the run never comes to rest at an end.
        list.ScrollUp(list.NormalizedPosition().y < 1 ? -150.f : 1e9f);
        screen.loop.Step(0.016);
    }
}
BENCHMARK(ScrollingLongList)->Unit(benchmark::kMicrosecond);

}  // namespace
