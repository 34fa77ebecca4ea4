/*
 * Opens sample screens by signal and follows them through ScreenSpawner, from the fade in to the
 * fade out. The ShownBy constants tie an id to a class, the class finds its controls by the names
 * in its layout, and its buttons change the history, to which the spawner answers. The tests look
 * at moments between those steps: a call still running, a fade half done, a screen opened again
 * too early.
 */
#include "app/screens/tests/ScreenTest.h"

namespace Orvex {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The server, as far as the sample needs one.
struct GiftApi : Service {
    // Counts before it waits, so a test can see during that second how many calls have begun.
    Task<std::string> Claim() {
        ++calls;
        co_await Seconds(1);
        co_return "An ox";
    }
    int calls = 0;
};

// Shows the string it was opened with until a claimed gift replaces it. The gift lives in the
// label only, so opening the screen again brings the first text back.
class GiftScreen : public ScreenFor<std::string> {
    Slot<Label> _title{this, "title"}, _message{this, "message"};
    Slot<Button> _claimButton{this, "claimButton"}, _backButton{this, "backButton"};
    Inject<GiftApi> _gifts;

    void OnCreate() override {
        _title->SetText("Today's gift");
        OnTap(_claimButton, &GiftScreen::Claim);
        OnTap(_backButton, &GiftScreen::GoBack);
    }
    void OnOpen(const std::string& name) override { _message->SetText("For you " + name); }
    Task<> Claim() {
        // The player can leave during this wait, and then the label below is gone with the screen.
        // The first test does just that.
        std::string gift = co_await _gifts->Claim();
        _message->SetText(gift);
    }
};
constexpr ScreenId<std::string> kGiftFor{"Gift"};
const ShownBy<GiftScreen> kGift{kGiftFor};
// The names before the styles are those the Slots look for; the text after the colon becomes the
// button's label.
constexpr const char* kGiftLayout = R"({"style": "screen", "column": [
    "title title", "message center", "space", {"row": ["backButton", "claimButton primary: Take it"]}]})";

struct ShopScreen : Screen {
    Slot<Button> giftButton{this, "giftButton"}, askButton{this, "askButton"};
    void OnCreate() override {
        OnTap(giftButton, [this] { Open("Gift"); });
        OnTap(askButton, [this] { Open("Question"); });
    }
};
const ShownBy<ShopScreen> kShop{"Shop"};

struct QuestionScreen : Screen {
    Slot<Button> noButton{this, "noButton"};
    void OnCreate() override { OnTap(noButton, &QuestionScreen::Close); }
};
const ShownBy<QuestionScreen> kQuestion{"Question", {.behind = Behind::Screen}};

struct SessionScreen : Screen {
    Slot<Button> endButton{this, "endButton"};
    void OnCreate() override { OnTap(endButton, &SessionScreen::GoBack); }
    // `sessions` counts the screens alive and `most` the highest count so far. Had a second one
    // opened before the first was destroyed, `most` would be 2.
    static inline int sessions = 0, most = 0;
    void OnOpen() override { most = std::max(most, ++sessions); }
    void OnDestroy() override { --sessions; }
};
const ShownBy<SessionScreen> kSession{"Session", {.behind = Behind::Screen}};

struct Nothing {};
// Asks for a type that the fixture doesn't register, so this screen can't be made.
struct BrokenScreen : Screen {
    Inject<Nothing> _missing;
};
const ShownBy<BrokenScreen> kBroken{"Broken"};

class ScreenSpawnerTest : public ScreenTest {
protected:
    ScreenSpawnerTest() {
        // GiftScreen exists only here, so its layout has to be written before a test opens it.
        Layout("GiftScreen", kGiftLayout);
        _scope.Single<GiftApi>();
        _root->Create<ScreenSpawner>();
        Run(0.1);
    }
    // Half a second covers a fade. Tests that look into the middle of one use Fire and their own
    // Run.
    void Open(const char* id) {
        Fire(OpenScreenSignal{id});
        Run(0.5);
    }
};

TEST_F(ScreenSpawnerTest, AScreenOpensCallsTheServerAndCloses) {
    Open("Shop");
    _driver->Press("giftButton");
    EXPECT_TRUE(_driver->Visible("Shop"));  // until the other has faded in
    Run(0.5);
    EXPECT_FALSE(_driver->Visible("Shop"));
    // Opened by its bare id, the screen gets an empty name.
    EXPECT_EQ(_driver->Read("message"), "For you ");
    EXPECT_EQ(_driver->Read("claimButton"), "Take it");
    _driver->Press("claimButton");
    Run(0.5);
    _driver->Press("claimButton");  // the first call still runs
    EXPECT_EQ(_scope.Get<GiftApi>().calls, 1);
    Run(1);
    EXPECT_EQ(_driver->Read("message"), "An ox");
    _driver->Press("claimButton");
    Run(0.5);
    // A third press has started another call, and its second ends within the Run below, after the
    // screen has gone.
    _driver->Press("backButton");  // while the call runs
    Run(2);
    EXPECT_TRUE(_driver->CanPress("giftButton"));
    EXPECT_EQ(_driver->Find("message"), nullptr);
    EXPECT_THAT(History(), ElementsAre("Shop"));
}

TEST_F(ScreenSpawnerTest, AScreenComesBackWithWhatItWasOpenedWith) {
    Fire(kGiftFor.With("Ada"));
    Run(0.5);
    EXPECT_EQ(_driver->Read("message"), "For you Ada");
    _driver->Press("claimButton");
    Run(1.5);
    EXPECT_EQ(_driver->Read("message"), "An ox");
    Open("Shop");
    // OnOpen runs again with "Ada", so the claimed "An ox" is gone.
    _driver->Back();
    Run(0.5);
    EXPECT_EQ(_driver->Read("message"), "For you Ada");
    // For a screen that takes a string, CardId carries it. The screen is already on top and still
    // takes the new value.
    Fire(OpenScreenSignal{.Screen = "Gift", .CardId = "Bob"});  // by hand
    Run(0.1);
    EXPECT_EQ(_driver->Read("message"), "For you Bob");
}

TEST_F(ScreenSpawnerTest, TheBackKeyLeavesWhatAFingerCouldReach) {
    Open("Shop");
    Open("Gift");
    // Lies on a canvas of its own above the screens and catches touches. The back key follows the
    // same rule as a finger and does nothing while it is covered.
    auto& cover = _root->Create<Canvas>().Host().Create<TouchArea>();
    cover.Transform().Fill();
    _driver->Back();
    EXPECT_THAT(History(), ElementsAre("Shop", "Gift"));
    cover.Hide();
    _driver->Back();
    EXPECT_THAT(History(), ElementsAre("Shop"));
}

TEST_F(ScreenSpawnerTest, AQuestionLeavesTheScreenBelowInSight) {
    Open("Shop");
    _driver->Press("askButton");
    Run(0.5);
    EXPECT_TRUE(_driver->Visible("giftButton"));
    // Gift hides both: the question below it and the Shop that showed behind the question.
    Open("Gift");
    EXPECT_FALSE(_driver->Visible("noButton"));
    EXPECT_FALSE(_driver->Visible("giftButton"));
    _driver->Press("Gift/backButton");
    Run(0.5);
    EXPECT_TRUE(_driver->Visible("giftButton"));
    _driver->Press("noButton");
    Run(0.5);
    EXPECT_TRUE(_driver->CanPress("giftButton"));
    // No class here shows WorldView, yet the Shop gives way to it, unlike with the unknown id
    // "Typo".
    Open("WorldView");
    EXPECT_FALSE(_driver->Visible("giftButton"));
}

TEST_F(ScreenSpawnerTest, AScreenThatIsOpenedAgainWhileItFadesEndsFirst) {
    Open("Shop");
    Open("Session");
    _driver->Press("endButton");
    // Short enough that the old Session is still fading out when the next signal asks for a new
    // one.
    Run(0.1);
    Fire(OpenScreenSignal{"Session"});
    Open("Question");
    EXPECT_EQ(SessionScreen::sessions, 1);
    EXPECT_EQ(SessionScreen::most, 1);
    EXPECT_THAT(History(), ElementsAre("Shop", "Session", "Question"));
    EXPECT_TRUE(_driver->Visible("endButton"));
    EXPECT_TRUE(_driver->CanPress("noButton"));
}

TEST_F(ScreenSpawnerTest, WhatShowsThroughFadesWithTheScreenThatReplacesIt) {
    // Unlike the gift's layout this one has no "screen" style, so what lies below would show
    // through it.
    Layout("ShopScreen", R"({"at": "fill", "column": ["giftButton"]})");
    Layout("GiftScreen", kGiftLayout);
    const auto alphaOf = [&](const char* screen) { return _driver->Get<CanvasGroup>(screen).Alpha(); };
    Fire(OpenScreenSignal{"Gift"});
    Run(1);
    Fire(OpenScreenSignal{"Shop"});
    Run(0.2);
    // The Shop wouldn't cover Gift, so Gift has to fade out along with the change.
    EXPECT_LT(alphaOf("Gift"), 0.5f);
    Run(1);
    Fire(OpenScreenSignal{"Gift"});
    Run(0.2);
    EXPECT_EQ(alphaOf("Shop"), 1);  // covered soon
}

TEST_F(ScreenSpawnerTest, WhatCantOpenLeavesThePlayerWhereHeIs) {
    Open("Shop");
    Open("Typo");
    EXPECT_THAT(_lines, ElementsAre("nobody shows the screen \"Typo\""));
    EXPECT_TRUE(_driver->CanPress("giftButton"));
    Open("Broken");
    EXPECT_THAT(_lines.back(), HasSubstr("the screen Broken"));
    // An id that nobody shows stays in the history, while a screen that failed to open doesn't.
    EXPECT_THAT(History(), ElementsAre("Shop", "Typo"));
    _driver->Press("giftButton");
    Run(0.5);
    EXPECT_TRUE(_driver->CanPress("claimButton"));
}

}  // namespace
}  // namespace Orvex
