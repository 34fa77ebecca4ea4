#include "guide/TutorialHandSequencer.h"

#include "engine/motion/Tween.h"
#include "engine/render/Camera.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Orvex {

void TutorialHandSequencer::Swipe(const Ref<Node>& from, const Ref<Node>& to, float delay) {
    Stop();
    _routine = Run(from, to, delay);
}

// Upwards from the bottom left, in pixels; none while the player can't touch it there.
std::optional<glm::vec2> TutorialHandSequencer::PlaceOf(const Ref<Node>& target) {
    if (!target || !target->ActiveInHierarchy()) return {};
    if (const auto* rect = target->AsRect()) {
        const glm::vec2 at = rect->WorldArea().Center();
        const Graphic* hit = _ui.input->HitTest(at);
        return hit && hit->Host().IsBelow(*target) ? std::optional(at) : std::nullopt;
    }
    const Camera* camera = Camera::Main(Scope());
    const glm::vec3 at = camera ? camera->WorldToScreen(target->Position()) : glm::vec3(-1);
    return at.z > 0 ? std::optional(glm::vec2(at)) : std::nullopt;
}

Task<> TutorialHandSequencer::Run(Ref<Node> from, Ref<Node> to, float delay) {
    co_await Seconds(delay);
    _target = to;
    for (Node* above = to ? to->Parent() : nullptr; above && to->AsRect(); above = above->Parent())
        if (auto* scroll = above->Get<ScrollView>()) scroll->Reveal(*to->AsRect());
    for (int gesture = 1;; ++gesture) {
        const bool swipes = from.Get() != to.Get();
        const double start = Loop().clock.gameTime;
        for (float t = 0; t < 1.75f; t = float(Loop().clock.gameTime - start)) {
            const auto a = PlaceOf(from), b = PlaceOf(to);
            Show(a && b);
            if (a && b) {
                const float way = swipes ? glm::smoothstep(0.3f, 0.8f, t) : 1;
                _at = glm::mix(*a, *b, way);
                _press = glm::smoothstep(0.f, 0.25f, t) - glm::smoothstep(0.8f, 1.05f, t);
                _ring = std::clamp((t - 0.25f) / 0.5f, 0.f, 1.f);
            }
            co_await NextFrame();
        }
        if (gesture > 3 && gesture % 3 == 1) Hide(), co_await Seconds(4);
    }
}

void TutorialHandSequencer::Draw(Painter& painter) {
    // Over all of the canvas: its units from the pixels of the target, which grow upwards.
    const Rect area = Transform().PaintArea(), pixels = Transform().WorldArea();
    const float unit = area.width / pixels.width;
    const glm::vec2 at(area.x + (_at.x - pixels.x) * unit,
                       area.y + (pixels.y + pixels.height - _at.y) * unit);
    if (_ring > 0 && _ring < 1) painter.Ring(at, 30 + 90 * _ring, 14, Color(1, 1, 1, 1 - _ring));
    const float size = 200 - 24 * _press;
    const auto scope = painter.Save();
    painter.Translate(at);
    // From another side near an edge, so that all of it shows.
    painter.Scale({at.x > area.x + area.width - 140 ? -1 : 1, at.y > area.y + area.height - 180 ? -1 : 1});
    const glm::vec2 tip = glm::vec2(0.375f, 0.14f) * size - 24 * (1 - _press);
    painter.Icon("hand", {-tip.x, -tip.y, size, size}, kWhite);
}

}  // namespace Orvex
