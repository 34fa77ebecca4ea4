/*
 * Scrolls a row sideways and brings it to rest with one view in the middle. The end of a drag, the
 * wheel and the arrow keys all lead to GlideTo, which clamps the index, animates the offset and
 * runs Centered if the index has changed. Show leaves the placing to OnLateUpdate, which jumps to
 * the current view once there is a width, and scales the views by their distance from the middle.
 */
#include "app/widgets/Carousel.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "runtime/media/SoundManager.h"

namespace Orvex {

void Carousel::OnJoin() {
    ScrollView::OnJoin();
    SetDirections(true, false);
    Ui::In(Scope()).input->KeyPressed.Add(*this, &Carousel::OnArrow);
    DragBegan.Add(*this, [this](const Touch&) {
        // A glide still under way would pull against the finger.
        _glide.Kill();
        Play("inv_bc_building_card_slide");
    });
    // To where the finger was heading, but no further than the next one.
    DragEnded.Add(*this, [this](const Touch&) {
        // At 2.3 steps, a fast fling gives at most 2.79 or 1.81, which round to 3 and 2.
        const float ahead = std::clamp(Velocity().x * 0.15f, -0.49f * Step(), 0.49f * Step());
        GlideTo(int(std::lround((Offset().x + ahead) / Step())));
        Play("inv_bc_building_card_place");
    });
}

bool Carousel::OnWheel(glm::vec2 turns) {
    // Keeps the fraction: three turns of 0.4 make 1.2, which moves one step and leaves 0.2.
    _wheel += turns.x - turns.y;
    const int steps = int(_wheel);
    _wheel -= float(steps);
    if (steps) GlideTo(_current + steps);
    return true;
}

void Carousel::OnArrow(const KeyEvent& key) {
    if (key.key != Key::Left && key.key != Key::Right) return;
    // Takes the key only if the topmost hit at its middle lies inside it, so a carousel covered by
    // something else stays still.
    const Graphic* front = Ui::In(Scope()).input->HitTest(Transform().WorldArea().Center());
    if (Host().Active() && front && front->Host().IsBelow(Host()))
        GlideTo(_current + (key.key == Key::Left ? -1 : 1));
}

void Carousel::GlideTo(int index) {
    if (!_count) return;
    StopMovement();
    // While locked, it glides back to the current view whatever was asked for.
    index = _locked ? _current : std::clamp(index, 0, _count - 1);
    _glide = Animate(*this, Offset().x, float(index) * Step(), 0.25f, [this](float x) { SetOffset({x, 0}); });
    _glide.SetEase(Ease::OutCubic);
    // The index is stored first, so handlers that ask for Current() get the new one.
    if (std::exchange(_current, index) != index) Centered.Run(index);
}

void Carousel::OnLateUpdate() {
    const float width = Transform().Width();
    if (!_count || width <= 0) return;
    // Room at both ends, so that the first and the last reach the middle.
    const float side = (width - View(0)->AsRect()->Width()) / 2;
    RectTransform& content = *_row->Host().AsRect();
    if (content.Padding().x != side) content.SetPadding({side, 0, side, 0});
    // Done here and not in Show, because the step depends on the laid out width of a view.
    if (!std::exchange(_settled, true)) SetOffset({float(_current) * Step(), 0});
    for (int i = 0; i < _count; ++i) {
        // Half the width away or further, a view has shrunk to 0.84.
        const float away = std::min(std::abs(float(i) * Step() - Offset().x) / width * 2, 1.f);
        View(i)->SetLocalScale(glm::vec3(1 - 0.16f * away));
    }
}

Node* Carousel::View(int index) const {
    return index >= 0 && index < _count ? _row->Host().Children()[size_t(index)] : nullptr;
}
float Carousel::Step() const { return std::max(View(0)->AsRect()->Width() + _row->Spacing(), 1.f); }

void Carousel::Play(std::string_view sound) const {
    if (_sound) _sound->PlaySfx(sound);
}

}  // namespace Orvex
