#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// The two folders of the game: what was shipped with it, and what it keeps on this device.
class Files {
public:
    // Without a folder for the kept data: the user's own place for it.
    explicit Files(std::filesystem::path data = {}, std::filesystem::path shipped = Content());

    // What was shipped with the program that runs: beside it, or beside a folder that it is in.
    static const std::filesystem::path& Content();

    const std::filesystem::path& Shipped() const { return _shipped; }
    const std::filesystem::path& Data() const { return _data; }

    // The path of `name` inside `folder`; none when the name leads out of it. For names from outside.
    static std::optional<std::filesystem::path> Join(const std::filesystem::path& folder,
                                                     std::string_view name);

    // None when there is no such file.
    static std::optional<std::string> Read(const std::filesystem::path& path);
    // The whole file or, after a line in the log, the old one. Makes missing folders; only the user can read
    // it. Unsynced it comes cheap, and outlasts the game, but not a machine that stops at that moment.
    static bool Write(const std::filesystem::path& path, std::string_view content, bool synced = true);
    static bool Copy(const std::filesystem::path& from, const std::filesystem::path& to);
    // The two below ignore a missing file.
    static void Delete(const std::filesystem::path& path);
    static std::filesystem::file_time_type LastWriteTime(const std::filesystem::path& path);

private:
    std::filesystem::path _data, _shipped;
};

}  // namespace Engine
