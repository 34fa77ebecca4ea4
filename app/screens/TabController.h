#pragma once

#include "app/screens/TabItemUI.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// Tells about the drags of the scroll view on its node.
class DragHandler : public Component {
public:
    HandlerList<> BeginDragEvent, DragEvent, EndDragEvent;
    HandlerList<float> EndDragEventData;  // pixels to the right in the last frame

    void OnCreate() override;

private:
    void OnDrag(const Touch& touch);
    float _moved = 0;
    int64_t _frame = 0;
};

// The toggle of a page, with an icon that grows while it is on.
class TabToggle : public Toggle {
public:
    HandlerList<> OnEnableTab, OnDisableTab;
    HandlerList<bool> OnNavigate;
    Ref<Element> Icon;
    Ref<CanvasGroup> iconGroup, selectedGroup;  // the one shows while it is off, the other while it is on
    float animTime = 0.2f, scaleOn = 1, scaleOff = 0.8f;

    void OnToggleChanged(bool isOn) { TurnTo(isOn, animTime); }
    void JumpToggle(bool isOn) { TurnTo(isOn, 0); }
    void SetAvailability(bool isAvailable) { (isAvailable ? OnEnableTab : OnDisableTab).Run(); }

    const char* Kind() const override { return "toggle tab"; }
    void OnStart() override { OnToggleChanged(IsOn()); }

private:
    void TurnTo(bool isOn, float seconds);
    Tween _animation;
};

// A page.
class TabUI : public Component {
public:
    Slot<ScrollView> scrollRect{this, "scrollRect", Need::Optional};
    Slot<Node> shopContent{this, "shopContent", Need::Optional};
    Slot<Node> additionalContent{this, "additionalContent", Need::Optional};
    // Where its rows go.
    Node& ScrollContent() const { return scrollRect ? scrollRect->Content() : Host(); }
    CanvasGroup& TabGroup() const { return *_tabGroup; }
    void AddItem(TabItemUI& item) { _tabItems.emplace_back(item); }

    virtual void HighlightTab(bool state);
    virtual void RefreshTab(bool state);
    virtual void ResetTab();
    virtual void UpdateTab(float value);
    virtual void ToggleItems(bool state);
    // Brings an element into view after the delay.
    void ScrollTab(float delay, const RectTransform& target);

    void OnJoin() override;

protected:
    // Those that are still there.
    const std::vector<Ref<TabItemUI>>& Items() {
        std::erase(_tabItems, nullptr);
        return _tabItems;
    }
    bool _highlighted = false;

private:
    Task<> Scroll(float delay, Ref<const RectTransform> target);
    std::vector<Ref<TabItemUI>> _tabItems;
    Ref<CanvasGroup> _tabGroup;
    Task<> _scrolling;
    Tween _scroll;
};

// Slides under the toggle of the page in view and names it.
class TabBannerUI : public Panel {
public:
    float Speed = 0.1f;
    void SetToggles(std::vector<Ref<TabToggle>> toggles) { _toggles = std::move(toggles); }
    // 0 is the first toggle that shows, 1 the last.
    void MoveBanner(float lerp);
    void JumpBanner(float lerp);
    void UpdateText(const std::string& key, const std::string& fallback);

    void OnJoin() override;
    void OnUpdate() override;

private:
    std::vector<Ref<TabToggle>> _toggles;
    std::optional<float> _target;
    float _velocity = 0;
};

enum class DynamicName { None, Nickname };

// A page and its toggle.
struct TabContainer {
    std::string tabName, TitleLocKey;
    Ref<TabToggle> tabToggle;
    Ref<TabUI> tab;
    bool isLocked = false;
    DynamicName dynamiceName = DynamicName::None;

    bool Active() const { return _active; }
    void SetActive(bool active);
    void SetVisible(bool visible) { tab->TabGroup().SetAlpha(visible ? 1 : 0); }
    void SetInteractable(bool interactable);
    // How much of the page is in view.
    float Value() const { return _value; }
    void SetValue(float value);

private:
    friend class TabController;
    void ShowObjects(bool shown);
    bool _active = true;
    float _value = 0;
};

// Pages side by side, and a row of toggles above them. A screen of that kind derives from it (or has one as a
// part) and names its pages when it is created: `AddTab<CraftTab>("Craft");`.
class TabController : public Component {
public:
    template <class Page = TabUI>
    Page& AddTab(std::string tabName, std::string titleLocKey = "") {
        Page& tab = MakePage(tabName).Add<Page>();
        Add(std::move(tabName), std::move(titleLocKey), tab);
        return tab;
    }

    std::deque<TabContainer> tabContainers;
    std::vector<Ref<MultiTabItemUI>> multiItems;
    std::string StartTabContainer;  // the name of the tab to open on

    int CurrentTab() const { return _currentTab; }
    void SetStartTab(int index);  // for the next time it is enabled
    void LockTab(std::string_view tabName) { SetLocked(Find(tabName), true); }
    void UnLockTab(std::string_view tabName) { SetLocked(Find(tabName), false); }
    void LockTab(int index) { SetLocked(&tabContainers.at(static_cast<size_t>(index)), true); }
    void UnLockTab(int index) { SetLocked(&tabContainers.at(static_cast<size_t>(index)), false); }

    void ForceScrollToPosition(int index);
    void JumpToPosition(int index);
    void RefreshTabOrder();
    int ClosestTab() const;
    float EndPosition(int index) const;

    virtual void RefreshMultiItems();
    virtual void RefreshTabs(bool state);
    virtual void ToggleTab(int index);
    virtual void OnScrollDrag();
    virtual void ScrollToPosition(int index);
    virtual void ScrollToPositionInstant(int index);
    virtual void OnScrollFinished() {}
    virtual void UpdateBannerText(const TabContainer& container);

    void OnEnable() override;
    void OnStart() override;
    void OnLateUpdate() override;
    void OnDisable() override;

    Slot<Row> toggles{this, "toggles"};
    Slot<TabBannerUI> tabBanner{this, "tabBanner", Need::Optional};
    Slot<ScrollView> scrollView{this, "scrollView"};

protected:
    int _minVelocity = 20;      // pixels a frame
    float _scrollSpeed = 0.3f;  // seconds for a change of page
    std::vector<TabContainer*> _activeContainers;
    bool _initialized = false;

private:
    Node& MakePage(const std::string& tabName);
    void Add(std::string tabName, std::string titleLocKey, TabUI& tab);
    TabContainer* Find(std::string_view tabName);
    void SetLocked(TabContainer* container, bool locked);
    int IndexOf(const TabContainer* container) const;
    void Assemble();
    void FitPages();
    void SetPosition(float position);
    int LastTab() const { return static_cast<int>(_activeContainers.size()) - 1; }
    TabContainer& At(int index) const { return *_activeContainers.at(static_cast<size_t>(index)); }
    void BlockInput(bool blocked) { _inputBlocker->SetInteractable(!blocked); }
    void SetToggles(int on);
    void KillDrag(int index);
    void ToggleHighlight(int index, bool state);
    void HideItems(int target, bool state);
    void OnBeginDrag();
    void OnEndDrag(float moved);

    Ref<CanvasGroup> _inputBlocker;
    Tween _scrollTween;
    int _currentTab = 0, _startTab = 0, _selectedTab = 0;
    bool _startSet = false;
    float _width = 0;
};

}  // namespace Orvex
