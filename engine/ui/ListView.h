#pragma once

#include "engine/ui/ScrollView.h"
#include "engine/ui/Stack.h"

namespace Engine {

// Rows, equally high at first, for any number of items, anywhere in the content of a scroll view:
// `_friends->Show<FriendRow>(_data, &FriendRow::Show);`. It makes only as many views as are in sight. One
// whose item leaves the sight is switched off, so that its OnDisable can give back what it shows, and is
// filled for another item later.
class ListSection : public Stack {
public:
    ListSection() : Stack(1) {}

    using Element::Show;
    // `fill(view, index)` for each that comes into sight.
    template <class T, class F>
    void Show(size_t count, F fill) {
        Show(
            count, [](Node& node) -> Component& { return node.Add<T>(); },
            [fill = std::move(fill)](Component& view, size_t index) { fill(static_cast<T&>(view), index); },
            typeid(T));
    }
    // `fill(view, item)`, or a member function of the view that takes the item. Keeps a reference to `items`.
    template <class T, class Items, class F>
    requires requires(Items& items) { items[0]; }
    void Show(Items& items, F fill) {
        Show<T>(static_cast<size_t>(items.size()), [&items, fill](T& view, size_t index) {
            if (index < static_cast<size_t>(items.size())) std::invoke(fill, view, items[index]);
        });
    }
    // Fills those in sight again.
    void Refresh();
    void SetColumns(int columns);
    // Every row is as high as it wants to be; for one column. A row is measured when it comes into sight,
    // while the others there stay where they are.
    void SetOwnHeights();
    // Items have come or gone, `above` of them before all others: what is in sight stays there.
    void Update(size_t count, size_t above = 0);
    size_t Count() const { return _count; }
    // The view that shows it now, if any.
    Component* ViewOf(size_t index) const;
    // How far below the top of the section it stands.
    float TopOf(size_t index) const;
    // Gives the views to the items in sight now; otherwise that happens before drawing.
    void Place();

    void Configure(const nlohmann::json& look) override;
    glm::vec2 Measure(float width) override;
    void Arrange(glm::vec2 size) override;
    void OnLateUpdate() override { Place(); }
    void OnDisable() override { _stale = true; }  // as its views may have given back what they showed

private:
    using Make = std::function<Component&(Node&)>;
    using Fill = std::function<void(Component&, size_t)>;
    struct View {
        Ref<Component> component;
        size_t index;
    };
    static constexpr size_t kNone = std::numeric_limits<size_t>::max();

    void Show(size_t count, Make make, Fill fill, const std::type_info& type);
    size_t Rows() const { return (_count + _columns - 1) / _columns; }
    float CellWidth(float width) const;
    float HeightOf(size_t index) const;
    void AddUp();
    void PlaceOwnHeights(float width, bool refill);
    View& ViewFor(size_t index);
    void Lend(View& view, size_t index);
    void Free(View& view);

    Make _make;
    Fill _fill;
    const std::type_info* _type = nullptr;
    std::vector<View> _views;
    size_t _count = 0, _columns = 1;
    float _cellWidth = 0, _itemHeight = 8;  // where each has its own: of those that nobody has seen yet
    bool _ownHeights = false;
    std::vector<float> _heights, _tops;  // a height of 0 isn't known yet
    bool _stale = false;
};

// A scroll view with nothing else in it.
class ListView : public ScrollView {
public:
    using ScrollView::Show;
    template <class T, class... Args>
    void Show(Args&&... args) {
        _section->Show<T>(std::forward<Args>(args)...);
    }
    void Refresh() { _section->Refresh(); }
    void SetColumns(int columns) { _section->SetColumns(columns); }
    void SetOwnHeights() { _section->SetOwnHeights(); }
    void Update(size_t count, size_t above = 0) { _section->Update(count, above); }
    size_t Count() const { return _section->Count(); }
    Component* ViewOf(size_t index) const { return _section->ViewOf(index); }
    void ScrollTo(size_t index);

    void Configure(const nlohmann::json& look) override;

protected:
    void MakeContent(Node& content) override { _section = &content.Add<ListSection>(); }

private:
    ListSection* _section = nullptr;
};

}  // namespace Engine
