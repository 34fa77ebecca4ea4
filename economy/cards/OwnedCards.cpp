/*
 * Fills an exhibition with the held cards of one family and carries out what the player does with
 * them. An id here is either the uid of one copy or the id of a kind, and ItemOf() tells which: it
 * finds an item for uids alone. Gather() decides which of the two a card gets, and the other
 * methods branch on it. Uids lead to revealing or to treasure maps, kinds to boosts and card
 * takers.
 */
#include "economy/boosts/RunningBoosts.h"
#include "economy/cards/CardExhibition.h"
#include "economy/cards/CardTakers.h"
#include "economy/cards/TreasureMaps.h"
#include "guide/ModuleSpawner.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/Feature.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerProfileManager.h"

namespace Orvex {

using Card::CardProto;
using Inventory::CardItemProto;

// Cards that are shown beside each other: those for the map stand with the boosts.
static Card::CardType FamilyOf(const CardProto& card) {
    // These two count as modifier cards whatever their own type is, which puts them in one list
    // with the boosts.
    return card.id() == Known::Cards.SoloSettlement || card.id() == Known::Cards.Garden ? Card::MODIFIER_CARD
                                                                                        : card.type();
}

// Held cards that are not for building: to be played, placed, started. Copies of one kind are one; treasure
// maps and cards that nobody has looked at yet go by their uids.
class OwnedCards : public CardExhibition {
    std::string Title() const override { return "Your cards"; }

    Task<bool> Prepare(const Showing& at) override {
        _place = at.place;
        co_return true;
    }

    // Null means that the id names a kind, or a copy that is no longer held.
    const CardItemProto* ItemOf(const std::string& id) const {
        return _inventory->Held().Find<CardItemProto>(id);
    }
    // Takes both sorts of id: a uid is first turned into the id of its card.
    const CardProto& Find(const std::string& id) const override {
        const CardItemProto* item = ItemOf(id);
        return CardExhibition::Find(item ? item->id() : id);
    }
    static bool IsAlone(const CardItemProto& item, const CardProto& card) {
        return !item.revealed() || card.type() == Card::TREASURE_MAP;
    }

    // Three copies of one game, one of them not yet revealed, give two entries: the uid of that
    // one and the id of the kind for the others. Two treasure maps give two uids.
    std::vector<std::string> Gather(const std::string& id) override {
        const Card::CardType family = FamilyOf(Find(id));
        std::vector<std::string> ids;
        for (const CardStack& stack : _collection->InOrder(DevCardFilter::All)) {
            // Crafted cards are left out, as are those of a family other than that of the card
            // asked for.
            if (IsCrafted(*stack.card) || FamilyOf(*stack.card) != family) continue;
            for (const std::string& uid : _collection->UidsOf(stack.card->id(), stack.held)) {
                const bool isAlone = IsAlone(*ItemOf(uid), *stack.card);
                if (isAlone || !std::ranges::count(ids, stack.card->id()))
                    ids.push_back(isAlone ? uid : stack.card->id());
            }
        }
        return ids;
    }

    // A card is found by its kind, too, should all its copies go by their uids.
    size_t PlaceOf(const std::vector<std::string>& ids, const std::string& id) const override {
        const size_t place = CardExhibition::PlaceOf(ids, id);
        // A uid that is still held is not replaced by another card of its kind, even if it is not
        // in the list. For other ids the first entry of the same kind counts; without one the
        // result is the size of the list.
        if (place < ids.size() || ItemOf(id)) return place;
        const auto ofKind = std::ranges::find(
            ids, id, [this](const std::string& other) -> const std::string& { return Find(other).id(); });
        return size_t(ofKind - ids.begin());
    }

    void Fill(CardView& view, const std::string& id) override {
        const CardItemProto* item = ItemOf(id);
        if (!item) return CardExhibition::Fill(view, id);
        // Shows a question mark in place of the card, so its kind is not given away before it is
        // revealed.
        if (!item->revealed())
            return view.Show({.id = id, .title = kUnidentified, .picture = "help", .style = "art symbol"});
        _maps->Show(view, *item);
    }

    std::string CardOf(const std::string& id) const override {
        // Empty for a card that is not revealed, for the same reason.
        const CardItemProto* item = ItemOf(id);
        return item && !item->revealed() ? "" : CardExhibition::CardOf(id);
    }

    Exhibit Tell(const std::string& id) override {
        const CardItemProto* item = ItemOf(id);
        // Returns before the card is looked up, so no title, lifetime or salvage of the hidden
        // card can slip into the text.
        if (item && !item->revealed())
            return {.title = Text(kUnidentified),
                    .text = Text("Spend RP to reveal the card."),
                    .action = "Reveal"};
        const CardProto& card = Find(id);
        const CardUse use = KindOf(card).use;
        Exhibit exhibit = CardExhibition::Tell(id);
        OfferSalvage(exhibit, card);
        // A lifetime of zero adds no fact.
        if (const int seconds = _gameMaster->GetBoostLifetime(card.modifier_type()))
            exhibit.facts.push_back({"clock", _texts->FormatTimeShort(seconds)});
        if (item) {
            _maps->Tell(exhibit, *item);
        } else if (use == CardUse::Boost || CardTaker::Of(use).IsThere(*this)) {
            exhibit.action = IsMove(card, *_inventoryManager) ? "Move your settlement" : UseText(use);
            exhibit.notice = WhyNot(card);
        }
        return exhibit;
    }

    // Gives the first reason that applies, or an empty string for none. Modifier cards are judged
    // by the running boosts alone and return at once.
    std::string WhyNot(const CardProto& card) const {
        if (card.type() == Card::MODIFIER_CARD) return Text(_boosts->WhyNot(card.modifier_type(), _place));
        if (card.type() == Card::MINIGAME_CARD && _inventoryManager->ResourceCardsFull())
            return Text("Cannot play while Resource Card storage limit is reached.");
        if (card.id() == Known::Cards.Hometown && !_gates->IsOpen(Gate::Hometown))
            return _texts->Format("Requires level {0}",
                                  _gates->LevelRequiredForFeature(Feature::PERSONAL_SETTLEMENT_FEATURES));
        return "";
    }

    Task<BasePlatformApiResponse> Act(const std::string& id, int) override {
        // A uid is either a revealed map to open or a card to reveal. The callback holds a copy of
        // the card, so it does not depend on a reference from this call.
        if (const CardItemProto* item = ItemOf(id))
            return item->revealed()
                       ? _maps->Open(*item)
                       : _cardDeals->Reveal(
                             id, OnMiddle([card = Find(id)](CardView& view) { return view.Reveal(card); }));
        // For a kind the newest copy is used. At least one must be held, or at() throws.
        const std::string uid = _collection->UidsOf(id, 1).at(0);
        const CardProto& card = Find(id);
        const CardUse use = KindOf(card).use;
        const bool isForPlayer = BoostKindOf(card.modifier_type()).where == BoostType::Player;
        // A boost for the player belongs to no place, so none is passed on.
        if (use == CardUse::Boost)
            return _cardDeals->Boost(uid, isForPlayer ? nullptr : _place, OnMiddle(Nod));
        return HandOver(use, *ItemOf(uid));
    }
    Task<BasePlatformApiResponse> ActAside(const std::string& id) override {
        // A uid salvages exactly that copy; for a kind the base class decides.
        return ItemOf(id) ? _cardDeals->Salvage({id}) : CardExhibition::ActAside(id);
    }
    // Whoever takes it may open a screen of its own; what is placed needs the map.
    Task<BasePlatformApiResponse> HandOver(CardUse use, const CardItemProto& card) {
        Fire(CloseScreenSignal{Host().Name()});
        if (use == CardUse::Place) Fire(CloseScreenSignal{kBackpack});
        // Comes after the closing signals, so the taker starts when this screen has already been
        // told to go.
        CardTaker::Of(use).Take(*this, card);
        co_return BasePlatformApiResponse();
    }

    // For the card to which the main story has led the player.
    Task<> Introduce() override {
        using namespace MainTutorialSteps;
        const CardView* view = Host().Get<Showcase>()->Middle();
        const CardProto& card = Find(view ? view->CardId() : "");
        // These have to be the steps of the lessons in InventoryTutorialController that lead to
        // such cards, or the hand would stop short of the action button.
        const char* step = card.type() == Card::MINIGAME_CARD   ? PLAY_3_DICE_MINIGAMES
                           : card.id() == Known::Cards.Garden   ? PERSONAL_PARK_PLACEMENT
                           : card.id() == Known::Cards.Hometown ? GOLDEN_SETTLEMENT_PLACEMENT
                                                                : "";
        if (_chain->CanTutorialStepStart(step))
            co_await _modules->Click(Host().Get<Showcase>()->ActionButton());
    }

    std::string Refusal(const BasePlatformApiResponse& reply) const override {
        // The label tells which request the reply belongs to. Only a reveal is worded here, where
        // FORBIDDEN stands for too few points and other codes share one text.
        if (reply.Label() != "REVEAL_CARD") return CardExhibition::Refusal(reply);
        return Text(reply.ResultCode() == Iap::RevealCardResponseProto::FORBIDDEN
                        ? "Not enough Research Points!"
                        : "Server error encountered, please try again.");
    }

    static constexpr const char* kUnidentified = "Unidentified";
    Inject<ModuleSpawner> _modules;
    Inject<PlayerProfileManager> _gates;
    Inject<QuestChainController> _chain;
    Inject<RunningBoosts> _boosts;
    Inject<TreasureMaps> _maps;
    // Set by Prepare(), which has to run before WhyNot() and Act() need the place for a boost.
    PlaceEntity _place;
};
// Not used by name: constructing it ties this class to the kHeldCards row.
static const ExhibitedIn<OwnedCards> kRow{kHeldCards};

}  // namespace Orvex
