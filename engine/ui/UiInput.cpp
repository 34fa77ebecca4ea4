/*
 * Turns the window's events into calls on controls, gestures and handler lists. Handle takes the
 * events in order: a finger going down makes a Touch and a Hold with the same id, moves update
 * them, and its end removes both before anyone hears of it. HitTest finds the front graphic,
 * ControlAt the control it belongs to. Handlers may destroy controls or change the lists, so the
 * steps work on copies and look entries up by id again. Step closes a frame: it hands over the
 * pressed keys and lifts CancelTouches.
 */
#include "engine/ui/UiInput.h"

#include "engine/core/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Gestures.h"
#include "engine/ui/Ui.h"

namespace Engine {

// One entry of _freezes, bound to the life of its owner. Erasing the entry destroys this very
// object, so OnOwnerEnded must not touch a member afterwards.
struct UiInput::Freezer : Owned {
    void OnOwnerEnded() override {
        std::erase_if(input->_freezes, [&](auto& freeze) { return freeze.get() == this; });
    }
    UiInput* input;
    Owner* owner;
};

UiInput::UiInput(Ui& ui) : gestures(std::make_unique<Gestures>(ui)), _ui(ui) {}
UiInput::~UiInput() = default;

// Calls add up, even for the same owner: two of them need two Unfreeze, or the owner's end.
void UiInput::Freeze(Owner& owner) {
    auto freeze = std::make_unique<Freezer>();
    freeze->input = this;
    freeze->owner = &owner;
    freeze->BelongTo(owner);
    _freezes.push_back(std::move(freeze));
}
void UiInput::Unfreeze(Owner& owner) {
    auto mine = std::find_if(_freezes.begin(), _freezes.end(), [&](auto& f) { return f->owner == &owner; });
    if (mine != _freezes.end()) _freezes.erase(mine);
}

void UiInput::Step() {
    // A key that came in before this call answers WasPressed until the next Step; later ones wait
    // in _pressedNow.
    _pressed.swap(_pressedNow);
    _pressedNow.clear();
    _cancels = false;
}
bool UiInput::WasPressed(Key key) const {
    return std::find(_pressed.begin(), _pressed.end(), key) != _pressed.end();
}

void UiInput::CancelTouches() {
    // Set before the loop, so that a finger going down from here until Step is ignored. The loop
    // ends because Ended takes its touch out of the list before it calls a handler.
    _cancels = true;
    while (!_touches.empty()) Ended(_touches.back(), true);
}

void UiInput::Handle(std::span<const InputEvent> events) {
    int began = 0;
    for (const InputEvent& event : events) {
        // Guarded event by event: a failing handler costs its own event, not those behind it. A
        // return in here leaves this event, not Handle.
        Log::Guard("input", [&] {
            if (auto* pointer = std::get_if<PointerEvent>(&event)) {
                using Phase = PointerEvent::Phase;
                if (pointer->phase == Phase::Began) {
                    // No Touch is made, so later moves and the end of this finger find nothing
                    // below. Moves and ends do pass while frozen, or a finger already down would
                    // stay in the list.
                    if (IsFrozen() || _cancels) return;
                    ++began;
                    return Began(*pointer);
                }
                auto touch = std::find_if(_touches.begin(), _touches.end(),
                                          [&](auto& touch) { return touch.id == pointer->id; });
                if (touch == _touches.end()) return;
                touch->previous = touch->position;
                // The window counts y from the top, the UI from the bottom: at a height of 1920, y
                // 20 becomes 1900.
                touch->position = {pointer->position.x, _ui.ScreenSize().y - pointer->position.y};
                if (pointer->phase == Phase::Moved) {
                    for (size_t i = 0; i < _holds.size(); ++i)
                        if (_holds[i].id == pointer->id) return Moved(*touch, _holds[i]);
                } else {
                    Ended(*touch, pointer->phase == Phase::Cancelled);
                }
            } else if (IsFrozen()) {
                return;
            } else if (auto* wheel = std::get_if<WheelEvent>(&event)) {
                Graphic* hit = HitTest({wheel->position.x, _ui.ScreenSize().y - wheel->position.y});
                // The nearest usable control that takes the wheel ends the search; one that
                // declines leaves it to those above.
                for (auto* rect = hit ? &hit->Transform() : nullptr; rect; rect = rect->Parent())
                    for (Element* element : rect->Elements())
                        if (auto* control = dynamic_cast<Control*>(element))
                            if (control->CanBeUsed() && control->OnWheel(wheel->delta)) return;
                // Over the UI the wheel does not reach the world, even when no control took it.
                if (!hit) WheelTurned.Run(wheel->delta);
            } else if (auto* key = std::get_if<KeyEvent>(&event)) {
                if (!key->down) return;
                if (!key->repeated) _pressedNow.push_back(key->key);
                // A copy, as OnKey may change the selection. The selected control can swallow the
                // key before KeyPressed and the back buttons hear it.
                Ref<Control> selected = _selected;
                if (selected && selected->CanBeUsed() && selected->OnKey(*key)) return;
                KeyPressed.Run(*key);
                if (key->key != Key::Back || key->repeated) return;
                std::erase_if(backButtons, [](auto& button) { return !button || !button->IsLive(); });
                backButtons.empty() ? BackPressed.Run() : backButtons.back()->OnClick({});
            } else if (auto* text = std::get_if<TextEvent>(&event)) {
                if (_selected && _selected->CanBeUsed()) _selected->OnTyped(text->text);
            }
        });
    }
    // After the loop, so that fingers from the same batch are told as one number.
    if (began) Log::Guard("input", [&] { TouchesBegan.Run(began); });
}

void UiInput::Began(const PointerEvent& event) {
    for (auto& touch : _touches)  // its end was lost
        if (touch.id == event.id) {
            Ended(touch, true);
            break;
        }
    glm::vec2 at(event.position.x, _ui.ScreenSize().y - event.position.y);
    Touch touch{
        .id = event.id, .position = at, .previous = at, .start = at, .since = _ui.Loop().clock.realTime};
    _touches.push_back(touch);

    Graphic* hit = HitTest(at);
    Hold hold{.id = event.id, .inWorld = !hit};
    Control* control = ControlAt(hit);
    // A control that can't be used is not pressed, and Select then gets null: touching it, or the
    // bare world, clears the selection.
    if (control && control->CanBeUsed()) hold.pressed = hold.over = control;
    // Stored before the handlers run, so that EndPress finds it from within them.
    _holds.push_back(hold);
    Select(hold.pressed.Get());
    gestures->Began(touch, hit ? &hit->Host() : nullptr);
    Tell(hold.pressed.Get(), [&](Control& control) {
        control._pressed = true;
        control.OnPointerEnter(touch);
        control.OnPress(touch);
    });
}

void UiInput::Moved(Touch& current, Hold& current_hold) {
    Touch touch = current;  // handlers may change the lists
    if (IsFrozen()) return;
    if (current_hold.inWorld) return gestures->Moved(touch);
    Hold hold = current_hold;
    // The finger has to pass the larger of 8 pixels and a 120th of the height, 16 at 1920. It
    // counts once for a hold, so a taker is sought once.
    if (!hold.moved && glm::length(touch.Moved()) > std::max(8.f, _ui.ScreenSize().y / 120)) {
        current_hold.moved = true;
        // Sought from where the finger went down, not where it is now.
        Graphic* hit = HitTest(touch.start);
        Control* taker = nullptr;
        for (auto* rect = hit ? &hit->Transform() : nullptr; rect && !taker; rect = rect->Parent())
            for (Element* element : rect->Elements())
                if (auto* control = dynamic_cast<Control*>(element); !taker && control)
                    if (control->CanBeUsed() && control->TakesDrag(touch)) taker = control;
        if (taker) {
            current.isTaken = touch.isTaken = true;
            current_hold.dragged = hold.dragged = taker;
            // A button inside a list lets go here when the list takes the drag, so lifting the
            // finger later does not click it.
            if (taker != hold.pressed) EndPress(touch.id);
            if (hold.dragged) hold.dragged->OnDragBegin(touch);
        }
    }
    if (hold.dragged && hold.dragged->IsLive()) hold.dragged->OnDrag(touch);
    gestures->Moved(touch);
    // Looked up anew, as the handlers above may have ended this hold.
    for (auto& now : _holds)
        if (now.id == touch.id) return Hover(touch, now, ControlAt(HitTest(touch.position)));
}

void UiInput::EndPress(int id) {
    const auto touch = std::ranges::find(_touches, id, &Touch::id);
    const auto hold = std::ranges::find(_holds, id, &Hold::id);
    if (touch == _touches.end() || hold == _holds.end()) return;
    // Emptying pressed first keeps Ended from releasing a second time or clicking.
    Release(std::exchange(hold->pressed, nullptr), *touch);
}

void UiInput::Release(const Ref<Control>& pressed, Touch touch) {
    Tell(pressed.Get(), [&](Control& control) {
        control._pressed = false;
        control.OnRelease(touch);
    });
}

void UiInput::Hover(const Touch& touch, Hold& hold, Control* over) {
    if (hold.over == over) return;
    // The hold is brought up to date before the first handler, which may remove it. A pressed
    // control counts as pressed while the finger is over it: sliding off clears the mark, coming
    // back sets it.
    Ref<Control> left = std::exchange(hold.over, Ref<Control>(over));
    Ref<Control> pressed = hold.pressed;
    Tell(left.Get(), [&](Control& control) {
        if (pressed == &control) control._pressed = false;
        control.OnPointerExit(touch);
    });
    Tell(over, [&](Control& control) {
        if (pressed == &control) control._pressed = true;
        control.OnPointerEnter(touch);
    });
}

void UiInput::Ended(Touch& current, bool cancelled) {
    Touch touch = current;
    cancelled |= IsFrozen();
    touch.isDown = false;
    touch.isCancelled = cancelled;
    std::erase_if(_touches, [&](auto& other) { return other.id == touch.id; });
    auto found = std::find_if(_holds.begin(), _holds.end(), [&](auto& hold) { return hold.id == touch.id; });
    if (found == _holds.end()) return;
    Hold hold = *found;
    _holds.erase(found);
    gestures->Ended(touch);
    if (hold.dragged) Log::Guard("a touch", [&] { hold.dragged->OnDragEnd(touch); });
    Release(hold.pressed, touch);
    // The finger must end over the control it pressed. A move that no control took as a drag still
    // clicks.
    bool clicks = !cancelled && hold.pressed && hold.pressed == ControlAt(HitTest(touch.position)) &&
                  !(hold.dragged && hold.moved);
    if (clicks)
        Tell(hold.pressed.Get(), [&](Control& control) {
            if (control.CanBeUsed()) control.OnClick(touch);
        });
    if (hold.over) Tell(hold.over.Get(), [&](Control& control) { control.OnPointerExit(touch); });
}

// All controls of its node hear it, also when one of them destroys others.
template <class F>
void UiInput::Tell(Control* control, F&& tell) {
    if (!control) return;
    // Gathered before the first call, because a handler may change the node's elements.
    std::vector<Ref<Control>> hearing;
    for (Element* element : control->Transform().Elements())
        if (auto* other = dynamic_cast<Control*>(element)) hearing.emplace_back(other);
    for (auto& other : hearing)
        if (other) Log::Guard("a touch", [&] { tell(*other); });
}

void UiInput::Select(Control* control) {
    if (_selected == control) return;
    Ref<Control> before = std::exchange(_selected, Ref<Control>(control));
    if (before) before->OnDeselect();
    if (_selected) _selected->OnSelect();
}

Control* UiInput::ControlAt(Element* element) {
    // A live control that can't be used is returned too, so a disabled button shields the controls
    // above it.
    for (auto* rect = element ? &element->Transform() : nullptr; rect; rect = rect->Parent())
        for (Element* other : rect->Elements())
            if (auto* control = dynamic_cast<Control*>(other); control && control->IsLive()) return control;
    return nullptr;
}

Graphic* UiInput::HitTest(glm::vec2 screen) {
    _ui.Layout();
    auto& canvases = _ui.Ordered();
    for (size_t i = canvases.size(); i-- > 0;)
        if (canvases[i]->IsTouchable())
            if (Graphic* hit = Hit(canvases[i]->Transform(), screen)) return hit;
    return nullptr;
}

Graphic* UiInput::Hit(RectTransform& rect, glm::vec2 screen) {
    if (!rect.IsLive()) return nullptr;
    for (Element* element : rect.Elements())
        if (auto* canvas = dynamic_cast<Canvas*>(element); canvas && !canvas->IsTouchable()) return nullptr;
    glm::vec2 at = rect.ToLocal(screen);
    bool inside = rect.Area().Contains(at);
    // Children may stick out of a rectangle that does not clip, so they are tried even for a point
    // outside. Later siblings go first, and children go before the graphics of their parent.
    if (inside || !rect.Clips()) {
        auto& children = rect.Host().Children();
        for (size_t i = children.size(); i-- > 0;) {
            auto* child = children[i]->AsRect();
            if (!child) continue;
            auto* canvas = children[i]->Get<Canvas>();
            if (canvas && canvas->IsApart()) continue;
            if (Graphic* hit = Hit(*child, screen)) return hit;
        }
    }
    // A graphic with a visible backdrop stops touches beyond its own area too.
    for (size_t i = rect.Elements().size(); i-- > 0;) {
        auto* graphic = dynamic_cast<Graphic*>(rect.Elements()[i]);
        if (graphic && graphic->IsLive() && graphic->BlocksTouches() &&
            (inside || graphic->GetStyle().backdrop.a > 0) &&
            CanvasGroup::AllAllow(&rect, &CanvasGroup::BlocksTouches))
            return graphic;
    }
    return nullptr;
}

}  // namespace Engine
