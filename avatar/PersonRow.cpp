#include "avatar/PersonRow.h"

#include "avatar/ProfileTextureGenerator.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"

namespace Orvex {

void PersonRow::Show(const Acquaintance& person, ProfileTextureGenerator& portraits,
                     const std::string& about) {
    _name->SetText(person.name);
    _note->SetText(about);
    _faction->Show(person.faction);
    _faction->SetFaction(person.faction);
    if (std::exchange(_shown, person.id) != person.id && person.avatar)
        portraits.SetProfileImage(*_portrait, *person.avatar, person.faction);
    for (Slot<Button>* button : {&face, &yesButton, &noButton}) (*button)->Clicked.Clear();
    for (Element* part : std::initializer_list<Element*>{&*yesButton, &*noButton, &*hearts, &*box, &*next})
        part->Hide();
}

}  // namespace Orvex
