#pragma once

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"

namespace Orvex {

// On a canvas that was made for screens that are wider than high.
class CanvasRotator : public Component {
public:
    void OnEnable() override { SetOrientation(); }
    void OnLateUpdate() override { SetOrientation(); }
    void SetOrientation();

protected:
    // Width by height of the screen.
    virtual void Fit(Canvas& canvas, float aspect) = 0;
};

// Shows its pivot lying on its side when the screen is higher than wide.
class OverlayCanvasRotator : public CanvasRotator {
public:
    Ref<RectTransform> canvasPivot;

protected:
    void Fit(Canvas& canvas, float aspect) override;
};

// Counts in other units on a screen that is higher than wide.
class ScreenSpaceCameraCanvasRotator : public CanvasRotator {
protected:
    void Fit(Canvas& canvas, float aspect) override;

private:
    std::optional<bool> _landscape;
};

// Beside a camera: turns its picture on its side when the screen is higher than wide.
class ViewportRotator : public Component {
public:
    void OnEnable() override;

private:
    void SetOrientation();
};

}  // namespace Orvex
