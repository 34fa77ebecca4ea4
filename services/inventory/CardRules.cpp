/*
 * Answers questions about a card from its type alone, by enum arithmetic or by matching the enum's
 * name against configured names.
 */
#include "services/inventory/CardRules.h"

#include "engine/text/EnumNames.h"
#include "protocol/player/Card.pb.h"

namespace Orvex::Card {

Resource::ResourceType MinigameResource(MinigameType type) {
    constexpr Resource::ResourceType kResources[] = {Resource::LUMBER, Resource::GRAIN, Resource::BRICK,
                                                     Resource::WOOL, Resource::ORE};
    // Needs the mini-game types to run in groups of five in the order of kResources: LUMBER_0 + 7
    // leaves 2, which is BRICK.
    return type >= LUMBER_0 && type <= ORE_1 ? kResources[(type - LUMBER_0) % 5] : Resource::UNSET_RESOURCE;
}

bool IsDiceToss(MinigameType type) { return type >= LUMBER_0 && type <= ORE_0; }

bool IsTransferable(CardType type, std::string_view types) {
    const std::string_view name = EnumName(type);
    // A hit inside a longer name is passed over: for CARD in "MINI_CARD,CARD" the hit at 5 follows
    // an underscore, the one at 10 a comma. A type without a name never matches.
    for (size_t at = types.find(name); !name.empty() && at != types.npos; at = types.find(name, at + 1)) {
        const size_t end = at + name.size();
        if ((at == 0 || types[at - 1] == ',') && (end == types.size() || types[end] == ',')) return true;
    }
    return false;
}

bool CountsAgainstLimit(CardType type, std::span<const std::string> nonInventoryCardTypes) {
    return type != MINIGAME_CARD && !std::ranges::count(nonInventoryCardTypes, EnumName(type));
}

}  // namespace Orvex::Card
