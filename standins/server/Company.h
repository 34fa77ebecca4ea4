#pragma once

#include <string>

#include "protocol/Forward.h"

namespace Orvex::StandIns {

class Account;
class FriendNotes;
class GameWorld;
class Player;

// What those who live here do among people, beside Say.
bool MayHear(const Player& player, const std::string& channel);
// By which others find them.
std::string FriendCode(Player& player);
// Boxes come from where there is such a resource.
void TellOrigin(const GameWorld& world, Inventory::TradeBoxProto& box);
// False when they know each other.
bool AskToBeFriends(Player& player, const std::string& other);
// Whoever plays only others of the maker's games is called as they are there.
std::string NameOf(const Account& person);
// One of the maker's games.
bool Plays(const Account& person, const std::string& game);
bool AreFriends(const Player& player, const std::string& other);
// What the player keeps about a friend, to change it.
FriendNotes& NotesOn(Player& player, const std::string& other);
// The first private game that they are invited to; false without any.
bool JoinPrivateGame(Player& player);

}  // namespace Orvex::StandIns
