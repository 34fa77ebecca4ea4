/*
 * Puts dialogs, blockers, sliding panels, scroll rows and a collapsable panel into a scene and
 * judges them by what the driver can see, read and press. Time passes in steps of the loop, so the
 * calls of Run between an action and its check give animations and coroutines room to finish.
 * Several tests end an Owner or destroy a node on purpose, to see that whatever depended on it
 * ends too.
 */
#include "app/screens/CollapsablePanel.h"
#include "app/screens/FullScreenBlocker.h"
#include "app/screens/Modals.h"
#include "app/screens/ScrollViewButton.h"
#include "app/screens/UiGenericConfirmation.h"
#include "app/screens/tests/ScreenTest.h"
#include "engine/ui/Gestures.h"

namespace Orvex {
namespace {

using testing::ElementsAre;

class ModalsTest : public ScreenTest {
protected:
    ModalsTest() {
        _canvas = &_root->AddChild("canvas");
        _canvas->Add<Canvas>();
        Run(0.1);
    }
    Node* _canvas;
};

TEST_F(ModalsTest, AsksOneQuestionAtATime) {
    _root->Create<GenericConfirmations>();
    Run(0.1);
    int yes = 0, no = 0;
    GenericConfirmationSignal question{.DescriptionText = "Leave the quest?", .OnPrimaryClick = [&] {
                                           ++yes;
                                           // Fired while the first question still stands, as its
                                           // callback is part of it. The refusal is the one log
                                           // line expected below.
                                           Fire(GenericConfirmationSignal{});
                                       }};
    Fire(question);
    Run(0.5);
    EXPECT_FALSE(_driver->Visible("title"));
    EXPECT_FALSE(_driver->Visible("secondaryButton"));
    EXPECT_EQ(_driver->Read("description"), "Leave the quest?");
    EXPECT_EQ(_driver->Read("primaryButton"), "Ok");
    _driver->Press("primaryButton");
    Run(0.5);
    EXPECT_EQ(yes, 1);
    EXPECT_FALSE(_driver->Visible("primaryButton"));
    EXPECT_THAT(_lines, ElementsAre("GenericConfirmationSignal fired before an existing confrimation has "
                                    "resolved. Ignoring."));

    question.HasSecondaryButton = true;
    question.OnSecondaryClick = [&] { ++no; };
    {
        Owner asker;
        // The question now hangs on an owner that lives as long as this block.
        question.Asker = asker;
        Fire(question);
        Run(0.5);
        EXPECT_EQ(_driver->Read("secondaryButton"), "Cancel");
        // Leaving by the back key counts as the secondary answer, so `no` becomes 1.
        _driver->Back();
        Run(0.5);
        EXPECT_EQ(no, 1);
        EXPECT_FALSE(_driver->Visible("secondaryButton"));
        // The earlier question has resolved, so the same signal is taken again. It is left open,
        // and the end of the block takes its asker away.
        Fire(question);
        Run(0.5);
        EXPECT_TRUE(_driver->Visible("secondaryButton"));
    }
    Run(0.5);  // whoever asked is gone
    EXPECT_FALSE(_driver->Visible("primaryButton"));
    // Neither the back key nor the withdrawn question may run the primary callback.
    EXPECT_EQ(yes, 1);
}

// Asks a second question in the place of the first.
class Report : public Dialog {
public:
    // Gives the name after two presses of yesButton, or an empty string when noButton is chosen at
    // the first step. The dialog stays up between the steps, so whoever awaits it sees one answer.
    Task<std::string> Run(std::string name) {
        _text->SetText("Report " + name + "?");
        const Button* answer = co_await Choice(*_yesButton, *_noButton);
        if (answer == &*_noButton) co_return "";
        _text->SetText("Thank you");
        co_await Choice(*_yesButton);
        co_return name;
    }

private:
    Slot<Label> _text{this, "text"};
    Slot<Button> _yesButton{this, "yesButton"}, _noButton{this, "noButton"};
};

// Awaits the dialog the way a game component would. `hasAnswer` tells an empty answer from one
// that hasn't come yet, which `reported` alone can't.
struct Reporter : Component {
    Task<> Act() {
        reported = co_await Ask<Report>(*this, "Ada");
        hasAnswer = true;
    }
    std::string reported;
    bool hasAnswer = false;
};

TEST_F(ModalsTest, AQuestionIsAwaited) {
    auto& reporter = _root->Create<Reporter>();
    const auto ask = [&] {
        reporter.hasAnswer = false;
        reporter.Act();
        Run(0.5);
        EXPECT_EQ(_driver->Read("text"), "Report Ada?");
    };
    ask();
    _driver->Press("yesButton");
    Run(0.5);
    // The first press only leads to "Thank you"; Run inside the dialog still waits for the second.
    EXPECT_FALSE(reporter.hasAnswer);
    _driver->Press("yesButton");
    Run(0.5);
    EXPECT_EQ(reporter.reported, "Ada");
    EXPECT_FALSE(_driver->Visible("text"));
    ask();
    _driver->Back();
    Run(0.5);
    EXPECT_EQ(reporter.reported, "");
    ask();
    // The asker has to be resumed even when the dialog is destroyed under it, or Act would hang
    // for good.
    _root->GetInChildren<Report>()->Host().Destroy();  // by whoever clears the scene
    Run(0.1);
    EXPECT_TRUE(reporter.hasAnswer);
    ask();
    // The other way round: with the asker gone, the dialog must not stay on screen.
    reporter.Host().Destroy();
    Run(0.5);
    EXPECT_FALSE(_driver->Visible("text"));
}

TEST_F(ModalsTest, ABlockedScreenEndsWithItsHolder) {
    _root->Create<FullScreenBlocker>();
    int clicks = 0;
    auto& button = _canvas->AddChild("button").Add<Button>();
    button.Clicked.Add([&] { ++clicks; });
    Run(0.1);
    auto& gestures = *Input().gestures;
    {
        Owner first, second;
        // Lets go before it has ever blocked; the blocks that follow must hold all the same.
        Fire(BlockScreenSignal(false, first));
        Fire(BlockScreenSignal(true, first));
        Fire(BlockScreenSignal(true, second));
        EXPECT_FALSE(_driver->CanPress("button"));
        EXPECT_FALSE(gestures.Enabled());
        // The second holder still keeps the button blocked, though gestures are back on: the two
        // states don't go together.
        Fire(BlockScreenSignal(false, first));
        EXPECT_FALSE(_driver->CanPress("button"));
        EXPECT_TRUE(gestures.Enabled());
        // Both owners now hold a block when the scope ends, and nobody sends a release. Their end
        // alone has to free the screen.
        Fire(BlockScreenSignal(true, first));
    }
    Run(0.1);
    EXPECT_TRUE(gestures.Enabled());
    _driver->Press("button");
    EXPECT_EQ(clicks, 1);
}

TEST_F(ModalsTest, PanelsSlideInAndOut) {
    auto& panel = _canvas->AddChild("panel").Add<Panel>();
    panel.Transform().SetMinSize({0, 300});
    auto& modal = panel.Host().Add<ModalAnimation>();
    auto bottom = [&] { return panel.Transform().WorldArea().y; };
    EXPECT_FALSE(_driver->Visible("panel"));
    modal.Show();
    // The panel is 300 high, so with its lower edge at -300 it starts just below the canvas and
    // slides up to 0.
    EXPECT_EQ(bottom(), -300);
    Run(0.2);
    float halfway = bottom();
    EXPECT_GT(halfway, -300);
    // Showing means fully arrived, not on the way.
    EXPECT_FALSE(modal.IsShowing());
    modal.Hide();
    // Hide turns round from where the panel is; a jump to either end would be seen.
    EXPECT_EQ(bottom(), halfway);
    Run(0.5);
    EXPECT_FALSE(_driver->Visible("panel"));
    modal.Show();
    Run(0.5);
    EXPECT_EQ(bottom(), 0);
    EXPECT_TRUE(modal.IsShowing());

    auto& ok = _canvas->Create<OKModal>();
    int pressed = 0;
    ok.OnOKButton.Add([&] { ++pressed; });
    _driver->Press("okButton");
    EXPECT_EQ(pressed, 1);
    EXPECT_FALSE(_driver->Visible("okButton"));
}

TEST_F(ModalsTest, RowsSpringBackAndAreNotPressedByScrolling) {
    auto& list = _canvas->AddChild("list").Add<ScrollView>();
    list.Transform().SetSize({600, 400});
    int clicks = 0;
    for (int i = 0; i < 9; ++i) {
        auto& row = list.Content().AddChild("row").Add<ScrollViewButton>();
        // The third row is mirrored before it is ever pressed, so its resting scale is -1.
        row.Host().SetLocalScale({i == 2 ? -1 : 1, 1, 1});
        row.Clicked.Add([&] { ++clicks; });
    }
    Run(0.1);
    const Node& row = *list.Content().Children()[1];
    // A drag that starts on a row scrolls the list: it must not count as a click, and the row has
    // to return to its full scale.
    _driver->Drag("row", {0, 100});
    Run(0.5);
    EXPECT_EQ(clicks, 0);
    EXPECT_EQ(row.LocalScale().x, 1);
    const Node& mirrored = *list.Content().Children()[2];
    auto& button = *mirrored.Get<ScrollViewButton>();
    // Called directly and without a release, so that the row stays pressed while its scale
    // settles.
    button.OnPress({});
    Run(0.5);
    // Pressing shrinks to 0.95 of the resting scale: -1 * 0.95 = -0.95. A fixed 0.95 would flip
    // the mirrored row.
    EXPECT_NEAR(mirrored.LocalScale().x, -0.95f, 1e-4);
    _driver->Press("row");
    EXPECT_EQ(clicks, 1);
}

TEST_F(ModalsTest, PanelsCollapse) {
    auto& panel = _canvas->Create<CollapsablePanel>();
    Run(0.5);
    EXPECT_FALSE(panel.Collapsed());
    panel.collapsedYPosition = -250.f;
    RectTransform& body = *_driver->Find("collapsablePanel")->AsRect();
    _driver->Press("collapseButtonToggle");
    Run(0.5);
    EXPECT_TRUE(panel.Collapsed());
    EXPECT_EQ(body.AnchoredPosition().y, -250);
    // Expanding from code must also switch the toggle off, or the next press on it would go the
    // wrong way.
    panel.OnCollapseToggle(false);
    Run(0.5);
    EXPECT_EQ(body.AnchoredPosition().y, 0);
    EXPECT_FALSE(_driver->Get<Toggle>("collapseButtonToggle").IsOn());
}

}  // namespace
}  // namespace Orvex
