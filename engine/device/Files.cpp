/*
 * Finds the game's two folders and reads, writes and deletes single files. The constructor makes
 * the data folder, closes it to other users and sweeps out old part files; these come from Write,
 * which fills a file beside its target and then renames it. Reading reports failure by an empty
 * result, while a failed write or deletion leaves a line in the log.
 */
#include "engine/device/Files.h"

#include <unistd.h>

#include <cstdlib>
#include <fstream>

#include "engine/core/Log.h"

namespace Engine {

namespace fs = std::filesystem;

// Of files that are not whole yet.
static constexpr const char* kPart = ".part-";

static fs::path UserDataFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/')
        return fs::path(data) / "orvex";
    const char* home = std::getenv("HOME");
    return fs::path(home ? home : ".") / ".local/share/orvex";
}

const fs::path& Files::Content() {
    static const fs::path content = [] {
        std::error_code unknown;
        // For /opt/game/bin/orvex this tries /opt/game/bin/content, then /opt/game/content, and so
        // on. At the root it stops, and the path it gives may not exist.
        fs::path folder = fs::read_symlink("/proc/self/exe", unknown).parent_path();
        while (!fs::is_directory(folder / "content") && folder.has_relative_path())
            folder = folder.parent_path();
        return folder / "content";
    }();
    return content;
}

Files::Files(fs::path data, fs::path shipped)
    : _data(data.empty() ? UserDataFolder() : std::move(data)), _shipped(std::move(shipped)) {
    std::error_code error;
    fs::create_directories(_data, error);
    if (error) Log::Error("Cannot make the folder " + _data.string() + ": " + error.message());
    // What lies there tells where the player lives. A folder for everybody's files stays open.
    const fs::perms given = fs::status(_data, error).permissions();
    if ((given & fs::perms::sticky_bit) == fs::perms::none)
        fs::permissions(_data, fs::perms::group_all | fs::perms::others_all, fs::perm_options::remove, error);
    // Left behind by a game that was killed; a younger one may be in the making elsewhere.
    const auto young = fs::file_time_type::clock::now() - std::chrono::hours(1);
    // Gathered first and deleted afterwards, so that the walk doesn't run through a folder while
    // it changes.
    std::vector<fs::path> parts;
    for (fs::recursive_directory_iterator file(_data, error), end; !error && file != end;
         file.increment(error))
        if (file->path().filename().string().find(kPart) != std::string::npos &&
            LastWriteTime(file->path()) < young)
            parts.push_back(file->path());
    for (const fs::path& part : parts) Delete(part);
}

std::optional<fs::path> Files::Join(const fs::path& folder, std::string_view name) {
    std::error_code error;
    fs::path root = fs::weakly_canonical(folder, error);
    // An absolute name replaces the root here and is caught below like "..": against /d/data,
    // "/etc/x" comes out as "../../etc/x".
    fs::path path = fs::weakly_canonical(root / fs::path(name), error);  // follows links and ".."
    fs::path inside = path.lexically_relative(root);
    // The system's calls end a path at a zero byte, so the path checked would not be the one
    // opened.
    if (error || name.find('\0') != name.npos || inside.empty() || inside == "." || *inside.begin() == "..")
        return {};
    return path;
}

std::optional<std::string> Files::Read(const fs::path& path) {
    std::error_code missing;
    if (!fs::is_regular_file(path, missing)) return {};  // a pipe would never end
    std::ifstream file(path, std::ios::binary);
    std::string content;
    char part[1 << 16];
    while (file.read(part, sizeof part), file.gcount() > 0) content.append(part, file.gcount());
    if (!file.eof() || file.bad()) return {};
    return content;
}

bool Files::Write(const fs::path& path, std::string_view content, bool synced) {
    std::error_code ignored;
    if (path.has_parent_path()) fs::create_directories(path.parent_path(), ignored);
    // In the same folder, as a rename replaces the old file in one step only within one file
    // system. mkstemp puts a free name in place of the X's and makes the file with mode 0600.
    std::string part = path.string() + kPart + "XXXXXX";
    int file = mkstemp(part.data());
    bool good = file >= 0;
    while (good && !content.empty()) {
        ssize_t written = write(file, content.data(), content.size());
        if (written > 0) content.remove_prefix(written);
        good = written > 0 || errno == EINTR;
    }
    // The bytes must be on the disk before the name points to them, or a power cut could leave the
    // new name with missing content.
    good = good && (!synced || fdatasync(file) == 0) && rename(part.c_str(), path.c_str()) == 0;
    if (!good) {
        Log::Error("Cannot write " + path.string() + ": " + std::strerror(errno));
        if (file >= 0) unlink(part.c_str());
    }
    if (file >= 0) close(file);
    return good;
}

bool Files::Copy(const fs::path& from, const fs::path& to) {
    auto content = Read(from);
    return content && Write(to, *content);
}

void Files::Delete(const fs::path& path) {
    std::error_code error;
    fs::remove(path, error);
    if (error) Log::Error("Cannot delete " + path.string() + ": " + error.message());
}

fs::file_time_type Files::LastWriteTime(const fs::path& path) {
    std::error_code missing;
    // For a missing file this form gives the smallest time there is, so it compares as older than
    // real ones.
    return fs::last_write_time(path, missing);
}

}  // namespace Engine
