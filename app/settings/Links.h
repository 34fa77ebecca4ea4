#pragma once

// Pages of this build of the game.
namespace Orvex::Links {

inline constexpr const char* STORE = "https://orvex.example/get";
inline constexpr const char* PRIVACY = "https://orvex.example/privacy";
inline constexpr const char* COMMUNITY = "https://orvex.example/community";

inline constexpr const char* FACEBOOK = "https://facebook.example/orvex";
inline constexpr const char* INSTAGRAM = "https://instagram.example/orvex";
// Two of them have a page for Germans.
inline constexpr const char *TWITTER = "https://twitter.example/orvex",
                            *TWITTER_GERMAN = "https://twitter.example/orvex_de";
inline constexpr const char *TELEGRAM = "https://telegram.example/orvex",
                            *TELEGRAM_GERMAN = "https://telegram.example/orvex_de";

}  // namespace Orvex::Links
