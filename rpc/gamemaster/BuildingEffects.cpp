/*
 * Works out what a building's effect is worth at a level and writes that into the effect's
 * description. EffectAmount yields the bare number, EffectAmountText turns it into what players
 * read, and ConvertBuildingEffectText puts that into a translated text. The kinds of effects are
 * separate messages in one oneof, so most are read by field name through reflection, and a few
 * have cases of their own. Nothing is kept between calls.
 */
#include "rpc/gamemaster/BuildingEffects.h"

#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "rpc/gamemaster/ValueList.h"
#include "runtime/data/Pieces.h"
#include "runtime/text/ReplaceText.h"

namespace Orvex {

using Building::BuildingEffect;
using Utils::ReplaceIgnoringCase;

namespace {

// The kinds of effects name the same things alike.
struct Kind {
    // Needs an effect whose oneof is set, because reflection yields no field otherwise; callers
    // deal with EFFECT_NOT_SET first. The message is a reference into the effect, so a Kind must
    // not outlive it.
    explicit Kind(const BuildingEffect& effect)
        : message(effect.GetReflection()->GetMessage(
              effect, effect.GetReflection()->GetOneofFieldDescriptor(
                          effect, effect.GetDescriptor()->FindOneofByName("effect")))) {}

    // Null if this kind of effect has no such field. AtLevel and ResourceType don't check for
    // that, so a caller has to know that the field exists or ask here first.
    const google::protobuf::FieldDescriptor* Find(const char* name) const {
        return message.GetDescriptor()->FindFieldByName(name);
    }
    int32_t AtLevel(const char* name, int32_t level) const {
        return LevelValue(message.GetReflection()->GetString(message, Find(name)), level);
    }
    Resource::ResourceType ResourceType() const {
        return Resource::ResourceType(message.GetReflection()->GetEnumValue(message, Find("resource_type")));
    }

    const google::protobuf::Message& message;
};

// Contributions count from level 2 on. With an amount of 2 at level 3, contributions of 6 and a
// bonus of 5 listed for level 3, the result is 13.
int32_t VictoryPoints(const Building::GrantVpEffect& effect, int32_t level, int32_t contributionVp) {
    const auto& bonuses = effect.bonus_at_levels();
    const auto bonus = bonuses.find(uint32_t(level));
    return LevelValue(effect.amount_at_level(), level) + (level == 1 ? 0 : contributionVp) +
           (bonus == bonuses.end() ? 0 : int32_t(bonus->second));
}

}  // namespace

int32_t EffectAmount(const BuildingEffect& effect, int32_t buildingLevel, bool recursive,
                     int32_t contributionVp) {
    static constexpr int32_t kMostLevels = 10'000;  // far above any building; a record may hold anything
    // The recursive sum below takes one step for each level, so a huge level in a record would
    // keep it busy for a long time, and at the largest int32_t the counter would overflow.
    buildingLevel = std::min(buildingLevel, kMostLevels);
    switch (effect.effect_case()) {
        case BuildingEffect::EFFECT_NOT_SET:
            return 0;
        case BuildingEffect::kGrantLootPackageEffect:
        case BuildingEffect::kTimedLootPackageEffect:
            return 1;
        case BuildingEffect::kScaledGrantResourcesEffect:
            return buildingLevel * effect.scaled_grant_resources_effect().amount_per_level();
        case BuildingEffect::kGrantVpEffect: {
            int32_t total = 0;
            // Recursive sums start at level 1, others at the building's own level, which makes a
            // single step. The minimum lets level 0 still take one step instead of none.
            for (int32_t level = recursive ? std::min(buildingLevel, 1) : buildingLevel;
                 level <= buildingLevel; ++level)
                total += VictoryPoints(effect.grant_vp_effect(), level, contributionVp);
            return total;
        }
        default:
            const Kind kind(effect);
            // The first name that the kind has decides, even if its value is empty, so the order
            // matters for a kind with several of them.
            for (const char* name :
                 {"amount_at_level", "contribution_at_level", "resource_at_level", "multiplier_at_level"})
                if (kind.Find(name)) return kind.AtLevel(name, buildingLevel);
            return 0;
    }
}

// Contributions aren't passed on, so victory points appear here without them.
std::string EffectAmountText(const BuildingEffect& effect, int32_t buildingLevel, bool recursive) {
    const int32_t amount = EffectAmount(effect, buildingLevel, recursive);
    switch (effect.effect_case()) {
        case BuildingEffect::kTimedResourceCardEffect:
        case BuildingEffect::kScaledGrantResourcesEffect:
        case BuildingEffect::kGrantRandomResourceEffect:
        case BuildingEffect::kGrantAllResourcesEffect:
            return AmountText(Resource::GRAIN, amount);  // which is counted like all of them
        case BuildingEffect::kGrantResourceEffect:
        case BuildingEffect::kChargedGrantResourceEffect:
        case BuildingEffect::kTimedGrantResourceEffect:
            return AmountText(Kind(effect).ResourceType(), amount);
        default:
            return std::to_string(amount);
    }
}

std::string ConvertBuildingEffectText(std::string_view originalText, const BuildingEffect& effect,
                                      int32_t buildingLevel, const IEffectTexts& texts) {
    std::string text = texts.GetTextByKey(originalText);
    // Turns "_ [VALUE] _" into "[VALUE]", so that the replacements below find one form. It comes
    // before the early return because texts without numbers need it too.
    for (const std::string token : {"[VALUE]", "[COOLDOWN]", "[RESOURCE]"})
        text = ReplaceIgnoringCase(std::move(text), "_ " + token + " _", token);

    switch (effect.effect_case()) {
        case BuildingEffect::EFFECT_NOT_SET:
        case BuildingEffect::kGrantCardEffect:
        case BuildingEffect::kChargedGrantResourceEffect:
        case BuildingEffect::kChargedContributeToTownHallEffect:
        case BuildingEffect::kGrantCardByLevelEffect:
        case BuildingEffect::kGrantLootPackageEffect:
        case BuildingEffect::kRandomLootEffect:
        case BuildingEffect::kTimedLootPackageEffect:
            return text;  // their descriptions have no numbers
        default:
            break;
    }
    const std::string amount = "<b>" + EffectAmountText(effect, buildingLevel) + "</b>";
    // A bare "+" has no place for the number, so the number is appended.
    if (effect.has_grant_random_resource_effect() && text == "+") return text + amount;
    text = ReplaceIgnoringCase(std::move(text), "[VALUE]", amount);

    const Kind kind(effect);
    // Asking for the field first avoids reading one that the kind lacks; the placeholder then
    // stays in the text.
    if (kind.Find("resource_type"))
        text = ReplaceIgnoringCase(std::move(text), "[RESOURCE]",
                                   texts.GetResourceTypeString(kind.ResourceType()));
    if (kind.Find("cooldown_at_level"))
        text = ReplaceIgnoringCase(std::move(text), "[COOLDOWN]",
                                   texts.FormatTime(kind.AtLevel("cooldown_at_level", buildingLevel)));
    return text;
}

}  // namespace Orvex
