#pragma once

#include "app/screens/ScreenSignals.h"
#include "runtime/media/SoundManager.h"

namespace Orvex {

// Picks the music for the screen that the player sees.
class MusicManager : public Service {
public:
    void OnCreate() override { On(&MusicManager::OnScreenOpened); }
    // From 0 to 4; others are brought into that range.
    void SetSettlementLevel(int level);

private:
    void OnScreenOpened(const OpenScreenSignal& signal);

    Inject<SoundManager> _audioManager;
    std::string _currScreenId;
    int _currentSettlementLevel = 0;
};

}  // namespace Orvex
