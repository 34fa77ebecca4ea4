#pragma once

#include <nlohmann/json.hpp>

#include "engine/text/DateTime.h"
#include "runtime/text/Base64.h"

namespace Orvex::StandIns {

// A web token that nobody has signed; who trusts it runs on this machine.
inline std::string UnsignedToken(const nlohmann::json& claims) {
    return Corvane::ToBase64Url(R"({"alg":"none"})") + "." + Corvane::ToBase64Url(claims.dump()) + ".";
}

inline int64_t EpochSeconds(DateTime moment) {
    return std::chrono::floor<std::chrono::seconds>(moment.Reading).count();
}

}  // namespace Orvex::StandIns
