#pragma once

#include <string>
#include <string_view>

namespace Orvex::StandIns {

class Identity;
class World;

// Who a sign-in provider's token message speaks for; no subject when it says nothing.
Identity ReadIdentity(std::string_view provider, std::string_view token);

// The id of the account that this identity opens; empty when there is none.
std::string FindAccount(const World& world, const Identity& identity);

}  // namespace Orvex::StandIns
