/*
 * Turns the effects of a building into icons and texts for display. Effects, Groups and Amounts
 * walk the lists for building, rolling and tapping; Describe, BonusOf and IconOf make the single
 * entries. Groups keeps the lists apart under titles, while the other two go through EffectsOf,
 * which merges them and drops repeats. The town hall is worked out from its level alone.
 */
#include "economy/cards/BuildingBenefits.h"

#include <google/protobuf/util/message_differencer.h>

#include "app/localization/LocalizationManager.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/text/ReplaceText.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/CardRules.h"
#include "services/inventory/HarvestApi.h"

namespace Orvex {

using Building::BuildingEffect;

namespace {

// Each once, in the order in which they act.
std::vector<const BuildingEffect*> EffectsOf(const Building::BuildingProto& building) {
    std::vector<const BuildingEffect*> effects;
    for (const auto* list : {&building.on_build(), &building.on_roll(), &building.on_tap()})
        for (const BuildingEffect& effect : *list) {
            const auto isSame = [&](const BuildingEffect* other) {
                return google::protobuf::util::MessageDifferencer::Equals(*other, effect);
            };
            // An effect in both on_build and on_tap is kept once, at its place in on_build. The
            // comparison covers the whole message, so another amount makes another effect. Effects
            // with no kind set are dropped. The pointers lead into the building, which must
            // outlive the list.
            if (effect.effect_case() && std::ranges::none_of(effects, isSame)) effects.push_back(&effect);
        }
    return effects;
}

// The resource that an effect names, if it names one.
Resource::ResourceType ResourceOf(const BuildingEffect& effect) {
    switch (effect.effect_case()) {
        case BuildingEffect::kGrantResourceEffect:
            return effect.grant_resource_effect().resource_type();
        case BuildingEffect::kLowerExchangeRateEffect:
            return effect.lower_exchange_rate_effect().resource_type();
        case BuildingEffect::kChargedGrantResourceEffect:
            return effect.charged_grant_resource_effect().resource_type();
        case BuildingEffect::kTimedGrantResourceEffect:
            return effect.timed_grant_resource_effect().resource_type();
        default:
            // IconOf takes this as a sign to skip the icons that are named after a resource.
            return Resource::UNSET_RESOURCE;
    }
}

std::string OnOneLine(std::string text) {
    // Line breaks go first, because one next to a space leaves two spaces, which the next step
    // closes: "a \nb" becomes "a  b" and then "a b".
    std::ranges::replace(text, '\n', ' ');
    Utils::ReplaceAll(text, "  ", " ");
    return text;
}

}  // namespace

// The dice game that it gives, if its gift begins with one.
const Card::CardProto* BuildingBenefits::GameFrom(const BuildingEffect& effect, int gift) const {
    // For other kinds of effect protobuf hands out an empty default here, so the list has no
    // entries and the answer is null. The same holds for a gift past the end of the list.
    const auto& gifts = effect.timed_loot_package_effect().loot_at_level();
    const auto* package = gift < gifts.size() ? _harvests->FindLootPackage(gifts[gift]) : nullptr;
    return package && package->card_id_size() ? _cards->GetCardProtoById(package->card_id(0)) : nullptr;
}

std::string BuildingBenefits::IconOf(const BuildingEffect& effect, int gift) const {
    const Card::CardProto* game = GameFrom(effect, gift);
    const auto resource = game ? Card::MinigameResource(game->minigame_type()) : ResourceOf(effect);
    // Just id is a reference here; name is a string of its own.
    const std::string &id = effect.effect_loc_id(), name = EnumText(resource);
    const std::string rarity = EnumText(game ? game->rarity() : Rarity::COMMON);
    // From the most exact to the most general: id, rarity and resource joined by underscores, then
    // the id with the resource directly behind it, then the id alone, then the icon for the kind
    // of effect. "default" must be in the table, as nothing comes after it.
    if (resource != Resource::UNSET_RESOURCE)
        for (const std::string& key : {id + "_" + rarity + "_" + name, id + name})
            if (const auto icon = _icons->find(key); icon != _icons->end()) return icon->second;
    if (const auto icon = _icons->find(id); icon != _icons->end()) return icon->second;
    const auto kind = _mappings->find(effect.effect_case());
    return kind == _mappings->end() ? _icons->at("default") : kind->second.EffectIcon;
}

std::vector<Benefit> BuildingBenefits::Effects(const Building::BuildingProto& building, int level) const {
    std::vector<Benefit> effects;
    for (const BuildingEffect* effect : EffectsOf(building))
        if (!effect->has_grant_vp_effect()) effects.push_back(Describe(*effect, level));
    return effects;
}

// Victory points that come with later levels only are told as a bonus.
bool BuildingBenefits::IsListed(const BuildingEffect& effect, const EffectListing& listing) const {
    // Any other effect is listed if its kind is set and the listing doesn't exclude it.
    if (!effect.has_grant_vp_effect())
        return effect.effect_case() && !std::ranges::count(listing.excluded, int(effect.effect_case()));
    if (!_gameMaster->IsFeatureEnabled(FeatureFlags::BUILD_CONTRIBUTION_VP)) return false;
    const bool saysMore = !effect.title_loc_key().empty() || !effect.short_description_loc_key().empty();
    // Listed when it gives points at level 1. One that gives none there still counts if it has
    // words of its own and no bonuses by level, which BonusOf would tell.
    return EffectAmount(effect, 1) > 0 || (effect.grant_vp_effect().bonus_at_levels().empty() && saysMore);
}

// In its own words, or in those for all of its kind.
Benefit BuildingBenefits::Describe(const BuildingEffect& effect, int level) const {
    const auto text = [&](const std::string& key, const std::string& plain) {
        return ConvertBuildingEffectText(key.empty() ? plain : key, effect, level, *_texts);
    };
    Benefit benefit{IconOf(effect), text(effect.combined_title_loc_key(), effect.combined_title()),
                    text(effect.description_loc_key(), effect.description())};
    const auto kind = _mappings->find(effect.effect_case());
    // The words for the kind step in only when title and description are both empty, so an effect
    // with just one of them keeps it.
    if (benefit.text.empty() && benefit.description.empty() && kind != _mappings->end()) {
        benefit.text = text("", kind->second.Title);
        benefit.description = text("", kind->second.Description);
    }
    return benefit;
}

Benefit BuildingBenefits::BonusOf(const BuildingEffect& effect) const {
    Benefit bonus{.icon = IconOf(effect)};
    const auto& bonuses = effect.grant_vp_effect().bonus_at_levels();
    // Copied into a sorted map because a protobuf map has no fixed order. Bonuses of 2 at level 5
    // and 1 at level 3 give "+1 VP at level 3" and, on the next line, "+2 VP at level 5".
    for (const auto& [level, points] : std::map<uint32_t, uint32_t>(bonuses.begin(), bonuses.end())) {
        std::string line = _texts->GetTextByKey("+[VALUE] VP at level [LEVEL]");
        Utils::ReplaceAll(line, "[VALUE]", std::to_string(points));
        Utils::ReplaceAll(line, "[LEVEL]", std::to_string(level));
        bonus.text += (bonus.text.empty() ? "" : "\n") + line;
    }
    return bonus;
}

std::vector<BenefitGroup> BuildingBenefits::Groups(const Building::BuildingProto& building,
                                                   const EffectListing& listing) const {
    std::vector<BenefitGroup> groups;
    const auto add = [&](const char* title, std::vector<Benefit> benefits) {
        // A title without benefits is left out.
        if (!benefits.empty()) groups.push_back({_texts->Text(title), std::move(benefits)});
    };
    std::vector<Benefit> bonuses;
    for (const auto& [title, effects] : {std::pair("When built", &building.on_build()),
                                         std::pair("When the dice match", &building.on_roll()),
                                         std::pair("When you tap it", &building.on_tap())}) {
        std::vector<Benefit> benefits;
        for (const BuildingEffect& effect : *effects) {
            if (IsListed(effect, listing)) {
                benefits.push_back(Describe(effect, listing.level));
                if (listing.hasShortTitles) benefits.back().text = OnOneLine(benefits.back().text);
            }
            // Stands outside the check above: an effect that isn't listed can still bring a bonus.
            // Other kinds of effect have an empty list here.
            if (!effect.grant_vp_effect().bonus_at_levels().empty()) bonuses.push_back(BonusOf(effect));
        }
        add(title, std::move(benefits));
    }
    if (listing.hasBonuses) add("Victory point bonus", std::move(bonuses));
    return groups;
}

// Victory points stand first, and what acts latest beside them.
std::vector<Benefit> BuildingBenefits::Amounts(const Building::BuildingProto& building, int level,
                                               int pointsForCard) const {
    const bool isBuilt = level > 0;
    // A building not yet built, at level 0, shows what level 1 gives. At level 2 of 5, now is 2
    // and next 3; at the highest level both are the same.
    const int now = std::max(level, 1), next = isBuilt && level < building.max_level() ? level + 1 : now;
    std::vector<Benefit> benefits;
    for (const BuildingEffect* effect : EffectsOf(building)) {
        const bool isVp = effect->has_grant_vp_effect();
        std::string text = "+";
        if (isVp) {  // with those that its cards have brought
            text += std::to_string(pointsForCard +
                                   _gameMaster->GetAmountAtLevel(
                                       *effect, now, _cards->GetCardProtoById(building.card_id()), true));
        } else {
            const std::string amount = EffectAmountText(*effect, now, true);
            const std::string then = EffectAmountText(*effect, next);
            text += amount;
            // Amounts of "4" now and "6" next read "+4 (6)"; the brackets are left out when the
            // two texts agree.
            if (then != amount) text += " (" + then + ")";
        }
        // Points go to the front, the rest to the second place or, in an empty list, the first.
        // Points, A and B in that order give points, B, A.
        const size_t place = isVp ? 0 : std::min<size_t>(benefits.size(), 1);
        benefits.insert(benefits.begin() + ptrdiff_t(place), {IconOf(*effect, now), text});
    }
    return benefits;
}

std::vector<Benefit> BuildingBenefits::OfTownHall(int level) const {
    // Level 1 gives 1 + 3 - 1 = 3 plots, level 2 gives 9 and level 3 gives 17. The clamp is for
    // the icon alone: level 6 shows "rank5" beside a text with the real 6.
    const int tier = std::clamp(level, 1, 5), plots = level * level + 3 * level - 1;
    return {{"tile", "+ " + std::to_string(plots)},
            {"rank" + std::to_string(tier), _texts->Text("Tier") + " " + std::to_string(level)}};
}

const char* BuildingBenefits::TownName(int level) {
    static constexpr const char* kNames[] = {"Village", "Town", "City", "Metropolis"};
    // Names start at level 2, hence the shift: 2 is "Village" and 5 "Metropolis". Levels outside
    // that range are a "Settlement".
    return level >= 2 && level <= 5 ? kNames[level - 2] : "Settlement";
}

}  // namespace Orvex
