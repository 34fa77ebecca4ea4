#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// A button that gives way like rubber while it is held.
class ScrollViewButton : public Button {
public:
    float ScalePressed = 0.95f;
    bool DynamicScaling = true;

    void OnStart() override { _startScale = Host().LocalScale(); }
    void OnPress(const Touch&) override;
    void OnRelease(const Touch&) override;
    void Draw(Painter& painter) override;

private:
    void ScaleTo(float factor);
    glm::vec3 _startScale{1};
    Tween _scaling;
};

// A button whose looks while pressed or switched off are those of everything on it.
class ButtonWithChildren : public Button {
public:
    bool Begin(float& alpha) const override;
    float Opacity() const override { return Alpha(); }
    void DrawAbove(Painter& painter) override;
};

// A panel that its toggle slides away, but for its edge.
class CollapsablePanel : public Component {
public:
    // As anchored heights; at first the panel rests where it was laid out and goes down by its own height.
    std::optional<float> CollapsedYPosition, NormalYPosition;
    float AnimTime = 0.25f;
    Ease AnimEase = Ease::InOutCirc;

    // On means collapsed.
    void OnCollapseToggle(bool isOn);
    bool Collapsed() const { return _collapsed; }

    void OnStart() override;

private:
    Slot<Toggle> _collapseButtonToggle{this, "collapseButtonToggle"};
    Slot<Graphic> _toggleOffGraphic{this, "toggleOffGraphic", Need::Optional};
    Slot<Element> _collapsablePanel{this, "collapsablePanel"};
    Tween _slide;
    bool _collapsed = false;
};

// How the current mini-game is played. Each binds its own.
struct ITutorialInfoProvider {
    std::string TutorialText;
};

class InstructionsPanel : public Label {
public:
    void OnEnable() override { SetText(_tutorialInfoProvider->TutorialText); }

private:
    Inject<ITutorialInfoProvider> _tutorialInfoProvider;
};

}  // namespace Orvex
