#pragma once

#include "engine/ui/Widgets.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

class PlayerApi;
class SoundManager;

// The preferences that every settings screen has. What they say counts at once and is kept.
class SettingsPreferences : public Component {
public:
    void OnCreate() override;

private:
    void Load(Slot<Slider>& slider, const char* key, void (SoundManager::*apply)(float));

    Slot<Slider> _soundSlider{this, "soundSlider"}, _musicSlider{this, "musicSlider"};
    Slot<Toggle> _vibrate{this, "vibrate"}, _email{this, "email"}, _push{this, "push"};
    Inject<StoredSettings> _settings;
    Inject<SoundManager> _sounds;
    Inject<PlayerApi> _playerApi;
};

// A switch that is stored as 1 or 0. One that was never touched is on.
void LoadToggle(Toggle& toggle, StoredSettings& settings, const char* key);

}  // namespace Orvex
