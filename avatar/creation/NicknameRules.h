#pragma once

#include <string>

namespace Orvex {

// Why a player can't have that name; empty when the server may judge it. Newcomers, who have one field only,
// may keep the name that they have.
std::string NicknameWarning(const std::string& name, const std::string& confirmed, const std::string& present,
                            bool tutorial);

}  // namespace Orvex
