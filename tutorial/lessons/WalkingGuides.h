#pragma once

#include "avatar/AvatarStudio.h"
#include "engine/core/Node.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

class Figure;

// Wendra and Tolka in front of a screen. They walk to whatever is spoken of.
class WalkingGuides : public Component {
public:
    void WalkTo(const RectTransform& part);
    Figure& Wendra() const { return *_wendra; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    Slot<Picture> _renderImage{this, "renderImage"};
    Inject<AvatarStudio> _studio;
    Ref<Node> _rig;
    Ref<Figure> _wendra, _tolka;
};

}  // namespace Orvex
