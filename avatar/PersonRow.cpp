/*
 * Turns a player message into an Acquaintance and shows one in a row of a list. Show clears the
 * buttons and hides the optional parts, so a list adds its handlers and fills those parts after
 * calling it.
 */
#include "avatar/PersonRow.h"

#include "avatar/ProfileTextureGenerator.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"

namespace Orvex {

Acquaintance AcquaintanceOf(const Core::ClientPlayerProto& player) {
    Acquaintance person{.id = player.player_id(),
                        .name = player.nickname(),
                        .faction = player.faction(),
                        .level = player.level()};
    if (player.has_avatar()) person.avatar = std::make_shared<Inventory::AvatarProto>(player.avatar());
    return person;
}

void PersonRow::Show(const Acquaintance& person, ProfileTextureGenerator& portraits,
                     const std::string& about) {
    _name->SetText(person.name);
    _note->SetText(about);
    _level->Show(person.level > 0);
    _level->SetText(std::to_string(person.level));
    _faction->Show(person.faction);
    _faction->SetFaction(person.faction);
    // The portrait generator knows default_instance() by its address and then shows nobody, so it
    // goes on by reference, not as a copy.
    const auto& avatar = person.avatar ? *person.avatar : Inventory::AvatarProto::default_instance();
    const std::string look = avatar.SerializeAsString() + char('0' + person.faction);
    // The same look again keeps its portrait. _look starts empty while look has at least the
    // faction's character, so the first person always gets a request.
    if (std::exchange(_look, look) != look) {
        _portrait->SetOverride(nullptr);  // until it is drawn
        portraits.SetProfileImage(*_portrait, avatar, person.faction);
    }
    // Handlers added for the person shown before would otherwise act for this one.
    for (Slot<Button>* button : {&face, &yesButton, &noButton, &box}) (*button)->Clicked.Clear();
    for (Element* part :
         std::initializer_list<Element*>{&*yesButton, &*noButton, &*hearts, &*amount, &*box, &*next})
        part->Hide();
}

}  // namespace Orvex
