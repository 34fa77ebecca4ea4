/*
 * Lays out a building's benefits as nested rows: UpdateList fetches the groups for a level, each
 * group row writes its title, and each benefit goes on to an effect row.
 */
#include "settlement/build/BuildingEffectListSpawner.h"

namespace Orvex {

void BuildingEffectUi::UpdateDisplay(const Benefit& benefit) {
    // An empty icon or description hides its element, so the row keeps no blank part.
    _icon->Show(!benefit.icon.empty());
    _icon->SetIcon(benefit.icon);
    _shortDesc->SetText(benefit.text);
    _description->Show(!benefit.description.empty());
    _description->SetText(benefit.description);
}

void BuildingEffectGroup::Show(const BenefitGroup& group) {
    _header->SetText(group.title);
    _effects->Show<BuildingEffectUi>(group.benefits.size(), [&](BuildingEffectUi& row, size_t i) {
        row.UpdateDisplay(group.benefits[i]);
    });
}

void BuildingEffectListSpawner::UpdateList(const Building::BuildingProto& building, int level) {
    const auto groups = _tells->Groups(building, level);
    _empty->Show(groups.empty());
    _groups->Show<BuildingEffectGroup>(groups.size(),
                                       [&](BuildingEffectGroup& group, size_t i) { group.Show(groups[i]); });
}

}  // namespace Orvex
