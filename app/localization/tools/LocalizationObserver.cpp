/*
 * Compares a graphic's text with the one it had at the start and notes the first difference in the
 * template's record. OnStart has to run first, since it sets _label and _firstText.
 */
#include "app/localization/tools/LocalizationObserver.h"

#include "app/localization/tools/TemplateData.h"
#include "engine/core/Node.h"
#include "engine/ui/Graphic.h"

namespace Orvex::Localization {

LocalizationData* LocalizationObserver::Record() const {
    auto* found = _collected ? _collected->FindTemplateVersionData(Host()) : nullptr;
    return found ? &found->LocalizationData : nullptr;
}

void LocalizationObserver::OnStart() {
    _label = Host().GetInChildren<Graphic>(true);
    if (!_label) return;
    _firstText = _label->Text();
    // A record already marked as dynamic keeps its content.
    if (auto* record = Record(); record && !record->IsDynamic) record->StartContent = _firstText;
}

void LocalizationObserver::OnUpdate() {
    if (_changed || !_label || _label->Text() == _firstText) return;
    _changed = true;
    if (auto* record = Record()) {
        record->StartContent = kDynamic;
        record->IsDynamic = true;
    }
}

}  // namespace Orvex::Localization
