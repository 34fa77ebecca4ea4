#pragma once

#include <span>
#include <string>

namespace Orvex::Localization {
class LocalizationManagerAsset;
}

// Those of all screens, from their layouts and their code.
Orvex::Localization::LocalizationManagerAsset FindTexts();

inline constexpr const char* kTextsHelp =
    R"(orvex texts COMMAND, for those who write and translate the game's texts
  write            content/texts becomes the database that the game reads
  find             the texts of all screens, and which languages lack them
  export           all texts for the translators: LocalizationOutput/Localization_Strings.json
  add FILE         texts for the translators: one a line or, with lines of [STOP] between them, longer ones
  add TEXT,TEXT    the same, here and now
)";

// Runs such a command in the project's folder. What the program returns.
int RunTexts(std::span<const std::string> arguments);
