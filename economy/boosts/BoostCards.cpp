/*
 * Fills the showcase for kBoosts with the boost cards that fit the player or a place, and starts
 * or sells the one chosen. Prepare has to run first, since it stores the place by which Gather
 * picks the cards and Tell and Act work. Whether a copy is held then decides the rest: Tell names
 * the action after it, and Act either spends a copy or leads to the shop.
 */
#include "economy/boosts/RunningBoosts.h"
#include "economy/cards/CardExhibition.h"
#include "economy/shop/StoreOffers.h"
#include "protocol/player/Card.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/PurchaseApi.h"

namespace Orvex {

using Card::CardProto;

// Boosts for the player or, with a place, for that: held ones to be started, others to be bought.
class BoostCards : public CardExhibition {
    std::string Title() const override { return "Boosts"; }

    Task<bool> Prepare(const Showing& at) override {
        _place = at.place;
        _button = at.from;
        // A shop that can't be loaded doesn't keep the screen from opening. The result is only
        // remembered, and IsSold then counts every card as sold.
        _hasStore = co_await _offers->Load();
        co_return true;
    }

    bool IsSold(const CardProto& card) const {
        // _hasStore is tested first, so the store's items are read only when loading them has
        // worked.
        return !_hasStore || std::ranges::any_of(_store->StoreItems->items(), [&](const auto& item) {
            return std::ranges::count(item.items().dev_cards(), card.id()) > 0;
        });
    }
    // Running ones last; those first of which the player has the most.
    std::vector<std::string> Gather(const std::string&) override {
        // The key is (running, -held), and false sorts before true. A card held three times, one
        // held once and a running one held five times get (false, -3), (false, -1) and (true, -5),
        // and appear in that order. The sort is stable, so equal keys keep the order of CardList.
        std::vector<std::pair<std::pair<bool, int>, std::string>> cards;
        for (const CardProto& card : _cards->CardList()) {
            const BoostType where = BoostKindOf(card.modifier_type()).where;
            if (card.type() != Card::MODIFIER_CARD || card.inactive() || where != _boosts->TypeFor(_place) ||
                card.modifier_type() == Modifier::CHIT_WILDCARD)
                continue;
            const int held = _collection->CountHeld(card.id());
            if (!held && !IsSold(card)) continue;
            cards.push_back({{_boosts->SecondsLeft(card.modifier_type(), _place) > 0, -held}, card.id()});
        }
        std::ranges::stable_sort(cards, {}, [](const auto& card) { return card.first; });
        std::vector<std::string> ids;
        for (auto& [order, id] : cards) ids.push_back(std::move(id));
        return ids;
    }

    Exhibit Tell(const std::string& id) override {
        static constexpr const char* kContexts[] = {
            "", "This boost is yours wherever you go.", "This boost works for the whole settlement.",
            "This boost works for everybody at this resource center."};
        const CardProto& card = Find(id);
        Exhibit exhibit = CardExhibition::Tell(id);
        exhibit.contents = {{"boost", Text(kContexts[int(_boosts->TypeFor(_place))])}};
        exhibit.action = _collection->CountHeld(id) ? "Start boost" : "Buy";
        const int left = _boosts->SecondsLeft(card.modifier_type(), _place);
        // Without time left the exhibit is finished. Otherwise the action is emptied below,
        // because an exhibit without one offers nothing to do, and the notice says why.
        if (!left) return exhibit;
        exhibit.facts.push_back({"clock", _texts->FormatTime(left)});
        exhibit.action.clear();
        exhibit.notice = Text("This boost is already running.");
        exhibit.isTimed = true;
        return exhibit;
    }

    // Spends one copy at most, whatever amount is passed. The flight is handed to the deal as a
    // callback and not started here.
    Task<BasePlatformApiResponse> Act(const std::string& id, int) override {
        const auto uids = _collection->UidsOf(id, 1);
        return uids.empty() ? Buy(Find(id))
                            : _cardDeals->Boost(uids[0], _place,
                                                OnMiddle([this](CardView& view) { return FlyIn(view); }));
    }
    // A copy of the card joins the boosts that run.
    Task<> FlyIn(const CardView& view) {
        constexpr float kSeconds = 0.5f;
        auto& copy = Host().Create<CardView>();
        copy.SetLarge();
        copy.Show(Find(view.CardId()));
        Node& node = copy.Host();
        // Taken out of the layout, so that the host's arrangement of its children doesn't work
        // against the movement.
        node.AsRect()->SetIgnoresLayout(true);
        node.SetPosition(view.Host().Position());
        const glm::vec2 target = _button ? _button->AsRect()->WorldArea().Center() : glm::vec2();
        // Not awaited: the shrinking runs beside the move and takes the same half second. Only the
        // move is waited for, and the copy is hidden when it ends.
        Scale(node, glm::vec3(0.3f), kSeconds);
        co_await Move(node, {target, 0}, kSeconds).OnComplete([&node] { node.SetActive(false); });
    }
    // Buys nothing itself: it opens the page of the kind's own item or, if it has none, the shop
    // as a whole, and answers at once with a default response.
    Task<BasePlatformApiResponse> Buy(const CardProto& card) {
        const std::string item = BoostKindOf(card.modifier_type()).storeItemId;
        Fire(item.empty() ? OpenScreenSignal{kIapShop} : kIapShopDetail.With({item}));
        co_return BasePlatformApiResponse();
    }
    std::string Farewell() const override { return Text("The boost is running."); }

    Inject<PurchaseApi> _store;
    Inject<RunningBoosts> _boosts;
    Inject<StoreOffers> _offers;
    PlaceEntity _place;
    Ref<Node> _button;
    bool _hasStore = false;
};
// Constructing this row enters a maker under kBoosts in Showcase::Exhibitions; called with a node,
// it adds a BoostCards to it.
static const ExhibitedIn<BoostCards> kRow{kBoosts, {.behind = Behind::World}};

}  // namespace Orvex
