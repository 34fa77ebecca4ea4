/*
 * Writes ids as the decimal names of a JSON object's members and reads them back from those names.
 */
#include "runtime/data/IdSetJson.h"

#include <charconv>
#include <nlohmann/json.hpp>

namespace Orvex::Utils {

nlohmann::json WriteIdSet(const std::set<uint64_t>& ids) {
    auto json = nlohmann::json::object();
    for (uint64_t id : ids) json[std::to_string(id)] = id;
    return json;
}

std::set<uint64_t> ReadIdSet(const nlohmann::json& json) {
    std::set<uint64_t> ids;
    // Throws nlohmann's type error if the JSON is not an object.
    for (const auto& [name, value] : json.get_ref<const nlohmann::json::object_t&>()) {
        uint64_t id = 0;
        const char* end = name.data() + name.size();
        const auto [rest, error] = std::from_chars(name.data(), end, id);
        if (error == std::errc::result_out_of_range) throw std::overflow_error("Id out of range: " + name);
        // "7x" stops short of the end, while "x" and "-7" give an error at once.
        if (error != std::errc() || rest != end) throw std::invalid_argument("Not an id: " + name);
        ids.insert(id);
    }
    return ids;
}

}  // namespace Orvex::Utils
