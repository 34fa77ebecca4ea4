/*
 * Holds pages side by side in a scroll view and keeps one of them current, in step with its toggle
 * and the banner. Indexes count _activeContainers, which leaves out locked tabs, so they shift
 * when a tab is locked. A tapped toggle or a finished drag leads to ScrollToPosition, whose tween
 * moves the view; the scroll view's Changed feeds OnScrollDrag, which hands the pages their
 * values, and KillDrag settles the new page at the end. _currentTab stays the old page until then.
 * Input to the pages is blocked from the start of a drag or a tapped change until the landing.
 */
#include "app/screens/TabController.h"

#include "engine/motion/Smooth.h"
#include "engine/text/Culture.h"
#include "engine/ui/Ui.h"
#include "runtime/math/FirstOrNull.h"

namespace Orvex {

void DragHandler::OnCreate() {
    auto& view = Host().GetOrAdd<ScrollView>();
    view.DragBegan.Add(*this, [this] { BeginDragEvent.Run(); });
    view.Dragged.Add(*this, &DragHandler::OnDrag);
    view.DragEnded.Add(*this, [this] {
        bool moves = Loop().clock.frame - _frame <= 1;  // else the finger rested before it was lifted
        EndDragEvent.Run();
        EndDragEventData.Run(moves ? _moved : 0);
    });
}
void DragHandler::OnDrag(const Touch& touch) {
    // Several moves within one frame add up, and the first move of a later frame starts from 0, so
    // _moved holds the travel of one frame only.
    if (std::exchange(_frame, Loop().clock.frame) != _frame) _moved = 0;
    _moved += touch.Delta().x;
    DragEvent.Run();
}

void TabToggle::TurnTo(bool isOn, float seconds) {
    // The start values are read here, once, so a turn that cuts off a running one goes on from the
    // scale and alpha it had reached instead of jumping.
    auto show = [this, isOn, scale = Icon ? Icon->Host().LocalScale().x : 1,
                 selected = selectedGroup ? selectedGroup->Alpha() : 0](float t) {
        if (Icon) Icon->Host().SetLocalScale(glm::vec3(glm::mix(scale, isOn ? scaleOn : scaleOff, t)));
        float alpha = glm::mix(selected, isOn ? 1.f : 0.f, t);
        if (iconGroup) iconGroup->SetAlpha(1 - alpha);
        if (selectedGroup) selectedGroup->SetAlpha(alpha);
    };
    _animation.Kill();
    if (seconds > 0)
        _animation = Animate(*this, seconds, show);
    else
        show(1);
}

void TabUI::OnJoin() { _tabGroup = Host().Add<CanvasGroup>(); }
void TabUI::HighlightTab(bool state) {
    _highlighted = state;
    if (!state) ResetTab();
}
void TabUI::RefreshTab(bool state) {
    for (auto& item : Items()) item->SetOverride(state && item->Override());
}
void TabUI::ResetTab() {
    RefreshTab(false);
    if (scrollRect) scrollRect->SetNormalizedPosition({0, 1});
}
void TabUI::UpdateTab(float value) {
    for (auto& item : Items()) item->UpdateItem(value);
}
void TabUI::ToggleItems(bool state) {
    for (auto& item : Items()) {
        // The override comes first because UpdateItem looks at it. Sent out, an item gets 0; let
        // back in, it gets 1 only on the highlighted page, as other pages take their value from
        // the scroll.
        item->SetOverride(state);
        if (state || _highlighted) item->UpdateItem(state ? 0 : 1);
    }
}

void TabUI::ScrollTab(float delay, const RectTransform& target) {
    _scrolling.Stop();
    if (scrollRect) _scrolling = Scroll(delay, target);
}
Task<> TabUI::Scroll(float delay, Ref<const RectTransform> target) {
    _tabGroup->SetInteractable(false);
    co_await Seconds(delay);
    _scroll.Kill();
    if (target) {
        const RectTransform& content = *scrollRect->Content().AsRect();
        // World heights are divided by unit to get the content's own units, and 1 stands for the
        // top. With content 2000 high in a view of 800, a target 200 high and 600 below the top
        // gives (600 - 10) / 1200, about 0.49, so the view goes to 0.51.
        float unit = content.WorldArea().height / std::max(content.Height(), 1.f);
        float above = (content.WorldArea().Max().y - target->WorldArea().Max().y) / unit;
        float hidden = std::max(content.Height() - scrollRect->Transform().Height(), 1.f);
        float to = 1 - std::clamp((above - target->Height() * 0.05f) / hidden, 0.f, 1.f);
        _scroll = Animate(*this, scrollRect->NormalizedPosition().y, to, 0.5f, [this](float y) {
            scrollRect->SetNormalizedPosition({0, y});
        });
        co_await _scroll;
    }
    _tabGroup->SetInteractable(true);
}

void TabBannerUI::OnJoin() {
    Panel::OnJoin();
    Transform().SetIgnoresLayout(true);
}
void TabBannerUI::MoveBanner(float lerp) {
    std::optional<float> first, last;
    // Toggles that are hidden, as those of locked tabs are, don't count. With the outer two at 100
    // and 500, a lerp of 0.25 aims at 200; with none shown the last target stays.
    for (auto& toggle : _toggles) {
        if (!toggle || !toggle->Host().Active()) continue;
        last = Transform().Parent()->ToLocal(toggle->Transform().WorldArea().Center()).x;
        if (!first) first = last;
    }
    if (first) _target = *first + (*last - *first) * lerp;
}
void TabBannerUI::JumpBanner(float lerp) {
    MoveBanner(lerp);
    _velocity = 0;
    if (_target) Host().SetLocalPosition({*_target, Host().LocalPosition().y, 0});
}
void TabBannerUI::OnUpdate() {
    glm::vec3 at = Host().LocalPosition();
    if (!_target || at.x == *_target) return;
    at.x = SmoothDamp(at.x, *_target, _velocity, Speed, Loop().clock.delta);
    Host().SetLocalPosition(at);
}
void TabBannerUI::UpdateText(const std::string& key, const std::string& fallback) {
    std::string text = key.empty() ? "" : _ui.TextFor(key);
    SetText(text == key && !fallback.empty() ? fallback : text);
}

void TabContainer::ShowObjects(bool shown) {
    tabToggle->Host().SetActive(shown);
    tab->Host().SetActive(shown);
}
void TabContainer::SetActive(bool active) {
    _active = active;
    ShowObjects(active);
}
void TabContainer::SetInteractable(bool interactable) {
    tab->TabGroup().SetInteractable(interactable);
    tab->TabGroup().SetBlocksTouches(interactable);
}
void TabContainer::SetValue(float value) {
    _value = value;
    tab->UpdateTab(value);
}

// --- Its tabs

Node& TabController::MakePage(const std::string& tabName) {
    Node& content = scrollView->Content();
    if (!_inputBlocker) {
        scrollView->SetDirections(true, false);
        if (scrollView->GetStyle().minSize.y <= 240) scrollView->Transform().SetMinSize({240, 720});
        content.Get<Column>()->SetEnabled(false);
        content.Add<Row>().SetSpacing(48);  // room for the bar that a page shows beside it
        _inputBlocker = content.Add<CanvasGroup>();
        toggles->Host().Add<ToggleGroup>();
        if (!toggles->Host().Get<Graphic>()) toggles->Host().Add<Panel>().SetStyle("tabs");
    }
    Node& page = content.AddChild(tabName + "Tab");
    page.Add<RectTransform>().SetGrow({0, 1});
    return page;
}

void TabController::Add(std::string tabName, std::string titleLocKey, TabUI& tab) {
    auto& toggle = toggles->Host().AddChild(tabName + "Toggle").Add<TabToggle>();
    toggle.SetTextKey(titleLocKey.empty() ? tabName : titleLocKey);
    // The handlers below keep a reference to this element. That holds because tabContainers is a
    // deque, which leaves its elements in place when it grows at the end; a vector would not.
    TabContainer& container = tabContainers.emplace_back();
    container.tabName = std::move(tabName);
    container.TitleLocKey = std::move(titleLocKey);
    container.tabToggle = toggle;
    container.tab = tab;
    toggle.OnDisableTab.Add(*this, [this, &container] { SetLocked(&container, true); });
    toggle.OnEnableTab.Add(*this, [this, &container] { SetLocked(&container, false); });
    toggle.Changed.Add(*this, [this, &container] {
        int index = IndexOf(&container);
        if (_initialized && index >= 0) ToggleTab(index);
    });
}

TabContainer* TabController::Find(std::string_view tabName) {
    return FirstOrNull(tabContainers, [&](const auto& container) { return container.tabName == tabName; });
}
int TabController::IndexOf(const TabContainer* container) const {
    auto found = std::find(_activeContainers.begin(), _activeContainers.end(), container);
    return found == _activeContainers.end() ? -1 : static_cast<int>(found - _activeContainers.begin());
}

void TabController::SetLocked(TabContainer* container, bool locked) {
    if (!container) return;
    container->isLocked = locked;
    container->ShowObjects(!locked);
    // Before OnStart has finished only the flag and the visibility change, and Assemble reads the
    // flag. Afterwards a tab that is already in or out of _activeContainers as asked needs no new
    // order.
    if (!_initialized || locked == (IndexOf(container) < 0)) return;
    _scrollTween.Complete();  // it counts the tabs as they were
    RefreshTabOrder();
    FitPages();
    if (!_activeContainers.empty()) JumpToPosition(_currentTab);
}

void TabController::Assemble() {
    for (TabContainer& container : tabContainers) {
        if (!container.Active())
            container.SetActive(false);
        else if (!container.isLocked)
            _activeContainers.push_back(&container);
        container.SetInteractable(false);
    }
}

void TabController::RefreshTabOrder() {
    auto at = [this](int index) { return index >= 0 && index <= LastTab() ? &At(index) : nullptr; };
    // The tabs are kept by pointer, as their indexes shift: with A, B and C, and C current at 2,
    // locking B leaves C at 1. A current tab that was itself locked gives way to the start tab,
    // and a lost start tab to 0.
    const TabContainer *start = at(_startTab), *current = at(_currentTab);
    _activeContainers.clear();
    for (TabContainer& container : tabContainers)
        if (!container.isLocked) _activeContainers.push_back(&container);
    _startTab = std::max(IndexOf(start), 0);
    _currentTab = IndexOf(current) < 0 ? _startTab : IndexOf(current);
}

void TabController::SetStartTab(int index) {
    _startTab = index;
    _startSet = true;
}

// --- Life

void TabController::OnStart() {
    if (tabContainers.empty()) return;
    auto& drags = scrollView->Host().GetOrAdd<DragHandler>();
    drags.BeginDragEvent.Add(*this, &TabController::OnBeginDrag);
    drags.EndDragEventData.Add(*this, &TabController::OnEndDrag);
    scrollView->Changed.Add(*this, [this] { OnScrollDrag(); });
    Assemble();
    if (_activeContainers.empty()) return;
    FitPages();
    // A tab from SetStartTab wins, then the one named by StartTabContainer, then a toggle that is
    // on. The loop runs from the end and stops at its first find, so of several the last counts;
    // with none, -1 is clamped to 0.
    if (!std::exchange(_startSet, false)) {
        _startTab = StartTabContainer.empty() ? -1 : IndexOf(Find(StartTabContainer));
        for (int i = LastTab(); i >= 0 && _startTab < 0; --i)
            if (At(i).tabToggle->IsOn()) _startTab = i;
    }
    _currentTab = _startTab = std::clamp(_startTab, 0, LastTab());
    if (tabBanner) {
        std::vector<Ref<TabToggle>> all;
        for (TabContainer& container : tabContainers) all.push_back(container.tabToggle);
        tabBanner->SetToggles(std::move(all));
    }
    JumpToPosition(_startTab);
    RefreshMultiItems();
    RefreshTabs(false);
    _initialized = true;
}

void TabController::OnEnable() {
    if (!_initialized) return;
    if (std::exchange(_startSet, false)) {
        RefreshTabOrder();
        FitPages();
        ForceScrollToPosition(std::clamp(_startTab, 0, LastTab()));
        RefreshMultiItems();
    }
    BlockInput(false);
}

// Rests on a whole page.
void TabController::OnDisable() {
    if (_initialized && !_activeContainers.empty()) ScrollToPositionInstant(ClosestTab());
}

void TabController::OnLateUpdate() {
    if (_initialized && scrollView->Transform().Width() != _width) {
        FitPages();
        SetPosition(EndPosition(_currentTab));
    }
}
void TabController::FitPages() {
    _width = scrollView->Transform().Width();
    for (TabContainer& container : tabContainers) container.tab->Host().AsRect()->SetWidth(_width);
}

// --- Moving

float TabController::EndPosition(int index) const {
    return LastTab() > 0 ? static_cast<float>(index) / static_cast<float>(LastTab()) : 0;
}
int TabController::ClosestTab() const {
    // With four pages, 0.45 is 1.35 pages along and rounds to page 1, while 0.5 is 1.5 and rounds
    // to 2. The clamp covers positions past the ends and gives 0 when there are no tabs.
    float position = scrollView->NormalizedPosition().x * static_cast<float>(LastTab());
    return std::clamp(static_cast<int>(std::floor(position + 0.5f)), 0, std::max(LastTab(), 0));
}
void TabController::SetPosition(float position) { scrollView->SetNormalizedPosition({position, 1}); }
void TabController::SetToggles(int on) {
    for (int i = 0; i <= LastTab(); ++i) At(i).tabToggle->SetOnWithoutNotify(i == on);
}

void TabController::ToggleTab(int index) {
    // Changed can also come from the toggle that goes off; only the one that goes on may start the
    // scroll.
    if (!At(index).tabToggle->IsOn()) return;
    BlockInput(true);
    ScrollToPosition(index);
}

void TabController::ScrollToPosition(int index) {
    _scrollTween.Kill();
    scrollView->StopMovement();
    if (tabBanner) UpdateBannerText(At(index));
    SetToggles(index);
    // Going from page 0 to 3 sends out the items of 1 and 2, so they don't appear while passing
    // by.
    HideItems(index, true);
    _scrollTween = Animate(*this, scrollView->NormalizedPosition().x, EndPosition(index), _scrollSpeed,
                           [this](float position) { SetPosition(position); });
    _scrollTween.OnComplete([this, index] { KillDrag(index); });
}
void TabController::ScrollToPositionInstant(int index) {
    _scrollTween.Kill();
    if (tabBanner) UpdateBannerText(At(index));
    SetToggles(index);
    HideItems(index, true);
    SetPosition(EndPosition(index));
    KillDrag(index);
}
void TabController::ForceScrollToPosition(int index) {
    for (int i = 0; i <= LastTab(); ++i)
        if (i != index) At(i).tabToggle->SetOnWithoutNotify(false);
    At(index).tabToggle->SetOn(true);
    BlockInput(true);
    ScrollToPosition(index);
}

void TabController::JumpToPosition(int index) {
    SetToggles(index);
    SetPosition(EndPosition(index));
    BlockInput(false);
    ToggleHighlight(index, true);
    if (tabBanner) {
        tabBanner->JumpBanner(EndPosition(index));
        UpdateBannerText(At(index));
    }
    if (index == _currentTab) return;
    ToggleHighlight(_currentTab, false);
    At(index).tab->ToggleItems(false);
    At(index).tabToggle->JumpToggle(true);
    At(_currentTab).tabToggle->JumpToggle(false);
    _currentTab = index;
}

// The page has landed.
void TabController::KillDrag(int index) {
    bool changed = index != _currentTab;
    if (changed) {
        At(index).tabToggle->OnToggleChanged(true);
        At(_currentTab).tabToggle->OnToggleChanged(false);
    }
    ToggleHighlight(index, true);
    // Has to run while _currentTab is still the old page. HideItems then skips the same two pages
    // as when the scroll began and lets the items of the rest back in.
    HideItems(index, false);
    BlockInput(false);
    if (!changed) return;
    ToggleHighlight(_currentTab, false);
    _currentTab = index;
    OnScrollFinished();
}

void TabController::ToggleHighlight(int index, bool state) {
    At(index).SetInteractable(state);
    // For a page that is left this also clears its overrides and puts its own scroll view back to
    // the top.
    At(index).tab->HighlightTab(state);
    At(index).tabToggle->OnNavigate.Run(state);
}
void TabController::HideItems(int target, bool state) {
    for (int i = 0; i <= LastTab(); ++i)
        if (i != _currentTab && i != target) At(i).tab->ToggleItems(state);
}

void TabController::OnBeginDrag() {
    _scrollTween.Kill();
    _selectedTab = ClosestTab();
    BlockInput(true);
}
void TabController::OnEndDrag(float moved) {
    int target = ClosestTab();
    // A quick flick turns the page even when it was too short to bring the next one closest; if
    // the drag already did that, target differs from _selectedTab and no step is added. From page
    // 2, a last frame of -30 pixels goes to 3, +30 to 1, and -15 stays.
    if (std::abs(moved) > static_cast<float>(_minVelocity) && target == _selectedTab)
        target = std::clamp(target + (moved > 0 ? -1 : 1), 0, LastTab());
    ScrollToPosition(target);
}

void TabController::OnScrollDrag() {
    float position = scrollView->NormalizedPosition().x, last = static_cast<float>(LastTab());
    if (tabBanner) tabBanner->MoveBanner(position);
    // With three pages and the position at 0.4, the view is 0.8 pages along: page 0 gets 0.2, page
    // 1 gets 0.8 and page 2 gets 0. The multi items come after, as they add up these values.
    for (int i = 0; i <= LastTab(); ++i)
        At(i).SetValue(std::clamp(1 - std::abs(static_cast<float>(i) - position * last), 0.f, 1.f));
    for (auto& item : multiItems)
        if (item) item->UpdateMultiItem(_activeContainers);
}
void TabController::RefreshMultiItems() {
    // UpdateItem(0) puts shared items at their out position at once; OnScrollDrag then sets their
    // real target, so they slide in.
    for (auto& item : multiItems)
        if (item) item->UpdateItem(0);
    OnScrollDrag();
}
void TabController::RefreshTabs(bool state) {
    for (TabContainer* container : _activeContainers) container->tab->RefreshTab(state);
}
void TabController::UpdateBannerText(const TabContainer& container) {
    tabBanner->UpdateText(container.TitleLocKey, ToUpper(container.tabName));
}

}  // namespace Orvex
