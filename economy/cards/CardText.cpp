/*
 * Turns card data into text for the player. DescriptionOf fetches the text of a card, puts the
 * game master's percentage into it where needed and hands it to WithBullets, so the dots are set
 * on the text as the player reads it. RarityKey only picks a key, which the caller still has to
 * look up. Nothing is kept between calls.
 */
#include "economy/cards/CardText.h"

#include <sstream>

#include "app/localization/LocalizationManager.h"
#include "economy/cards/CardKinds.h"
#include "engine/text/Culture.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/text/ReplaceText.h"

namespace Orvex {

std::string WithBullets(const std::string& text) {
    static constexpr const char *kBullet = "•", *kLarge = "<size=50>•</size>";
    std::vector<std::string> lines;
    std::istringstream stream(text);
    size_t pieces = 0;
    for (std::string line; std::getline(stream, line);) {
        pieces += !line.empty();
        if (const auto trimmed = Trimmed(line); !trimmed.empty()) lines.emplace_back(trimmed);
    }
    std::string result;
    for (std::string& line : lines) {
        Utils::ReplaceAll(line, "<sprite=39>", kBullet);
        Utils::ReplaceAll(line, "<sprite index=39>", kBullet);
        // kLarge contains kBullet, so a line that already has the large dot must not reach the
        // replacement below, or one size tag would end up inside another.
        const bool isLarge = line.find(kLarge) != line.npos;
        if (pieces > 1 && (isLarge || line.find(kBullet) == line.npos))
            line = std::string(kLarge) + " " + line;
        else if (!isLarge)
            Utils::ReplaceAll(line, kBullet, kLarge);
        result += line;
        // Of several lines each ends in a line break, the last one too; a single "a" comes back as
        // "a", without dot or break.
        if (pieces > 1) result += "\n";
    }
    return result;
}

std::string DescriptionOf(const Card::CardProto& card, const PlatformAPI::LocalizationManager& texts,
                          const GameMasterTemplateUpdate& gameMaster) {
    std::string text =
        texts.Text(card.description_loc_key().empty() ? card.description() : card.description_loc_key());
    // The text may hold the number itself or a placeholder; both give way to the current value.
    if (card.id() == Known::Cards.GreaterRange)
        for (const char* value : {"20%", "{value}"})
            Utils::ReplaceAll(text, value, gameMaster.GetGreaterRangeBoostPercentString());
    return WithBullets(text);
}

const char* RarityKey(int rarity) {
    // "Common" to "Legendary", as a card says it.
    static constexpr const char* kKeys[] = {
        "1244125AD2CB541292AF42847295977C", "837437DDB59C3BDEBDFD563E544EA913",
        "81A569DA333E25C1206830526BF94894", "0BF5B88929062AAE9532ED1C893A1252",
        "BA146F6058F1FCFBFA3D752BF8D675F0"};
    // Numbers beyond the table take its nearest end: 7 gives the last key, -1 the first.
    return kKeys[std::clamp(rarity, 0, 4)];
}

}  // namespace Orvex
