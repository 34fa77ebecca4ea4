/*
 * Films two figures on a stage of their own and shows the result as a picture in the interface.
 * OnCreate builds the stage with its camera and figures, WalkTo turns a place on the screen into
 * one on the stage, and OnDestroy takes the stage down.
 */
#include "tutorial/lessons/WalkingGuides.h"

#include "avatar/AvatarCameraRenderer.h"
#include "avatar/AvatarContainer.h"
#include "avatar/model/Sheep.h"
#include "engine/core/Euler.h"
#include "engine/render/Camera.h"
#include "engine/ui/Ui.h"
#include "guide/Speaker.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "tutorial/stage/TutorialStage.h"

namespace Orvex {

// The width follows from the picture: 4.8 * 864 / 360 is about 11.5.
static constexpr float kHalfHeight = 4.8f, kHalfWidth = 11.5f;  // of what can be seen
static constexpr glm::ivec2 kPixels(864, 360);

void WalkingGuides::OnCreate() {
    _rig = _studio->AddStage("WalkingGuides");
    auto& eye = _rig->Create<AvatarCameraRenderer>();
    eye.CreateRenderTexture(kPixels.x, kPixels.y);
    // At a height of 4.5 the view reaches from -0.3 to 9.3, which leaves a little ground below the
    // feet.
    eye.Host().SetLocalPosition({0, kHalfHeight - 0.3f, 20});
    eye.Host().SetLocalRotation(FromEuler({0, 180, 0}));
    eye.Host().Get<Camera>()->orthographicSize = kHalfHeight;
    _renderImage->SetTexture(eye.CurrentTexture());

    auto& wendra = _rig->Create<AvatarContainer>(true);
    wendra.InitCustomizations(Speaker::Look(Scope()), Faction::UNSET_FACTION);
    auto& tolka = _rig->AddChild("Tolka").Add<Sheep>();
    tolka.Host().SetLocalPosition({-4, 0, -2});
    _wendra = wendra, _tolka = tolka;
}
void WalkingGuides::OnDestroy() {
    if (_rig) _rig->Destroy();
}

// Seen from the front, the right is the left.
void WalkingGuides::WalkTo(const RectTransform& part) {
    constexpr float kSeconds = 1, kBeside = 4;
    // Runs from -1 at the left edge to 1 at the right. Three quarters across gives 0.5, so x is
    // -5.75 and Tolka goes to -1.75, on the side towards the middle.
    const float share = 2 * part.WorldArea().Center().x / Ui::In(Scope()).ScreenSize().x - 1;
    const float x = -std::clamp(share, -0.7f, 0.7f) * kHalfWidth;
    TutorialStage::Walk(*_wendra, {x, 0, 0}, kSeconds, 0);
    TutorialStage::Walk(*_tolka, {x + (x > 0 ? -kBeside : kBeside), 0, -2}, kSeconds * 1.3f, 0);
}

}  // namespace Orvex
