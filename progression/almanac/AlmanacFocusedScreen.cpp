/*
 * Shows the collected cards one at a time on top of CardExhibition. Gather supplies the ids in
 * order of title, and Tell adds a card's flavour text to what the base class prepares.
 */
#include "economy/cards/CardExhibition.h"
#include "progression/almanac/AlmanacDisplayUi.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

// The cards that the player has collected, one by one, with what is told of them.
class AlmanacFocusedScreen : public CardExhibition {
    std::string Title() const override { return "Almanac"; }

    std::vector<std::string> Gather(const std::string&) override {
        // Pairs of title and id, so that the sort compares titles first and equal titles fall into
        // order by id.
        std::vector<std::pair<std::string, std::string>> cards;
        for (const auto& card : _cards->CardList())
            if (!card.inactive() && _inventory->Held().Find<Inventory::CatalogCardProto>(card.id()))
                cards.emplace_back(Text(TitleOf(card)), card.id());
        std::ranges::stable_sort(cards);
        std::vector<std::string> ids;
        for (auto& [title, id] : cards) ids.push_back(std::move(id));
        return ids;
    }
    Exhibit Tell(const std::string& id) override {
        Exhibit exhibit = CardExhibition::Tell(id);
        const auto& card = Find(id);
        const std::string flavor =
            Text(card.flavor_text_loc_key().empty() ? card.flavor_text() : card.flavor_text_loc_key());
        // Without a flavour text the contents from the base class stay as they are.
        if (!flavor.empty()) exhibit.contents = {{"scroll", flavor}};
        return exhibit;
    }
    // There is nothing to do with a card here, so an action only returns a default response.
    Task<BasePlatformApiResponse> Act(const std::string&, int) override {
        co_return BasePlatformApiResponse();
    }
};
static const ExhibitedIn<AlmanacFocusedScreen> kRow{kAlmanacCard};

}  // namespace Orvex
