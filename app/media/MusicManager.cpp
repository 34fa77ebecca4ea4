#include "app/media/MusicManager.h"

namespace Orvex {

static MusicStates MusicOf(std::string_view screen) {
    static const std::map<std::string_view, MusicStates> kMusic{
        {"Login", MusicStates::MainMenu},
        {"SettlementDiceHarvest", MusicStates::Dice},
        {"DiceTossGame", MusicStates::Dice},
        {"DailyDiceToss", MusicStates::Dice},
        {"TradeMenu", MusicStates::Trade},
        {"WendraTradeMenu", MusicStates::Trade},
        {"SettlementViewUI", MusicStates::Settlement},
        {"GoldenSettlementViewUI", MusicStates::Settlement},
        {"SettlementViewUIFocused", MusicStates::Settlement},
        {"SettlementViewUiBuildGrow", MusicStates::Settlement},
    };
    const auto found = kMusic.find(screen);
    return found == kMusic.end() ? MusicStates::MapMusic : found->second;
}

void MusicManager::OnScreenOpened(const OpenScreenSignal& signal) {
    if (std::exchange(_currScreenId, signal.Screen) == signal.Screen) return;
    if (signal.Screen == "ResearchCardView") return;  // the music goes on
    const MusicStates music = MusicOf(signal.Screen);
    _audioManager->SetMusicState(music);
    if (music == MusicStates::Settlement) SetSettlementLevel(_currentSettlementLevel);
    if (_audioManager->IsMusicPlaying()) return;
    _audioManager->SetMusicState(MusicStates::MainMenu);
    _audioManager->PlayMusic();
}

void MusicManager::SetSettlementLevel(int level) {
    using namespace AudioEvents::SettlementLevels;
    _currentSettlementLevel = std::clamp(level, 0, int(States.size()) - 1);
    _audioManager->SetStateValue(StateName, States[_currentSettlementLevel]);
}

}  // namespace Orvex
