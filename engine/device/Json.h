#pragma once

#include <filesystem>
#include <nlohmann/json_fwd.hpp>

namespace Engine {

// The content of a JSON file. A missing or broken one gives null and one line in the log that names the file
// and the place in it.
nlohmann::json LoadJson(const std::filesystem::path& path);

}  // namespace Engine
