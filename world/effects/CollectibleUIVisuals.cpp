/*
 * Plays rewards on a stage of its own, drawn by a separate camera into a texture that a canvas
 * lays over the screen. Fly refuses empty or overlapping requests, then runs PrepareStage, Show
 * and Close in that order; _isPlaying stays set until the fade in Close is over. The stage with
 * its camera, tokens and cards is built once and reused, while canvas, curtain and render target
 * are made for each run. Touches reach Skip, which hurries what is still flying.
 */
#include "world/effects/CollectibleUIVisuals.h"

#include "app/screens/ScreenEntry.h"
#include "app/widgets/FactionVisuals.h"
#include "avatar/AvatarStudio.h"
#include "engine/core/Euler.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/Widgets.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/player/IPlayer.h"
#include "world/effects/VictoryPoints.h"

namespace Orvex {

// What lies between the screen and the rewards.
class RewardCurtain : public Component {
public:
    Slot<Panel> dim{this, "dim"};
    Slot<Picture> stage{this, "stage"}, backpack{this, "backpack"};
    Slot<UI::FactionImage> rankings{this, "rankings"};
};

namespace {

constexpr float kHeadStart = 1.2f, kFadeIn = 0.35f, kFadeOut = 0.15f;

// Negative vp count as zero here, so a reward of vp -2 and nothing else sums to 0 and Fly shows
// nothing.
int SumOf(const Inventory::RewardsProto& rewards) {
    const auto& won = rewards.currencies();
    return rewards.xp() + won.brick() + won.gold() + won.grain() + won.lumber() + won.ore() + won.research() +
           won.wool() + won.totem() + won.explorer() + rewards.dev_cards_size() + std::max(rewards.vp(), 0) +
           int(rewards.bonus_vp());
}

}  // namespace

Task<> CollectibleUIVisuals::Fly(const RewardsCollectedSignal& signal) {
    if (_isPlaying) Log::Error("Too many OnUIRewardsCollected signals.");
    if (_isPlaying || SumOf(signal.Rewards) == 0) co_return;
    _isPlaying = true;
    // The copy lives in the coroutine's frame, so the rewards outlast the awaits whatever becomes
    // of the caller's signal.
    const Inventory::RewardsProto rewards = signal.Rewards;
    PrepareStage();
    co_await Show(rewards);
    // Not awaited: the caller goes on while the curtain fades, and a Fly in that time is still
    // refused.
    _closing = Close();
}

void CollectibleUIVisuals::OnCreate() {
    On(&CollectibleUIVisuals::OnOpenScreen);
    Ui::In(Scope()).input->TouchesBegan.Add(*this, [this](int) { Skip(); });
}

void CollectibleUIVisuals::Skip() {
    // The flag also guards the references below, which are unset until the first PrepareStage.
    if (!_isPlaying) return;
    _cards->CompletePrematurely();
    _tokens->CompletePrematurely();
    // While cards still run, the stage's other effects go on; a touch after that skips them too.
    if (!_cards->IsRunning()) _stage->Skip();
}

void CollectibleUIVisuals::PrepareStage() {
    if (!_stage) {
        Node& place = _studio->AddStage("Rewards");
        _stage = Scope().Make<Effects>();
        _stage->root = place;
        _stage->unscaledTime = true;
        _stage->view = _camera = place.Create<Engine::Camera>();
        _camera->Host().SetLocalPosition({0, 15, -34});
        _camera->Host().SetLocalRotation(FromEuler({16, 0, 0}));
        _camera->clear = Engine::Camera::Clear::Color;
        _camera->background = kClear;
        _camera->shadows = false;
        _tokens = place.Create<CollectibleTokenVisuals>();
        _tokens->Host().SetLocalPosition({0, 6, 0});
        _tokens->Ground = place.Position().y;
        _cards = place.Create<CollectibleCardVisuals>();
        _tokens->Stage = _cards->Stage = _stage.get();
    }
    Node& canvas = _scene->AddChild("rewardStage");
    canvas.Add<Canvas>().SetOrder(80);  // below the guide, who may go on speaking
    canvas.Get<Canvas>()->SetTouchable(false);
    _curtain = canvas.Create<RewardCurtain>();
    _camera->SetEnabled(true);
    // Made as large as the screen, because a flight to a widget takes the widget's place as a
    // share of the screen and uses it as a viewport point of this camera.
    _camera->target = Texture::CreateTarget(glm::ivec2(Ui::In(Scope()).ScreenSize()), 4);
    _curtain->stage->SetTexture(_camera->target);
    _curtain->dim->SetAlpha(0);
    _curtain->rankings->SetAlpha(0);
    _curtain->backpack->SetAlpha(0);
    _curtain->backpack->Show(!_isInWorkshop);
    Fade(*_curtain->dim, 1, kFadeIn).SetUnscaled();
    _stage->bag.element = _curtain->backpack->Transform();
}

Task<> CollectibleUIVisuals::Show(const Inventory::RewardsProto& rewards) {
    const Faction::FactionColor faction = _playerApi ? _playerApi->PlayerFaction() : Faction::FactionColor{};
    const int points = std::max(rewards.vp(), 0) + int(rewards.bonus_vp());
    Task<> medals;
    if (points > 0 && !UI::FactionColors::Icon(faction).empty()) {
        _curtain->rankings->SetFaction(faction);
        Fade(*_curtain->rankings, 1, kFadeIn).SetUnscaled();
        VictoryPointUIVFX flight{.faction = faction, .vpCount = points, .isBonus = rewards.bonus_vp() != 0};
        flight.to.element = _curtain->rankings->Transform();
        medals = Play(*_stage, std::move(flight));
        co_await _stage->Wait(kHeadStart);
    }
    Fade(*_curtain->backpack, 1, kFadeIn).SetUnscaled();
    // Both are started before either is awaited, so tokens and cards fly side by side.
    Task<> tokens = _tokens->SpawnTokens(rewards);
    Task<> cards = _cards->Fly(RewardsCollectedSignal{rewards});
    co_await tokens;
    co_await cards;
    if (medals.Running()) co_await medals;
}

Task<> CollectibleUIVisuals::Close() {
    // The three fades take the same 0.15 s, so waiting for one covers them.
    const Tween gone = Fade(*_curtain->dim, 0, kFadeOut).SetUnscaled();
    Fade(*_curtain->backpack, 0, kFadeOut).SetUnscaled();
    Fade(*_curtain->rankings, 0, kFadeOut).SetUnscaled();
    co_await gone;
    _camera->SetEnabled(false);
    _curtain->Host().Parent()->Destroy();
    _camera->target = nullptr;
    _isPlaying = false;
}

void CollectibleUIVisuals::OnOpenScreen(const OpenScreenSignal& signal) {
    // Kept for the next PrepareStage as well, since there may be no curtain now.
    _isInWorkshop = ScreenEntry::Of(signal.Screen).hud == HudState::Workshop;
    if (_curtain) _curtain->backpack->Show(!_isInWorkshop);
}

}  // namespace Orvex
