#pragma once

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <set>

namespace Orvex::Utils {

// A set of ids as an object with one member an id, {"7":7}. Reading looks at the names alone and throws for
// anything else; no set is returned then.
nlohmann::json WriteIdSet(const std::set<uint64_t>& ids);
std::set<uint64_t> ReadIdSet(const nlohmann::json& json);

}  // namespace Orvex::Utils
