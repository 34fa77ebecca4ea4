#pragma once

namespace Orvex::BuildConfig {

inline constexpr const char* BUILD_VERSION_NAME = "1.63.2";
inline constexpr const char* BUILD_VERSION_NUMBER = "7130719";
inline constexpr const char* BUILD_SHA = "9590fcc";

}  // namespace Orvex::BuildConfig
