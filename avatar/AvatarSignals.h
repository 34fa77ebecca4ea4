#pragma once

#include "app/screens/ScreenSignals.h"
#include "protocol/Forward.h"

namespace Orvex {

// Newcomers can't leave without a look and, after it, a name.
enum class Choosing { Anew, FirstTime };
inline constexpr ScreenId<Choosing> kCharacterCreation{"CharacterCreation"}, kNameSelector{"NameSelector"};
inline constexpr ScreenId<> kChooseFaction{"ChooseFaction"};
// Somebody, and the private game in which the player has met them.
struct PlayerLink {
    PlayerLink(std::string id = "", std::string gameId = "", bool trades = false)
        : CardId(std::move(id)), gameId(std::move(gameId)), trades(trades) {}
    std::string CardId, gameId;
    bool trades;  // the exchange of boxes goes on at once
};
inline constexpr ScreenId<PlayerLink> kPlayerInfo{"PlayerInfo"};

// The player looks different from now on.
struct SetAvatarSignal {
    const Inventory::AvatarProto& avatarProto;
};
// The player's figure stands on the map, made from that message.
struct CreateUiAvatars {
    const Inventory::AvatarProto& AvatarProto;
};
// The player has kept a look, and the server has it.
struct CharacterCreationSaved {};
struct NicknameSavedSignal {};
// The first choice of a faction has reached the server.
struct FactionChosenSignal {
    Faction::FactionColor FactionColor;
};

}  // namespace Orvex
