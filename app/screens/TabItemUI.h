#pragma once

#include "engine/ui/Canvas.h"

namespace Orvex {

struct TabContainer;

// Something on a page that moves and fades in as the page comes into view. Positions are counted from where
// it was laid out.
class TabItemUI : public Component {
public:
    glm::vec2 inPosition{0}, outPosition{0};
    float smoothTime = 0.1f;

    bool Override() const { return _override; }
    // While it is set the item stays out and can't be used.
    virtual void SetOverride(bool override);
    void DismissItem() { SetOverride(true); }
    // 0: its page is out of view, 1: it shows.
    virtual void UpdateItem(float value);
    virtual void MoveItem();

    void OnJoin() override;
    void OnCreate() override;
    void OnUpdate() override { MoveItem(); }

protected:
    glm::vec2 Blend(float value) const {
        return glm::mix(outPosition, inPosition, std::clamp(value, 0.f, 1.f));
    }
    RectTransform& Rect() const { return *Host().AsRect(); }

    Ref<CanvasGroup> _group;
    glm::vec2 _targetPos{0};
    bool _override = false;
};

// Only fades.
class ButtonTabItemUI : public TabItemUI {
public:
    void SetOverride(bool override) override;
    void UpdateItem(float value) override;
    void MoveItem() override;

private:
    float _targetAlpha = 1, _refAlpha = 0;
};

// Belongs to several pages and stays while any of them shows. Stands beside the pages, below the controller.
class MultiTabItemUI : public TabItemUI {
public:
    std::vector<Ref<class TabUI>> Tabs;

    void UpdateItem(float value) override;
    virtual void UpdateMultiItem(const std::vector<TabContainer*>& containers);
    void OnCreate() override;
};

// Moves at its own speed while the pages scroll.
class ParallaxTabItemUI : public Component {
public:
    float inPosition = 0, outPosition = 0;
    void UpdateItem(float value);
    void OnCreate() override { _height = Host().AsRect()->AnchoredPosition().y; }

private:
    float _height = 0;
};

}  // namespace Orvex
