/*
 * Turns a JSON list of English lines and their keys into records, and carries a key that is an
 * integer, a string or null both ways.
 */
#include "app/localization/LocalizationValueKeyAndHash.h"

#include <nlohmann/json.hpp>

namespace Orvex::Localization::Model {

void from_json(const nlohmann::json& json, Key& key) {
    if (json.is_number_integer())
        key = json.get<int64_t>();
    else if (json.is_string())
        key = json.get<std::string>();
    else if (json.is_null())
        key = {};
    else
        throw std::invalid_argument("Cannot unmarshal type Key");
}

void to_json(nlohmann::json& json, const Key& key) {
    if (key.Integer)
        json = *key.Integer;
    else if (key.String)
        json = *key.String;
    else
        json = nullptr;
}

std::vector<LocalizationValueKeyAndHash> LocalizationValueKeyAndHash::FromJson(std::string_view json) {
    std::vector<LocalizationValueKeyAndHash> list;
    // A member that is absent takes its default, so {"Key": "a"} gets two empty texts; one that is
    // there with the wrong type throws.
    for (const auto& entry : nlohmann::json::parse(json))
        list.push_back(
            {entry.value("EnglishValue", ""), entry.value("Key", Model::Key()), entry.value("Hash", "")});
    return list;
}

}  // namespace Orvex::Localization::Model
