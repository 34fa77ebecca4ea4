/*
 * Unpacks a tar archive, plain or gzipped, into a folder and deletes that folder again. Open
 * empties the folder, lets Unpack write the files block by block, and hands the bundle out only
 * when that succeeded. The folder belongs to the object and goes with it.
 */
#include "runtime/assets/AssetBundle.h"

#include <zlib.h>

#include <fstream>

#include "engine/device/Files.h"

namespace Orvex {

std::shared_ptr<AssetBundle> AssetBundle::Open(const std::filesystem::path& file,
                                               std::filesystem::path folder) {
    // The object exists before unpacking, so after a failure its destructor removes whatever was
    // already written.
    std::shared_ptr<AssetBundle> bundle(new AssetBundle(std::move(folder)));
    bundle->Unload();  // what a game that was killed has left
    return bundle->Unpack(file) ? bundle : nullptr;
}

void AssetBundle::Unload() {
    std::error_code ignored;
    std::filesystem::remove_all(_folder, ignored);
}

bool AssetBundle::Unpack(const std::filesystem::path& file) const {
    static constexpr size_t kBlock = 512;
    static constexpr uint64_t kMost = uint64_t(1) << 30;
    // Where a header has what.
    struct Field {
        size_t at, size;
    };
    static constexpr Field kName{0, 100}, kSize{124, 12}, kKind{156, 1}, kMagic{257, 5}, kPrefix{345, 155};

    const std::unique_ptr<gzFile_s, int (*)(gzFile)> archive(gzopen(file.c_str(), "rb"), gzclose);
    std::array<char, kBlock> block;
    const auto next = [&] { return gzread(archive.get(), block.data(), kBlock) == int(kBlock); };
    // A field may fill its whole width without a closing zero, hence the bounded length.
    const auto text = [&](Field field) {
        return std::string(block.data() + field.at, strnlen(block.data() + field.at, field.size));
    };
    if (!archive) return false;
    bool any = false;
    for (uint64_t total = 0; next();) {
        if (text(kName).empty()) return any;  // an empty block is the end
        if (text(kMagic) != "ustar") return false;
        // Octal digits: 1750 means 1000 bytes, which take two blocks, the second with 488 bytes of
        // content and then padding.
        uint64_t left = std::strtoull(text(kSize).c_str(), nullptr, 8);
        if ((total += left) > kMost) return false;
        const std::string prefix = text(kPrefix), kind = text(kKind);
        if (kind == "L") return false;  // the next file's name is longer than its header has room for
        std::ofstream out;
        if (kind == "0" || kind.empty()) {  // only files: nothing that leads elsewhere
            const auto path = Files::Join(_folder, prefix.empty() ? text(kName) : prefix + "/" + text(kName));
            if (!path) return false;
            std::error_code failed;
            std::filesystem::create_directories(path->parent_path(), failed);
            out.open(*path, std::ios::binary);
            if (!out) return false;
            any = true;
        }
        // Runs for skipped kinds too, since their content must be read past to reach the next
        // header.
        for (; left > 0; left -= std::min<uint64_t>(left, kBlock)) {
            if (!next()) return false;
            if (out.is_open()) out.write(block.data(), std::streamsize(std::min<uint64_t>(left, kBlock)));
        }
        if (out.is_open() && !out.flush()) return false;
    }
    // The blocks ran out before an empty one, so the archive was cut short.
    return false;
}

}  // namespace Orvex
