/*
 * Matches types to JSON files by name. Reload lists the files by stem without opening them; Find
 * by name reads one on first use, and Find by type derives the name, goes through Find by name and
 * remembers the answer. Pointers given out lead into _files and end with the next Reload.
 */
#include "engine/device/TypeFiles.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/core/TypeName.h"
#include "engine/device/Json.h"

namespace Engine {

// "Orvex.TradeScreen.Row", without template arguments.
static std::string DottedName(const std::type_info& type) {
    std::string dotted;
    int depth = 0;
    for (char c : TypeName(type)) {
        depth += c == '<';
        // Of "::" the first colon becomes a dot and the second is dropped. Brackets are counted on
        // both sides of this line and so left out themselves: A::List<B::C>::Row gives
        // "A.List.Row".
        if (!depth && (c != ':' || !dotted.ends_with('.'))) dotted += c == ':' ? '.' : c;
        depth -= c == '>';
    }
    return dotted;
}

void TypeFiles::Reload() {
    _ofType.clear();
    _files.clear();
    std::error_code missing;
    for (auto& entry : std::filesystem::recursive_directory_iterator(_folder, missing)) {
        const auto& path = entry.path();
        if (path.extension() != ".json") continue;
        auto [known, isNew] = _files.try_emplace(path.stem(), File{path});
        if (!isNew) Log::Error("Two files for one: " + known->second.path.string() + ", " + path.string());
    }
}

const TypeFiles::File* TypeFiles::Find(std::string_view name) {
    const auto file = _files.find(name);
    if (file == _files.end()) return nullptr;
    File& found = file->second;
    // A broken file gives a JSON null behind a pointer that is set, so it isn't read again before
    // Reload.
    if (!found.content) found.content = std::make_shared<const nlohmann::json>(LoadJson(found.path));
    return &found;
}

const TypeFiles::File* TypeFiles::Find(const std::type_info& type) {
    // Null goes in first, so a miss or a clash is looked up and logged once until Reload.
    auto [known, isNew] = _ofType.try_emplace(type, nullptr);
    if (!isNew) return known->second;
    const std::string full = DottedName(type);
    std::string_view name = full;
    // Tries Orvex.TradeScreen.Row, then TradeScreen.Row, then Row.
    for (size_t dot; !_files.contains(name) && (dot = name.find('.')) != name.npos;)
        name.remove_prefix(dot + 1);
    const File* found = Find(name);
    if (!found) return nullptr;
    std::string& owner = _files.find(name)->second.type;
    if (owner.empty()) owner = full;
    if (owner != full) {
        Log::Error(found->path.string() + ": both for " + owner + " and " + full +
                   "; its name has to include the outer class");
        return nullptr;
    }
    return known->second = found;
}

}  // namespace Engine
