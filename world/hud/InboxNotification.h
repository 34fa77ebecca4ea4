#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

class SoundManager;

// A banner that unfolds for a moment: something has come into the backpack.
class InboxNotification : public Component {
public:
    Task<> Animate();
    void OnCreate() override;

private:
    void Fold(float width, float iconScale, float iconY, float textDelay, float iconDelay, Ease ease);

    Slot<CanvasGroup> _main{this, "main"};
    Slot<Label> _text{this, "text"};
    Slot<Picture> _icon{this, "icon"};
    Inject<SoundManager> _sound;
};

}  // namespace Orvex
