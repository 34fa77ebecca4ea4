#pragma once

#include <string>

#include "protocol/Forward.h"

namespace Orvex {

// A post whose text is marked up: <size name="header">Hello</size> and so on. What it lacks is empty.
struct RichPost {
    // Plain posts are not rich, and nothing of them is read.
    static RichPost Read(std::string contents, const std::string& nickname, Faction::FactionColor faction);

    bool isRich = false, isSeasonReward = false;
    std::string tutorialKey;  // the step that tells whether a season's reward was taken
    std::string sprite, heroUrl;
    std::string preHeader, header, content;
    std::string ctaUrl;        // where the reader can go
    std::string teamLootPack;  // what the player's faction gets, in a season's reward
};
// A name among markup, shown as it stands.
std::string Literally(std::string name);
// {{Player.Nickname}}, in any spelling.
std::string WithNickname(std::string text, const std::string& nickname);

}  // namespace Orvex
