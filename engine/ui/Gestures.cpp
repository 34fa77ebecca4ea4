/*
 * Routes fingers to gestures and recognises taps, long presses, flicks and transforms from them.
 * When a finger goes down, watches are collected from the node it hit upwards, in the UI or else
 * from the first live layer that finds something. Its moves and its end go to these same gestures,
 * wherever the finger is by then. Each gesture keeps its own copies of its touches, and its centre
 * is brought up to date before it hears of a beginning or a move. The watches last until the
 * finger's end is reported.
 */
#include "engine/ui/Gestures.h"

#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Engine {

void TouchLayer::OnEnable() {
    auto& layers = Ui::In(Scope()).input->gestures->_layers;
    // A layer that is enabled again keeps its place in the order; a new one goes to the back.
    if (std::find(layers.begin(), layers.end(), this) == layers.end()) layers.emplace_back(this);
}
void TouchLayer::MoveToFront() {
    auto& layers = Ui::In(Scope()).input->gestures->_layers;
    std::erase(layers, this);
    layers.insert(layers.begin(), Ref<TouchLayer>(this));
}

glm::vec2 Gesture::NormalizedPosition() const { return _center / Ui::In(Scope()).ScreenSize(); }
glm::vec2 Gesture::PreviousNormalizedPosition() const {
    return _previousCenter / Ui::In(Scope()).ScreenSize();
}
std::optional<glm::vec3> Gesture::HitPoint() const {
    return Ui::In(Scope()).input->gestures->PointAt(_center);
}
void Gesture::Cancel() {
    // Each touch leaves the list before its end is told, as in Gestures::Ended, so the last one
    // finds the list empty. The watches stay, but Ended then finds no touch to remove and reports
    // nothing twice.
    while (!_touches.empty()) {
        Touch touch = _touches.back();
        touch.isDown = false;
        touch.isCancelled = true;
        _touches.pop_back();
        OnTouchEnded(touch);
    }
}
bool Gesture::HasLeft(const Touch& touch) const {
    // On a screen 1000 pixels high, more than 20 pixels are too far.
    return touch.isTaken || glm::length(touch.Moved()) > Ui::In(Scope()).ScreenSize().y * 0.02f;
}
// Not called when a finger ends, so whoever hears of the end still reads the last centre.
void Gesture::SetCenter() {
    if (_touches.empty()) return;
    glm::vec2 now(0), before(0);
    for (auto& touch : _touches) now += touch.position, before += touch.previous;
    _center = now / static_cast<float>(_touches.size());
    _previousCenter = before / static_cast<float>(_touches.size());
}

void TapGesture::OnTouchBegan() {
    // The first finger starts a new attempt. From then on _most keeps the highest number of
    // fingers down at once, and one spoiled finger spoils the whole attempt.
    if (_touches.size() == 1) _most = 0, _spoiled = false;
    _most = std::max(_most, static_cast<int>(_touches.size()));
}
void TapGesture::OnTouchEnded(const Touch& touch) {
    double now = Loop().clock.realTime;
    _spoiled |= touch.isCancelled || now - touch.since > maxSeconds || HasLeft(touch);
    if (!_touches.empty()) return;
    if (_spoiled || _most != fingers) {
        _count = 0;
        return;
    }
    // Measured from the end of one tap to the end of the next, so the limit covers the pause and
    // the second tap: 0.7 seconds with the default of 0.35.
    _count = now - _last <= maxSeconds * 2 ? _count + 1 : 1;
    _last = now;
    if (_count < taps) return;
    // Starts over before the handlers run: with taps = 2, a quick third tap counts as the first of
    // a new pair.
    _count = 0;
    Tapped.Run();
}

// A second finger fails the press, and lifting it again doesn't revive it; waiting starts only
// with a first finger.
void LongPressGesture::OnTouchBegan() { _touches.size() == 1 ? void(_waits = true) : Fail(); }
void LongPressGesture::OnTouchMoved() {
    if (HasLeft(_touches[0])) Fail();
}
void LongPressGesture::Fail() {
    // Failed runs at most once for each wait, and not when letting go after a recognised press, as
    // _waits is false by then.
    if (std::exchange(_waits, false)) Failed.Run();
}
void LongPressGesture::OnUpdate() {
    // While _waits is set there is a touch at index 0, since each end of a touch goes through
    // Fail().
    if (!_waits || Loop().clock.realTime - _touches[0].since < seconds) return;
    // Cleared before the calls below, so that a touch which ends during them doesn't count as
    // failed.
    _waits = false;
    Ui::In(Scope()).input->EndPress(_touches[0].id);
    LongPressed.Run();
}

void FlickGesture::OnTouchEnded(const Touch& touch) {
    if (touch.isCancelled || Loop().clock.realTime - touch.since > maxSeconds) return;
    // With the default of 0.05, a screen 1000 pixels high asks for at least 50 pixels.
    if (glm::length(touch.Moved()) >= minDistance * Ui::In(Scope()).ScreenSize().y)
        Flicked.Run(touch.Moved());
}

void TransformGesture::OnTouchBegan() {
    int count = static_cast<int>(_touches.size());
    // A third finger, with the default limits, completes the transform. Once it is lifted, the
    // next move starts a new one.
    if (count < minFingers || count > maxFingers) Stop();
}
void TransformGesture::OnTouchMoved() {
    int count = static_cast<int>(_touches.size());
    if (count < minFingers || count > maxFingers) return;
    // Both values describe the step since the last event, not the whole gesture; users have to
    // accumulate them.
    _scale = 1;
    _rotation = 0;
    if (count > 1) {
        glm::vec2 before = _touches[1].previous - _touches[0].previous,
                  now = _touches[1].position - _touches[0].position;
        // Fingers within a pixel of each other give no useful direction, and a distance of zero
        // would be divided by.
        if (glm::length(before) > 1 && glm::length(now) > 1) {
            _scale = glm::length(now) / glm::length(before);
            // Cross and dot product give the signed angle between the two directions: from (10, 0)
            // to (0, 10) they are 100 and 0, which makes 90 degrees.
            _rotation = glm::degrees(std::atan2(before.x * now.y - before.y * now.x, glm::dot(before, now)));
        }
    }
    // Started waits for the first move, so a finger that merely rests neither starts nor completes
    // anything.
    if (!std::exchange(_running, true)) Started.Run();
    Changed.Run();
}
void TransformGesture::OnTouchEnded(const Touch&) {
    if (static_cast<int>(_touches.size()) < minFingers) Stop();
}
void TransformGesture::Stop() {
    if (std::exchange(_running, false)) Completed.Run();
}

Node* Gestures::Hit(glm::vec2 screen) {
    if (Graphic* element = _ui.input->HitTest(screen)) return &element->Host();
    std::erase(_layers, nullptr);
    for (auto& layer : _layers)
        if (Node* found = layer->IsLive() ? layer->Hit(screen) : nullptr) return found;
    return nullptr;
}

// Asks the layers alone, even where a UI element lies in front.
std::optional<glm::vec3> Gestures::PointAt(glm::vec2 screen) {
    for (auto& layer : _layers)
        if (auto point = layer && layer->IsLive() ? layer->PointAt(screen) : std::nullopt) return point;
    return std::nullopt;
}

void Gestures::Watch(int touch, Node* node, bool inUi) {
    // In the UI the walk upwards ends at the first node without a rectangle; in the world it goes
    // on to the root.
    for (; node && (!inUi || node->AsRect()); node = node->Parent())
        for (Component* component : node->Components()) {
            auto* gesture = dynamic_cast<Gesture*>(component);
            auto known = [&](auto& w) { return w.touch == touch && w.gesture == gesture; };
            // The walks from the found node and from its layer can share ancestors; without this
            // check a gesture there would get the same finger twice.
            if (gesture && gesture->IsLive() && std::none_of(_watches.begin(), _watches.end(), known))
                _watches.push_back({touch, gesture});
        }
}

void Gestures::Began(const Touch& touch, Node* element) {
    if (!_enabled) return;
    if (element) Watch(touch.id, element, true);
    std::erase(_layers, nullptr);
    for (size_t i = 0; i < _layers.size() && !element; ++i) {
        Node* found = _layers[i]->IsLive() ? _layers[i]->Hit(touch.position) : nullptr;
        if (!found) continue;
        Watch(touch.id, found, false);
        Watch(touch.id, &_layers[i]->Host(), false);
        break;
    }
    ForEach(touch.id, [&](Gesture& gesture) {
        // The other fingers rest during this step. Without this their last move would count again
        // in the centre's movement.
        for (auto& other : gesture._touches) other.previous = other.position;
        gesture._touches.push_back(touch);
        gesture.SetCenter();
        gesture.OnTouchBegan();
    });
}

void Gestures::Moved(const Touch& touch) {
    if (!_enabled) return;
    ForEach(touch.id, [&](Gesture& gesture) {
        bool known = false;
        for (auto& other : gesture._touches) {
            // Each event moves one finger, so the others must show no movement, or DeltaPosition()
            // and the transform would repeat their last step.
            other.previous = other.position;
            if (other.id == touch.id) other = touch, known = true;
        }
        if (!known) return;  // it was switched off meanwhile
        gesture.SetCenter();
        gesture.OnTouchMoved();
    });
}

// Works while switched off too, so that fingers which went down before can still end.
void Gestures::Ended(const Touch& touch) {
    ForEach(touch.id, [&](Gesture& gesture) {
        if (std::erase_if(gesture._touches, [&](auto& other) { return other.id == touch.id; }))
            gesture.OnTouchEnded(touch);
    });
    std::erase_if(_watches, [&](auto& watch) { return watch.touch == touch.id; });
}

template <class F>
void Gestures::ForEach(int touch, F tell) {
    // Handlers may cause new watches to be added, which can move the vector's storage. An index
    // and a copy of the entry stay valid then.
    for (size_t i = 0; i < _watches.size(); ++i) {
        auto watch = _watches[i];
        if (watch.touch == touch && watch.gesture && watch.gesture->IsLive())
            Log::Guard("a gesture", [&] { tell(*watch.gesture); });
    }
}

// Of several layers with the same name the front one is found.
TouchLayer* Gestures::Find(std::string_view name) const {
    for (auto& layer : _layers)
        if (layer && layer->Host().Name() == name) return layer.Get();
    return nullptr;
}
void Gestures::MoveToFront(std::string_view layer) {
    if (auto* found = Find(layer)) found->MoveToFront();
}
void Gestures::SetLayerEnabled(std::string_view layer, bool enabled) {
    // An unknown name is ignored. A layer that is switched off stays in the list and is passed
    // over because it isn't live.
    if (auto* found = Find(layer)) found->SetEnabled(enabled);
}

}  // namespace Engine
