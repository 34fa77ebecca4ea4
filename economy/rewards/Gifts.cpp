/*
 * Turns loot packages and quest rewards into a flat list of icons with texts, and shows that list
 * as chips. All amounts pass through AddGift, which drops zero and less; known cards are added
 * directly by AddCards. Gifts are appended and never merged, so the order of the calls is the
 * order of the chips.
 */
#include "economy/rewards/Gifts.h"

#include "economy/Goods.h"
#include "economy/cards/CardView.h"
#include "engine/ui/Widgets.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/text/IconText.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/Currency.h"
#include "services/inventory/LootPackage.h"

namespace Orvex {

void AddGift(std::vector<Gift>& gifts, std::string icon, int amount, Resource::ResourceType type) {
    if (amount > 0) gifts.push_back({std::move(icon), AmountText(type, amount)});
}
void AddGifts(std::vector<Gift>& gifts, const Resource::CurrencyProto& amounts) {
    for (const Good& good : AllGoods()) AddGift(gifts, good.icon, Amount(amounts, good.type), good.type);
}

static void AddCards(Container& scope, const Loot::LootPackageProto& loot, std::vector<Gift>& gifts) {
    int surprises = Loot::NumRandomCards(loot);
    const auto& ids = loot.card_id();
    for (auto id = ids.begin(); id != ids.end(); ++id) {
        // Each id is handled at its first place only, and the count runs from there to the end: A,
        // B, A gives A twice and B once, and the last A is skipped.
        if (std::find(ids.begin(), id, *id) != id) continue;
        const int count = int(std::count(id, ids.end(), *id));
        const auto* card = scope.Get<CardApi>().GetCardProtoById(*id);
        if (!card) {
            // Unknown cards join the random ones: 2 random cards and an unknown id that occurs
            // twice make one gift of 4.
            surprises += count;
            continue;
        }
        const CardLook look = LookOf(*card, scope.Get<BuildingMappings>());
        gifts.push_back(
            {look.picture, (look.mark.empty() ? "" : IconText(look.mark) + " ") + NumberText(count)});
    }
    AddGift(gifts, "card", surprises);
}

std::vector<Gift> GiftsOf(Container& scope, const Loot::LootPackageProto& loot) {
    std::vector<Gift> gifts;
    const bool hasTickets =
        scope.Get<GameMasterTemplateUpdate>().IsFeatureEnabled(FeatureFlags::FABLED_TICKETING);
    for (const Good& good : AllGoods()) {
        const bool isTicket = good.type == Resource::FABLED || good.type == Resource::FABLED_TIMED;
        if (isTicket && !hasTickets) continue;
        // The most that can be drawn takes the place of the fixed amount and isn't added to it: 5
        // by lot and 3 fixed show as 5. The fixed amount is used only if nothing can be drawn.
        const int drawn = Loot::MaxRandomAmount(loot, good.type);
        AddGift(gifts, good.icon, drawn > 0 ? drawn : Amount(loot.currencies(), good.type), good.type);
    }
    AddGift(gifts, "vp", loot.vp());
    AddGift(gifts, "xp", loot.xp());
    AddCards(scope, loot, gifts);
    return gifts;
}

std::vector<Gift> GiftsOf(Container& scope, const Loot::LootPackageProto* loot,
                          const Quest::QuestRewardsProto& rewards) {
    // The package comes first and the quest's own rewards follow, so experience in both makes two
    // chips.
    std::vector<Gift> gifts = loot ? GiftsOf(scope, *loot) : std::vector<Gift>();
    AddGifts(gifts, rewards.currencies());
    AddGift(gifts, "xp", rewards.xp());
    AddGift(gifts, "heart", int(rewards.friendship_xp()));
    return gifts;
}

void ShowGifts(Stack& row, const std::vector<Gift>& gifts) {
    row.Show<Label>(gifts.size(), [&](Label& label, size_t i) {
        label.SetStyle("chip");
        label.SetIcon(gifts[i].icon);
        label.SetText(gifts[i].text);
    });
}

}  // namespace Orvex
