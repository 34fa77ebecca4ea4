/*
 * Shows a resource center on the map and runs the visit to its panel. Its looks follow from the
 * entity, the cooldown kept by _timer and the boosts in _boosts, which decide the size of the heap
 * and who bears the sign. _opened ties a visit together: Visit sets it and waits for the panel,
 * OnUpdate asks for the panel to close when the player is too far off, and Leave clears it.
 */
#include "world/objects/places/ResourceCenterPOI.h"

#include "app/screens/TapLimiter.h"
#include "engine/core/Euler.h"
#include "engine/motion/Tween.h"
#include "guide/QuestChainController.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "world/WorldSignals.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/effects/JuiceVacuum.h"
#include "world/effects/SpeedyCultivationAutomatonVisuals.h"
#include "world/effects/TokenModels.h"
#include "world/objects/MapTutorials.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/panels/PoiBannerUi.h"
#include "world/objects/places/BoostsVfxManager.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/GPSProvider.h"

namespace Orvex {

Resource::ResourceType ResourceCenterPOI::GetResource() const {
    return _entity->static_object().resource_center_info().resource();
}

void ResourceCenterPOI::OnCreate() {
    // SignBearer, HeapSize and OnShown use _boosts without a check, so it is made and filled
    // before Place::OnCreate runs.
    _boosts = Host().Create<BoostsVfxManager>();
    _boosts->Show(*_entity);
    Place::OnCreate();
    if (auto* automaton = _boosts->Automaton()) automaton->SkipChargingTransition();
    GreetWhoComes();
}

Place::Form ResourceCenterPOI::GetForm() {
    using namespace MapModels;
    return {.tile = _look->Model(&Tile, GroundOf(GetResource()), kPlaceRadius),
            .body = _look->Model(&Center, GetResource())};
}
bool ResourceCenterPOI::Rests() { return !_timer->IsHarvestable(PoiType::ResourceCenter, _entity->id()); }
float ResourceCenterPOI::RestProgress() { return _timer->CooldownProgress(_entity->id(), true); }
Node* ResourceCenterPOI::SignBearer() {
    const auto* automaton = _boosts->Automaton();
    return automaton ? &automaton->CooldownMarkerAnchor() : nullptr;
}
// What there will be.
std::shared_ptr<Mesh> ResourceCenterPOI::SignPicture() {
    return ModelOf(TokenOf(GetResource()).value_or(Token::Gold));
}
float ResourceCenterPOI::HeapSize() const { return _boosts->Shows(Modifier::PLENTIFUL_HARVEST) ? 2 : 1; }

// The automaton holds one that is its own size, and an open center has the title above it.
float ResourceCenterPOI::SignSize() const {
    // A boosted heap without an automaton has a sign of 1.5 while closed and of 1 once opened;
    // other heaps have 1 in both cases.
    return HeapSize() > 1 && !_boosts->Automaton() && !_opened ? 1.5f : 1;
}

void ResourceCenterPOI::OnShown() {
    // The last wish given to ShowModel is applied again, so a refresh doesn't bring back a model
    // that the tutorial has hidden.
    ShowModel(_hasModel);
    // Each stands in a way of its own, also tomorrow.
    const size_t side = std::hash<std::string>()(_entity->id()) % 6;
    // The remainder is 0 to 5, so a remainder of 4 turns the body by 240 degrees.
    Body().SetLocalRotation(FromEuler({0, 60 * float(side), 0}));
    if (ShownSign()) ShownSign()->SetLocalScale(glm::vec3(SignSize()));
    Body().SetLocalScale(glm::vec3(HeapSize()));
    if (State() == Use::Now) Body().Create<JuiceVacuum>(7).Host().SetLocalPosition({0, 4, 0});
    if (auto* automaton = _boosts->Automaton()) automaton->SetCharging(Rests());
}
void ResourceCenterPOI::ShowModel(bool show) {
    _hasModel = show;
    Model().SetActive(show);
    Ground().SetActive(show);
}

void ResourceCenterPOI::OnEntityUpdated() {
    // Kept for the comparison alone and not dereferenced after Show, which may have replaced the
    // automaton.
    const auto* before = _boosts->Automaton();
    _boosts->Show(*_entity);
    if (before != _boosts->Automaton()) RefreshState(true);  // the sign changes hands
    // HeapSize gives exactly 1 or 2, so comparing floats for equality works here. A tween that is
    // under way is left to finish.
    if (Body().LocalScale().x == HeapSize() || AnyTweensOf(&Body())) return;
    const Ease ease = HeapSize() > 1 ? Ease::OutBack : Ease::OutCubic;
    Scale(Body(), glm::vec3(HeapSize()), 0.5f).SetEase(ease);
    if (ShownSign()) Scale(*ShownSign(), glm::vec3(SignSize()), 0.5f).SetEase(ease);
}

// Who walks away from an open center has left it.
void ResourceCenterPOI::OnUpdate() {
    Place::OnUpdate();
    // This asks for the screen to close and leaves _opened as it is. Visit clears it through Leave
    // once OpenPanel returns.
    if (_opened && !_totems->IsTotemModeActivated() &&
        Range().CalculateTooFarRange(_player->Host().Position()))
        Fire(CloseScreenSignal{kResourceCenter});
}

void ResourceCenterPOI::OnAsked(bool opened) {
    if (opened)
        Fire(ResourceCenterInteractionOpened{GetResource(), Host()});
    else
        Fire(ResourceCenterInteractionClosed{});
}

Task<> ResourceCenterPOI::Visit() {
    // Tests and sets in one step, so a second call returns while the first still waits for the
    // panel.
    if (std::exchange(_opened, true)) co_return;
    if (ShownSign()) Scale(*ShownSign(), glm::vec3(SignSize()), 0.5f);
    Fire(GPSInRangeSignal{_entity, [this] { Fire(ShowPOIInfo{}); }});
    Fire(ResourceCenterOpened{GetResource(), Host()});
    if (InRange() && !Rests() && _quests->CanTutorialStepStart(kFirstHarvest, MainQuestVersion::Old))
        Fire(HarvestTutorialDue{_entity});
    co_await OpenPanel(kResourceCenter);
    // Leave makes CanBeTapped true again, so the pause on taps has to be set before it.
    _taps->DelayNextTap(0.5f);
    Leave();
    RefreshState(true);
}

void ResourceCenterPOI::Leave() {
    _opened = false;
    Fire(ResourceCenterClosed{});
    Fire(GPSOutOfRangeSignal{_entity});
}

void ResourceCenterPOI::OnDestroy() {
    // Visit may still be waiting for its panel here, so the closing signals are sent without it.
    if (!_opened) return;
    Fire(CloseScreenSignal{kResourceCenter});
    Leave();
}

}  // namespace Orvex
