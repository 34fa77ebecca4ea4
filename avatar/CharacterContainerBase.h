#pragma once

#include "avatar/UniversalAvatarSettings.h"
#include "avatar/model/Figure.h"
#include "protocol/Forward.h"

namespace Orvex {

class NewGame;

// An older kind of person, without a wardrobe: one outfit, two heads, and colours.
class CharacterContainerBase : public Figure {
public:
    float CurrentHairColor = 0, CurrentEyeColor = 0,
          CurrentSkinColor = 0;  // places on the palette's gradients
    int32_t CurrentHairModel = 0;
    uint32_t CurrentEthnicityModel = 0;

    void ChangeClothColor(Faction::FactionColor faction);
    void ChangeClothColor(const Color& color);
    void ChangeSkinColor(float position);
    void ChangeEyeColor(float position);
    virtual void ChangeHairColor(float position);
    virtual void ChangeHairModel(int32_t model);
    void ChangeEthnicityModel(uint32_t model);
    void NextEthnicity() { ChangeEthnicityModel(CurrentEthnicityModel == 0); }
    void RandomizeClothColor();
    // A seed from 0 on begins the shared random numbers anew.
    virtual void RandomizeEverything(int seed);
    virtual void SetDefault();
    // In the older format.
    Inventory::AvatarProto AvatarProto() const;

    void OnCreate() override;

private:
    Inject<UniversalAvatarSettings> _settings;
};

// The one on the map: takes the player's first faction as soon as it is chosen.
class WorldViewCharacterContainer : public CharacterContainerBase {
public:
    // In the older format; what is 0 stays as it is.
    void InitCustomizations(const Inventory::AvatarProto& avatar);
    void InitFactionColor(Faction::FactionColor faction) { ChangeClothColor(faction); }
    void OnCreate() override;

private:
    Inject<NewGame> _newGame;
};

// For taking pictures of many different people.
class NpcTextureGenerator : public Component {
public:
    void RandomizeNpcAction();
};

}  // namespace Orvex
