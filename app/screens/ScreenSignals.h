#pragma once

#include <any>
#include <string>

namespace Orvex {

// A screen opens: the one named shows, all others hide. `Fire(OpenScreenSignal{"Settings"});`
struct OpenScreenSignal {
    std::string Screen;
    std::string PrevScreen = {};      // where the player comes from
    std::string CardId = {};          // a text that it opens with: a card, a tab, a quest
    bool CloseCurrentScreen = false;  // the home screen stays all the same
    std::string IapSkuId = {};
    std::any With = {};  // whatever it opens with, as its ScreenId says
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

// The name of a screen, and the type of what it opens with. Those that several files open stand with the
// signals of their feature:
//   inline constexpr ScreenId<HexVertIndex> kRemoveBuilding{"SettlementViewUiRemoveBuilding"};
//   Open(kRemoveBuilding, plot);             // from another screen
//   Fire(kRemoveBuilding.With(plot));        // from anywhere else
template <class T = void>
struct ScreenId;

template <>
struct ScreenId<void> : std::string_view {
    constexpr ScreenId(const char* name) : std::string_view(name) {}
    operator std::string() const { return std::string(data(), size()); }
};

template <class T>
struct ScreenId : ScreenId<> {
    using ScreenId<>::ScreenId;

    // Telemetry is told of texts.
    OpenScreenSignal With(T what) const {
        OpenScreenSignal signal{*this};
        if constexpr (std::is_same_v<T, std::string>) signal.CardId = what;
        if constexpr (requires { what.CardId; }) signal.CardId = what.CardId;
        if constexpr (requires { what.IapSkuId; }) signal.IapSkuId = what.IapSkuId;
        signal.With = std::move(what);
        return signal;
    }
};

inline constexpr ScreenId<> kWorldView{"WorldView"};  // the map, where all begins
inline constexpr ScreenId<> kSettings{"Settings"}, kWarningView{"WarningView"};

}  // namespace Orvex
