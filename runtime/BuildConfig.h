#pragma once

namespace Orvex::BuildConfig {

inline constexpr const char* BUILD_VERSION_NAME = "1.63.2";
inline constexpr const char* BUILD_VERSION_NUMBER = "7130719";
inline constexpr const char* BUILD_SHA = "9590fcc";
inline constexpr const char* CUSTOM_BUILD_VERSION = BUILD_VERSION_NAME;
inline constexpr const char* BUNDLE_ID = "invalid.orvex.game";

// Where the server keeps the content of this build.
inline constexpr const char* ASSETBUNDLE_BUCKET = "orvex-content";
inline constexpr const char* ASSETBUNDLE_LOAD_PATH = "AssetBundles/Android/1.63.2/7130719";

}  // namespace Orvex::BuildConfig
