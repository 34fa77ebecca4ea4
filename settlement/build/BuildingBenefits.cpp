/*
 * Turns the effects of a building into icons and texts for display. The effects come from three
 * lists: on building, on a roll and on a tap. Lines and Amounts go through them as one list
 * without repeats, while Groups keeps the lists apart under their titles and puts bonuses by level
 * at the end. Texts are looked up by key, with the plain text of the effect where the key is
 * empty. The town hall has no such effects, and its benefits are worked out from its level.
 */
#include "settlement/build/BuildingBenefits.h"

#include <google/protobuf/util/message_differencer.h>

#include "app/localization/LocalizationManager.h"
#include "economy/Goods.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/text/ReplaceText.h"
#include "services/inventory/CardApi.h"

namespace Orvex {

using Building::BuildingEffect;

namespace {

// Each once, in the order in which they act.
std::vector<const BuildingEffect*> EffectsOf(const Building::BuildingProto& building) {
    // These point into the building, which must outlive the result.
    std::vector<const BuildingEffect*> effects;
    for (const auto* list : {&building.on_build(), &building.on_roll(), &building.on_tap()})
        for (const BuildingEffect& effect : *list) {
            const auto isSame = [&](const BuildingEffect* other) {
                // Whole messages are compared, so two effects of one kind with different amounts
                // both stay.
                return google::protobuf::util::MessageDifferencer::Equals(*other, effect);
            };
            // An effect_case of 0 means that no kind is set, so there is nothing to show.
            if (effect.effect_case() && std::ranges::none_of(effects, isSame)) effects.push_back(&effect);
        }
    return effects;
}

// The resource that an effect names, if it names one.
const Good* GoodFrom(const BuildingEffect& effect) {
    switch (effect.effect_case()) {
        case BuildingEffect::kGrantResourceEffect:
            return GoodOf(effect.grant_resource_effect().resource_type());
        case BuildingEffect::kChargedGrantResourceEffect:
            return GoodOf(effect.charged_grant_resource_effect().resource_type());
        case BuildingEffect::kTimedGrantResourceEffect:
            return GoodOf(effect.timed_grant_resource_effect().resource_type());
        default:
            return nullptr;
    }
}

}  // namespace

std::string BuildingBenefits::IconOf(const BuildingEffect& effect) const {
    // A resource shows its own icon; the mapping by kind is for the rest, and "spark" for kinds
    // that it doesn't know.
    if (const Good* good = GoodFrom(effect)) return good->icon;
    const auto kind = _mappings->find(effect.effect_case());
    return kind == _mappings->end() ? "spark" : kind->second.EffectIcon;
}

std::vector<Benefit> BuildingBenefits::Lines(const Building::BuildingProto& building, int level) const {
    std::vector<Benefit> lines;
    for (const BuildingEffect* effect : EffectsOf(building)) {
        // Victory points are left out of the short lines; Groups and Amounts show them.
        if (effect->has_grant_vp_effect()) continue;
        const std::string& key = effect->short_description_loc_key();
        lines.push_back(
            {IconOf(*effect), ConvertBuildingEffectText(key.empty() ? effect->short_description() : key,
                                                        *effect, level, *_texts)});
    }
    return lines;
}

// Victory points that come with later levels only are told as a bonus.
bool BuildingBenefits::IsListed(const BuildingEffect& effect) const {
    if (!effect.has_grant_vp_effect()) return effect.effect_case();
    if (!_gameMaster->IsFeatureEnabled(FeatureFlags::BUILD_CONTRIBUTION_VP)) return false;
    const bool saysMore = !effect.title_loc_key().empty() || !effect.short_description_loc_key().empty();
    // Listed if it gives points at level 1, or if it has no bonuses by level but a text of its
    // own. An effect with nothing at level 1 and a point at level 3 fails both and appears through
    // BonusOf alone.
    return EffectAmount(effect, 1) > 0 || (effect.grant_vp_effect().bonus_at_levels().empty() && saysMore);
}

Benefit BuildingBenefits::Describe(const BuildingEffect& effect, int level) const {
    const auto text = [&](const std::string& key, const std::string& plain) {
        return ConvertBuildingEffectText(key.empty() ? plain : key, effect, level, *_texts);
    };
    return {IconOf(effect), text(effect.combined_title_loc_key(), effect.combined_title()),
            text(effect.description_loc_key(), effect.description())};
}

Benefit BuildingBenefits::BonusOf(const BuildingEffect& effect) const {
    Benefit bonus{.icon = IconOf(effect)};
    const auto& bonuses = effect.grant_vp_effect().bonus_at_levels();
    // A protobuf map has no fixed order, so it is copied into a sorted one. Bonuses of 2 at level
    // 5 and 1 at level 3 then read, with the fallback text, "+1 VP at level 3" and below it "+2 VP
    // at level 5".
    for (const auto& [level, points] : std::map<uint32_t, uint32_t>(bonuses.begin(), bonuses.end())) {
        std::string line =
            _texts->GetTextWithFallback("AE3EA49727AF337BCB52F3210EB2FC8F", "+[VALUE] VP at level [LEVEL]");
        Utils::ReplaceAll(line, "[VALUE]", std::to_string(points));
        Utils::ReplaceAll(line, "[LEVEL]", std::to_string(level));
        bonus.text += (bonus.text.empty() ? "" : "\n") + line;
    }
    return bonus;
}

std::vector<BenefitGroup> BuildingBenefits::Groups(const Building::BuildingProto& building, int level) const {
    std::vector<BenefitGroup> groups;
    const auto add = [&](const char* title, std::vector<Benefit> benefits) {
        // A title without benefits is left out, so a group is never empty.
        if (!benefits.empty()) groups.push_back({_texts->Text(title), std::move(benefits)});
    };
    // Gathered across the three lists and added after them, so bonuses form one last group
    // wherever their effects stand.
    std::vector<Benefit> bonuses;
    for (const auto& [title, effects] : {std::pair("12C9B008D47B766C27AB9FC7799E89DA", &building.on_build()),
                                         std::pair("F63F79F5ED038D37F81DB6761039A2A6", &building.on_roll()),
                                         std::pair("02F36A4A33125946A2C85F01AF4A4C13", &building.on_tap())}) {
        std::vector<Benefit> benefits;
        for (const BuildingEffect& effect : *effects) {
            if (IsListed(effect)) benefits.push_back(Describe(effect, level));
            // For other kinds of effect this reads an empty default message, so it needs no check
            // of the kind. It doesn't depend on IsListed either: an effect can appear in both
            // places or just as a bonus.
            if (!effect.grant_vp_effect().bonus_at_levels().empty()) bonuses.push_back(BonusOf(effect));
        }
        add(title, std::move(benefits));
    }
    add("43FE59B21A08E100118F7F52B67447D8", std::move(bonuses));
    return groups;
}

std::vector<Benefit> BuildingBenefits::Amounts(const Building::BuildingProto& building, int level) const {
    const bool isBuilt = level > 0;
    // Level 0 means not built yet and shows the amounts of level 1 for both. At level 2 of 3 these
    // are 2 and 3; at the highest level next stays at now, so no level beyond the end is asked
    // for.
    const int now = std::max(level, 1), next = isBuilt && level < building.max_level() ? level + 1 : now;
    std::vector<Benefit> benefits;
    for (const BuildingEffect* effect : EffectsOf(building)) {
        const bool isVp = effect->has_grant_vp_effect();
        std::string text = "+";
        // Points of a standing building are a single total. Others show the present amount and the
        // next one in brackets, such as "+100 (200)".
        if (isVp && isBuilt)  // with those that its cards have brought
            text += std::to_string(_gameMaster->GetAmountAtLevel(
                *effect, now, _cards->GetCardProtoById(building.card_id()), true));
        else
            text += std::to_string(EffectAmount(*effect, now, true)) + " (" +
                    std::to_string(EffectAmount(*effect, next)) + ")";
        // Victory points go to the front and the others keep their order behind them.
        benefits.insert(isVp ? benefits.begin() : benefits.end(), {IconOf(*effect), text});
    }
    return benefits;
}

std::vector<Benefit> BuildingBenefits::OfTownHall(int level) const {
    // Level 1 gives 1 + 3 - 1 = 3 plots and level 2 gives 4 + 6 - 1 = 9, the numbers that
    // BuildableVerts finds on an empty board in SettlementModelTest. Below level 1 the formula
    // would give -1, so 0 is set.
    const int plots = level < 1 ? 0 : level * level + 3 * level - 1;
    return {{"tile", "+" + std::to_string(plots)},
            {"upgrade", _texts->Text("9483F17A69BD0B52DBC44F9106718634") + " " + std::to_string(level)}};
}

const char* BuildingBenefits::TownName(int level) {
    static constexpr const char* kNames[] = {
        "ABC63490C815AF81276F930216C8D92B", "C16DAC173AA8377A1C07AED8E0472F7C",
        "57D056ED0984166336B7879C2AF3657F", "45B7D6BD6A51C5F44167F682A0DE2F09"};
    // Levels 2 to 5 map to entries 0 to 3. Level 1 and whatever lies outside share the last text,
    // which keeps the index within the table.
    return level >= 2 && level <= 5 ? kNames[level - 2] : "1610F44571FEBA48AA8A30A8112A06FE";
}

}  // namespace Orvex
