/*
 * Draws a slowly turning model into a picture. LoadBuilding sets up a new studio for the mesh, and
 * OnLateUpdate turns and draws it each frame.
 */
#include "settlement/construction/BuildingPreviewer.h"

#include "app/widgets/ModelStudio.h"
#include "engine/core/FrameLoop.h"
#include "engine/render/GpuHandle.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/player/IPlayer.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/scene/BoardKit.h"

namespace Orvex {

// Defined here because the header only declares ModelStudio, and the unique_ptr needs the full
// type to destroy it.
BuildingPreviewer::BuildingPreviewer() = default;
BuildingPreviewer::~BuildingPreviewer() = default;

void BuildingPreviewer::LoadBuilding(const std::string& buildingId, int level) {
    constexpr float kFirstYaw = 30;
    const bool isTownHall = buildingId == Known::Buildings.TownCenter;
    const auto mesh = isTownHall ? _kit->TownHall(level) : _kit->Building(buildingId, level);
    const glm::vec3 size = mesh->GetBounds().Size();
    _studio = std::make_unique<ModelStudio>(Loop(), 640);
    _kit->Show(_studio->Stand(), mesh, _playerApi->PlayerFaction());
    // Distance follows the largest side, so a model 10 units long is seen from 27.
    _studio->Look({0, size.y * 0.48f, 0}, {0, 0.45f, -1}, std::max({size.x, size.y, size.z}) * 2.7f);
    _isDrawn = false;
    _yaw = kFirstYaw;
}

void BuildingPreviewer::OnLateUpdate() {
    constexpr float kDegreesPerSecond = -7;
    if (!_studio) return;
    _yaw += kDegreesPerSecond * float(Loop().clock.delta);
    if (!GpuHandle::HasContext()) return;
    const auto& picture = _studio->Draw(_yaw);
    // The texture is handed over once per studio, after its first drawing. LoadBuilding clears the
    // flag for the next one.
    if (!std::exchange(_isDrawn, true)) SetTexture(picture);
}

}  // namespace Orvex
