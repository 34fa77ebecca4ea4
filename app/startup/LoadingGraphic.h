#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// Three dots that wait together with the player.
class LoadingDots : public Graphic {
public:
    glm::vec2 Measure(float) override { return {240, 96}; }
    void Draw(Painter& painter) override;
};

// Covers a screen while a request runs, and tells how it failed.
class LoadingGraphic : public Component {
public:
    HandlerList<> OnErrorConfirmed;

    void Show();
    void ShowError(std::string errorText);
    void Hide();
    bool IsShown() const { return _shown; }

    void OnCreate() override;

private:
    void ConfirmError();
    void Exit();

    Slot<CanvasGroup> _loadingCanvasGroup{this, "loadingCanvasGroup"};
    Slot<LoadingDots> _loadingGraphic{this, "loadingGraphic"};
    Slot<CanvasGroup> _confirmationPanel{this, "confirmationPanel"};
    Slot<Label> _confirmationText{this, "confirmationText"};
    Slot<Button> _confirmationBtn{this, "confirmationBtn"};
    Tween _fade, _panelFade;
    bool _shown = false;
};

// The base of overlays that come and go with signals of their own.
class LoadingBuffer : public Component {
public:
    void OnCreate() override;
    virtual void Show();
    virtual void Hide();

protected:
    // Subscribes to what shows and hides it.
    virtual void InitializeSignalListeners() = 0;

private:
    void Exit();
    Slot<CanvasGroup> _loadingCanvasGroup{this, "loadingCanvasGroup"};
    Slot<LoadingDots> _loadingGraphic{this, "loadingGraphic"};
    Tween _fade;
};

// Covers everything while a world opens: the game's own or the social one.
class GenericLoadingScreen : public Component {
public:
    // Whoever asked for it destroys its node.
    static GenericLoadingScreen& Create(Node& parent, bool isHearthlightLoader);

private:
    Slot<Element> _orvexLoader{this, "orvexLoader"}, _hearthlightLoader{this, "hearthlightLoader"};
    Slot<LoadingDots> _loadingGraphic{this, "loadingGraphic"};
};

}  // namespace Orvex
