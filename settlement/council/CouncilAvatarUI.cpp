/*
 * Fills a fixed row of seats from a list of players, in order, with the first as mayor. Seats
 * beyond the list hide, and players beyond the seats are left out.
 */
#include "settlement/council/CouncilAvatarUI.h"

#include "protocol/player/ClientEntity.pb.h"

namespace Orvex {

void CouncilAvatarUI::ShowCouncil(std::span<const Core::ClientPlayerProto* const> players,
                                  std::initializer_list<CouncilAvatarUI*> seats) {
    size_t place = 0;
    for (CouncilAvatarUI* seat : seats) {
        seat->Show(place < players.size() ? players[place] : nullptr, place == 0);
        ++place;
    }
}

void CouncilAvatarUI::Show(const Core::ClientPlayerProto* player, bool isMayor) {
    // This also brings back a seat that an earlier, shorter list had hidden.
    Host().SetActive(player);
    if (!player) return;
    _name->SetText(player->nickname());
    _role->SetTextKey(isMayor ? "Mayor" : "Council");
    _crown->Show(isMayor);
    _avatar->Show(player->has_avatar());
    _placeholder->Show(!player->has_avatar());
    if (player->has_avatar()) _avatar->SetAvatar(player->avatar(), player->faction(), true);
}

}  // namespace Orvex
