#pragma once

#include "app/localization/LocalizationManager.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

// One of the three factions to choose from. It grows while it is chosen.
class FactionBanner : public Component {
public:
    Slot<Button> button{this, "button"};
    Slot<Element> foot{this, "foot"};  // below all that it says

    void Show(Faction::FactionColor faction, const std::string& caption);
    void SetSelected(bool selected);
    bool IsSelected() const { return _selected; }
    // Of its title and its caption.
    void SetFocus(bool focus);

private:
    Slot<Picture> _emblem{this, "emblem"};
    Slot<Label> _title{this, "title"}, _caption{this, "caption"};
    Inject<PlatformAPI::LocalizationManager> _localization;
    Tween _growing, _scaling, _fading;
    bool _selected = false;
};

}  // namespace Orvex
