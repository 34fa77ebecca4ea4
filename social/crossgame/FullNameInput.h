#pragma once

#include <optional>

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Orvex {

// The name by which the player invites people who know them. It is saved once this ends with one. In place of
// settings there may be people who are to get an invitation.
Task<std::optional<std::string>> AskForFullName(Scoped& asker, bool inSettings,
                                                std::vector<std::string> contactNames = {});

}  // namespace Orvex
