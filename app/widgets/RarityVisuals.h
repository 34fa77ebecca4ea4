#pragma once

#include "engine/ui/Ui.h"
#include "engine/ui/Widgets.h"

namespace Orvex::Rarity {
enum Rarity : int;
}

// Elements that show a rarity: by its colour and, for those who see colours differently, by an icon.
namespace Orvex::UI {

namespace RarityColors {
Color GetRarityColor(const Theme& theme, Rarity::Rarity rarity);
}

// These are common until they are given another.
class RarityColor : public Panel {
public:
    const char* Kind() const override { return "panel swatch"; }
    void SetRarity(Rarity::Rarity rarity) { SetFill(RarityColors::GetRarityColor(*_ui.theme, rarity)); }
    void OnJoin() override {
        Panel::OnJoin();
        SetRarity({});
    }
};
class RarityTextColor : public Label {
public:
    void SetRarity(Rarity::Rarity rarity) { SetColor(RarityColors::GetRarityColor(*_ui.theme, rarity)); }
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

}  // namespace Orvex::UI
