/*
 * Reads a file whole, parses it and catches the parser's exceptions, so that callers meet a null
 * value instead.
 */
#include "engine/device/Json.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/device/Files.h"

namespace Engine {

nlohmann::json LoadJson(const std::filesystem::path& path) {
    auto text = Files::Read(path);
    if (!text) {
        Log::Error(path.string() + ": cannot be read");
        return nullptr;
    }
    try {
        return nlohmann::json::parse(*text);
    } catch (const nlohmann::json::exception& mistake) {
        // "[json.exception.parse_error.101] parse error at line 2, column 7: syntax error ..."
        std::string_view what = mistake.what();
        for (std::string_view opening : {"] ", "parse error at "})
            if (auto at = what.find(opening); at != what.npos) what.remove_prefix(at + opening.size());
        Log::Error(path.string() + ": " + std::string(what));
        return nullptr;
    }
}

}  // namespace Engine
