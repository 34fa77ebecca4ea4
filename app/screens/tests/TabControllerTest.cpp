/*
 * Builds a controller with the pages Craft, Unlock and Play and moves between them by toggle, by
 * drag and by setting the scroll position. Three pages lie at the normalized positions 0, 0.5 and
 * 1. A page's Value is how much of it is in view, from 0 to 1, and both the current tab and the
 * items that slide in and out follow from the scrolling.
 */
#include "app/screens/TabController.h"
#include "app/screens/tests/ScreenTest.h"

namespace Orvex {
namespace {

// Each page has a control of the same name, so the tests reach it by path, as in "CraftTab/card".
struct CardsTab : TabUI {
    Slot<Button> card{this, "card"};
};

struct Backpack : TabController {
    void OnCreate() override {
        for (const char* name : {"Craft", "Unlock", "Play"}) AddTab<CardsTab>(name);
    }
    void OnScrollFinished() override { ++changes; }
    float Value(int index) { return tabContainers[static_cast<size_t>(index)].Value(); }
    int changes = 0;
};

class TabControllerTest : public ScreenTest {
protected:
    TabControllerTest() {
        Node& canvas = _root->AddChild("canvas");
        canvas.Add<Canvas>();
        _backpack = canvas.Create<Backpack>();
        Run(0.1);
    }
    Backpack& Tabs() { return *_backpack; }
    void ScrollTo(float position) { Tabs().scrollView->SetNormalizedPosition({position, 1}); }

    Ref<Backpack> _backpack;
};

TEST_F(TabControllerTest, TogglesScrollToTheirPages) {
    EXPECT_EQ(Tabs().CurrentTab(), 0);
    EXPECT_TRUE(_driver->CanPress("CraftTab/card"));
    // Pressing the toggle of the open page must not switch it off and leave no page chosen.
    _driver->Press("CraftToggle");  // is on already
    Run(0.1);
    EXPECT_TRUE(_driver->CanPress("CraftTab/card"));
    _driver->Press("UnlockToggle");
    // Stops in mid-scroll: the page is partly in view, and its buttons can't be used until it has
    // arrived.
    Run(0.15);
    EXPECT_FALSE(Tabs().Value(1) == 1 || Tabs().Value(1) == 0);
    EXPECT_FALSE(_driver->Get<Button>("UnlockTab/card").CanBeUsed());
    Run(0.3);
    EXPECT_EQ(Tabs().Value(1), 1);
    EXPECT_EQ(Tabs().CurrentTab(), 1);
    EXPECT_EQ(Tabs().changes, 1);
    EXPECT_TRUE(_driver->CanPress("UnlockTab/card"));
    EXPECT_FALSE(_driver->Get<Toggle>("CraftToggle").IsOn());
}

TEST_F(TabControllerTest, DragsSnapToPages) {
    // Halfway between the first two pages each has the value 0.5, and the tie goes to the later
    // one. The same holds at 0.75.
    ScrollTo(0.25f);
    EXPECT_EQ(Tabs().ClosestTab(), 1);
    EXPECT_EQ(Tabs().Value(0), 0.5f);
    EXPECT_EQ(Tabs().Value(1), 0.5f);
    EXPECT_EQ(Tabs().Value(2), 0);
    ScrollTo(0.75f);
    EXPECT_EQ(Tabs().ClosestTab(), 2);
    ScrollTo(0);
    // The number of frames sets the speed: 200 in 4 frames turns the page, 200 in 100 frames
    // springs back, and a slow 700 is far enough by itself.
    auto drag = [&](float by, int frames) {
        _driver->Drag("scrollView", {by, 0}, frames);
        Run(0.5);
        return Tabs().CurrentTab();
    };
    EXPECT_EQ(drag(-200, 4), 1);    // a flick
    EXPECT_EQ(drag(-200, 100), 1);  // too slow
    EXPECT_EQ(drag(-700, 100), 2);
    // A flick past the last page stays on it.
    EXPECT_EQ(drag(-200, 4), 2);
    EXPECT_TRUE(_driver->CanPress("PlayTab/card"));
    EXPECT_EQ(drag(200, 4), 1);
}

TEST_F(TabControllerTest, LockedTabsAreLeftOut) {
    _driver->Press("PlayToggle");
    Run(0.5);
    Tabs().LockTab("Unlock");
    Run(0.1);
    EXPECT_FALSE(_driver->Visible("UnlockToggle"));
    // Indices count the unlocked tabs only: Play stays in view but moves from 2 to 1, and back to
    // 2 below.
    EXPECT_EQ(Tabs().CurrentTab(), 1);
    EXPECT_TRUE(_driver->CanPress("PlayTab/card"));
    _driver->Get<TabToggle>("UnlockToggle").SetAvailability(true);
    EXPECT_EQ(Tabs().CurrentTab(), 2);

    Tabs().Host().SetActive(false);
    // Set while the controller is inactive; it takes effect when it is switched on again.
    Tabs().SetStartTab(1);
    Tabs().Host().SetActive(true);
    Run(0.5);
    EXPECT_TRUE(_driver->CanPress("UnlockTab/card"));
    // Left between two pages, the controller settles on the nearer one when it returns: 0.9 is
    // closer to Play at 1 than to Unlock at 0.5.
    ScrollTo(0.9f);
    Tabs().Host().SetActive(false);
    Tabs().Host().SetActive(true);
    Run(0.1);
    EXPECT_TRUE(_driver->CanPress("PlayTab/card"));
}

TEST_F(TabControllerTest, TheTabOnItsWayIntoViewCanBeLocked) {
    _driver->Press("PlayToggle");
    // Play is on its way but not there yet, so locking it has to bring Craft back.
    Run(0.1);
    Tabs().LockTab("Play");
    Run(0.5);
    EXPECT_EQ(Tabs().CurrentTab(), 0);
    EXPECT_EQ(Tabs().Value(0), 1);
    EXPECT_TRUE(_driver->CanPress("CraftTab/card"));
}

TEST_F(TabControllerTest, ItemsComeAndGoWithTheirPages) {
    TabUI &craft = *Tabs().tabContainers[0].tab, &unlock = *Tabs().tabContainers[1].tab;
    auto& tip = craft.Host().AddChild("tip").Add<TabItemUI>();
    tip.outPosition = {0, -300};
    auto& both = Tabs().Host().AddChild("both").Add<MultiTabItemUI>();
    both.outPosition = {0, 500};
    both.Tabs = {craft, unlock};
    // The item got its tabs after it was added, so the controller has to gather them anew.
    Tabs().RefreshMultiItems();
    auto height = [](TabItemUI& item) { return std::round(item.Host().AsRect()->AnchoredPosition().y); };
    Run(1);
    EXPECT_EQ(height(tip), 0);
    ScrollTo(0.25f);
    Run(3);
    // Craft is half in view, so its item is half out: -300 * 0.5 = -150. The shared item adds up
    // both pages, 0.5 + 0.5 = 1, and stays in place.
    EXPECT_EQ(height(tip), -150);
    EXPECT_EQ(height(both), 0);
    ScrollTo(1);
    Run(3);
    EXPECT_EQ(height(both), 500);
    ScrollTo(0);
    // A dismissed item stays out even though its page is fully in view.
    tip.DismissItem();
    Run(3);
    EXPECT_EQ(height(tip), -300);
    // The scrolling below must cope with an item that no longer exists.
    tip.Host().Destroy();
    Run(0.1);
    ScrollTo(0.5f);
    Tabs().JumpToPosition(1);
    EXPECT_EQ(Tabs().CurrentTab(), 1);
}

}  // namespace
}  // namespace Orvex
