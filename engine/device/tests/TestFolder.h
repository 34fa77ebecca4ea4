#pragma once

#include <unistd.h>

#include <filesystem>
#include <string>

namespace Engine {

// An empty folder for one test, gone at its end. Two runs at the same time each have their own.
class TestFolder {
public:
    TestFolder() { std::filesystem::create_directories(_path); }
    ~TestFolder() {
        std::error_code gone;
        std::filesystem::remove_all(_path, gone);
    }
    TestFolder(const TestFolder&) = delete;

    operator const std::filesystem::path&() const { return _path; }
    std::filesystem::path operator/(const std::filesystem::path& name) const { return _path / name; }

private:
    static inline int _count = 0;
    const std::filesystem::path _path =
        std::filesystem::temp_directory_path() /
        ("orvex-test-" + std::to_string(getpid()) + "-" + std::to_string(++_count));
};

}  // namespace Engine
