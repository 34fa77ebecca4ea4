/*
 * Fills the sliders and switches from the stored values and then listens for changes. Values are
 * set without notifying, so that opening the screen doesn't count as a choice by the player.
 */
#include "app/settings/SettingsPreferences.h"

#include "app/settings/NewsChoice.h"
#include "engine/device/StoredSettings.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

void SettingsPreferences::OnCreate() {
    Load(_soundSlider, SoundManager::SETTING_SFXS, &SoundManager::SetSfxVolume);
    Load(_musicSlider, SoundManager::SETTING_MUSIC, &SoundManager::SetMusicVolume);
    LoadToggle(*_vibrate, *_settings, "Vibration");

    const bool isKnown = _playerApi->LastPlayerApiResponse->has_player();
    const NewsChoice news = NewsChoiceOf(Scope());
    _email->SetOnWithoutNotify(news.email);
    // Before the player's data has arrived the switch shows push as on. Both switches are saved
    // together, so pressing the other one then stores this value too.
    _push->SetOnWithoutNotify(!isKnown || news.push);
    for (auto* toggle : {&_email, &_push})
        (*toggle)->Changed.Add(*this, [this] { SaveNewsChoice(Scope(), {_email->IsOn(), _push->IsOn()}); });
}

void SettingsPreferences::Load(Slot<Slider>& slider, const char* key, void (SoundManager::*apply)(float)) {
    if (!_settings->HasKey(key)) _settings->SetFloat(key, 1);
    slider->SetRange(0, 1);
    slider->SetValueWithoutNotify(_settings->GetFloat(key, 1));
    slider->Changed.Add(*this, [this, key, apply](float volume) {
        (*_sounds.*apply)(volume);
        _settings->SetFloat(key, volume);
    });
}

void LoadToggle(Toggle& toggle, StoredSettings& settings, const char* key) {
    if (!settings.HasKey(key)) settings.SetInt(key, 1);
    // Just 1 is on: a stored 2 shows the switch as off.
    toggle.SetOnWithoutNotify(settings.GetInt(key) == 1);
    // The handler keeps a reference, so the settings must outlive the toggle.
    toggle.Changed.Add([&settings, key](bool on) { settings.SetInt(key, on); });
}

}  // namespace Orvex
