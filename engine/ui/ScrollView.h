#pragma once

#include "engine/ui/Control.h"

namespace Engine {

class Column;

// A window onto content larger than itself. Whatever is laid out or created in it goes into Content(), a
// column at first.
class ScrollView : public Control {
public:
    const char* Kind() const override { return "scroll"; }
    // Where it stands now; also while it glides.
    HandlerList<glm::vec2> Changed;
    HandlerList<const Touch&> DragBegan, Dragged, DragEnded;

    Node& Content() override { return *_content; }
    // Vertical at first.
    void SetDirections(bool horizontal, bool vertical);

    // From the left and from the bottom: (0, 1) is the beginning.
    glm::vec2 NormalizedPosition() const;
    void SetNormalizedPosition(glm::vec2 position);
    // Units a second.
    glm::vec2 Velocity() const { return _velocity; }
    void SetVelocity(glm::vec2 velocity) { _velocity = velocity; }
    void StopMovement() { _velocity = {0, 0}; }
    // Just far enough that all of it shows.
    void Reveal(const RectTransform& element);

    using Control::SetStyle;
    void SetStyle(const Style& style) override;
    void Configure(const nlohmann::json& look) override;
    void Draw(Painter& painter) override { DrawBox(painter); }
    void DrawAbove(Painter& painter) override;
    bool BlocksTouches() const override { return true; }
    bool TakesDrag(const Touch& touch) const override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;
    bool OnWheel(glm::vec2 turns) override;
    void OnPress(const Touch&) override { StopMovement(); }
    void OnJoin() override;
    void OnUpdate() override;

protected:
    virtual void OnScrolled() {}
    // How far the content has moved left and up.
    glm::vec2 Offset() const;
    void SetOffset(glm::vec2 offset);
    glm::vec2 Hidden() const;  // the content's size less that of the window
    Node* _content = nullptr;

private:
    float Unit() const;

    glm::vec2 _velocity{0}, _last{0}, _reported{0};
    bool _horizontal = false, _vertical = true, _dragged = false;
};

// A list of any length that makes as many views as fit: `_friends->Show<FriendRow>(_data, &FriendRow::Show);`
class ListView : public ScrollView {
public:
    using ScrollView::Show;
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
    size_t Count() const { return _count; }
    void ScrollTo(size_t index);
    // The view that shows it now, if any.
    Component* ViewOf(size_t index) const;

    void Configure(const nlohmann::json& look) override;
    void OnJoin() override;
    void OnLateUpdate() override;

private:
    using Make = std::function<Component&(Node&)>;
    using Fill = std::function<void(Component&, size_t)>;
    struct View {
        Ref<Component> component;
        size_t index;
    };
    static constexpr size_t kNone = std::numeric_limits<size_t>::max();

    void Show(size_t count, Make make, Fill fill, const std::type_info& type);
    void Place();
    View& MakeView();

    Make _make;
    Fill _fill;
    const std::type_info* _type = nullptr;
    std::vector<View> _views;
    size_t _count = 0;
    int _columns = 1;
    float _itemHeight = 0, _spacing = 0;
    bool _stale = false;
};

}  // namespace Engine
