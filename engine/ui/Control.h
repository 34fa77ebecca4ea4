#pragma once

#include "engine/render/InputEvent.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Touch.h"

namespace Engine {

// What answers to touches and keys.
class Control : public Graphic {
public:
    void SetInteractable(bool interactable) { _interactable = interactable; }
    bool Interactable() const { return _interactable; }
    // Looks as if it couldn't be used.
    void SetResting(bool resting) { _resting = resting; }
    bool LooksResting() const { return _resting || !_interactable; }
    // Interactable itself, live, and inside groups that are.
    bool CanBeUsed() const;
    bool IsPressed() const { return _pressed; }
    bool IsSelected() const;

    virtual void OnPress(const Touch&) {}
    virtual void OnRelease(const Touch&) {}
    virtual void OnClick(const Touch&) {}  // released where it was pressed
    virtual void OnPointerEnter(const Touch&) {}
    virtual void OnPointerExit(const Touch&) {}

    // Asked when a finger has moved far enough; whoever takes the drag gets it until it ends.
    virtual bool TakesDrag(const Touch&) const { return false; }
    virtual void OnDragBegin(const Touch&) {}
    virtual void OnDrag(const Touch&) {}
    virtual void OnDragEnd(const Touch&) {}

    // While selected. False lets others have the key.
    virtual bool OnKey(const KeyEvent&) { return false; }
    virtual void OnTyped(const std::string& /*text*/) {}
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
    // Turns of the mouse wheel. False lets those above have it.
    virtual bool OnWheel(glm::vec2) { return false; }

    float Opacity() const override { return _alpha * (!LooksResting() || _style.fill.a > 0 ? 1.f : 0.4f); }
    void Draw(Painter& painter) override;
    void DrawAbove(Painter& painter) override;
    void OnDisable() override { _pressed = false; }

protected:
    void PlaySound(const std::string& sound) const;
    // Goes towards `to` with the frames.
    void Approach(float& value, float to, float perSecond) const;

private:
    friend class UiInput;
    bool _interactable = true, _resting = false, _pressed = false;
    float _give = 0;  // how far it gives way to the finger, up to 1
};

// Touches of one element, for whoever wants to hear them. Seen only with a style.
class TouchArea : public Control {
public:
    const char* Kind() const override { return "touch"; }
    HandlerList<const Touch&> Pressed, Released, Clicked, Entered, Left, DragBegan, Dragged, DragEnded;

    void OnPress(const Touch& touch) override { Pressed.Run(touch); }
    void OnRelease(const Touch& touch) override { Released.Run(touch); }
    void OnClick(const Touch& touch) override { Clicked.Run(touch); }
    void OnPointerEnter(const Touch& touch) override { Entered.Run(touch); }
    void OnPointerExit(const Touch& touch) override { Left.Run(touch); }
    bool TakesDrag(const Touch&) const override { return !Dragged.Empty() || !DragBegan.Empty(); }
    void OnDragBegin(const Touch& touch) override { DragBegan.Run(touch); }
    void OnDrag(const Touch& touch) override { Dragged.Run(touch); }
    void OnDragEnd(const Touch& touch) override { DragEnded.Run(touch); }
    bool BlocksTouches() const override { return true; }
    void Draw(Painter& painter) override { Graphic::Draw(painter); }
};

class Button : public Control {
public:
    const char* Kind() const override { return "button"; }
    HandlerList<> Clicked;

    // As if pressed by the player.
    void Click();
    void OnClick(const Touch&) override { Click(); }
    bool BlocksTouches() const override { return true; }
};

}  // namespace Engine
