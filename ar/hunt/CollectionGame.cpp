/*
 * Runs a timed hunt for gems around a place on the ground. Play counts down frame by frame, lets
 * gems appear and at the end clears those left and returns the number collected. A press on a gem
 * leads to Collect, which takes it off the shared list so that it counts once.
 */
#include "ar/hunt/CollectionGame.h"

#include "ar/hunt/HuntModels.h"
#include "engine/core/Euler.h"
#include "engine/motion/Tween.h"
#include "engine/physics/Collider.h"
#include "engine/render/ModelKit.h"
#include "engine/text/Format.h"
#include "engine/ui/Gestures.h"
#include "runtime/math/Random.h"
#include "runtime/media/SoundManager.h"
#include "world/effects/Effects.h"

namespace Orvex {

void CollectionGame::OnCreate() { _gamePanel->Hide(); }

Task<int> CollectionGame::Play(Node& ground) {
    // The ground may vanish during the game; no more gems come then, but the clock runs on.
    const Ref<Node> place = ground;
    // All gems come within the first fifth of the time: 10 gems in 30 seconds are 0.6 seconds
    // apart.
    const float interval = gameLengthSeconds / float(std::max(numberOfGemsToSpawn, 1)) / 5;
    float countDown = gameLengthSeconds, gemSpawnCountDown = interval;
    _gamePanel->Show();
    for (int made = 0; countDown > 0; co_await NextFrame()) {
        countDown -= Loop().clock.delta;
        gemSpawnCountDown -= Loop().clock.delta;
        if (gemSpawnCountDown <= 0 && made < numberOfGemsToSpawn && place) {
            AddGem(*place);
            ++made;
            gemSpawnCountDown = interval;
        }
        _timer->SetText(Format("00:{0:00.0}", std::max(countDown, 0.f)));
        _timeLeft->SetValue(countDown / gameLengthSeconds);
    }
    Fade(*_gamePanel, 0, 0.5f);
    // The list is emptied first, so a late press finds nothing to collect.
    for (const Ref<Node>& gem : std::exchange(_gems, {})) {
        if (!gem) continue;
        gem->Get<Collider>()->SetEnabled(false);
        KillTweensOf(gem.Get());
        Scale(*gem, glm::vec3(0.01f), 0.5f).OnComplete([gem] { gem->Destroy(); });
    }
    co_return _collected;
}

void CollectionGame::AddGem(Node& ground) {
    constexpr float kReach = 5, kHovers = 0.16f;  // metres
    const auto draw = [] { return OrvRandom::Range(-1.f, 1.f); };
    // Starts outside the unit ball so that the loop runs at least once; draws from the corners of
    // the cube are thrown away.
    glm::vec3 at(2);
    while (glm::length(at) > 1) at = {draw(), draw(), draw()};
    Node& gem = ground.AddChild("Gem");
    // Around where the player stood at first.
    gem.SetPosition({at.x * kReach, ground.Position().y, at.z * kReach});
    gem.SetRotation(glm::quat(1, 0, 0, 0));
    gem.SetLocalScale(glm::vec3(0.01f));
    gem.Add<Collider>().SetSphere(0.26f, {0, kHovers, 0});
    gem.Add<PressGesture>().Pressed.Add(*this, [this, &gem] { Collect(gem); });
    // Depends on how many gems are still lying there: 0 or 1 give kind 0, 2 gives 2, 3 gives 3,
    // and 9 gives 1.
    const int kind = _gems.size() % 5 < 2 ? 0 : int(_gems.size() % 4);
    Node& model =
        _kit->Show(gem, _kit->Model("gem" + std::to_string(kind), [kind] { return HuntModels::Gem(kind); }))
            .Host();
    model.SetLocalPosition({0, kHovers, 0});
    model.SetLocalRotation(FromEuler({draw() * 25, draw() * 180, draw() * 25}));
    Scale(gem, glm::vec3(1), 0.3f).SetEase(Ease::OutBack);
    RotateLocalBy(model, {0, 360, 0}, 5).SetEase(Ease::Linear).SetLoops(-1);
    _gems.emplace_back(gem);
}

void CollectionGame::Collect(Node& gem) {
    // A gem that is already shrinking away is no longer listed, so a second press does nothing.
    if (std::erase(_gems, Ref<Node>(gem)) == 0) return;
    const Spray sparks{.colors = {Rgb(0xFFE08A), Rgb(0xF2BC3C), kWhite},
                       .count = 14,
                       .speed = 1.6f,
                       .angle = 80,
                       .seconds = 0.6f,
                       .size = 0.045f,
                       .gravity = 0.4f};
    gem.Get<Collider>()->SetEnabled(false);
    _sound->PlaySfx("rg_resource_gather_swipe");
    Node& model = *gem.Children().front();
    KillTweensOf(&gem);
    _effects->Burst(model.Position(), sparks);
    MoveLocalBy(model, {0, 0.7f, 0}, 0.6f);
    Scale(model, glm::vec3(0.01f), 0.6f).SetEase(Ease::InCubic).OnComplete([&gem] { gem.Destroy(); });
    _gemCount->SetText(Format("<size=44>{0}/</size><b>{1}</b>", ++_collected, numberOfGemsToSpawn));
    // Ends a punch that is still going, so that the next one starts from the normal size.
    CompleteTweensOf(&_gemCount->Host());
    PunchScale(_gemCount->Host(), glm::vec3(0.15f), 0.3f);
}

}  // namespace Orvex
