#pragma once

#include <filesystem>
#include <memory>

namespace Orvex {

// A bundle of content files (a tar archive, also a compressed one), unpacked into a folder of its own until
// it is unloaded.
class AssetBundle {
public:
    // Null, and nothing is left, when the file is damaged or no bundle.
    static std::shared_ptr<AssetBundle> Open(const std::filesystem::path& file, std::filesystem::path folder);
    ~AssetBundle() { Unload(); }

    const std::filesystem::path& Folder() const { return _folder; }
    void Unload();

private:
    explicit AssetBundle(std::filesystem::path folder) : _folder(std::move(folder)) {}
    bool Unpack(const std::filesystem::path& file) const;
    std::filesystem::path _folder;
};

}  // namespace Orvex
