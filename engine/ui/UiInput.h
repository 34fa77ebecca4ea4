#pragma once

#include <span>

#include "engine/render/InputEvent.h"
#include "engine/ui/Control.h"

namespace Engine {

class Gestures;
class Ui;

// Hands what the player does to the UI and to gestures.
class UiInput {
public:
    explicit UiInput(Ui& ui);
    ~UiInput();

    // What the window reported; before every frame.
    void Handle(std::span<const InputEvent> events);
    void Handle(const InputEvent& event) { Handle(std::span(&event, 1)); }
    void Step();

    const std::vector<Touch>& Touches() const { return _touches; }
    bool IsOverUi(glm::vec2 screen) { return HitTest(screen); }
    // The front element that stops a touch there.
    Graphic* HitTest(glm::vec2 screen);

    // The control last pressed.
    Control* Selected() const { return _selected.Get(); }
    void Select(Control* control);

    // Ignores all input until every Freeze has its Unfreeze, or its owner has ended.
    void Freeze(Owner& owner);
    void Unfreeze(Owner& owner);
    bool IsFrozen() const { return !_freezes.empty(); }
    // Until the end of this frame every touch counts as cancelled.
    void CancelTouches();
    // That finger does something else from now on: letting go is no tap.
    void EndPress(int touch);

    HandlerList<glm::vec2> WheelTurned;  // over the world
    HandlerList<> BackPressed;
    // The back key presses the last of these.
    std::vector<Ref<Control>> backButtons;
    HandlerList<const KeyEvent&> KeyPressed;
    // How many fingers went down together.
    HandlerList<int> TouchesBegan;
    // Pressed since the last frame.
    bool WasPressed(Key key) const;

    const std::unique_ptr<Gestures> gestures;

private:
    struct Freezer;
    // What one finger is pressing, dragging and pointing at.
    struct Hold {
        int id;
        Ref<Control> pressed, dragged, over;
        bool inWorld = false, moved = false;
    };

    void Began(const PointerEvent& event);
    void Moved(Touch& touch, Hold& hold);
    void Ended(Touch& touch, bool cancelled);
    void Hover(const Touch& touch, Hold& hold, Control* over);
    void Release(const Ref<Control>& pressed, Touch touch);
    Graphic* Hit(RectTransform& rect, glm::vec2 screen);
    template <class F>
    static void Tell(Control* control, F&& tell);
    // The nearest above that is a control, itself included.
    static Control* ControlAt(Element* element);

    Ui& _ui;
    std::vector<Touch> _touches;
    std::vector<Hold> _holds;
    Ref<Control> _selected;
    std::vector<std::unique_ptr<Freezer>> _freezes;
    std::vector<Key> _pressed, _pressedNow;
    bool _cancels = false;
};

}  // namespace Engine
