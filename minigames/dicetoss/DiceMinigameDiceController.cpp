#include "minigames/dicetoss/DiceMinigameDiceController.h"

#include "dice/DiceMinigameCameraController.h"
#include "dice/DiceModels.h"
#include "dice/ThrowController.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/physics/Collider.h"
#include "engine/render/TrailRenderer.h"
#include "engine/ui/CameraTouchLayer.h"
#include "engine/ui/Ui.h"
#include "minigames/dicetoss/BoardPieces.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "minigames/dicetoss/IDiceMinigameGenerator.h"
#include "protocol/inventory/Resource.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/media/CommonSkipButton.h"
#include "services/inventory/Currency.h"
#include "settlement/scene/BoardKit.h"
#include "world/effects/Celebrations.h"

namespace Orvex {

using namespace DiceSounds;

constexpr float kHalf = 2;  // of its edge

void DiceMinigameDiceController::OnCreate() {
    auto& model = _kit->Show(Host(), _kit->Model("mini die", [] {
        return DiceModels::DieOf({2, 1, 1, 1, 1, 1});
    }));
    model.SetMaterial(_kit->Plain(DiceModels::kPair[0][1]));
    model.SetMaterial(_kit->Plain(DiceModels::kPair[0][0]), 1);
    _model = model.Host();
    _model->SetLocalScale(glm::vec3(kHalf));
    _box = Host().Add<Collider>();
    _box->SetBox(glm::vec3(2 * kHalf));
    _box->SetMaterial(0.5f, 0.35f);
    _body = Host().Add<RigidBody>();
    _body->collisionEntered.Add(*this, [this](Collider& other) { OnCollision(other); });
    _body->triggerEntered.Add(*this, [this](Collider& other) { OnEntered(other); });
    _body->triggerExited.Add(*this, [this](Collider& other) { OnLeft(other); });
    _gesture = Host().Add<TransformGesture>();
    _gesture->Started.Add(*this, [this] { PrepareForThrow(); });
    for (auto* change : {&_gesture->Started, &_gesture->Changed, &_gesture->Completed})
        change->Add(*this, [this] { Roll(); });
    _mover = Host().Add<DragMover>();
    _trail = Host().Create<TrailRenderer>();
    _trail->startWidth = 1.6f * kHalf, _trail->endWidth = 0;
    _trail->startColor.a = 0.35f;
    _throws = Host().GetInParents<ThrowController>();
    SetHeld(true);
}

void DiceMinigameDiceController::InitializeForMinigame(IDiceMinigameGenerator& game, Node& worldPivot) {
    _game = &game;
    _pivot = worldPivot;
    _startPosition = game.IsDiceRaid() ? glm::vec3(0) : Host().LocalPosition();
}

// Nothing bounces off a held one.
void DiceMinigameDiceController::SetHeld(bool isHeld) {
    _box->SetTrigger(isHeld);
    _body->useGravity = !isHeld;
    _trail->emitting = !isHeld;
}

// --- In the player's hand

void DiceMinigameDiceController::PrepareForThrow() {
    if (!_game || _isThrown) return;
    _inHand.EndOwned();
    DraggedOverDice();
    _game->SetLeadDie(*this);
    Fire(DiceShakeSignal{true});
    _throws->SetProjectile(&*_body);
    _throws->OnThrowStarted.Add(_inHand, [this](const ThrowData& data) {
        if (data.Projectile == _body) OnThrowStarted(data);
    });
    _throws->OnThrowCompleted.Add(_inHand, [this](const ThrowData& data) {
        if (data.Projectile == _body) OnThrowCompleted();
    });
    _throws->Swipes().OnSwipeCompleted.Add(_inHand, [this](const SwipeData& swipe) {
        if (!swipe.IsValid) _return = Return();
    });
}

// With the finger.
void DiceMinigameDiceController::Roll() {
    constexpr float kTorque = 90;
    const glm::vec2 way = _gesture->DeltaPosition();
    if (_game && !_isThrown)
        _body->AddTorque({kTorque * way.y, 0, -kTorque * way.x}, ForceMode::Acceleration);
}

Task<> DiceMinigameDiceController::Return() {
    constexpr float kSeconds = 0.1f;
    _inHand.EndOwned();
    _isDragged = false;
    _throws->ClearProjectiles();
    Fire(DiceShakeSignal{false});
    const auto setEnabled = [this](bool isEnabled) {
        _gesture->SetEnabled(isEnabled);
        _mover->SetEnabled(isEnabled);
        _box->SetEnabled(isEnabled);
    };
    setEnabled(false);
    ThrowController::StopProjectile(*_body);
    CompleteTweensOf(&Host());
    MoveLocal(Host(), _startPosition, kSeconds).SetEase(Ease::InOutQuad);
    RotateLocal(Host(), glm::quat(1, 0, 0, 0), kSeconds).SetEase(Ease::InOutQuad);
    co_await Seconds(kSeconds);
    setEnabled(true);
}

void DiceMinigameDiceController::OnThrowStarted(const ThrowData& data) {
    _isDragged = false;
    _isThrown = true;
    Host().SetParent(*_pivot, true);
    SetHeld(false);
    _gesture->SetEnabled(false);
    _mover->SetEnabled(false);
    Fire(DiceShakeSignal{false});
    Fire(DiceTossSignal{glm::length(data.InitialVelocity)});
    _game->HandleDieThrown(*this, data.InitialVelocity);
}
void DiceMinigameDiceController::OnThrowCompleted() {
    constexpr float kSlowly = 10;
    _throws->SetProjectile(nullptr);
    _game->CameraController().UpdateCameraLerpTime(kSlowly);
    _body->AddTorque(glm::vec3(5));
    _inHand.EndOwned();
}

// The nearer the finger is to the edge of the screen, the faster.
void DiceMinigameDiceController::PivotBoard() {
    constexpr float kSpeed = 40;
    const glm::vec2 screen = Ui::In(Scope()).ScreenSize(), corner = pivotBounds * screen,
                    finger = _throws->Swipes().Pointer();
    if (finger.y > corner.y) return;
    const auto turn = [&](float inside, float speed) {
        _game->CameraController().Pivot(Loop().clock.delta * (1 - inside / corner.x) * speed);
    };
    if (finger.x <= corner.x)
        turn(finger.x, -kSpeed);
    else if (finger.x >= screen.x - corner.x)
        turn(screen.x - finger.x, kSpeed);
}

// --- On the board

void DiceMinigameDiceController::OnUpdate() {
    constexpr float kMoment = 0.1f;  // at the top of a bounce it is slow, too
    if (!_game || _isInWater) return;
    if (_isDragged && _game->LeadDie() == this) PivotBoard();
    if (!_hasCollided || _isScoring) return;
    const glm::vec3 speed = glm::abs(_body->Velocity());
    const bool rests = speed.x < 0.3f && speed.y <= 0.5f && speed.z < 0.3f;
    _resting = rests ? _resting + Loop().clock.delta : 0;
    if (_resting < kMoment) return;
    _isScoring = true;
    _skip->StopSkipping();
    if (_isFinished) return;
    Finish();
    if (_game->IsDiceRaid()) DisplayTileRewards();
}

void DiceMinigameDiceController::OnFixedUpdate() {
    constexpr float kBottom = -100, kFollow = 0.1f, kMostSpin = 12;
    if (!_game) return;
    // However it was shaken, it must not jump off the board.
    const glm::vec3 spin = _body->AngularVelocity();
    if (const float speed = glm::length(spin); speed > kMostSpin)
        _body->SetAngularVelocity(spin * (kMostSpin / speed));
    if (const auto* lead = _game->LeadDie(); _isDragged && lead && lead != this)
        Host().SetPosition(glm::mix(Host().Position(), lead->Host().Position() + _leadDiceOffset,
                                    std::min(Loop().clock.fixedStep / kFollow, 1.f)));
    if (_isOut || Height() >= kBottom) return;
    _isOut = true;
    Log::Info("Check for water shot");
    ThrowController::StopProjectile(*_body);
    if (_isFinished) return;
    Finish();
    if (_game->IsDiceRaid()) Host().Destroy();
}

float DiceMinigameDiceController::Height() const { return _pivot->ToLocal(Host().Position()).y; }

void DiceMinigameDiceController::Finish() {
    _isFinished = true;
    _game->DieFinished(*this);
}

void DiceMinigameDiceController::OnCollision(const Collider& other) {
    if (!_game) return;
    if (!std::exchange(_hasCollided, true)) {
        _body->drag = 1.5f;
        _body->angularDrag = 1;
        _body->maxDepenetrationVelocity = 5;
        _trail->emitting = false;
    }
    const float speed = glm::length(_body->Velocity());
    const Node& hit = other.Host();
    if (hit.GetInParents<DiceMinigameOrvex>()) Fire(DiceImpactBoardSignal{speed});
    if (hit.GetInParents<DiceMinigameDiceController>()) Fire(DiceImpactDiceSignal{speed});
    if (hit.GetInParents<DiceMinigameRoad>()) Fire(DiceImpactRoadSignal{speed});
    if (hit.GetInParents<DiceMinigameHouse>()) Fire(DiceImpactHouseSignal{speed});
    if (hit.GetInParents<DiceMinigameRobber>()) Fire(DiceImpactRobberSignal{speed});
    Fire(DiceSettleSignal{speed});
}

void DiceMinigameDiceController::OnEntered(const Collider& other) {
    auto* tile = other.Host().GetInParents<DiceMinigameOrvex>();
    if (!_game || !tile) return;
    _touched.emplace_back(*tile);
    if (!tile->IsSelected() && tile->HexType() != DiceMinigameResourceType::Desert) tile->Select(true);
}

void DiceMinigameDiceController::OnLeft(const Collider& other) {
    if (!_game) return;
    if (!_isInWater && Height() < 0 && other.Host().Get<DiceMinigameWater>()) FallIntoWater();
    auto* tile = other.Host().GetInParents<DiceMinigameOrvex>();
    if (_body->IsKinematic() || !tile) return;
    const auto touched = std::ranges::find(_touched, tile, &Ref<DiceMinigameOrvex>::Get);
    if (touched != _touched.end()) _touched.erase(touched);
    const auto liesThere = [tile](const auto* die) {
        return std::ranges::count(die->_touched, tile, &Ref<DiceMinigameOrvex>::Get);
    };
    if (std::ranges::none_of(Loop().FindAll<DiceMinigameDiceController>(), liesThere)) tile->Select(false);
}

// It goes on falling out of sight.
Task<> DiceMinigameDiceController::FallIntoWater() {
    Fire(DiceImpactWaterSignal{glm::length(_body->Velocity())});
    _isInWater = true;
    _trail->emitting = false;
    JuiceVFX splash{.at = Host().Position() - glm::vec3(0, Height(), 0), .size = 0.25f};
    Play(*_effects, std::move(splash));
    if (!_game->IsDiceRaid()) _game->CameraController().ResetTracking();
    co_await Seconds(0.1f);
    Scale(*_model, glm::vec3(0), 0.5f);
}

Task<> DiceMinigameDiceController::DisplayTileRewards() {
    co_await Scale(*_model, glm::vec3(0), 0.5f);
    for (DiceMinigameOrvex* tile : DistinctTiles()) tile->Select(false);
    Host().Destroy();
}

// --- What it has brought

std::vector<DiceMinigameOrvex*> DiceMinigameDiceController::DistinctTiles() const {
    std::vector<DiceMinigameOrvex*> tiles;
    for (const auto& touched : _touched)
        if (touched && !std::ranges::count(tiles, touched.Get())) tiles.push_back(touched.Get());
    return tiles;
}

int DiceMinigameDiceController::GetDiceMultiplier() const {
    const auto height = [this](const glm::vec3& face) { return (Host().Rotation() * face).y; };
    const glm::vec3 highest = std::ranges::max(std::span(DiceModels::kFaces).subspan(1), {}, height);
    return height(DiceModels::kFaces.front()) > height(highest) ? 2 : 1;
}

Resource::CurrencyProto DiceMinigameDiceController::GetTileRewards(int amountOfResource) const {
    const auto pays = [&](Resource::ResourceType type) {
        if (type == Resource::GOLD) return _gameMaster->DiceMinigameGoldAmount();
        if (type == Resource::RESEARCH_POINT) return _gameMaster->DiceMinigameRpAmount();
        return amountOfResource >= 1 ? amountOfResource : _gameMaster->DiceMinigameResourceAmount();
    };
    Resource::CurrencyProto rewards;
    for (const Resource::ResourceType type : GetResourceTypesFromTiles())
        AddAmount(rewards, type, GetDiceMultiplier() * pays(type));
    return rewards;
}

std::vector<Resource::ResourceType> DiceMinigameDiceController::GetResourceTypesFromTiles() const {
    std::vector<Resource::ResourceType> types;
    for (const DiceMinigameOrvex* tile : DistinctTiles())
        if (const auto type = ResourceOf(tile->HexType())) types.push_back(type);
    return types;
}

std::map<DiceMinigameResourceType, int> DiceMinigameDiceController::HexTypeToRewards(const Tiles& tiles) {
    std::map<DiceMinigameResourceType, int> counts;
    for (const auto& tile : tiles)
        if (tile) ++counts[tile->HexType()];
    return counts;
}

}  // namespace Orvex
