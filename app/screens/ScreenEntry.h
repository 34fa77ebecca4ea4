#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/core/Node.h"
#include "runtime/media/MusicStates.h"

namespace Orvex {

class Screen;

// What is there of the world while a screen is open; nothing else costs any time. Without its camera nobody
// sees it, but it is there at once when the screen closes.
enum class Behind : uint8_t {
    Nothing = 0,
    Sun = 1,
    Map = 2,
    Objects = 4,
    Camera = 8,
    World = Sun | Map | Objects | Camera,
    Screen = 16  // the one from which it was opened stays in sight, with what is behind that
};
constexpr Behind operator|(Behind a, Behind b) { return Behind(int(a) | int(b)); }

// What shows around the map.
NAMED_ENUM(HudState, int32_t, WorldView, WorldViewTotem, TotemInteraction, PoiInteraction, SettlementView,
           RewardsView, Hidden, PersonalSettlementView = 8, QuestStatus, Workshop, FabledHarvest = 12)
// The player is on the map, perhaps asked about a place there.
constexpr bool IsOnMap(HudState state) { return state <= HudState::PoiInteraction; }

// What belongs to a screen: all that others want to know of it.
struct ScreenRow {
    Behind behind = Behind::Nothing;
    HudState hud = HudState::Hidden;
    std::optional<MusicStates> music = MusicStates::MapMusic;  // none: it goes on
    bool isBusy = false;                                       // the player is not to be interrupted
    const char *title = "", *icon = "";                        // of a button that leads there

    // Any of these.
    bool Shows(Behind parts) const { return int(behind) & int(parts); }
};

// "Game/Instructions" lies on "Game".
std::string_view ParentScreen(std::string_view id);

// A line for each screen, beside the class that shows it:
//   static const ShownBy<Settings> kRow{kSettings, {.title = "Settings", .icon = "settings"}};
// A feature that makes its screen in its own way says `ShownBy<>`.
class ScreenEntry : public ScreenRow {
public:
    using Make = Screen& (*)(Node&);
    ScreenEntry(ScreenId<> id, Make make, const ScreenRow& row = {});
    static const ScreenEntry* Find(std::string_view id);
    // "Game/Instructions" without a row of its own has that of "Game".
    static const ScreenRow& Of(std::string_view id);

    const Make make;
};

// Whether somebody shows that screen. Buttons that lead to one ask this, and stay away by themselves.
bool CanOpen(const Scoped& by, std::string_view screen);

template <class T = void>
struct ShownBy : ScreenEntry {
    explicit ShownBy(ScreenId<typename T::OpensWith> id, const ScreenRow& row = {})
        : ScreenEntry(
              id, [](Node& node) -> Screen& { return node.Add<T>(); }, row) {}
};
template <>
struct ShownBy<void> : ScreenEntry {
    explicit ShownBy(ScreenId<> id, const ScreenRow& row = {}) : ScreenEntry(id, nullptr, row) {}
};

}  // namespace Orvex
