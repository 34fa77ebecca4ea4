#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <typeindex>
#include <unordered_map>

namespace Engine {

// JSON files that describe types, in any folder below one: "TradeScreen.Row.json" is for TradeScreen::Row.
class TypeFiles {
public:
    struct File {
        std::filesystem::path path;
        std::string type{};                               // whose it is, once that has asked for it
        std::shared_ptr<const nlohmann::json> content{};  // once anybody has
    };

    explicit TypeFiles(std::filesystem::path folder) : _folder(std::move(folder)) { Reload(); }

    // Null when there is none. A type's name doesn't tell namespaces from outer classes: the longest that has
    // a file counts, and no two types share one.
    const File* Find(const std::type_info& type);
    const File* Find(std::string_view name);
    // Finds the files anew, and reads them again when they are needed.
    void Reload();

private:
    std::filesystem::path _folder;
    std::map<std::string, File, std::less<>> _files;
    std::unordered_map<std::type_index, const File*> _ofType;
};

}  // namespace Engine
