/*
 * Cuts a marked up post into its named sections and fills a RichPost from them. Tags are searched
 * in a lower-case copy, while keys and values are taken from the original at the same offsets.
 * Team texts wait until the loop is over, because they count only for a season reward and the
 * sections may come in any order.
 */
#include "world/hud/RichPost.h"

#include <algorithm>

#include "engine/text/Culture.h"
#include "runtime/text/ReplaceText.h"

namespace Orvex {

static std::string Lower(std::string text) {
    // Only ASCII letters change, byte for byte, so that offsets found in the result fit the
    // original text.
    for (char& letter : text)
        if (letter >= 'A' && letter <= 'Z') letter = char(letter + 'a' - 'A');
    return text;
}

// In any spelling; what a replacement brings in is not searched again.
static std::string Replace(const std::string& text, std::string_view what, std::string_view with) {
    // An upper-case letter in what would never match here.
    const std::string lower = Lower(text);
    std::string replaced;
    size_t done = 0;
    for (size_t at = lower.find(what); at != std::string::npos; at = lower.find(what, done)) {
        replaced.append(text, done, at - done).append(with);
        done = at + what.size();
    }
    return replaced.append(text, done);
}

std::string Literally(std::string name) {
    Utils::ReplaceAll(name, "<", "<\u200B");  // no tag begins like that
    return name;
}
std::string WithNickname(std::string text, const std::string& nickname) {
    return Replace(text, "{{player.nickname}}", Literally(nickname));
}

RichPost RichPost::Read(std::string contents, const std::string& nickname, Faction::FactionColor faction) {
    constexpr std::string_view kOpen = "<size", kName = "name=\"", kClose = "</size>";
    RichPost post;
    if (contents.find(kOpen) == std::string::npos) return post;
    // A last section left open then runs to the end of the text.
    if (contents.find(kClose) == std::string::npos) contents += kClose;
    const std::string lower = Lower(contents);
    const char* const kTeams[] = {"", "red", "blue", "yellow"};
    // Team 2 reads the keys blueMessage and blueLootPack.
    const std::string team = int(faction) >= 1 && int(faction) <= 3 ? kTeams[int(faction)] : "nobody";

    std::string teamMessage, teamLoot;
    for (size_t at = lower.find(kOpen); at != std::string::npos; at = lower.find(kOpen, at)) {
        const size_t name = lower.find(kName, at + kOpen.size());
        if (name == std::string::npos) break;
        const size_t keyFrom = name + kName.size(), keyTo = lower.find('"', keyFrom);
        const size_t from = keyTo == std::string::npos ? keyTo : lower.find('>', keyTo + 1);
        const size_t to = from == std::string::npos ? from : lower.find(kClose, from + 1);
        if (to == std::string::npos) break;
        // For a section named header that holds Hello at the start of the text, keyFrom is 12,
        // keyTo 18, from 19 and to 25: the value is the 5 letters at 20.
        const std::string key = contents.substr(keyFrom, keyTo - keyFrom),
                          value = contents.substr(from + 1, to - from - 1);
        at = to + kClose.size();
        post.isRich = true;

        const std::pair<const char*, std::string*> texts[] = {
            {"title", &post.preHeader}, {"preheader", &post.preHeader},
            {"subtitle", &post.header}, {"header", &post.header},
            {"ctaUrl", &post.ctaUrl},   {"heroUrl", &post.heroUrl},
            {"sprite", &post.sprite},   {"messageTutorialKey", &post.tutorialKey}};
        // Keys are compared with their case, unlike the tags, and a later section for the same
        // field replaces the earlier.
        const auto* text = std::ranges::find_if(texts, [&](const auto& row) { return row.first == key; });
        if (text != std::end(texts)) *text->second = value;
        if (key == "isSeasonRewardMessage") {
            const std::string word = Lower(std::string(Trimmed(value)));
            post.isSeasonReward = word == "true";
        }
        if (key == team + "Message") teamMessage = value;
        if (key == team + "LootPack") teamLoot = value;
        // The nickname goes in first with its brackets broken up, so a link tag typed into it is
        // not coloured.
        if (key == "content")
            post.content = Replace(Replace(WithNickname(value, nickname), "<link", "<color=#3C78FF><link"),
                                   "</link>", "</link></color>");
    }
    if (!post.isSeasonReward) return post;
    post.teamLootPack = teamLoot;
    Utils::ReplaceAll(post.content, "{{TeamMessage}}", teamMessage);
    return post;
}

}  // namespace Orvex
