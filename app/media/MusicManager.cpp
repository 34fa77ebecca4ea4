/*
 * Sets the music state from the screen that opens and starts playback if nothing plays yet. The
 * settlement level is remembered and sent again each time the settlement music is chosen.
 */
#include "app/media/MusicManager.h"

#include "app/screens/ScreenEntry.h"

namespace Orvex {

void MusicManager::OnScreenOpened(const OpenScreenSignal& signal) {
    // The new id is stored and compared in one step, so opening the same screen twice in a row
    // changes nothing.
    if (std::exchange(_currScreenId, signal.Screen) == signal.Screen) return;
    const auto music = ScreenEntry::Of(signal.Screen).music;
    if (!music) return;
    _audioManager->SetMusicState(*music);
    if (music == MusicStates::Settlement) SetSettlementLevel(_currentSettlementLevel);
    if (_audioManager->IsMusicPlaying()) return;
    // A start from silence begins with MainMenu, whatever state the screen chose.
    _audioManager->SetMusicState(MusicStates::MainMenu);
    _audioManager->PlayMusic();
}

void MusicManager::SetSettlementLevel(int level) {
    using namespace AudioEvents::SettlementLevels;
    _currentSettlementLevel = std::clamp(level, 0, int(States.size()) - 1);
    _audioManager->SetStateValue(StateName, States[_currentSettlementLevel]);
}

}  // namespace Orvex
