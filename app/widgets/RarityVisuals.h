#pragma once

#include "app/widgets/OwnLooks.h"
#include "engine/ui/Ui.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Engine {
class Material;
}

// Elements that show a rarity: by its colour and, for those who see colours differently, by an icon. Layouts
// may give them others, from common to legendary.
namespace Orvex::UI {

namespace RarityColors {
Color GetRarityColor(const Theme& theme, Rarity::Rarity rarity);
// The style of what is framed in the colour of a rarity: "isRare". Beyond the highest there is no other.
std::string Frame(uint32_t rarity);
}  // namespace RarityColors

// Common until it is given another.
template <class Base>
class RarityElement : public Base {
public:
    void SetRarity(Rarity::Rarity rarity) { Dress(_rarity = rarity); }
    void OnJoin() override {
        Base::OnJoin();
        Dress(_rarity);
    }
    void Configure(const nlohmann::json& look) override {
        Base::Configure(look);
        _looks.Configure(look);
        Dress(_rarity);
    }

protected:
    virtual void Dress(Rarity::Rarity rarity) = 0;
    Color ColorOf(Rarity::Rarity rarity) const {
        const Theme& theme = *this->_ui.theme;
        return _looks.ColorOf(size_t(rarity), theme, RarityColors::GetRarityColor(theme, rarity));
    }
    OwnLooks _looks;

private:
    Rarity::Rarity _rarity{};
};

// Also colours the particles on its node.
class RarityColor : public RarityElement<Panel> {
public:
    const char* Kind() const override { return "panel swatch"; }

private:
    void Dress(Rarity::Rarity rarity) override;
};
class RarityTextColor : public RarityElement<Label> {
    void Dress(Rarity::Rarity rarity) override { SetColor(ColorOf(rarity)); }
};
// As it is written, or like "Legendary" in any case.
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
class RarityImage : public RarityElement<Picture> {
public:
    void SetRarity(Rarity::Rarity rarity, bool singleRank = false) {
        _singleRank = singleRank;
        RarityElement::SetRarity(rarity);
    }

private:
    void Dress(Rarity::Rarity rarity) override;
    bool _singleRank = false;
};
// For things in the world: a material for each rarity.
class RarityMaterial : public Component {
public:
    std::array<std::shared_ptr<Material>, 5> Materials;

    void SetRarity(Rarity::Rarity rarity);
    void OnStart() override { SetRarity(_rarity); }

private:
    Rarity::Rarity _rarity{};
};

}  // namespace Orvex::UI
