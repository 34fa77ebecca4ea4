#pragma once

#include <string>

namespace Orvex {

// An icon within a text.
inline std::string IconText(std::string_view icon) { return "<sprite name=\"" + std::string(icon) + "\">"; }

}  // namespace Orvex
