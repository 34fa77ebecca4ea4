/*
 * Runs an endless show of the tutorial hand over a small stage that it builds itself. OnUpdate
 * keeps a button and a house in motion while Play, begun at the start, leads the hand through
 * fading, moving, clicking, tracking and swiping.
 */
#include "guide/DemoTutorialHand.h"

#include "app/widgets/ModelShapes.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"

namespace Orvex {

void DemoTutorialHand::OnCreate() {
    // High above whatever other scene is open.
    Node& stage = Host().Root().AddChild("Stage");
    stage.SetLocalPosition({0, 500, 0});
    stage.Create<Camera>().Host().SetLocalPosition({0, 2, -20});
    _worldObject = stage.AddChild("WorldSceneObject");
    _worldObject->Add<MeshRenderer>().mesh = std::make_shared<Mesh>(ModelShapes::House(0xBF3B3B));
    // Placed beside the slider marks, under their parent.
    _hand = _sliderPos1->Host().Parent()->Create<TutorialHandController>();
}

void DemoTutorialHand::OnUpdate() {
    const auto t = float(Loop().clock.gameTime);
    // A circle of radius 100, once round in about 18.8 on the game clock; the house below swings 2
    // up and down in about 12.6.
    _button2->Transform().SetAnchoredPosition(100.f * glm::vec2(std::cos(t / 3), std::sin(t / 3)));
    _worldObject->SetLocalPosition({0, 2 * std::sin(0.5f * t), 0});
}

Task<> DemoTutorialHand::Play() {
    // Taken once, so each round begins at the same spot.
    const glm::vec2 start = _sliderPos1->Transform().WorldArea().Center();
    for (;;) {
        _hand->SetPosition(start);
        co_await _hand->FadeIn();
        co_await _hand->Move(_button1->Host());
        co_await _hand->Click();
        co_await Seconds(1);
        // One target from the screen and one from the world, since the hand can track either.
        for (Node* moving : {&_button2->Host(), _worldObject.Get()}) {
            _hand->Track(*moving);
            co_await Seconds(0.5);
            co_await _hand->Click();
            co_await Seconds(2.25);
        }
        _hand->StopTracking();
        co_await _hand->Move(_sliderPos1->Host());
        co_await _hand->Swipe(_sliderPos2->Host());
        co_await Seconds(1);
        co_await _hand->FadeOut();
        co_await Seconds(1);
    }
}

}  // namespace Orvex
