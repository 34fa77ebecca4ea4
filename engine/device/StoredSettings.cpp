/*
 * Keeps typed values in a map, loaded from one JSON object when made and written back whole.
 * _changed ties the methods together: setters and deletions raise it, and Save writes when it is
 * up and lowers it on success.
 */
#include "engine/device/StoredSettings.h"

#include <nlohmann/json.hpp>

#include "engine/device/Files.h"
#include "engine/device/Json.h"

namespace Engine {

using nlohmann::json;

StoredSettings::StoredSettings(std::filesystem::path file) : _file(std::move(file)) {
    std::error_code hidden;
    if (!std::filesystem::exists(_file, hidden)) return;
    json stored = LoadJson(_file);
    if (!stored.is_object()) return;
    for (auto& [key, value] : stored.items()) {
        if (value.is_number_integer()) _values[key] = value.get<int>();
        if (value.is_number_float()) _values[key] = value.get<float>();
        if (value.is_string()) _values[key] = value.get<std::string>();
    }
}

void StoredSettings::Set(std::string_view key, Value value) {
    auto found = _values.find(key);
    if (found == _values.end())
        found = _values.emplace(key, Value()).first;
    else if (found->second == value)
        return;
    found->second = std::move(value);
    _changed = true;
}

void StoredSettings::DeleteKey(std::string_view key) {
    if (auto found = _values.find(key); found != _values.end()) {
        _values.erase(found);
        _changed = true;
    }
}

void StoredSettings::DeleteAll() {
    // The |= keeps an earlier change that is not saved yet, even when nothing is erased here.
    _changed |= std::erase_if(_values, [](const auto& value) { return !value.first.starts_with(kKept); }) > 0;
}

void StoredSettings::Save() {
    if (!_changed) return;
    json stored = json::object();
    for (auto& [key, value] : _values) std::visit([&](auto& plain) { stored[key] = plain; }, value);
    // A failed write leaves _changed up for another try. Broken UTF-8 is replaced, as dump would
    // otherwise throw, and the destructor calls this too.
    _changed = !Files::Write(_file, stored.dump(1, '\t', false, json::error_handler_t::replace));
}

}  // namespace Engine
