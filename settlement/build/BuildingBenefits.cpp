#include "settlement/build/BuildingBenefits.h"

#include <google/protobuf/util/message_differencer.h>

#include "app/localization/LocalizationManager.h"
#include "economy/Goods.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/Currency.h"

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
    if (const Good* good = GoodFrom(effect)) return good->icon;
    const auto kind = _mappings->find(effect.effect_case());
    return kind == _mappings->end() ? "spark" : kind->second.EffectIcon;
}

std::vector<Benefit> BuildingBenefits::Lines(const Building::BuildingProto& building, int level) const {
    std::vector<Benefit> lines;
    for (const BuildingEffect* effect : EffectsOf(building)) {
        if (effect->has_grant_vp_effect()) continue;
        const std::string& key = effect->short_description_loc_key();
        lines.push_back(
            {IconOf(*effect), ConvertBuildingEffectText(key.empty() ? effect->short_description() : key,
                                                        *effect, level, *_texts)});
    }
    return lines;
}

std::vector<Benefit> BuildingBenefits::Amounts(const Building::BuildingProto& building, int level) const {
    const bool isBuilt = level > 0, canRise = isBuilt && level < building.max_level();
    std::vector<Benefit> benefits;
    for (const BuildingEffect* effect : EffectsOf(building)) {
        const Good* good = GoodFrom(*effect);
        const int pieces = good && good->inPieces ? kPiecesPerCard : 1;
        const bool isVp = effect->has_grant_vp_effect();
        const auto amount = [&](int at) {
            return std::to_string(_gameMaster->GetAmountAtLevel(*effect, at, isVp, -1, 1) / pieces);
        };
        std::string text = "+" + amount(std::max(level, 1));
        if (canRise) text += " (" + amount(level + 1) + ")";
        benefits.insert(isVp ? benefits.begin() : benefits.end(), {IconOf(*effect), text});
    }
    return benefits;
}

std::vector<Benefit> BuildingBenefits::OfTownHall(int level) const {
    const int plots = level < 1 ? 0 : level * level + 3 * level - 1;
    return {{"tile", "+" + std::to_string(plots)},
            {"upgrade", _texts->Text("9483F17A69BD0B52DBC44F9106718634") + " " + std::to_string(level)}};
}

const char* BuildingBenefits::TownName(int level) {
    static constexpr const char* kNames[] = {
        "ABC63490C815AF81276F930216C8D92B", "C16DAC173AA8377A1C07AED8E0472F7C",
        "57D056ED0984166336B7879C2AF3657F", "45B7D6BD6A51C5F44167F682A0DE2F09"};
    return level >= 2 && level <= 5 ? kNames[level - 2] : "1610F44571FEBA48AA8A30A8112A06FE";
}

}  // namespace Orvex
