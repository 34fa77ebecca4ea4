/*
 * Turns card ids into what a showcase displays: a filled card view, and an Exhibit with title,
 * text and facts. The base class tells the common part; the one for buildings calls it first, then
 * replaces one fact and adds effects, highest level and price. For buildings, Prepare has to run
 * before Gather, because it stores the ids that narrow the list.
 */
#include "economy/cards/CardExhibition.h"

#include "economy/Goods.h"
#include "economy/cards/CardText.h"
#include "protocol/gamemaster/HexBuildingRpc.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/BuildingEffects.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/text/IconText.h"
#include "services/inventory/CardApi.h"
#include "services/settlements/BuildingApi.h"

namespace Orvex {

using Card::CardProto;

std::vector<Exhibit::Fact> EffectsOf(const Building::BuildingProto& building, const IEffectTexts& texts) {
    std::vector<Exhibit::Fact> lines;
    // The icon tells the occasion, and the lines keep this order: built, rolled, tapped. The pairs
    // hold pointers into the building, so the effects aren't copied.
    for (const auto& [effects, icon] :
         {std::pair(&building.on_build(), "hammer"), std::pair(&building.on_roll(), "dice5"),
          std::pair(&building.on_tap(), "harvest")})
        for (const auto& effect : *effects)
            lines.push_back({icon, ConvertBuildingEffectText(effect.description(), effect, 1, texts)});
    return lines;
}

const CardProto& CardExhibition::Find(const std::string& id) const {
    const CardProto* card = _cards->GetCardProtoById(id);
    // The default instance lives as long as the program, so the reference stays valid for unknown
    // ids too. Callers needn't check for null; they read empty texts and zeros.
    return card ? *card : CardProto::default_instance();
}

// Asks Find instead of returning the id it was given, so an unknown card gives an empty string,
// and a class that overrides Find can answer with another card.
std::string CardExhibition::CardOf(const std::string& id) const { return Find(id).id(); }

void CardExhibition::Fill(CardView& view, const std::string& id) {
    view.Show(Find(id));
    view.SetCount(_collection->CountHeld(id));
}

Exhibit CardExhibition::Tell(const std::string& id) {
    const CardProto& card = Find(id);
    Exhibit exhibit{.title = Text(TitleOf(card)), .text = DescriptionOf(card, *_texts, *_gameMaster)};
    // The order matters: BuildingExhibition::Tell overwrites the second fact, the kind, with the
    // type of the building.
    exhibit.facts = {{RankOf(card), Text(RarityKey(card.rarity()))}, {"card", Text(KindOf(card).says)}};
    if (const int held = _collection->CountHeld(id)) exhibit.facts.push_back({"backpack", NumberText(held)});
    return exhibit;
}

void CardExhibition::OfferSalvage(Exhibit& exhibit, const CardProto& card) const {
    // Leaves the exhibit without a side offer if the card can't be salvaged.
    if (!_collection->IsSalvageable(card)) return;
    const int points = _gameMaster->GetSalvagedCardRp(card.rarity());
    exhibit.side = _texts->Format("Salvage +{0}", points);
    exhibit.sideWarning = _texts->Format("One card becomes {0} research points.", points);
}

Task<> CardExhibition::Nod(CardView& view) { co_await PunchScale(view.frame->Host(), glm::vec3(0.1f), 0.4f); }
CardDeals::Celebrate CardExhibition::OnMiddle(std::function<Task<>(CardView& view)> play) const {
    // The celebration runs only after the server's answer, when the showcase may be gone. Hence
    // the Ref and the second look at the middle: if either is missing, an empty task is returned
    // and the deal goes on without the animation.
    return [showcase = Ref<Showcase>(Host().Get<Showcase>()), play = std::move(play)]() -> Task<> {
        return showcase && showcase->Middle() ? play(*showcase->Middle()) : Task<>();
    };
}

Task<bool> BuildingExhibition::Prepare(const Showing& at) {
    _only = at.only;
    co_return true;
}

std::vector<std::string> BuildingExhibition::Gather(const std::string&) {
    std::vector<std::string> ids;
    for (const CardProto* card : List()) ids.push_back(card->id());
    if (_only.empty()) return ids;
    // The order is that of _only, not of the list: with cards a, b, c and _only c, x, a the result
    // is c, a. An empty _only sets no limit.
    std::vector<std::string> chosen;
    for (const std::string& id : _only)
        if (std::ranges::count(ids, id)) chosen.push_back(id);
    return chosen;
}

// What each contribution takes, in cards.
static std::string UpgradePrice(const Building::BuildingProto& building) {
    std::string text;
    // Goods that aren't counted in pieces yield 0 and are skipped, like those the upgrade doesn't
    // need. Each entry begins with a space, so the result can directly follow a label, and an
    // empty text means there is no price to show.
    for (const Good& good : AllGoods())
        if (const int cards =
                IsInPieces(good.type) ? Shown(good, building.upgrade_cost().resource_bundle()) : 0)
            text += " " + IconText(good.icon) + " " + std::to_string(cards);
    return text;
}

Exhibit BuildingExhibition::Tell(const std::string& id) {
    const CardProto& card = Find(id);
    Exhibit exhibit = CardExhibition::Tell(id);
    const Building::BuildingProto* building = _buildings->GetBuildingProto(card.building_id());
    // Without a building the common part has to do.
    if (!building) return exhibit;
    if (_gameMaster->IsFeatureEnabled(FeatureFlags::BUILD_CONTRIBUTION_VP))
        exhibit.facts.push_back(
            {"vp", "+" + std::to_string(_gameMaster->GetContributionRarityVp(card.rarity(), &card))});
    if (const std::string type = _texts->GetBuildingTypeName(*building); !type.empty())
        exhibit.facts[1] = {"hammer", type};
    exhibit.contents = EffectsOf(*building, *_texts);
    exhibit.contents.push_back(
        {"upgrade", Text("Highest level") + ": " + std::to_string(building->max_level())});
    if (const std::string price = UpgradePrice(*building); !price.empty())
        exhibit.contents.push_back({"craft", Text("For each contribution") + price});
    return exhibit;
}

}  // namespace Orvex
