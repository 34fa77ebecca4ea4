#pragma once

#include <string>
#include <vector>

namespace Orvex::StandIns {

class Content;

// Ids that stand twice, that something names and nothing has, or that the client counts on without asking.
std::vector<std::string> FaultsOf(const Content& rules);

}  // namespace Orvex::StandIns
