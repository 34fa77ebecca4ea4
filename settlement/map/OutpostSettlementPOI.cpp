/*
 * Builds an outpost from a platform and a banner in the faction's colour, both hidden until Show,
 * and brings the camera to it and back. OnCreate has to run first, since the other methods use the
 * nodes it makes. EnterView keeps the camera pose that ExitView glides back to, so a second
 * EnterView without an ExitView between them would keep the close view instead.
 */
#include "settlement/map/OutpostSettlementPOI.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Euler.h"
#include "engine/render/Shapes.h"
#include "guide/Tutorial.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "settlement/scene/SettlementScene.h"
#include "settlement/scene/SettlementViewSceneDirector.h"
#include "world/effects/Celebrations.h"
#include "world/looks/TeamColor.h"

namespace Orvex {

// The start of the second range is taken before the cloth is added, so the cloth alone falls into
// it. Init recolours just that range, as material 1, and the pole stays brown.
static Mesh Banner() {
    Mesh banner = Shapes::Cylinder(0.3f, 10, 8).Paint(Rgb(0x8A6242));
    banner.rangeStarts = {uint32_t(banner.triangles.size())};
    banner.Add(Shapes::Box({4.4f, 2.8f, 0.25f}).Paint(kWhite), glm::translate(glm::mat4(1), {2.4f, 8.4f, 0}));
    return banner;
}

void OutpostSettlementPOI::OnCreate() {
    _plot = _kit->Show(Host(), _kit->Platform(false)).Host();
    _banner = _kit->Show(Host(), _kit->Model("outpostBanner", &Banner));
    _banner->Host().SetLocalPosition({0, BoardModels::kPlatformTop, 0});
    Hide();
}

void OutpostSettlementPOI::Init(FactionColor faction, bool constructed) {
    _constructed = constructed;
    _banner->Host().SetActive(constructed);
    if (faction < Faction::RED || faction > Faction::YELLOW) return;
    _banner->SetMaterial(_kit->Plain(TeamColor(faction)), 1);
    // Remainders 0, 1 and 2 give angles of 0, -120 and -240, so each faction has a side of its
    // own.
    Rest(RestingPlace(), -120.f * float(faction % 3));
}

void OutpostSettlementPOI::Show(bool celebrate) {
    const bool isLesson = celebrate && Tutorial::IsRunning();
    _plot->SetActive(!isLesson);
    _banner->Host().SetActive(!isLesson);
    if (!celebrate) return;
    Play(*_effects, JuiceVFX{.at = Host().Position()});
    _banner->Host().SetLocalScale(glm::vec3(0));
    Scale(_banner->Host(), glm::vec3(1), 0.5f).SetEase(Ease::OutBack);
}
void OutpostSettlementPOI::Hide() {
    _plot->SetActive(false);
    _banner->Host().SetActive(false);
}

void OutpostSettlementPOI::EnterView() {
    _before = _settlement->View().Now();
    _director->Play(SettlementShot::FocusBuildingSelected, RestingPlace());
    Fire(OutpostSelected{this});
}
void OutpostSettlementPOI::ExitView() {
    _settlement->Light().Clear();
    _settlement->View().Glide(_before, 0.5f);
}

}  // namespace Orvex
