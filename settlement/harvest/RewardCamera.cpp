/*
 * Moves the board camera so that given places come into view. FocusOnTiles tries poses ever
 * farther away through FocusOnPosition, tests each with PositionsInView, then returns to the start
 * and glides to the pose it found. The class holds nothing but the scene, so all state lies in the
 * camera itself.
 */
#include "settlement/harvest/RewardCamera.h"

#include "engine/core/Euler.h"
#include "settlement/harvest/RewardSettings.h"

namespace Orvex {

static constexpr float kGlide = 0.5f;

void RewardCamera::FocusOnPosition(FactionColor faction, const glm::vec3& place, const glm::vec3& direction,
                                   float duration) const {
    // Directions are given for a sector that lies straight ahead; the faction's yaw turns them to
    // its own side.
    const glm::vec3 from = place + FromEuler({0, SettlementScene::Yaw(faction), 0}) * direction;
    _scene.View().Glide(BoardCamera::PoseAt(from, place), duration);
}

bool RewardCamera::PositionsInView(std::span<const glm::vec3> places) const {
    constexpr float kLow = RewardSettings::FocusItemInViewportPadding, kHigh = 1 - kLow;
    return std::ranges::all_of(places, [this](const glm::vec3& place) {
        const glm::vec3 seen = _scene.View().Lens().WorldToViewport(_scene.ToWorld(place));
        return seen.x >= kLow && seen.x <= kHigh && seen.y >= kLow && seen.y <= kHigh;
    });
}

glm::vec3 RewardCamera::FocusOnTiles(std::span<const HexFaceIndex> tiles, const glm::vec3& direction,
                                     float viewYOffset, FactionColor faction) const {
    constexpr int kMostTries = 15;
    // Also keeps the division below from having a zero divisor. The camera stays where it is.
    if (tiles.empty()) return glm::vec3(0);
    std::vector<glm::vec3> places;
    glm::vec3 middle(0);
    for (const HexFaceIndex& face : tiles)
        if (const HexTile* tile = _scene.GetTile(face)) middle += places.emplace_back(tile->RestingPlace());
    middle /= float(tiles.size());
    middle.y = 0;

    BoardCamera& camera = _scene.View();
    const BoardCamera::Pose before = camera.Now();
    float scale = 0.8f, step = 0.2f;
    for (int i = 0; i < kMostTries; ++i) {
        // The steps grow, so the scale runs 1.1, 1.5, 2.0, 2.6 and so on. If no pose shows every
        // place, the last and farthest one is kept.
        step += 0.1f;
        scale += step;
        FocusOnPosition(faction ? faction : _scene.PlayerFaction(), middle, direction * scale, 0);
        if (PositionsInView(places)) break;
    }
    BoardCamera::Pose found = camera.Now();
    const float distance = glm::distance(found.place, middle);
    // Both points lie as far away as the middle. Their difference lowers the camera by
    // `viewYOffset` of the view's height, so that the tiles appear higher by as much.
    found.place += camera.Lens().ViewportToWorld({0.5f, 0.5f, distance}) -
                   camera.Lens().ViewportToWorld({0.5f, 0.5f + viewYOffset, distance});
    // The trials above really moved the camera, because the view test needs it in place. It goes
    // back first, so that the glide starts from where the player was looking.
    camera.Glide(before, 0);
    camera.Glide(found, kGlide);
    return middle;
}

}  // namespace Orvex
