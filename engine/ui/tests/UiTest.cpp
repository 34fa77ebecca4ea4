/*
 * Tests the UI from layout and drawing to touches, lists, fields and gestures, without a window.
 * The fixture builds a scope with a Ui, one canvas and a driver; a test adds elements, feeds input
 * through the driver or straight into UiInput, lets frames pass and looks at rectangles, paint
 * records or log lines. Time moves when the loop is stepped. The numbers rest on a screen of 1080
 * by 1920 and a gap of 24 between stacked parts. World positions and HitTest count y from the
 * bottom, window touches and paint records from the top.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/paint/Sprite.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/CameraTouchLayer.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiDriver.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/Widgets.h"

namespace Engine {
namespace {

using testing::_;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Phase = PointerEvent::Phase;

// Knows one key in two languages and gives other keys back unchanged, so plain words in a layout
// read as themselves. After flipping german a test has to run Changed, or the texts already shown
// stay as they are.
struct German : TextSource {
    std::string Text(std::string_view key) override {
        return german && key == "COMMON_YES" ? "Ja" : key == "COMMON_YES" ? "Yes" : std::string(key);
    }
    bool german = false;
};

// Sets up a fresh Ui for a test. Log lines are caught in _lines, so a test can demand exactly the
// complaints it expects, or none. The members are declared in the order they need each other, the
// loop before the scope, for instance.
class UiTest : public testing::Test {
protected:
    UiTest() {
        // A folder left by an earlier process with the same id would bring its layouts along.
        std::filesystem::remove_all(_folder);
        std::filesystem::create_directories(_folder / "layouts");
        // SetSink hands back the sink it replaces; the destructor puts that one in again, since
        // this one points into the fixture.
        _sink = Log::SetSink([this](Log::Level, std::string_view line) { _lines.emplace_back(line); });
        _scope.Instance(_files);
        _scope.Single<Ui, LayoutSource>();
        _scope.Get<Ui>().SetTexts(&_texts);
        _driver = std::make_unique<UiDriver>(_scope);
        _root = Node::MakeRoot(_scope, "root");
        _canvas = _root->Create<Canvas>();
    }
    ~UiTest() override {
        // The nodes go first, while the scope, the texts and the sink they may use are still
        // there.
        _root.reset();
        Log::SetSink(_sink);
        std::filesystem::remove_all(_folder);
    }
    // Writes a layout and reloads, so that components created from here on find it. The name may
    // hold folders, which are made as needed.
    void Layout(const std::string& name, const char* text) {
        auto path = _folder / "layouts" / (name + ".json");
        std::filesystem::create_directories(path.parent_path());
        // The stream is a temporary: it closes at the end of this statement, so Reload reads a
        // complete file.
        std::ofstream(path) << text;
        TheUi().layouts->Reload();
    }
    Ui& TheUi() { return _scope.Get<Ui>(); }
    UiInput& Input() { return *TheUi().input; }
    // Takes window pixels from the top left and lets no frame pass, unlike a press that a test
    // follows with Frames.
    void Touch(int id, glm::vec2 at, Phase phase) { Input().Handle(PointerEvent{id, at, phase}); }
    // Adds a child with one element to the shared canvas. The name is what the driver finds it by.
    // Without further placing it stands in the middle, at 540, 960.
    template <class T>
    T& Make(std::string name = "part") {
        return _canvas->Host().AddChild(std::move(name)).Add<T>();
    }
    // Draws the UI once into a target of the screen's size and returns what was painted, back to
    // front: the last record lies on top.
    std::vector<PaintRecord> Drawn() {
        std::vector<PaintRecord> records;
        auto target = Texture::CreateTarget(TheUi().ScreenSize());
        Painter painter;
        painter.RecordInto(&records);
        painter.Begin(*target);
        TheUi().Draw(painter);
        painter.End();
        return records;
    }
    // Thirty of these frames make a second, so Frames(30) outlasts a glide of half a second.
    void Frames(int count) {
        for (int i = 0; i < count; ++i) _loop.Step(1.0 / 30);
    }

    // The process id keeps test runs at the same time out of each other's folders.
    std::filesystem::path _folder =
        std::filesystem::temp_directory_path() / ("ui-test-" + std::to_string(getpid()));
    std::vector<std::string> _lines;
    Log::Sink _sink;
    FrameLoop _loop;
    Container _scope{_loop};
    Files _files{_folder, _folder};
    German _texts;
    Own<Node> _root;
    Ref<Canvas> _canvas;
    std::unique_ptr<UiDriver> _driver;
};

TEST_F(UiTest, AnchorsFollowTheParentAndTheScreen) {
    auto& panel = Make<Panel>().Transform();
    // Stretched along the upper edge: the width is 1080 - 80 = 1000, the top lies at 1920 - 40 =
    // 1880 and the bottom 200 lower, at 1680.
    panel.SetAnchors({0, 1}, {1, 1});
    panel.SetPivot({0.5f, 1});
    panel.SetSizeDelta({-80, 200});
    panel.SetAnchoredPosition({0, -40});
    EXPECT_EQ(panel.Size(), glm::vec2(1000, 200));
    auto corners = panel.WorldCorners();
    EXPECT_EQ(corners[0], glm::vec3(40, 1680, 0));
    EXPECT_EQ(corners[1], glm::vec3(40, 1880, 0));
    EXPECT_EQ(corners[2], glm::vec3(1040, 1880, 0));
    EXPECT_EQ(corners[3], glm::vec3(1040, 1680, 0));

    // Half the screen, twice as wide as needed: units become half a pixel, the rest is more room.
    TheUi().SetScreen({1080, 960});
    Frames(1);
    // The canvas is now 2160 units wide, less 80 makes 2080. The upper right corner at 2120, 1880
    // units lands on pixel 1060, 940.
    EXPECT_EQ(panel.Size(), glm::vec2(2080, 200));
    EXPECT_EQ(panel.WorldCorners()[2], glm::vec3(1060, 940, 0));
}

TEST_F(UiTest, WhatMovesTheNodeMovesTheRectangle) {
    auto& rect = Make<Panel>().Transform();
    rect.SetSize({100, 100});
    rect.SetAnchoredPosition({0, -50});
    Frames(1);
    // Moving the node directly has to show up in the anchored position, or the next layout would
    // throw the move away.
    rect.Host().SetLocalPosition(rect.Host().LocalPosition() + glm::vec3(30, 0, 0));
    EXPECT_EQ(rect.AnchoredPosition(), glm::vec2(30, -50));
    rect.SetWidth(200);
    // The width grows around the pivot in the middle: x stays at 540 + 30 and y at 960 - 50.
    EXPECT_EQ(rect.WorldArea().Center(), glm::vec2(570, 910));
}

// Checks how a Row shares out its width and a Grid its cells. Sizes are read right after a change,
// with no frame between, so reading them has to bring the layout up to date.
TEST_F(UiTest, StacksShareTheirRoom) {
    auto& row = Make<Row>("row").Transform();
    row.SetSize({1000, 100});
    row.SetPadding({10, 0, 10, 0});
    auto add = [&](float width, float grow) -> RectTransform& {
        auto& rect = row.Host().AddChild().Add<RectTransform>();
        rect.SetMinSize({width, 50});
        rect.SetGrow({grow, 0});
        return rect;
    };
    auto &fixed = add(100, 0), &small = add(50, 1), &large = add(500, 1), &hidden = add(100, 0);
    hidden.Host().SetActive(false);
    // 980 less two gaps and the fixed one leaves 832: the large one keeps its 500.
    EXPECT_EQ(fixed.Width(), 100);
    // Equal shares would be 416, less than the large one's minimum of 500; so it takes 500 and the
    // small one gets the remaining 332.
    EXPECT_EQ(small.Width(), 332);
    EXPECT_EQ(large.Width(), 500);
    // The width of the fixed one and a gap: 100 + 24.
    EXPECT_EQ(small.WorldArea().x - fixed.WorldArea().x, 124);
    hidden.Host().SetActive(true);
    // Now four parts show: 980 less three gaps of 24 and two fixed hundreds leaves 708, and 208
    // after the large one's 500.
    hidden.Host().SetSiblingIndex(0);
    // In a stack the anchored position is a shift from the assigned place; it must not change how
    // the room is shared.
    small.SetAnchoredPosition({0, -7});
    EXPECT_EQ(small.Width(), 208);
    EXPECT_EQ(fixed.WorldArea().y - small.WorldArea().y, 7);
    small.SetAnchoredPosition({0, 0});
    EXPECT_LT(hidden.WorldArea().x, fixed.WorldArea().x);

    auto& grid = Make<Grid>("grid");
    grid.SetColumns(2);
    // Two columns and a gap: (424 - 24) / 2 = 200 for a cell, so the next one starts at 224. Three
    // cells need two rows, 60 + 24 + 60 = 144, and the second row lies 84 lower.
    grid.Transform().SetWidth(424);
    for (int i = 0; i < 3; ++i) grid.Host().AddChild().Add<RectTransform>().SetMinSize({10, 60});
    EXPECT_EQ(grid.Transform().Height(), 144);
    auto cell = [&](int index) {
        return grid.Host().Children()[static_cast<size_t>(index)]->AsRect()->WorldArea();
    };
    EXPECT_EQ(cell(1).Min() - cell(0).Min(), glm::vec2(224, 0));
    EXPECT_EQ(cell(2).Min() - cell(0).Min(), glm::vec2(0, -84));
}

// The label's height depends on the width the card gives it, and the card's height on the label.
// Both have to settle when Height is read.
TEST_F(UiTest, WrappedTextDecidesTheHeight) {
    auto& card = Make<Panel>();
    card.Host().Add<Column>();
    card.Transform().SetWidth(400);
    auto& label = card.Host().Create<Label>();
    label.SetText("short");
    float line = card.Transform().Height();
    label.SetText("A text that is much too long for a single line of this card");
    EXPECT_GE(card.Transform().Height(), line * 2);
    // Measuring must not use up the label's mark of being changed.
    EXPECT_TRUE(label.IsChanged());
}

TEST_F(UiTest, DrawnWhereItIsTouched) {
    auto& panel = Make<Panel>("panel");
    panel.Transform().SetSize({400, 200});
    panel.Transform().SetAnchoredPosition({0, 300});
    auto& mark = panel.Host().Create<Panel>();
    mark.Transform().SetSize({40, 20});
    mark.Transform().Place("top left");
    auto& group = panel.Host().Add<CanvasGroup>();
    group.SetAlpha(0.5f);
    // Half the size, so a unit is half a pixel. The panel's middle is at 270, 630 from the bottom,
    // or 330 from the top; at 200 by 100 its corner is at 170, 280.
    TheUi().SetScreen({540, 960});
    auto records = Drawn();
    ASSERT_EQ(records.size(), 2u);
    EXPECT_EQ(records[0].area, (Rect{170, 280, 200, 100}));
    EXPECT_EQ(records[1].area, (Rect{170, 280, 20, 10}));
    EXPECT_FLOAT_EQ(records[1].color.a, 0.5f);
    // HitTest counts from the bottom, hence the subtraction. The mark covers 280 to 290 from the
    // top, so 285 hits it and 295 meets the panel below it.
    EXPECT_EQ(Input().HitTest({180, 960 - 285}), &mark);
    EXPECT_EQ(Input().HitTest({180, 960 - 295}), &panel);

    // The mark no longer takes part in the panel's alpha: the panel drops out of the records and
    // the mark is painted in full.
    mark.Host().Add<CanvasGroup>().SetIgnoresParents(true);
    group.SetAlpha(0);
    records = Drawn();
    ASSERT_EQ(records.size(), 1u);
    EXPECT_EQ(records[0].color.a, 1);
    _canvas->SetEnabled(false);
    EXPECT_TRUE(Drawn().empty());
}

TEST_F(UiTest, ACanvasInsideAnotherHidesAndFadesWithWhatIsAround) {
    auto& panel = Make<Panel>("panel");
    panel.Transform().SetSize({400, 400});
    // This canvas sits on the panel's own node; switching it off has to take the panel and its
    // button away, both for drawing and for touches.
    auto& inner = panel.Host().Add<Canvas>();
    auto& button = panel.Host().AddChild("button").Add<Button>();
    inner.SetEnabled(false);
    EXPECT_TRUE(Drawn().empty());
    EXPECT_FALSE(Input().HitTest({540, 960}));
    inner.SetEnabled(true);
    EXPECT_EQ(Input().HitTest({540, 960}), &button);

    auto& outerGroup = _canvas->Host().Add<CanvasGroup>();
    outerGroup.SetAlpha(0.5f);
    outerGroup.SetIgnoresParents(true);
    panel.Host().Add<CanvasGroup>().SetAlpha(0.5f);
    // A canvas with an order of its own is painted last, so back() is its mark. It still fades
    // with the groups around it: 0.5 * 0.5 = 0.25.
    auto& apart = panel.Host().AddChild("apart").Add<Canvas>();
    apart.SetOrder(1);
    apart.Host().AddChild("mark").Add<Panel>().Transform().SetSize({10, 10});
    EXPECT_FLOAT_EQ(Drawn().back().color.a, 0.25f);
}

// The inset is given in pixels while heights are in units. At full size 100 pixels take 100 units,
// 1820 remain; at half size they take 200, and 1720 remain.
TEST_F(UiTest, TheSafeAreaFollowsTheScreen) {
    auto& page = Make<Panel>("page").Transform();
    page.Fill();
    page.SetSafe(glm::vec4(1));
    auto& content = page.Host().AddChild("content").Add<RectTransform>();
    content.Fill();
    EXPECT_EQ(content.Height(), 1920);
    TheUi().SetScreen({1080, 1920}, {0, 100, 0, 0});
    EXPECT_EQ(content.Height(), 1820);
    TheUi().SetScreen({540, 960}, {0, 100, 0, 0});
    EXPECT_EQ(content.Height(), 1720);
}

// Without a stack both panels lie on the same spot. The Column added afterwards has to take up
// children that were there before it: 100 + 24 between them.
TEST_F(UiTest, AStackThatComesLaterPlacesWhatIsThere) {
    auto& panel = Make<Panel>();
    auto &first = panel.Host().Create<Panel>().Transform(),
         &second = panel.Host().Create<Panel>().Transform();
    for (auto* rect : {&first, &second}) rect->SetSize({100, 100});
    EXPECT_EQ(first.WorldArea(), second.WorldArea());
    panel.Host().Add<Column>();
    EXPECT_EQ(first.WorldArea().y - second.WorldArea().y, 124);
}

// The component that most layout tests open. Its slots are filled by name, from a layout file or
// without one; badge is optional and may stay empty. Yes counts its presses, No destroys the
// dialog from inside its own click.
struct Dialog : Component {
    Slot<Label> title{this, "title"};
    Slot<Button> yes{this, "yesButton"}, no{this, "noButton"};
    Slot<RectTransform> panel{this, "panel"};
    Slot<CanvasGroup> panelGroup{this, "panelGroup"};
    Slot<Picture> badge{this, "badge", Need::Optional};
    void OnCreate() override {
        yes->Clicked.Add(*this, [this] { ++answers; });
        no->Clicked.Add(*this, [this] { Host().DestroyNow(); });
    }
    int answers = 0;
};

TEST_F(UiTest, LayoutsPlaceSlots) {
    // The unknown style is there on purpose: it has to be logged once and must not keep the rest
    // of the layout from being used.
    Layout("Dialog", R"({"style": "dialog_", "width": 800, "column": [
        "title",
        {"part": "panel+panelGroup", "row": ["noButton: Never", "yesButton: COMMON_YES"]}]})");
    auto& dialog = _canvas->Host().Create<Dialog>();
    EXPECT_THAT(_lines, ElementsAre(HasSubstr("Dialog.json: no such style: dialog_")));
    // A plus sign puts two slots on one node.
    EXPECT_EQ(&dialog.panel->Host(), &dialog.panelGroup->Host());
    EXPECT_EQ(dialog.yes->Host().Parent(), &dialog.panel->Host());
    EXPECT_FALSE(dialog.badge);
    EXPECT_EQ(_driver->Read("yesButton"), "Yes");
    _texts.german = true;
    // Texts that came from a key follow the language; "Never" is no key and comes back as it is.
    _texts.Changed.Run();
    EXPECT_EQ(_driver->Read("yesButton"), "Ja");
    EXPECT_EQ(_driver->Read("noButton"), "Never");
    EXPECT_EQ(dialog.yes->Transform().Width(), dialog.no->Transform().Width());
}

// Shop and Bank each have a Row, so the short class name alone does not tell which layout belongs
// to which.
struct Shop {
    struct Row : Component {
        Slot<Label> price{this, "price"};
    };
};
struct Bank {
    struct Row : Component {
        Slot<Label> price{this, "price"};
    };
};

TEST_F(UiTest, NoTwoClassesShareALayout) {
    auto text = [&](auto& row) { return row.price->Text(); };
    // The folder plays no part in the match; the file name with the outer class does.
    Layout("economy/Shop.Row", R"({"row": ["price: 1"]})");
    Layout("world/Bank.Row", R"({"row": ["price: 2"]})");
    EXPECT_EQ(text(_canvas->Host().Create<Shop::Row>()), "1");
    EXPECT_EQ(text(_canvas->Host().Create<Bank::Row>()), "2");
    EXPECT_THAT(_lines, IsEmpty());

    std::filesystem::remove_all(_folder / "layouts");
    // A file with the short name fits both classes. The one opened first gets it; the second stays
    // without a layout, with an empty price, and the clash is logged.
    Layout("Row", R"({"row": ["price: 3"]})");
    EXPECT_EQ(text(_canvas->Host().Create<Shop::Row>()), "3");
    EXPECT_EQ(text(_canvas->Host().Create<Bank::Row>()), "");
    EXPECT_THAT(_lines, ElementsAre(HasSubstr("Row.json: both for ")));
    // The same file name in a second folder. The first log line is still in the list, hence the
    // wildcard.
    Layout("world/Row", "{}");
    EXPECT_THAT(_lines, ElementsAre(_, HasSubstr("Two files for one: ")));
}

// The title may take 300 units at most, so it wraps and grows higher than 80, and it stands
// against the right side at 1080. The last button ends above the edge of 10, not on the bottom of
// the screen.
TEST_F(UiTest, PartsOfAColumnStandAtTheirSideAndAboveItsEdge) {
    Layout("Dialog", R"({"at": "fill", "edge": "line", "edgeWidth": 10, "column": [
        {"part": "title", "text": "more words than fit into one line", "grow": 0, "side": "right", "maxWidth": 300},
        "yesButton", {"part": "panel", "grow": 1}, "noButton"]})");
    auto& dialog = _canvas->Host().Create<Dialog>();
    Rect title = dialog.title->Transform().WorldArea();
    EXPECT_EQ(title.Max().x, 1080);
    EXPECT_LE(title.width, 300);
    EXPECT_GT(title.height, 80);
    EXPECT_EQ(dialog.no->Transform().WorldArea().y, 10);
}

TEST_F(UiTest, PressedPiecesSinkOntoTheirSide) {
    auto& button = Make<Button>();
    Style style = button.GetStyle();
    style.edge = kBlack;
    button.SetStyle(style);
    auto box = [&] { return Drawn().front().area; };
    const Rect before = box();
    Touch(1, button.Transform().WorldArea().Center(), Phase::Began);
    // The finger stays down meanwhile. Twenty frames are two thirds of a second, time enough for
    // the button to sink.
    for (int i = 0; i < 20; ++i) Drawn(), Frames(1);
    EXPECT_EQ(box().width, before.width);
    // Records count from the top, so a larger y is lower. The lower side stays where it was: the
    // button gets flatter instead of moving away.
    EXPECT_GT(box().y, before.y + 5);
    EXPECT_FLOAT_EQ(box().Max().y, before.Max().y);
}

// The text is far higher than the screen. The panel has to stop at the margins, 1920 less twice
// 30, and the scroll view has to give way so that the button below it can still be pressed.
TEST_F(UiTest, ATallDialogScrollsAndItsButtonStaysInReach) {
    std::string words;
    for (int i = 0; i < 600; ++i) words += "word ";
    const auto open = [&](const char* layout) {
        Layout("Dialog", layout);
        auto& dialog = _canvas->Host().Create<Dialog>();
        dialog.title->SetText(words);
        Frames(1);
    };
    open(R"({"layers": [{"part": "panel", "at": "center", "width": 900, "margin": 30, "column": [
        {"part": "scroll", "column": ["title"]}, "yesButton"]}]})");
    EXPECT_EQ(_driver->Get<RectTransform>("panel").Height(), 1920 - 60);
    EXPECT_NO_THROW(_driver->Press("yesButton"));
    _driver->Get<Label>("title").SetText("few words");
    // With less text the panel shrinks again; the limit is no fixed height.
    EXPECT_LT(_driver->Get<RectTransform>("panel").Height(), 400);
}

TEST_F(UiTest, NobodyPressesWhatLiesBeyondTheScreen) {
    auto& button = Make<Button>("button");
    // The middle of the button is now at 960 - 1200 = -240, below the lower edge of the screen.
    button.Transform().SetAnchoredPosition({0, -1200});
    EXPECT_FALSE(_driver->CanPress("button"));
    button.Transform().SetAnchoredPosition({0, 0});
    EXPECT_TRUE(_driver->CanPress("button"));
}

TEST_F(UiTest, AnIconGoesWithItsStyleUnlessItWasChosen) {
    // With an empty text an icon is what gives the label a width.
    const auto hasIcon = [&](Label& label) {
        label.SetText("");
        return label.Transform().PreferredSize().x > 0;
    };
    // Copied before the icon is set, so free stays the plain style.
    Style pays = TheUi().theme->Find("label"), free = pays;
    pays.icon = "star";
    auto& label = Make<Label>();
    label.SetStyle(pays);
    EXPECT_TRUE(hasIcon(label));
    label.SetStyle(free);
    EXPECT_FALSE(hasIcon(label));
    // An icon set by hand outlives a change of style, and so does one that a layout names.
    label.SetIcon("heart");
    label.SetStyle(free);
    EXPECT_TRUE(hasIcon(label));

    Layout("Dialog", R"({"column": [{"part": "title", "icon": "heart"}]})");
    auto& dialog = _canvas->Host().Create<Dialog>();
    dialog.title->SetStyle(free);
    EXPECT_TRUE(hasIcon(*dialog.title));
}

// Show keeps the labels it no longer needs, hidden, and takes them up again. After 3, 1 and 2
// there are still three labels beside the button, so four children, and the button is left alone.
TEST_F(UiTest, StacksHoldAsManyItemsAsThereAre) {
    auto& column = Make<Column>();
    column.Host().Create<Button>();
    const auto show = [&](size_t count, const char* text) {
        column.Show<Label>(count, [&](Label& label, size_t i) { label.SetText(text + std::to_string(i)); });
        std::string all;
        for (Label* label : column.Host().GetAllInChildren<Label>()) all += label->Text() + " ";
        return all;
    };
    EXPECT_EQ(show(3, "a"), "a0 a1 a2 ");
    EXPECT_EQ(show(1, "b"), "b0 ");
    EXPECT_EQ(show(2, "c"), "c0 c1 ");
    EXPECT_EQ(column.Host().Children().size(), 4);
}

// The misspelt field is reported with its path, and the correct one beside it still counts. This
// Theme reads its own file and leaves the one of the Ui as it is.
TEST_F(UiTest, MistakesInTheThemeAreNamedAndTheRestHolds) {
    std::ofstream(_folder / "odd.json")
        << R"({"colors": {"dusk": "#333366"}, "styles": {"card": {"fil": "dusk", "fill": "dusk"}}})";
    Theme theme(_folder / "odd.json");
    EXPECT_THAT(_lines, ElementsAre(HasSubstr("odd.json: styles.card: no such field: fil")));
    EXPECT_EQ(theme.Find("card").fill, *ParseColor("#333366"));
}

TEST_F(UiTest, EveryComponentOpensWithoutALayoutOrWithABrokenOne) {
    // Opens a dialog, presses both buttons and returns the first complaint without the folder in
    // front, or an empty text if there was none.
    auto opens = [&] {
        _lines.clear();
        auto& dialog = _canvas->Host().Create<Dialog>();
        _driver->Press("yesButton");
        EXPECT_EQ(dialog.answers, 1);
        // Reads as null once the dialog is gone, which a plain reference could not tell.
        Ref<Dialog> alive = dialog;
        _driver->Press("noButton");  // destroys the dialog while it is being pressed
        EXPECT_FALSE(alive);
        return _lines.empty() ? "" : _lines[0].substr(_folder.string().size());
    };
    EXPECT_EQ(opens(), "");
    // Without a canvas above it has one of its own.
    auto& lone = _root->Create<Dialog>();
    // The class name says whose button is meant.
    _driver->Press("Dialog/yesButton");
    EXPECT_EQ(lone.answers, 1);
    lone.Host().DestroyNow();
}

// One layout with four mistakes. Each has to be reported with its place, counted from 0, and the
// good parts have to hold: yesButton works even though one of its fields is unknown.
TEST_F(UiTest, MistakesInALayoutAreNamedWithTheirPlace) {
    Layout("Dialog", R"({"column": ["title", {"row": ["yesButon", {"part": "yesButton", "colour": 1}, 7]},
                                    {"part": "noButton", "fill": "blurple"}]})");
    auto& dialog = _canvas->Host().Create<Dialog>();
    std::string file = (_folder / "layouts/Dialog.json").string() + ": ";
    EXPECT_THAT(_lines, ElementsAre(file + "column[1].row[0]: the component has no part yesButon",
                                    file + "column[1].row[1]: no such field: colour",
                                    file + "column[1].row[2]: neither a text nor an object",
                                    file + "column[2]: fill: no such colour: \"blurple\""));
    _driver->Press("yesButton");
    EXPECT_EQ(dialog.answers, 1);
}

// A wrong kind of value is logged and left out, as if the field were not there. So "hidden": "no"
// does not hide the button, which the press at the end proves.
TEST_F(UiTest, ValuesOfTheWrongKindInALayoutArePassedOver) {
    Layout(
        "Dialog",
        R"({"style": 3, "column": [{"part": "title", "text": 7}, {"part": "yesButton", "hidden": "no"}]})");
    auto& dialog = _canvas->Host().Create<Dialog>();
    EXPECT_THAT(_lines, ElementsAre(HasSubstr("Dialog.json: style: not a value for this: 3"),
                                    HasSubstr("column[0]: text: not a value for this: 7"),
                                    HasSubstr("column[1]: hidden: not a value for this: \"no\"")));
    _driver->Press("yesButton");
    EXPECT_EQ(dialog.answers, 1);
}

TEST_F(UiTest, ABrokenFileIsNamedAndThePlainFormOpens) {
    Layout("Dialog", "{\"column\": [\n\"title\",,]}");
    auto& dialog = _canvas->Host().Create<Dialog>();
    ASSERT_EQ(_lines.size(), 1u);
    EXPECT_THAT(_lines[0], HasSubstr("Dialog.json: line 2"));
    _driver->Press("yesButton");
    EXPECT_EQ(dialog.answers, 1);
}

TEST_F(UiTest, TheFrontCanvasGetsTheTouch) {
    // Created later and with the same order, this canvas lies in front, and its button covers the
    // one behind in the middle of the screen.
    auto& other = _root->Create<Canvas>();
    auto &back = Make<Button>("back"), &front = other.Host().AddChild("front").Add<Button>();
    std::string heard;
    back.Clicked.Add([&] { heard += "back "; });
    front.Clicked.Add([&] { heard += "front "; });
    _driver->Press("front");
    // The driver refuses to press what another element covers.
    EXPECT_THROW(_driver->Press("back"), std::runtime_error);
    // The higher order brings the first canvas to the front, so now its button can be pressed.
    _canvas->SetOrder(1);
    _driver->Press("back");
    auto& group = back.Host().Add<CanvasGroup>();
    // Not interactable, the button still stops touches, so nothing gets through to the front
    // button until BlocksTouches is off as well.
    group.SetInteractable(false);
    EXPECT_FALSE(_driver->CanPress("back"));
    group.SetBlocksTouches(false);
    _driver->Press("front");
    group.SetAlpha(0);
    EXPECT_FALSE(_driver->Visible("back"));
    EXPECT_EQ(heard, "front back front ");
}

// A hidden group takes its children out of reach. A group of their own that ignores its parents
// brings one back, but that frees just the button: at 10, 10 the hidden panel still lets touches
// through.
TEST_F(UiTest, GroupsThatIgnoreTheirParentsTakeTouches) {
    auto& faded = Make<Panel>("faded");
    faded.Transform().Fill();
    faded.Host().Add<CanvasGroup>().SetShown(false);
    auto& help = faded.Host().AddChild("help").Add<Button>();
    EXPECT_FALSE(_driver->CanPress("help"));
    auto& own = help.Host().Add<CanvasGroup>();
    own.SetIgnoresParents(true);
    EXPECT_TRUE(_driver->CanPress("help"));
    EXPECT_FALSE(Input().IsOverUi({10, 10}));
    own.SetIgnoresParents(false);
    auto& apart = faded.Host().AddChild("apart").Add<Canvas>();
    // The order lifts the cover to the front, but the hidden group around its canvas still
    // applies.
    apart.SetOrder(3);
    apart.Transform().Fill();
    apart.Host().AddChild("cover").Add<Panel>().Transform().Fill();
    EXPECT_FALSE(Input().IsOverUi({10, 10})) << "its own canvas does not free it";
}

TEST_F(UiTest, ATouchWhoseEndWasLostIsCancelled) {
    auto& button = Make<Button>("button");
    int clicks = 0;
    button.Clicked.Add([&] { ++clicks; });
    Touch(0, {540, 960}, Phase::Began);
    // The same finger goes down twice without an end between. The first press has to be cancelled,
    // and the second starts beside the button, so ending over the button is no click.
    Touch(0, {10, 10}, Phase::Began);
    EXPECT_FALSE(button.IsPressed());
    Touch(0, {540, 960}, Phase::Ended);
    EXPECT_EQ(clicks, 0);
}

TEST_F(UiTest, FrozenAndCancelledTouchesClickNothing) {
    auto& button = Make<Button>("button");
    int clicks = 0;
    button.Clicked.Add([&] { ++clicks; });
    {
        Owner first;
        Input().Freeze(first);
        // Two freezes and one Unfreeze leave one, so the press below does nothing. That one ends
        // with its owner at the closing brace.
        Input().Freeze(first);
        Input().Unfreeze(first);
        _driver->Press("button");
        EXPECT_EQ(clicks, 0);
    }
    Touch(0, {540, 960}, Phase::Began);
    EXPECT_TRUE(button.IsPressed());
    Input().CancelTouches();
    EXPECT_FALSE(button.IsPressed());
    // The finger was already taken out by CancelTouches, so its late end finds nothing to click.
    Touch(0, {540, 960}, Phase::Ended);
    _driver->Press("button");  // still the same frame
    EXPECT_EQ(clicks, 0);
    // The next frame lifts the cancelling, and the same press clicks.
    Frames(1);
    _driver->Press("button");
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(Input().Selected(), &button);
}

// Handlers that throw must not leave a finger or a control half done. The failing DragEnded is
// logged and the area is released all the same; the failing TouchesBegan does not undo the count
// of the one before it. That makes two log lines.
TEST_F(UiTest, FailingHandlersLeaveTouchesWhole) {
    const auto fail = [] { throw std::runtime_error("broken"); };
    auto& area = Make<TouchArea>("area");
    area.DragEnded.Add(fail);
    area.DragBegan.Add([] {});
    int began = 0;
    Input().TouchesBegan.Add([&](int fingers) { began += fingers; });
    Input().TouchesBegan.Add(fail);
    _driver->Drag("area", {0, 30});
    EXPECT_FALSE(area.IsPressed());
    EXPECT_EQ(began, 1);
    EXPECT_EQ(_lines.size(), 2u);
    Input().CancelTouches();
    // Ignored until the next frame, so TouchesBegan does not run and the count stays.
    Touch(0, {540, 960}, Phase::Began);
    EXPECT_EQ(began, 1) << "it counts as cancelled";
}

// A position of 1 is the top of a list and 0 its end. With a duration the list glides, without one
// it jumps at once.
TEST_F(UiTest, ListsGlideToAnElement) {
    auto& list = Make<ScrollView>("list");
    list.Transform().SetSize({600, 400});
    std::vector<RectTransform*> rows;
    for (int i = 0; i < 10; ++i) {
        rows.push_back(&list.Content().Create<Panel>().Transform());
        rows.back()->SetSize({600, 100});
    }
    const auto top = [&] { return list.Transform().WorldArea().Max().y; };
    list.ScrollToTop(*rows[3], 0.5f);
    // Starting a glide moves nothing yet; the frames do.
    EXPECT_EQ(list.NormalizedPosition().y, 1);
    Frames(30);
    EXPECT_NEAR(rows[3]->WorldArea().Max().y, top(), 0.1f);
    list.ScrollToCenter(*rows[5]);
    EXPECT_NEAR(rows[5]->WorldArea().Center().y, list.Transform().WorldArea().Center().y, 0.1f);
    // The last row can't reach the top, as nothing follows it; the list stops at its end.
    list.ScrollToTop(*rows[9]);
    EXPECT_EQ(list.NormalizedPosition().y, 0) << "as far as it goes";

    list.SetNormalizedPosition({0, 1});
    list.ScrollToTop(*rows[5], 0.5f);
    Frames(2);
    // Two frames into the glide the position is set by hand. The glide has to stop there, or it
    // would carry the list off again.
    list.SetNormalizedPosition({0, 1});
    Frames(30);
    EXPECT_EQ(list.NormalizedPosition().y, 1) << "whoever scrolls ends the glide";
    list.SetAlpha(0);
    // A jump ends a running glide, but it must leave other tweens of the same list alone, so the
    // fade still reaches 1.
    Fade(list, 1, 0.5f);
    list.ScrollToTop(*rows[3]);
    Frames(30);
    EXPECT_EQ(list.Alpha(), 1);

    // Higher than all ten rows together, so there is nothing to scroll and the first row stays at
    // the top.
    list.Transform().SetHeight(2000);
    list.ScrollToTop(*rows[9]);
    EXPECT_NEAR(rows[0]->WorldArea().Max().y, top(), 0.1f) << "all of it shows";
}

// Two panels of 190 overflow the list's height of 300, and the list with two more overflows the
// page's 400. One turn brings the list to its end; it then declines the wheel, and UiInput passes
// the next turn to the page.
TEST_F(UiTest, AListAtItsEndLeavesTheWheelToTheOneAround) {
    auto& page = Make<ScrollView>("page");
    page.Transform().SetSize({600, 400});
    auto& list = page.Content().Create<ScrollView>();
    list.Transform().SetHeight(300);
    for (auto* scroll : {&list, &page})
        for (int i = 0; i < 2; ++i) scroll->Content().Create<Panel>().Transform().SetSize({600, 190});
    const auto turn = [&] { Input().Handle(WheelEvent{{540, 900}, {0, -1}}); };
    turn();
    EXPECT_EQ(list.NormalizedPosition().y, 0);
    EXPECT_EQ(page.NormalizedPosition().y, 1);
    turn();
    EXPECT_LT(page.NormalizedPosition().y, 1);
}

// A row that notices careless reuse. Show expects the view to be blank, and OnDisable makes it so:
// a list has to switch a view off before it gives it another value.
struct Entry : Component {
    Slot<Button> pick{this, "pick"};
    void Show(int value) {
        EXPECT_EQ(shown, -1);
        pick->SetText(std::to_string(shown = value));
    }
    void OnDisable() override { shown = -1; }
    int shown = -1;
};

TEST_F(UiTest, ListsMakeOnlyTheViewsThatShow) {
    auto& list = Make<ListView>("list");
    list.Transform().SetSize({600, 800});
    std::vector<int> values(1000);
    std::iota(values.begin(), values.end(), 0);
    list.Show<Entry>(values, &Entry::Show);
    // Counts hidden views as well, so spares that pile up would be noticed.
    size_t views = _root->GetAllInChildren<Entry>(true).size();
    EXPECT_LT(views, 12u);
    EXPECT_EQ(static_cast<Entry*>(list.ViewOf(0))->pick->Text(), "0");

    int clicks = 0;
    static_cast<Entry*>(list.ViewOf(1))->pick->Clicked.Add([&] { ++clicks; });
    // The finger goes down on one of the rows' buttons. Once the list takes the drag the press is
    // over, so nothing is clicked, and the list runs on by itself until it comes to rest.
    _driver->Drag("list", {0, 300});
    EXPECT_EQ(clicks, 0);
    EXPECT_GT(list.Velocity().y, 0);
    EXPECT_LT(list.NormalizedPosition().y, 1);
    Frames(200);
    EXPECT_EQ(list.Velocity().y, 0);

    list.ScrollTo(999);
    EXPECT_EQ(list.NormalizedPosition().y, 0);
    EXPECT_EQ(static_cast<Entry*>(list.ViewOf(999))->pick->Text(), "999");
    // Rows out of sight give up their views for others, so the far end needs at most two more than
    // the beginning.
    EXPECT_EQ(list.ViewOf(0), nullptr);
    EXPECT_LE(_root->GetAllInChildren<Entry>(true).size(), views + 2);

    // The list is far down when its content shrinks to two rows.
    values.resize(2);
    list.Show<Entry>(values, &Entry::Show);
    Frames(90);  // glides back from beyond its end
    EXPECT_EQ(list.NormalizedPosition().y, 1);
    EXPECT_EQ(_root->GetAllInChildren<Entry>().size(), 2u);
}

// Rows with heights of their own are not known before they have been shown. The list may correct
// itself as they come, but what is on the screen must not jump.
TEST_F(UiTest, RowsOfTheirOwnHeightStayWhereTheyAre) {
    auto& list = Make<ListView>("list");
    list.Transform().SetSize({600, 800});
    const auto fill = [](Label& row, size_t index) {
        std::string text = std::to_string(index);
        // Extra lines by index go 0, 2, 4, 1, 3 and round again, so neighbours differ in height.
        for (size_t line = index * 7 % 5; line > 0; --line) text += "\nmore";
        row.SetText(text);
    };
    list.SetOwnHeights();
    list.Show<Label>(10'000, fill);
    const auto areaOf = [&](size_t index) { return list.ViewOf(index)->Host().AsRect()->WorldArea(); };
    const auto views = [&] { return _root->GetAllInChildren<Label>(true).size(); };
    EXPECT_LT(views(), 25u);
    // Runs down for as long as there is a next view; neighbours must be a gap of 24 apart,
    // whatever their heights.
    for (size_t i = 0; list.ViewOf(i + 1); ++i)
        EXPECT_NEAR(areaOf(i).Min().y - areaOf(i + 1).Max().y, 24, 0.1f) << i;

    list.ScrollTo(9'999);
    Frames(1);
    EXPECT_NEAR(areaOf(9'999).Min().y, list.Transform().WorldArea().Min().y, 1);
    size_t seen = 9'999;
    for (int i = 0; i < 40; ++i) {  // upwards, past rows that nobody has measured
        while (list.ViewOf(seen - 1)) --seen;
        const float before = areaOf(seen).Max().y;
        // Minus 60 brings older rows in from above. The row watched has to move down by exactly
        // these 60, however high the new ones turn out to be.
        list.ScrollUp(-60);
        Frames(1);
        ASSERT_NEAR(areaOf(seen).Max().y, before - 60, 0.5f) << i;
    }
    EXPECT_LT(views(), 30u);

    // Older ones come, even while a finger pulls.
    const float before = areaOf(seen).Max().y;
    // Twenty rows are put in front, so what was row seen is now seen + 20 and has to stand where
    // it stood.
    list.Update(10'020, 20);
    Frames(1);
    ASSERT_TRUE(list.ViewOf(seen + 20));
    EXPECT_NEAR(areaOf(seen + 20).Max().y, before, 0.5f);
}

// Two sections lie one below the other in the same scroll view. Each makes views just for what its
// window shows, so at the top the second one has none, and at the bottom the first has none.
TEST_F(UiTest, SectionsOfOneScrollViewShareItsWindow) {
    auto& scroll = Make<ScrollView>("scroll");
    scroll.Transform().SetSize({600, 800});
    std::vector<int> low(50), high(50);
    std::iota(low.begin(), low.end(), 0);
    std::iota(high.begin(), high.end(), 100);
    const auto add = [&](std::vector<int>& values) -> ListSection& {
        scroll.Content().AddChild("title").Add<Label>().SetText("Friends");
        auto& section = scroll.Content().AddChild("section").Add<ListSection>();
        section.Show<Entry>(values, &Entry::Show);
        return section;
    };
    auto &first = add(low), &second = add(high);
    const auto shown = [](ListSection& section) { return section.Host().GetAllInChildren<Entry>().size(); };
    Frames(2);
    EXPECT_GT(shown(first), 4);
    EXPECT_LT(shown(first), 12);
    EXPECT_EQ(shown(second), 0);
    // The section takes the room of its fifty rows although few of them have views; otherwise the
    // scroll view could not reach them.
    EXPECT_GT(first.Transform().Height(), 50 * 100);

    scroll.SetNormalizedPosition({0, 0});
    Frames(1);
    EXPECT_EQ(shown(first), 0);
    ASSERT_TRUE(second.ViewOf(49));
    EXPECT_EQ(static_cast<Entry*>(second.ViewOf(49))->pick->Text(), "149");
    const Rect last = second.ViewOf(49)->Host().AsRect()->WorldArea();
    EXPECT_NEAR(last.Min().y, scroll.Transform().WorldArea().Min().y, 1);

    // Without the second section the content ends much earlier, and the view glides back to rows
    // of the first.
    second.Hide();  // folded
    Frames(90);
    EXPECT_GT(shown(first), 4);
    second.Host().SetActive(true);
    scroll.SetNormalizedPosition({0, 0});
    Frames(1);
    // Hiding had set the rows back to -1, so this value shows that they were filled again after
    // the section returned.
    EXPECT_EQ(static_cast<Entry*>(second.ViewOf(49))->shown, 149);
    std::reverse(high.begin(), high.end());
    // The same number of rows with other values: views already in sight have to be filled anew.
    second.Show<Entry>(high, &Entry::Show);
    EXPECT_EQ(static_cast<Entry*>(second.ViewOf(49))->shown, 100);
}

TEST_F(UiTest, FieldsTakeWhatIsTyped) {
    auto& field = Make<TextField>("field");
    field.SetLimit(5);
    std::vector<std::string> submitted;
    field.Submitted.Add([&](const std::string& text) { submitted.push_back(text); });
    auto key = [&](Key key, bool shift = false) { Input().Handle(KeyEvent{key, true, false, false, shift}); };
    // The line break is dropped in a field of one line, and the limit counts characters, not
    // bytes: the five that stay take six bytes in UTF-8.
    _driver->Type("field", "Zoë\n&Ana");
    EXPECT_EQ(field.Value(), "Zoë&A");
    // Two steps left from the end put the caret behind the ë, which the backspace then takes out
    // whole.
    key(Key::Left);
    key(Key::Left);
    key(Key::Backspace);
    EXPECT_EQ(field.Value(), "Zo&A");
    key(Key::End);
    // With shift the caret selects what it passes; the text typed next replaces the selection.
    key(Key::Left, true);
    key(Key::Left, true);
    EXPECT_EQ(field.Selection(), "&A");
    Input().Handle(TextEvent{"ë"});
    key(Key::Enter);
    EXPECT_THAT(submitted, ElementsAre("Zoë"));
    field.SetPassword(true);
    // One dot for each character, and the driver's dump must not give the text away either.
    EXPECT_EQ(field.Layout().PlainText(), "\u2022\u2022\u2022");
    EXPECT_EQ(_driver->Dump().find("Zoë"), std::string::npos);

    int backs = 0;
    Input().BackPressed.Add([&] { ++backs; });
    _driver->Back();  // leaves the field first
    EXPECT_FALSE(field.IsSelected());
    _driver->Back();
    EXPECT_EQ(backs, 1);
}

TEST_F(UiTest, FieldsKeepTheirSizeAndShowTheCaret) {
    auto& field = Make<TextField>("field");
    const float width = field.Transform().Width();
    // Far more than fits; the text has to move inside the field instead of widening it.
    _driver->Type("field", std::string(200, 'x'));
    EXPECT_EQ(field.Transform().Width(), width);
    field.SetMultiline(true);
    field.Transform().SetSize({500, 200});
    // The field is centred on the screen, so its box from 860 to 1060 is the same counted from the
    // top or the bottom, and paint records can be compared with it.
    const Rect box = field.Transform().WorldArea();
    auto records = Drawn();
    EXPECT_GE(records.back().area.y, box.y) << "the caret, behind the last line";
    EXPECT_LE(records.back().area.Max().y, box.Max().y);
    // The caret is painted last and the text just before it.
    const float top = records[records.size() - 2].area.y;
    field.Select(0, 0);
    records = Drawn();
    EXPECT_GT(records[records.size() - 2].area.y, top + 100) << "the text comes down to its beginning";
    EXPECT_GE(records.back().area.y, box.y);
}

// The handlers destroy the very control that is calling them. The dropdown must not go on to run
// Closed, and the group has to bear it that switching b on switches a off, whose handler takes the
// whole group away.
TEST_F(UiTest, HandlersMayDestroyTheControl) {
    auto& dropdown = Make<Dropdown>("dropdown");
    dropdown.SetOptions({"one", "two"});
    int closed = 0;
    dropdown.Closed.Add([&] { ++closed; });
    dropdown.Changed.Add([&] { dropdown.Host().DestroyNow(); });
    _driver->Press("dropdown");
    _driver->Press("two");
    EXPECT_EQ(closed, 0);

    auto& group = Make<ToggleGroup>("group");
    auto &a = group.Host().AddChild("a").Add<Toggle>(), &b = group.Host().AddChild("b").Add<Toggle>();
    a.SetOn(true);
    a.Changed.Add([&] { group.Host().DestroyNow(); });
    b.SetOn(true);
    EXPECT_EQ(_driver->Find("group"), nullptr);
}

// To cover 200 by 100 the picture of 10 by 40 would grow to 200 by 800. What hangs over has to be
// cut from the picture, while the painted area stays the frame.
TEST_F(UiTest, PicturesCoverTheirFrameWithoutLeavingIt) {
    auto& picture = Make<Picture>("picture");
    picture.SetFit(Picture::Fit::Cover);
    picture.SetTexture(std::make_shared<Texture>(Image({10, 40})));
    picture.Transform().SetSize({200, 100});
    const auto records = Drawn();
    ASSERT_EQ(records.size(), 1u);
    EXPECT_EQ(records[0].area.Size(), glm::vec2(200, 100));
}

TEST_F(UiTest, LinksAreWhereTheyAreDrawn) {
    auto& label = Make<Label>("label");
    label.SetText("<link=\"a\">wide link</link>");
    label.SetAlign(TextAlign::Center);
    label.SetIcon("star");
    label.Transform().SetSize({800, 100});
    const Rect area = label.Transform().WorldArea();
    float first = 0, last = 0;
    // Feels its way along the middle of the label, pixel by pixel, for the first and last place
    // where the link answers.
    for (float x = area.x; x < area.Max().x; ++x)
        if (label.LinkAt({x, 960}) == "a") first = first > 0 ? first : x, last = x;
    EXPECT_GT(last - first, 100);
    // The icon and the space behind it stand left of the text, so the middle of both together is
    // found by counting them in.
    const float beside = label.GetStyle().iconSize + label.GetStyle().spacing;
    EXPECT_NEAR((first - beside + last) / 2, area.Center().x, 2) << "icon and text are centred together";
}

TEST_F(UiTest, TogglesSlidersAndDropdowns) {
    auto& group = Make<ToggleGroup>("group");
    group.Host().Add<Column>();
    auto &a = group.Host().AddChild("a").Add<Toggle>(), &b = group.Host().AddChild("b").Add<Toggle>();
    a.SetOnWithoutNotify(true);
    std::string heard;
    a.Changed.Add([&](bool on) { heard += on ? "a+" : "a-"; });
    b.Changed.Add([&](bool on) { heard += on ? "b+" : "b-"; });
    // The group switches the old one off before the new one reports. A second press on b changes
    // nothing, as it is already on.
    _driver->Press("b");
    _driver->Press("b");
    EXPECT_EQ(heard, "a-b+");
    // Out of the way: what is made next stands in the same place.
    group.Host().SetActive(false);

    auto& slider = Make<Slider>("slider");
    slider.SetRange(0, 10, true);
    _driver->Press("slider");
    // The driver touches the middle of the slider, which is halfway between 0 and 10.
    EXPECT_EQ(slider.Value(), 5);
    // Far beyond the right end; the value stops at the limit of the range.
    _driver->Drag("slider", {2000, 0});
    EXPECT_EQ(slider.Value(), 10);
    slider.Hide();

    auto& dropdown = Make<Dropdown>("dropdown");
    dropdown.SetOptions({"one", "two", "three"});
    _driver->Press("dropdown");
    _driver->Press("three");
    EXPECT_EQ(dropdown.Value(), 2);
    EXPECT_EQ(_driver->Read("dropdown"), "three");
    EXPECT_FALSE(_driver->Visible("two"));
    std::string told;
    dropdown.Changed.Add([&](int) { told += "changed "; });
    dropdown.ChosenAgain.Add([&] { told += "again "; });
    _driver->Press("dropdown");
    // The prefix says that the entry in the open list is meant. Choosing what is already chosen
    // runs ChosenAgain and not Changed.
    _driver->Press("options/three");
    _driver->Press("dropdown");
    _driver->Press("one");
    EXPECT_EQ(told, "again changed ");

    int backs = 0;
    Input().BackPressed.Add([&] { ++backs; });
    _driver->Press("dropdown");
    // An open list takes the back key for itself and closes; the next one reaches BackPressed.
    _driver->Back();
    EXPECT_FALSE(dropdown.IsOpen());
    _driver->Back();
    EXPECT_EQ(backs, 1);
}

// Touches that hit no element go to layers, which name the node that is meant. Gestures on that
// node hear them, and so do those on the nodes above it.
TEST_F(UiTest, WhatMissesTheUiGoesToTheWorldsGestures) {
    auto& world = _root->AddChild("world");
    world.Add<TouchLayer>();
    auto& house = world.AddChild("house");
    struct HouseLayer : TouchLayer {
        // Here y counts from the bottom, so the taps at 1900 from the top arrive as 20 and hit the
        // house, while the one at 200 arrives as 1720 and misses it.
        Node* Hit(glm::vec2 at) override { return at.y < 500 ? house : nullptr; }
        Node* house = nullptr;
    };
    auto& layer = _root->AddChild("houses").Add<HouseLayer>();
    layer.house = &house;
    // Asked before the layer of the world, which would otherwise take the touch for itself.
    layer.MoveToFront();
    int taps = 0, doubles = 0, starts = 0, ends = 0;
    float scale = 1, turned = 0;
    house.Add<TapGesture>().Tapped.Add([&] { ++taps; });
    auto& twice = world.Add<TapGesture>();
    twice.taps = 2;
    twice.Tapped.Add([&] { ++doubles; });
    auto& pinch = world.Add<TransformGesture>();
    pinch.minFingers = 2;
    pinch.Started.Add([&] { ++starts; });
    pinch.Completed.Add([&] { ++ends; });
    pinch.Changed.Add([&] { scale *= pinch.DeltaScale(), turned += pinch.DeltaRotation(); });
    auto tap = [&](glm::vec2 at) {
        Touch(0, at, Phase::Began);
        Touch(0, at, Phase::Ended);
        Frames(1);
    };
    tap({540, 1900});  // y counts from the top here
    tap({540, 1900});
    EXPECT_EQ(taps, 2);
    // The double tap sits on the world, above the house, and hears both taps.
    EXPECT_EQ(doubles, 1);
    tap({540, 200});
    EXPECT_EQ(taps, 2);
    Input().gestures->SetLayerEnabled("houses", false);
    tap({540, 1900});
    EXPECT_EQ(taps, 2);

    Touch(0, {400, 960}, Phase::Began);
    Touch(1, {600, 960}, Phase::Began);
    // The fingers go from 200 to 400 apart, a scale of 2. The next move keeps them 400 apart and
    // adds just the turn.
    Touch(1, {800, 960}, Phase::Moved);
    Touch(1, {400, 560}, Phase::Moved);  // a quarter turn to the left
    // One finger is fewer than minFingers, so the gesture completes here and not at the end of the
    // second.
    Touch(0, {400, 960}, Phase::Ended);
    EXPECT_EQ(starts, 1);
    EXPECT_EQ(ends, 1);
    EXPECT_NEAR(scale, 2, 1e-4);
    EXPECT_NEAR(turned, 90, 1e-3);
    Touch(1, {400, 560}, Phase::Ended);

    Make<Panel>("cover").Transform().Fill();
    EXPECT_TRUE(Input().IsOverUi({10, 10}));
    // The layer is on again, so it is the panel that keeps the tap from the house.
    Input().gestures->SetLayerEnabled("houses", true);
    tap({540, 1900});
    EXPECT_EQ(taps, 2);
}

// Follows four counters, in the order taps, long presses, failed long presses and clicks, through
// touches on a card in a list. Gestures on the card also hear what happens on the button inside
// it.
TEST_F(UiTest, GesturesOnElementsHearBesideTheControls) {
    int worldTaps = 0, taps = 0, longs = 0, fails = 0, clicks = 0;
    _root->Add<TapGesture>().Tapped.Add([&] { ++worldTaps; });
    auto& list = Make<ScrollView>("list");
    list.Transform().SetSize({600, 400});
    auto& card = list.Content().AddChild("card").Add<Panel>();
    card.Transform().SetSize({600, 1000});
    card.Host().Add<TapGesture>().Tapped.Add([&] { ++taps; });
    auto& longPress = card.Host().Add<LongPressGesture>();
    longPress.LongPressed.Add([&] { ++longs; });
    longPress.Failed.Add([&] { ++fails; });
    card.Host().AddChild("button").Add<Button>().Clicked.Add([&] { ++clicks; });
    const auto heard = [&] { return std::array{taps, longs, fails, clicks}; };
    _driver->Press("card");
    // Letting go early is a tap and at the same time a failed long press.
    EXPECT_EQ(heard(), (std::array{1, 0, 1, 0}));
    _driver->Press("button");
    EXPECT_EQ(heard(), (std::array{2, 0, 2, 1}));
    _driver->LongPress("card");
    EXPECT_EQ(heard(), (std::array{2, 1, 2, 1}));
    auto& button = _driver->Get<Button>("button");
    auto& held = button.Host().Add<LongPressGesture>();
    _driver->LongPress("button");
    EXPECT_EQ(heard(), (std::array{2, 2, 2, 1})) << "letting go after a hold is no tap";
    EXPECT_FALSE(button.IsPressed());
    held.Remove();
    _driver->Drag("card", {0, 25}, 2);  // too short to spoil a tap, were it not the list's
    // The list took the drag, so the card gets no tap and its long press fails.
    EXPECT_EQ(heard(), (std::array{2, 2, 3, 1}));
    // This gesture sits on a node above the canvas, yet touches on elements do not reach it.
    EXPECT_EQ(worldTaps, 0);

    Touch(0, {540, 960}, Phase::Began);
    // Cancelling counts as a failure at once. Holding on for two more seconds must then bring
    // neither a long press nor a second failure.
    longPress.Cancel();
    EXPECT_EQ(fails, 4);
    Frames(60);
    Touch(0, {540, 960}, Phase::Ended);
    EXPECT_EQ(longs, 2);
    EXPECT_EQ(fails, 4);
}

TEST_F(UiTest, CamerasFindWhatIsTouchedInTheWorld) {
    _scope.Single<Physics>();
    _scope.Single<SceneRenderer>();
    auto& camera = _root->Create<Camera>();
    auto& layer = camera.Host().Add<CameraTouchLayer>();
    auto& house = _root->AddChild("house");
    // In front of the camera. The hit comes half a unit nearer, at 9.5, on the side of the wall
    // that faces it.
    house.SetLocalPosition({0, 0, 10});
    auto& wall = house.AddChild("wall");
    wall.Add<Collider>();
    int taps = 0;
    std::optional<glm::vec3> point;
    auto& tap = house.Add<TapGesture>();
    tap.Tapped.Add([&] { ++taps, point = tap.HitPoint(); });
    const glm::vec2 middle(camera.PixelSize() / 2);
    // The camera counts y from the bottom and Touch from the top, so this turns it round; UiInput
    // turns it back.
    const auto touch = [&](glm::vec2 at, Phase phase) {
        Touch(0, {at.x, TheUi().ScreenSize().y - at.y}, phase);
    };
    const auto press = [&](glm::vec2 at) {
        touch(at, Phase::Began);
        touch(at, Phase::Ended);
    };
    press(middle);
    // In the corner there is no wall, so of these two presses one counts. The collider is on the
    // wall, but the tap is heard by the house above it.
    press({1, 1});
    EXPECT_EQ(taps, 1);
    ASSERT_TRUE(point);
    EXPECT_NEAR(point->z, 9.5f, 1e-3f);
    _driver->Tap("wall");
    EXPECT_EQ(taps, 2);
    Make<Button>("cover").Transform().Fill();
    // The button fills the screen, so a finger could not reach the house, and the driver says so.
    EXPECT_THROW(_driver->Tap("house"), std::runtime_error);
    _canvas->Host().DestroyChildren();
    wall.SetLayer(4);
    // Every layer but the wall's own, so the same press finds nothing until the mask is set back.
    layer.layers = ~Physics::Mask(4);
    press(middle);
    EXPECT_EQ(taps, 2);
    layer.layers = Physics::kAllLayers;

    house.Add<DragMover>();
    auto& drag = house.Add<TransformGesture>();
    Frames(1);
    const glm::vec2 by(0, 100);
    touch(middle, Phase::Began);
    touch(middle + by, Phase::Moved);
    // The house follows the finger by as many pixels as it moved, and at the same depth: z stays
    // 10.
    EXPECT_NEAR(camera.WorldToScreen(house.Position()).y, middle.y + by.y, 0.5f);
    EXPECT_NEAR(house.Position().z, 10, 1e-3f);
    // With the gesture off, moving the finger back must not take the house along; it stays above
    // the middle.
    drag.SetEnabled(false);
    touch(middle, Phase::Moved);
    EXPECT_GT(house.Position().y, 0);
    touch(middle, Phase::Ended);
}

}  // namespace
}  // namespace Engine
