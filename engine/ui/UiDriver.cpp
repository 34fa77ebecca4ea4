/*
 * Plays the UI as a player would: finds nodes by name, works out where to touch them and hands
 * pointer, key and text events to UiInput. Reach checks that a touch would arrive at a UI node,
 * and Look does the work for things in the world. Calls that touch first wait for frozen input and
 * only then find the point, since frames that pass may move things. What can't be done throws an
 * error with the node's name. UI areas count y from the bottom and events from the top, so points
 * are flipped before they are sent.
 */
#include "engine/ui/UiDriver.h"

#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Engine {

using Phase = PointerEvent::Phase;

static constexpr double kFrameSeconds = 1.0 / 30;

namespace {

// A node without a rect never counts as seen, nor does one of no size or faded out entirely.
bool IsSeen(const Node& node) {
    auto* rect = node.AsRect();
    if (!rect || !node.ActiveInHierarchy() || rect->Size().x <= 0 || rect->Size().y <= 0) return false;
    float alpha = 1;
    return Canvas::AllShow(rect, alpha) && alpha > 0;
}

// Searches depth first. Each part of the path may lie at any depth below the one before:
// "shop/buy" finds a buy anywhere under a shop. When a match leads nowhere, the search goes on
// inside that child with the whole path.
Node* FindIn(Node& node, std::string_view path, bool seen) {
    size_t slash = path.find('/');
    auto name = path.substr(0, slash);
    for (Node* child : node.Children()) {
        if (child->Name() == name) {
            Node* found = slash == path.npos ? child : FindIn(*child, path.substr(slash + 1), seen);
            if (found && (!seen || IsSeen(*found))) return found;
        }
        if (Node* found = FindIn(*child, path, seen)) return found;
    }
    return nullptr;
}

std::string TextOf(const Node& node) {
    // A password field falls through to its layout, so only its dots are read.
    if (auto* field = node.Get<TextField>(); field && !field->IsPassword()) return field->Value();
    auto* graphic = node.Get<Graphic>();
    return graphic ? graphic->Layout().PlainText() : "";
}

}  // namespace

UiDriver::UiDriver(Container& scope)
    : step([this](double seconds) { _ui.Loop().Step(seconds); }), _ui(Ui::In(scope)) {}

void UiDriver::Fail(std::string_view name, const char* why) {
    throw std::runtime_error("\"" + std::string(name) + "\" " + why);
}

Node* UiDriver::Find(std::string_view name) const {
    // IsSeen looks at sizes, which must be up to date.
    _ui.Layout();
    // Two passes over all canvases, so that a node that shows wins over a hidden one of the same
    // name, even one further in front.
    for (bool seen : {true, false}) {
        auto canvases = _ui.Ordered();
        // The list has the rearmost first, so this counts down from the front.
        for (size_t i = canvases.size(); i-- > 0;) {
            Node& canvas = canvases[i]->Host();
            if (Node* found = FindIn(canvas, name, seen)) return found;
            // Also searches the tree around the canvas. Nodes without a rect turn up only in the
            // second pass.
            if (Node* found = FindIn(canvas.Root(), name, seen)) return found;
        }
    }
    return nullptr;
}

bool UiDriver::Visible(std::string_view name) {
    Node* node = Find(name);
    return node && IsSeen(*node);
}
std::string UiDriver::Read(std::string_view name) {
    Node* node = Find(name);
    if (!node) Fail(name, "is not there");
    return TextOf(*node);
}

glm::vec2 UiDriver::Reach(std::string_view name) {
    Node* node = Find(name);
    if (!node) Fail(name, "is not there");
    if (!IsSeen(*node)) Fail(name, "does not show");
    auto* control = node->Get<Control>();
    if (control && !control->CanBeUsed()) Fail(name, "can't be used now");
    // Scrolls the node into view before its area is measured, from the innermost list outwards.
    for (Node* above = node->Parent(); above; above = above->Parent())
        if (auto* scroll = above->Get<ScrollView>()) scroll->Reveal(*node->AsRect());
    Rect area = node->AsRect()->WorldArea();
    // Cuts off what clipping parents and the screen hide, so that the touch lands in the part that
    // shows: of 100 to 300, clipped at 200, the middle is 150.
    for (auto* above = node->AsRect()->Parent(); above; above = above->Parent())
        if (above->Clips()) area = area.Intersected(above->WorldArea());
    area = area.Intersected({0, 0, _ui.ScreenSize().x, _ui.ScreenSize().y});
    if (area.width <= 0 || area.height <= 0) Fail(name, "lies outside of what shows");
    glm::vec2 at = area.Center();
    Graphic* hit = _ui.input->HitTest(glm::vec2(at));
    // The touch must land on the node or something inside it, such as its label.
    if (!hit || !hit->Host().IsBelow(*node)) {
        std::string why = "is covered by " + (hit ? hit->Host().Name() : "nothing: it takes no touches");
        Fail(name, why.c_str());
    }
    // On a screen 1920 high, 300 from the bottom becomes 1620 from the top.
    return {at.x, _ui.ScreenSize().y - at.y};
}

void UiDriver::AwaitInput() {
    if (&FrameLoop::Current() != &_ui.Loop()) _ui.Loop().Step(0);  // another game's turn was the last
    // Gives up after one second and goes on even if the input is still frozen.
    for (double passed = 0; _ui.input->IsFrozen() && passed < 1; passed += kFrameSeconds)
        step(kFrameSeconds);
}

bool UiDriver::CanPress(std::string_view name) {
    try {
        // Reach may scroll lists, so even asking can move what is on screen.
        Reach(name);
        return true;
    } catch (const std::runtime_error&) {
        return false;
    }
}

void UiDriver::Send(glm::vec2 at, Phase phase) { _ui.input->Handle(PointerEvent{-1, at, phase}); }

void UiDriver::Press(std::string_view name) {
    AwaitInput();
    // Comes after the wait, as the node may have moved or gone in those frames.
    glm::vec2 at = Reach(name);
    Send(at, Phase::Began);
    Send(at, Phase::Ended);
}
// For a node with a rect, just the middle of its area, without the checks of Reach. For others,
// the middle of their solid renderers, or their position when there are none, as the main camera
// sees it.
glm::vec2 UiDriver::Look(const Node& thing) {
    if (thing.AsRect()) {
        const glm::vec2 middle = thing.AsRect()->WorldArea().Center();
        return {middle.x, _ui.ScreenSize().y - middle.y};
    }
    Bounds bounds;
    for (const Renderer* part : thing.GetAllInChildren<Renderer>())
        if (part->solid) bounds.Add(part->WorldBounds());
    const Camera* camera = Camera::Main(thing.Scope());
    if (!camera) Fail(thing.Name(), "is seen by no camera");
    const glm::vec3 at = camera->WorldToScreen(bounds.IsEmpty() ? thing.Position() : bounds.Center());
    const glm::vec2 screen = _ui.ScreenSize();
    // A depth of 0 or less lies behind the camera.
    if (at.z <= 0 || !Rect{0, 0, screen.x, screen.y}.Contains(at)) Fail(thing.Name(), "is out of sight");
    if (const Graphic* above = _ui.input->HitTest(glm::vec2(at)))
        Fail(thing.Name(), ("is covered by " + above->Host().Name()).c_str());
    return {at.x, screen.y - at.y};
}
glm::vec2 UiDriver::Place(std::string_view name) {
    const Node* thing = Find(name);
    // A missing name goes to Reach too, which throws for it.
    return thing && !thing->AsRect() ? Look(*thing) : Reach(name);
}
void UiDriver::Tap(const Node& node) {
    // The frames of AwaitInput may destroy the node, so it is held by a reference that can be
    // checked, and its name is copied for the error.
    const Ref<const Node> thing = node;
    const std::string name = node.Name();
    AwaitInput();
    if (!thing) Fail(name, "has gone");
    const glm::vec2 at = Look(*thing);
    Send(at, Phase::Began);
    Send(at, Phase::Ended);
}
void UiDriver::Tap(std::string_view name) {
    const Node* thing = Find(name);
    if (!thing) Fail(name, "is not there");
    Tap(*thing);
}
void UiDriver::LongPress(std::string_view name, double seconds) {
    AwaitInput();
    const glm::vec2 at = Place(name);
    // With equal ends, Move only holds the touch and sends no moves.
    Move(at, at, seconds);
}
void UiDriver::Swipe(glm::vec2 from, glm::vec2 to, double seconds) {
    AwaitInput();
    Move(from, to, seconds);
}
void UiDriver::Move(glm::vec2 from, glm::vec2 to, double seconds) {
    Send(from, Phase::Began);
    // For 0.1 seconds this makes 3 steps; the half frame added keeps rounding from dropping the
    // last. With 0 seconds the loop never runs, so nothing is divided by zero.
    for (double passed = kFrameSeconds; passed < seconds + kFrameSeconds / 2; passed += kFrameSeconds) {
        if (from != to) Send(glm::mix(from, to, std::min(passed / seconds, 1.0)), Phase::Moved);
        step(kFrameSeconds);
    }
    Send(to, Phase::Ended);
}
void UiDriver::Drag(std::string_view name, glm::vec2 by, int frames) {
    AwaitInput();
    const glm::vec2 at = Place(name);
    // Place has thrown if there is no such node, so the result can be dereferenced.
    const Node& thing = *Find(name);
    const float scale = thing.AsRect() ? thing.WorldScale().x : 1;
    // The distance is in the node's own units with y upwards: at scale 2, 10 right and 30 up
    // become 20 and -60 in event pixels. Things without a rect count in pixels.
    Move(at, at + by * glm::vec2(scale, -scale), frames * kFrameSeconds);
}
void UiDriver::Type(std::string_view name, const std::string& text) {
    Press(name);
    auto& field = Get<TextField>(name);
    // With everything selected, the new text replaces the old. An empty text is sent as Delete,
    // which erases the selection.
    field.Select(0, field.Value().size());
    _ui.input->Handle(text.empty() ? InputEvent(KeyEvent{.key = Key::Delete, .down = true})
                                   : InputEvent(TextEvent{text}));
}
void UiDriver::Back() { _ui.input->Handle(KeyEvent{.key = Key::Back, .down = true}); }

std::string UiDriver::Dump() {
    _ui.Layout();
    std::string text;
    for (Canvas* canvas : _ui.Ordered()) Dump(canvas->Host(), 0, text);
    return text;
}

void UiDriver::Dump(const Node& node, int depth, std::string& text) const {
    if (!node.AsRect() || !node.AsRect()->IsLive()) return;
    auto* canvas = node.Get<Canvas>();
    // Such a canvas gets its own turn from the caller and would otherwise be listed twice.
    if (depth > 0 && canvas && canvas->IsApart()) return;
    if (IsSeen(node)) {
        text.append(static_cast<size_t>(depth) * 2, ' ').append(node.Name());
        for (Component* component : node.Components())
            if (std::string type = ShortTypeName(typeid(*component));
                type != "RectTransform" && type != node.Name())
                text.append(" ").append(type);
        if (std::string says = TextOf(node); !says.empty()) text.append(" \"").append(says).append("\"");
        if (auto* toggle = node.Get<Toggle>()) text.append(toggle->IsOn() ? " on" : " off");
        if (auto* control = node.Get<Control>(); control && !control->CanBeUsed()) text.append(" disabled");
        text += '\n';
    }
    // Children are visited even when the node has no line of its own, and keep their depth in the
    // indent.
    for (Node* child : node.Children()) Dump(*child, depth + 1, text);
}

}  // namespace Engine
