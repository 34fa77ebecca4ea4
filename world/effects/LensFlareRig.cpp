/*
 * Paints a lens flare from a table of pieces and the public fields, and keeps nothing from one
 * draw to the next. The light's target becomes a point of the viewport, each piece is set on the
 * line from there through a middle, and its attachment and rays decide between a disc, a soft glow
 * and a star of lines.
 */
#include "world/effects/LensFlareRig.h"

#include <glm/gtc/constants.hpp>

#include "engine/paint/Painter.h"

namespace Orvex {

namespace {

enum Attachment { Flare, Lens, Subject };
struct Piece {
    Attachment attachment;
    float distanceMultiplier;
    float size;  // a share of the screen's width
    float opacity;
    float rays = 0, rollSpeed = 0;  // degrees a second
};
// Pieces on the flare have distance 0 and so sit on the light itself. They are painted in this
// order, later ones over earlier ones.
constexpr Piece kPieces[] = {
    {Flare, 0, 0.9f, 0.35f},        {Flare, 0, 0.34f, 0.8f},      {Flare, 0, 1.3f, 0.28f, 8, 9},
    {Flare, 0, 0.8f, 0.4f, 5, -14}, {Lens, 0.35f, 0.05f, 0.25f},  {Lens, 0.7f, 0.11f, 0.16f},
    {Lens, 1, 0.2f, 0.12f},         {Subject, 0.6f, 0.07f, 0.2f}, {Subject, 0.85f, 0.04f, 0.3f},
};

}  // namespace

void LensFlareRig::Draw(Painter& painter) {
    if (Strength <= 0) return;
    const Rect area = Transform().PaintArea();
    const glm::vec2 light = _effects->ViewportOf(FlareTarget);
    const float time = Loop().clock.GameTime();
    for (const Piece& piece : kPieces) {
        const glm::vec2 middle = piece.attachment == Subject ? SubjectCenter : LensCenter;
        // With the light at (0.2, 0.8), the middle at (0.5, 0.5) and a distance of 0.7, the piece
        // lies 1.4 times the way along, at (0.62, 0.38).
        const glm::vec2 at = MirroredAt(light, middle, piece.distanceMultiplier);
        // The viewport counts its height from the bottom and the painter from the top, hence 1 -
        // y.
        const glm::vec2 center(area.x + at.x * area.width, area.y + (1 - at.y) * area.height);
        const float radius = piece.size * area.width * Scale / 2;
        Color color = Tint;
        color.a *= piece.opacity * std::min(Strength, 1.f);
        if (piece.attachment != Flare) {
            painter.Circle(center, radius, color);
        } else if (piece.rays == 0) {
            painter.Shadow({center.x - radius / 3, center.y - radius / 3, radius * 2 / 3, radius * 2 / 3},
                           color, radius * 2 / 3, radius / 3);
        } else {
            for (float ray = 0; ray < piece.rays; ++ray) {
                // Rays share the circle evenly, 5 of them 72 degrees apart. The roll comes from
                // the clock and not from a sum over frames, so the number of draws doesn't change
                // it.
                const float turn = glm::radians(360 * ray / piece.rays + time * piece.rollSpeed);
                const glm::vec2 along(std::cos(turn), std::sin(turn));
                painter.Line(center + along * radius * 0.1f, center + along * radius * 0.5f, radius * 0.02f,
                             color);
            }
        }
    }
}

}  // namespace Orvex
