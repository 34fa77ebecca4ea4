/*
 * Closes screens from the newest down until one belongs to the map or none is left, then announces
 * the map as opened.
 */
#include "app/screens/ReturnToMap.h"

#include "app/screens/ScreenEntry.h"
#include "app/screens/ScreenHistoryManager.h"

namespace Orvex {

void ReturnToMap(const Scoped& by) {
    auto& history = by.Scope().Get<ScreenHistoryManager>();
    const std::string left = history.CurrentScreenId();
    const auto isOver = [&] {
        const std::string screen = history.CurrentScreenId();
        return !screen.empty() && ScreenEntry::Of(screen).hud > HudState::WorldViewTotem;
    };
    while (isOver()) history.Fire(CloseScreenSignal{history.CurrentScreenId()});
    const std::string map = history.CurrentScreenId();
    // A map that is already the newest isn't added again, but other listeners hear of it; an empty
    // history gets kWorldView.
    history.Fire(OpenScreenSignal{.Screen = map.empty() ? kWorldView : map, .PrevScreen = left});
}

}  // namespace Orvex
