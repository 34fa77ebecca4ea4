#pragma once

#include "engine/motion/Tween.h"
#include "world/objects/panels/PoiDescriptionUi.h"

namespace Orvex {

class SoundManager;

// Shows, hides or opens the banner of the place that the player has entered.
struct ShowPOIInfo {
    bool Show = true, ShowExpandedView = false;
};
struct POIExpandedOpenSignal {};
struct POIExpandedCloseSignal {};  // or the banner leaves

// A banner with the name of a place, its kind and its photo; opened, it tells all about it.
class PoiBannerUi : public Component {
public:
    void Initialize(const Rpc::StaticMapEntity& place);
    void Show();
    void Hide(bool instant = false) { Leave(instant, false); }
    void HideAndDestroy(bool instant = false) { Leave(instant, true); }
    void ShowExpandedView();
    void CloseExpandedView();

    void OnCreate() override;

private:
    void Leave(bool instant, bool thenDestroy);

    static constexpr glm::vec2 kHidden{0, 900};
    Slot<CanvasGroup> _group{this, "group"}, _expanded{this, "expanded"};
    Slot<PoiDescriptionUi> _mini{this, "mini"}, _whole{this, "whole"};
    Slot<Button> _nextButton{this, "nextButton"}, _closeButton{this, "closeButton"};
    Inject<SoundManager> _sound;
    Tween _slide;
    glm::vec2 _home{0};
};

}  // namespace Orvex
