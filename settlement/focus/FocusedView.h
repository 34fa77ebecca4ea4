#pragma once

#include "app/screens/Screen.h"
#include "protocol/Forward.h"
#include "settlement/SettlementSignals.h"
#include "settlement/focus/CardSwiperController.h"
#include "settlement/scene/SettlementViewSceneDirector.h"
#include "world/hud/Toaster.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class SettlementActions;
class SettlementModel;
class SettlementScene;

// The panel of one thing in the open settlement, over which it lies. The player may put cards into it; full,
// they are collected and sent. The board beside it takes no touches.
class FocusedView : public ScreenFor<InFocus> {
public:
    void OnCreate() override;
    void OnReturn() override { SetUsable(true); }
    void OnStart() override { PlayShow(); }
    void OnBackKey() override;
    void OnDestroy() override;

protected:
    // The camera looks at it, and all else grows dark.
    void FocusOn(Node& thing, const glm::vec3& place);

    // Its buttons and cards can be used.
    void SetUsable(bool usable);
    void PlayShow();
    void PlayHide();
    // After so many seconds, or as soon as the player touches the board.
    Task<> CloseAfter(float seconds);
    // The camera steps back for a moment; then the next contribution can begin.
    Task<> PlayCelebration();
    void SetCelebrateZoom(bool on);

    void ShowToastRecommended(bool on);
    void ShowToastWarning(std::string text);
    // The building is finished: says so for so many seconds, then the view closes.
    void Conclude(const Building::BuildingProto& building, float seconds);
    // Nothing is left to contribute.
    void ShowMaxTitle(const std::string& maxTitle);
    // "Contribute to" above the name.
    void SetTitle(const std::string& lead, const std::string& name);

    // What one contribution takes is in.
    virtual void OnCardSwiperCompleted();
    virtual void OnCollectFlyingCardsComplete() {}
    virtual void Reset() { _cardSwiper->Reset(); }
    virtual void OnExitClicked() { GoBack(); }
    virtual void OnInfoClicked() {}
    virtual void OnQuickSelectClicked() {}
    Task<> PlayCollectCards();
    std::string Text(std::string_view key) const;
    std::string NameOf(const Building::BuildingProto& building) const;

    Slot<Panel> _panel{this, "panel"};
    Slot<CanvasGroup> _panelGroup{this, "panelGroup"};
    Slot<Label> _title{this, "title"};
    Slot<Button> _closeButton{this, "closeButton"}, _infoButton{this, "infoButton", Need::Optional},
        _quickSelectButton{this, "quickSelectButton", Need::Optional};
    Slot<CardSwiperController> _cardSwiper{this, "cardSwiper", Need::Optional};
    Slot<Label> _maxTitle{this, "maxTitle", Need::Optional},
        _recommended{this, "recommended", Need::Optional}, _warning{this, "warning", Need::Optional};
    Slot<Toaster> _toasterFocus{this, "toasterFocus", Need::Optional};

    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<SettlementViewSceneDirector> _director;
    Inject<SettlementActions> _actions;
    Inject<BuildingMappings> _looks;
    Inject<SoundManager> _sound;
    Inject<PlatformAPI::LocalizationManager> _texts;

    float _enterSeconds = 0.8f;  // until it can be used
    SettlementShot _focusShot = SettlementShot::FocusBuildingSelected;
    // Made since the panel opened, needed in all, and there before.
    int _contributionsSubmitted = 0, _maxContributions = 0, _baseContributions = 0;

private:
    Slot<TouchArea> _cover{this, "cover"};
    Tween _fade, _usable, _warningToast;
    glm::vec3 _place{0};
    bool _isConcluded = false;
};

}  // namespace Orvex
