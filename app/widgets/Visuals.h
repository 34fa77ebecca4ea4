#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex::Faction {
enum FactionColor : int;
}
namespace Orvex::Rarity {
enum Rarity : int;
}
namespace Orvex::Resource {
enum ResourceType : int;
}
namespace Orvex {
class IPlayerApi;
}

// Elements that show a faction, a rarity or a resource. Each has a colour and, for those who see colours
// differently, an icon.
namespace Orvex::UI {

using Faction::FactionColor;

namespace FactionColors {
Color Get(FactionColor faction);              // clear for none
std::string_view Icon(FactionColor faction);  // empty for none
}  // namespace FactionColors

namespace RarityColors {
Color GetRarityColor(Rarity::Rarity rarity);
}

// Follows the player's faction until it is given another.
template <class Base>
class FactionElement : public Base {
public:
    bool ShowPlayerFaction = true;
    void SetFaction(FactionColor faction) {
        ShowPlayerFaction = false;
        Dress(faction);
    }
    void OnEnable() override;

protected:
    virtual void Dress(FactionColor faction) = 0;

private:
    Inject<IPlayerApi> _playerApi{Need::Optional};
};

class FactionImage : public FactionElement<Picture> {
    void Dress(FactionColor faction) override;
};
class FactionImageColor : public FactionElement<Panel> {
    void Dress(FactionColor faction) override { SetFill(FactionColors::Get(faction)); }
};
class FactionTextColor : public FactionElement<Label> {
    void Dress(FactionColor faction) override { SetColor(FactionColors::Get(faction)); }
};

// Has a part for each faction and shows the one that is asked for.
class FactionActivateObject : public Component {
public:
    void OnCreate() override;
    void SetFaction(FactionColor faction);

private:
    Slot<Element> _red{this, "red"}, _blue{this, "blue"}, _yellow{this, "yellow"};
};

class RarityColor : public Panel {
public:
    void SetRarity(Rarity::Rarity rarity) { SetFill(RarityColors::GetRarityColor(rarity)); }
};
class RarityTextColor : public Label {
public:
    void SetRarity(Rarity::Rarity rarity) { SetColor(RarityColors::GetRarityColor(rarity)); }
};
// "LEGENDARY", or "Legendary"
class RarityText : public Label {
public:
    void SetRarity(Rarity::Rarity rarity, bool firstCharUpperCaseOnly = false);
};
// As many stars as the rarity is above common; in single rank, just one.
class RarityImage : public Picture {
public:
    void SetRarity(Rarity::Rarity rarity, bool singleRank = false);
};

// The five resources and research; empty for all else.
class HexResourceImage : public Picture {
public:
    void SetResourceType(Resource::ResourceType resourceType);
};

}  // namespace Orvex::UI
