#pragma once

#include <any>
#include <string>

namespace Orvex {

// A screen opens: the one named shows, all others hide. `Fire(OpenScreenSignal{"Settings"});`
struct OpenScreenSignal {
    std::string Screen;
    std::string PrevScreen = {};      // where the player comes from
    std::string CardId = {};          // what it means is up to the opened screen: a card, a tab, a quest
    bool CloseCurrentScreen = false;  // the home screen stays all the same
    std::string SubScreen = {};
    int TabId = 0;
    std::string IapSkuId = {};
    std::any With = {};  // whatever else the opened screen needs, such as a list of cards
};

struct CloseScreenSignal {
    std::string Screen;
};

// Leaves the current screen for the one before it.
struct GoBackScreenSignal {
    std::string Screen = {};  // the one that is left, for whoever wants to know
};

// Puts a screen into the history, to be found by going back.
struct InsertScreenSignal {
    std::string Screen;
    std::string PrevScreen;
};

}  // namespace Orvex
