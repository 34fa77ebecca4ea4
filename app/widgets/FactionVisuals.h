#pragma once

#include "app/widgets/OwnLooks.h"
#include "engine/ui/Ui.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {
class IPlayerApi;
}

// Elements that show a faction: by its colour and, for those who see colours differently, by an icon.
namespace Orvex::UI {

using Faction::FactionColor;

namespace FactionColors {
Color Get(const Theme& theme, FactionColor faction);  // clear for none
Color On(const Theme& theme, FactionColor faction);   // of what is written on that colour
std::string_view Icon(FactionColor faction);          // empty for none
}  // namespace FactionColors

// Follows the player's faction until it is given another. Stays as it is for those who have none. Layouts may
// give it other looks, for red, blue and yellow.
template <class Base>
class FactionElement : public Base {
public:
    bool ShowPlayerFaction = true;
    void SetFaction(FactionColor faction) {
        ShowPlayerFaction = false;
        if (!FactionColors::Icon(faction).empty()) Dress(_faction = faction);
    }
    void OnEnable() override;
    void Configure(const nlohmann::json& look) override {
        Base::Configure(look);
        _looks.Configure(look);
        if (_faction != FactionColor()) Dress(_faction);
    }

protected:
    virtual void Dress(FactionColor faction) = 0;
    Color ColorOf(FactionColor faction) const {
        const Theme& theme = *this->_ui.theme;
        return _looks.ColorOf(size_t(faction) - 1, theme, FactionColors::Get(theme, faction));
    }
    OwnLooks _looks;

private:
    FactionColor _faction{};
    Inject<IPlayerApi> _playerApi{Need::Optional};
};

class FactionImage : public FactionElement<Picture> {
    void Dress(FactionColor faction) override;
};
class FactionImageColor : public FactionElement<Panel> {
public:
    const char* Kind() const override { return "panel swatch"; }

private:
    void Dress(FactionColor faction) override { SetFill(ColorOf(faction)); }
};
class FactionTextColor : public FactionElement<Label> {
    void Dress(FactionColor faction) override { SetColor(ColorOf(faction)); }
};

// In the player's colour when it starts; clear for those without a faction.
class FactionItemUI : public Panel {
public:
    const char* Kind() const override { return "panel swatch"; }
    void OnStart() override;

private:
    Inject<IPlayerApi> _playerApi;
};

// Has a part for each faction and shows the one that is asked for.
class FactionActivateObject : public Component {
public:
    void OnCreate() override { SetFaction(_faction); }
    void SetFaction(FactionColor faction);

private:
    Slot<FactionImage> _red{this, "red"}, _blue{this, "blue"}, _yellow{this, "yellow"};
    FactionColor _faction{};
};

}  // namespace Orvex::UI
