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

// Follows the player's faction until it is given another. Stays as it is for those who have none.
template <class Base>
class FactionElement : public Base {
public:
    bool ShowPlayerFaction = true;
    void SetFaction(FactionColor faction) {
        ShowPlayerFaction = false;
        if (FactionColors::Get(faction) != kClear) Dress(faction);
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
public:
    const char* Kind() const override { return "panel swatch"; }

private:
    void Dress(FactionColor faction) override { SetFill(FactionColors::Get(faction)); }
};
class FactionTextColor : public FactionElement<Label> {
    void Dress(FactionColor faction) override { SetColor(FactionColors::Get(faction)); }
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

// The glare of a meter: every picture below, and the sparks.
class MeterFillUIVFXConfig : public Component {
public:
    void OnCreate() override { Initialize(_faction); }
    void Initialize(FactionColor faction);

private:
    FactionColor _faction{1};  // red
};

// These are common until they are given another.
class RarityColor : public Panel {
public:
    const char* Kind() const override { return "panel swatch"; }
    void SetRarity(Rarity::Rarity rarity) { SetFill(RarityColors::GetRarityColor(rarity)); }
    void OnJoin() override {
        Panel::OnJoin();
        SetRarity({});
    }
};
class RarityTextColor : public Label {
public:
    void SetRarity(Rarity::Rarity rarity) { SetColor(RarityColors::GetRarityColor(rarity)); }
    void OnJoin() override {
        Label::OnJoin();
        SetRarity({});
    }
};
// "LEGENDARY", or "Legendary"
class RarityText : public Label {
public:
    void SetRarity(Rarity::Rarity rarity, bool firstCharUpperCaseOnly = false);
    void OnJoin() override {
        Label::OnJoin();
        SetRarity({});
    }

protected:
    std::string ShownText() const override;

private:
    bool _firstCharUpperCaseOnly = false;
};
// As many stars as the rarity is above common; in single rank, just one.
class RarityImage : public Picture {
public:
    void SetRarity(Rarity::Rarity rarity, bool singleRank = false);
    void OnJoin() override {
        Picture::OnJoin();
        SetRarity({});
    }
};

// The five resources and research; empty for all else.
class HexResourceImage : public Picture {
public:
    void SetResourceType(Resource::ResourceType resourceType);
};

}  // namespace Orvex::UI
