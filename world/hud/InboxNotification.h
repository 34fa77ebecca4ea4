#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

class PlayerInventoryUpdate;
class ScreenHistoryManager;
class SoundManager;

// A banner that unfolds for a moment on the map: something has arrived, with a letter that tells of it.
class InboxNotification : public Component {
public:
    Task<> Animate();
    bool IsShowing() const { return _main->BlocksTouches(); }
    void OnCreate() override;

private:
    int CountLetters() const;
    void OnInventoryUpdated();
    Task<> Announce();
    void Fold(float width, float iconScale, float iconY, float textDelay, float iconDelay, Ease ease);

    Slot<CanvasGroup> _main{this, "main"};
    Slot<Label> _text{this, "text"};
    Slot<Picture> _icon{this, "icon"};
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<ScreenHistoryManager> _screens;
    Inject<SoundManager> _sound;
    Task<> _announcement;
    int _letters = 0;
};

}  // namespace Orvex
