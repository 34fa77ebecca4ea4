/*
 * Dresses the older kind of figure and keeps its look as plain numbers that count from 0. The
 * Change methods update figure and numbers, AvatarProto writes the numbers out counted from 1, and
 * InitCustomizations of the map's figure reads such a message back. That figure also takes its
 * clothes' colour from the saved new game and from the faction signal.
 */
#include "avatar/CharacterContainerBase.h"

#include "avatar/AvatarLook.h"
#include "avatar/AvatarSignals.h"
#include "avatar/NewGame.h"
#include "runtime/math/Random.h"

namespace Orvex {

constexpr const char* kHeads[] = {"ClothingItem_HeadA", "ClothingItem_HeadC"};

// Only three parts are put on here; the head comes from SetDefault through ChangeEthnicityModel.
void CharacterContainerBase::OnCreate() {
    Wear(Slot::Hair, "ClothingItem_HairShort");
    Wear(Slot::Upper, "ClothingItem_UpperA");
    Wear(Slot::Lower, "ClothingItem_LowerA");
    SetDefault();
}

void CharacterContainerBase::ChangeClothColor(Faction::FactionColor faction) {
    ChangeClothColor(_settings->FindFactionColor(faction));
}
void CharacterContainerBase::ChangeClothColor(const Color& color) {
    for (const Slot slot : {Slot::Upper, Slot::Lower}) SetCloth(slot, color);
}
void CharacterContainerBase::ChangeSkinColor(float position) {
    for (const Slot slot : {Slot::Head, Slot::Upper, Slot::Lower})
        SetSkin(slot, _settings->SkinColors.Evaluate(position));
    CurrentSkinColor = position;
}
void CharacterContainerBase::ChangeEyeColor(float position) {
    SetEyes(_settings->EyeColors.Evaluate(position));
    CurrentEyeColor = position;
}
void CharacterContainerBase::ChangeHairColor(float position) { CurrentHairColor = position; }
// Sets the colour again through the virtual call, so a subclass that tints hair can do so for the
// new model. Here both only record their value.
void CharacterContainerBase::ChangeHairModel(int32_t model) {
    CurrentHairModel = model;
    ChangeHairColor(CurrentHairColor);
}
void CharacterContainerBase::ChangeEthnicityModel(uint32_t model) {
    // Any number finds a head: 2 gives the first again and 3 the second. The number is recorded as
    // given, not reduced.
    Wear(Slot::Head, kHeads[model % std::size(kHeads)]);
    CurrentEthnicityModel = model;
}

void CharacterContainerBase::RandomizeClothColor() {
    // Four draws serve two colours that overlap. Draws of 0.1, 0.2, 0.3 and 0.4 give the upper
    // part the first three and the lower part the last three.
    float drawn[4];
    for (float& value : drawn) value = OrvRandom::Range(0.f, 1.f);
    SetCloth(Slot::Upper, {drawn[0], drawn[1], drawn[2], 1});
    SetCloth(Slot::Lower, {drawn[1], drawn[2], drawn[3], 1});
}

void CharacterContainerBase::RandomizeEverything(int seed) {
    // The generator is shared, so a new seed also changes what others draw next. The same seed
    // repeats a person only while the draws below keep their order: clothes, skin, hair, eyes.
    if (seed >= 0) SharedRandom().seed(uint32_t(seed));
    RandomizeClothColor();
    const float skin = OrvRandom::Range(0.f, 1.f);
    ChangeSkinColor(skin);
    // The head follows the skin draw: 0.65 gives model 0, and 0.66 or more gives model 1.
    ChangeEthnicityModel(skin < 0.66f ? 0 : 1);
    ChangeHairColor(OrvRandom::Range(0.f, 1.f));
    ChangeEyeColor(OrvRandom::Range(0.f, 1.f));
}

void CharacterContainerBase::SetDefault() {
    ChangeClothColor(Faction::UNSET_FACTION);
    ChangeSkinColor(0.5f);
    ChangeEyeColor(0);
    ChangeHairColor(0.5f);
    ChangeHairModel(0);
    ChangeEthnicityModel(0);
}

Inventory::AvatarProto CharacterContainerBase::AvatarProto() const {
    Inventory::AvatarProto avatar;
    // Everything is raised by 1 because a reader takes 0 as not set; hair model 0 is written as 1.
    avatar.set_hair_style(CurrentHairModel + 1);
    avatar.set_hair_color(CurrentHairColor + 1);
    avatar.set_eye_color(CurrentEyeColor + 1);
    avatar.set_skin_color(CurrentSkinColor + 1);
    avatar.set_ethnicity(CurrentEthnicityModel + 1);
    return avatar;
}

void WorldViewCharacterContainer::OnCreate() {
    CharacterContainerBase::OnCreate();
    On<FactionChosenSignal>([this](const auto& signal) { ChangeClothColor(signal.FactionColor); });
    // Has to come after the base class, whose SetDefault puts on the colour for no faction.
    if (const auto faction = _newGame->LoadData().Faction) ChangeClothColor(faction);
}

void WorldViewCharacterContainer::InitCustomizations(const Inventory::AvatarProto& avatar) {
    const Inventory::AvatarProto model = AvatarLook::ConvertToClientModel(avatar);
    // The original is tested, not the model, because there a 0 can be an unset value or a 1 that
    // was shifted.
    if (avatar.hair_color() > 0) ChangeHairColor(model.hair_color());
    if (avatar.hair_style() > 0) ChangeHairModel(model.hair_style());
    if (avatar.eye_color() > 0) ChangeEyeColor(model.eye_color());
    if (avatar.skin_color() > 0) ChangeSkinColor(model.skin_color());
    if (avatar.ethnicity()) ChangeEthnicityModel(model.ethnicity());
}

void NpcTextureGenerator::RandomizeNpcAction() {
    // A negative seed lets the shared sequence run on, so each figure gets numbers of its own; one
    // fixed seed would make them all alike.
    for (CharacterContainerBase* character : Loop().FindAll<CharacterContainerBase>())
        character->RandomizeEverything(-1);
}

}  // namespace Orvex
