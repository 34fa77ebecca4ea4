#pragma once

#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Orvex::Localization::Model {

// A number, a text or neither.
struct Key {
    Key() = default;
    Key(int64_t integer) : Integer(integer) {}
    Key(std::string string) : String(std::move(string)) {}

    bool IsNull() const { return !Integer && !String; }
    bool operator==(const Key&) const = default;

    std::optional<int64_t> Integer;
    std::optional<std::string> String;
};
void from_json(const nlohmann::json& json, Key& key);
void to_json(nlohmann::json& json, const Key& key);

// A text's English form with its key, as the translators' tools list them.
struct LocalizationValueKeyAndHash {
    std::string EnglishValue;
    Model::Key Key;
    std::string Hash;

    // A list of them. Throws when it isn't one.
    static std::vector<LocalizationValueKeyAndHash> FromJson(std::string_view json);
};

}  // namespace Orvex::Localization::Model
