/*
 * Fills a dropdown with sort names, restores the stored choice and reports it.
 */
#include "app/widgets/SortPicker.h"

#include "engine/device/StoredSettings.h"
#include "engine/ui/Ui.h"

namespace Orvex {

void SortPicker::SetUp(std::string saveName, std::vector<std::string> names, std::function<void(int)> then) {
    const int count = int(names.size()), saved = _settings->GetInt(saveName);
    for (std::string& name : names) name = _ui.TextFor(name);
    SetOptions(std::move(names));
    // A stored index outside the present list falls back to 0.
    SetValueWithoutNotify(saved >= 0 && saved < count ? saved : 0);
    // Drops the handler of an earlier SetUp, which would otherwise still save under its old name.
    Changed.Clear();
    Changed.Add(*this, [this, saveName, then](int sort) {
        _settings->SetInt(saveName, sort);
        then(sort);
    });
    then(Value());
}

}  // namespace Orvex
