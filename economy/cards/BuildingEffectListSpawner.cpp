/*
 * Builds the list of a building's effects from the outside in: the list asks for groups by
 * occasion, each group fills a column with rows, and each row shows one benefit. The display mode
 * and the headers are public fields that are read during UpdateList and handed down from there, so
 * they have to be set before it is called.
 */
#include "economy/cards/BuildingEffectListSpawner.h"

#include "app/localization/LocalizationManager.h"

namespace Orvex {

void BuildingEffectUi::UpdateDisplay(const Benefit& benefit, DisplayMode mode) {
    const bool isFull = mode == DisplayMode::Full;
    _icon->Show(!benefit.icon.empty());
    _icon->SetIcon(benefit.icon);
    _icon->Transform().SetSize(glm::vec2(isFull ? 95 : 60));
    _shortDesc->Show(!benefit.text.empty());
    _shortDesc->SetText(benefit.text);
    // Short modes leave the explanation out, and Full does so too for a benefit that has none.
    _description->Show(isFull && !benefit.description.empty());
    _description->SetText(benefit.description);
}

void BuildingEffectGroup::Show(const BenefitGroup& group, BuildingEffectUi::DisplayMode mode,
                               bool hasHeader) {
    _header->Show(hasHeader);
    _header->SetText(group.title);
    _effects->Show<BuildingEffectUi>(group.benefits.size(), [&](BuildingEffectUi& row, size_t i) {
        row.UpdateDisplay(group.benefits[i], mode);
    });
}

void BuildingEffectListSpawner::UpdateList(const Building::BuildingProto& building,
                                           const EffectListing& listing) {
    const auto groups = _tells->Groups(building, listing);
    _empty->Show(groups.empty());
    _empty->SetText("<i>" + _texts->Text("Nothing yet") + "</i>");
    _groups->Show<BuildingEffectGroup>(groups.size(), [&](BuildingEffectGroup& group, size_t i) {
        group.Show(groups[i], displayMode, hasHeaders);
    });
}

}  // namespace Orvex
