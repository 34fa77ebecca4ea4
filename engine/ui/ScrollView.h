#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Control.h"

namespace Engine {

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
    void StopMovement();
    // Just far enough that all of it shows.
    void Reveal(const RectTransform& element);
    // Brings the element's top to that of the window, or its middle to the middle, as near as the ends let
    // it.
    void ScrollToTop(const RectTransform& element, float seconds = 0);
    void ScrollToCenter(const RectTransform& element, float seconds = 0);
    // Moves the content up by so many pixels of the screen, not beyond its ends.
    void ScrollUp(float pixels, float seconds = 0);
    // Above what is in sight there is so much more now: that stays where it is, even while a finger holds it.
    void Follow(float height);

    using Control::SetStyle;
    void SetStyle(const Style& style) override;
    void Configure(const nlohmann::json& look) override;
    // As large as its content while there is room.
    glm::vec2 Measure(float width) override;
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
    virtual void MakeContent(Node& content);
    // How far the content has moved left and up.
    glm::vec2 Offset() const;
    void SetOffset(glm::vec2 offset);
    glm::vec2 Hidden() const;  // the content's size less that of the window
    Node* _content = nullptr;

private:
    float Unit() const;

    glm::vec2 _velocity{0}, _last{0};
    Tween _glide;
    bool _horizontal = false, _vertical = true, _dragged = false;
};

}  // namespace Engine
