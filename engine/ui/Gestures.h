#pragma once

#include "engine/core/Node.h"
#include "engine/ui/Touch.h"

namespace Engine {

class Gestures;
class Ui;

// Finds what lies under a finger outside of the UI. Layers are asked in their order; the first that finds
// something decides. This one finds its own node everywhere.
class TouchLayer : public Component {
public:
    // Null lets the next layer try.
    virtual Node* Hit(glm::vec2 /*screen*/) { return &Host(); }
    // Of the world, on what it finds there.
    virtual std::optional<glm::vec3> PointAt(glm::vec2 /*screen*/) { return std::nullopt; }
    void MoveToFront();

    void OnEnable() override;
};

// Watches the fingers on its node and on those below it, and on all that its layer finds. On a UI element it
// hears beside the controls there. Switched off it forgets its fingers, as if they had been cancelled.
class Gesture : public Component {
public:
    const std::vector<Touch>& Touches() const { return _touches; }
    glm::vec2 ScreenPosition() const { return _center; }
    glm::vec2 PreviousScreenPosition() const { return _previousCenter; }
    glm::vec2 DeltaPosition() const { return _center - _previousCenter; }
    // As fractions of the screen.
    glm::vec2 NormalizedPosition() const;
    glm::vec2 PreviousNormalizedPosition() const;
    // What lies in the world under ScreenPosition(); none when no layer finds anything there.
    std::optional<glm::vec3> HitPoint() const;
    // Ends what has begun; nothing is recognised until fingers go down again.
    void Cancel();

    void OnDisable() override { Cancel(); }

protected:
    virtual void OnTouchBegan() {}
    virtual void OnTouchMoved() {}
    virtual void OnTouchEnded(const Touch&) {}  // no longer among Touches()
    // Too far for a tap, or along with a control that follows it.
    bool HasLeft(const Touch& touch) const;

    std::vector<Touch> _touches;
    glm::vec2 _center{0}, _previousCenter{0};

private:
    friend class Gestures;
    void SetCenter();
};

class PressGesture : public Gesture {
public:
    HandlerList<> Pressed;

protected:
    void OnTouchBegan() override { Pressed.Run(); }
};

class ReleaseGesture : public Gesture {
public:
    HandlerList<> Released;

protected:
    void OnTouchEnded(const Touch& touch) override {
        if (!touch.isCancelled) Released.Run();
    }
};

class TapGesture : public Gesture {
public:
    int fingers = 1, taps = 1;
    float maxSeconds = 0.35f;  // of a tap, and between two
    HandlerList<> Tapped;

protected:
    void OnTouchBegan() override;
    void OnTouchEnded(const Touch& touch) override;

private:
    int _most = 0, _count = 0;
    bool _spoiled = false;
    double _last = 0;
};

class LongPressGesture : public Gesture {
public:
    float seconds = 0.6f;
    HandlerList<> LongPressed;
    HandlerList<> Failed;  // let go, moved or cancelled before that
    void OnUpdate() override;

protected:
    void OnTouchBegan() override;
    void OnTouchMoved() override;
    void OnTouchEnded(const Touch&) override { Fail(); }

private:
    void Fail();
    bool _waits = false;
};

class FlickGesture : public Gesture {
public:
    float minDistance = 0.05f;  // of the screen's height
    float maxSeconds = 0.3f;
    HandlerList<glm::vec2> Flicked;  // by so many pixels

protected:
    void OnTouchEnded(const Touch& touch) override;
};

// Moves, and with two fingers also zooms and turns.
class TransformGesture : public Gesture {
public:
    int minFingers = 1, maxFingers = 2;
    HandlerList<> Started, Changed, Completed;
    float DeltaScale() const { return _scale; }        // 1 when it stays
    float DeltaRotation() const { return _rotation; }  // degrees, to the left
    bool IsRunning() const { return _running; }

protected:
    void OnTouchBegan() override;
    void OnTouchMoved() override;
    void OnTouchEnded(const Touch&) override;

private:
    void Stop();
    bool _running = false;
    float _scale = 1, _rotation = 0;
};

// Hands touches to the gestures on what they hit, in the UI or in the world.
class Gestures {
public:
    explicit Gestures(Ui& ui) : _ui(ui) {}

    // On that UI element, or in the world.
    void Began(const Touch& touch, Node* element = nullptr);
    void Moved(const Touch& touch);
    void Ended(const Touch& touch);
    // While off, touches neither begin nor move for any gesture.
    void SetEnabled(bool enabled) { _enabled = enabled; }
    bool Enabled() const { return _enabled; }
    // The UI element there, else what the layers find.
    Node* Hit(glm::vec2 screen);
    std::optional<glm::vec3> PointAt(glm::vec2 screen);

    // Names are those of the layers' nodes.
    void MoveToFront(std::string_view layer);
    void SetLayerEnabled(std::string_view layer, bool enabled);

private:
    friend class TouchLayer;
    friend class Gesture;
    // Those on the node and above it; on UI elements up to their canvas.
    void Watch(int touch, Node* node, bool inUi);
    template <class F>
    void ForEach(int touch, F tell);
    TouchLayer* Find(std::string_view name) const;

    struct Watched {
        int touch;
        Ref<Gesture> gesture;
    };
    Ui& _ui;
    std::vector<Ref<TouchLayer>> _layers;  // the front one first
    std::vector<Watched> _watches;
    bool _enabled = true;
};

}  // namespace Engine
