#pragma once

#include <span>
#include <string>
#include <string_view>

// The form in which texts go to those who translate them.
namespace Orvex::Localization {

// One text:
//   "PRE_BUILT|1DFF961A...|Title": {
//   "message":"Wolves",
//   "description": "Type: PRE_BUILT\nObject ID: 1DFF961A...\nField Name: Title"
//   }
std::string GetCrowdinJsonFromString(std::string_view key, std::string localizationContent,
                                     std::string_view type = "PRE_BUILT",
                                     std::string_view fieldName = "Title");
// As a text of the client, cleaned only as told.
std::string GetCrowdinJsonFromString(std::string_view key, std::string localizationContent, bool removeQuotes,
                                     bool removeLineBreaks);
// The text stands for its own key.
std::string GetCrowdinJsonFromString(const std::string& localizationContent);

// A file of them.
std::string JoinCrowdinEntries(std::span<const std::string> entries);

}  // namespace Orvex::Localization
