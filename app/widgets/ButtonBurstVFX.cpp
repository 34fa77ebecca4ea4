/*
 * Throws 36 pieces of confetti from the middle of its area while a glow fades behind them.
 * OnCreate draws a velocity, size and spin for each piece and deals out the colours; Draw works
 * out the rest from the age alone, so no piece has to be moved between frames. The element
 * destroys its own node once the time is up.
 */
#include "app/widgets/ButtonBurstVFX.h"

#include "engine/core/Node.h"
#include "engine/paint/Painter.h"
#include "runtime/math/Random.h"
#include "runtime/media/SoundManager.h"

namespace Orvex {

static constexpr float kSeconds = 1.6f, kGlareSeconds = 0.4f;

void ButtonBurstVFX::OnCreate() {
    Transform().SetIgnoresLayout(true);
    Transform().Fill();
    _since = Loop().clock.realTime;
    for (int i = 0; i < 36; ++i) {
        const float turn = OrvRandom::Range(0.f, 6.283f), speed = OrvRandom::Range(200.f, 900.f);
        // As y points downwards, the -500 throws the whole burst upwards.
        _pieces.push_back({{std::cos(turn) * speed, std::sin(turn) * speed - 500},
                           OrvRandom::Range(14.f, 26.f),
                           OrvRandom::Range(-720.f, 720.f),
                           Colors[size_t(i) % Colors.size()]});
    }
    Scope().Get<SoundManager>().PlaySfx("gn_trumpet_success_confetti");
}

void ButtonBurstVFX::OnUpdate() {
    if (Loop().clock.realTime - _since > kSeconds) Host().Destroy();
}

void ButtonBurstVFX::Draw(Painter& painter) {
    const float age = float(Loop().clock.realTime - _since);
    const Rect area = Transform().PaintArea();
    const float glare = std::max(1 - age / kGlareSeconds, 0.f);
    painter.Shadow(area, {1, 0.95f, 0.7f, glare}, 90, area.height / 2);
    for (const Piece& piece : _pieces) {
        const auto saved = painter.Save();
        // Opaque until the last half second: at age 1.35 it is (1.6 - 1.35) * 2 = 0.5.
        painter.Alpha(std::min((kSeconds - age) * 2, 1.f));
        // The square term is the fall: a piece that starts at -500 is back at its first height
        // after 500 / 900, about 0.56 seconds.
        painter.Translate(area.Center() + piece.speed * age + glm::vec2(0, 900 * age * age));
        painter.Rotate(piece.spin * age);
        painter.Rectangle(Rect::Around({0, 0}, {piece.size, piece.size * 0.6f}), piece.color);
    }
}

}  // namespace Orvex
