/*
 * Gets a bundle's archive onto the device and tells where it lies. Provide tries the stored copy,
 * then a local file, then a download through a signed address, with checksums and writes handed to
 * a background job. Beside each stored archive lies a .hash file: its text tells which version is
 * there, its time when that was last asked for. Provide, IsStored and DeleteUnused all rely on
 * this, so they must change together.
 */
#include "runtime/assets/AssetBundleProvider.h"

#include <zlib.h>

#include <fstream>

#include "engine/core/Background.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/net/Http.h"
#include "engine/text/Format.h"
#include "runtime/assets/AssetBundle.h"

namespace Orvex {

namespace fs = std::filesystem;

// Given the result for the bytes before, zlib carries the checksum on, so pieces lead to the same
// value as the whole.
static uint32_t Crc(std::string_view bytes, uint32_t before = 0) {
    return uint32_t(crc32_z(before, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

// With a crc of 0 it is enough that the file opens. Otherwise it is read in pieces of 1 MiB; the
// last read usually comes up short and fails, yet its bytes count, so gcount decides when to stop.
static bool IsWhole(const fs::path& file, uint32_t crc) {
    std::ifstream bytes(file, std::ios::binary);
    if (!bytes || crc == 0) return bool(bytes);
    std::vector<char> part(1 << 20);
    uint32_t found = 0;
    while (bytes.read(part.data(), std::streamsize(part.size())), bytes.gcount() > 0)
        found = Crc({part.data(), size_t(bytes.gcount())}, found);
    return found == crc;
}

bool AssetBundleProvider::IsStored(const BundleLocation& location) const {
    const auto stored = Files::Join(_files->Data() / _folder, location.bundleName);
    return stored && !location.hash.empty() && Files::Read(stored->string() + ".hash") == location.hash;
}

Task<Bundle> AssetBundleProvider::Provide(BundleLocation location, Progress percentComplete) const {
    const std::string& id = location.internalId;
    // The checksum of the address gives a nameless bundle the same file name each time.
    const std::string name =
        location.bundleName.empty() ? Format("unnamed-{0:x8}", Crc(id)) : location.bundleName;
    const auto stored = Files::Join(_files->Data() / _folder, name);
    if (!stored) co_return Bundle({}, "Invalid bundle name: '" + name + "'.");
    const fs::path hashFile = stored->string() + ".hash";
    std::error_code failed;
    // A location without a hash skips the stored copy, as nothing could tell its version.
    if (!location.hash.empty() && Files::Read(hashFile) == location.hash) {
        auto check = [file = *stored, crc = location.crc] { return IsWhole(file, crc); };
        const bool whole = co_await InBackground(Loop(), check);
        // Marks the bundle as used, for DeleteUnused. If its file isn't whole, the code goes on to
        // the other sources.
        fs::last_write_time(hashFile, fs::file_time_type::clock::now(), failed);
        if (whole) co_return Bundle(*stored, "");
    }

    if (fs::is_regular_file(id, failed)) {
        auto check = [id, crc = location.crc] { return IsWhole(id, crc); };
        const bool whole = co_await InBackground(Loop(), check);
        if (whole) co_return Bundle(id, "");
        co_return Bundle({}, "The bundle is damaged: '" + id + "'.");
    }
    if (id.find("://") == id.npos) co_return Bundle({}, "Invalid path in AssetBundleProvider: '" + id + "'.");

    // A retryCount of 2 allows three attempts; a missing signed address uses one up too.
    for (int retries = 0;; ++retries) {
        // The signed address opens the store, so it stays out of texts.
        std::string error = "no signed address";
        auto* urls = Scope().Find<ISignedUrls>();
        if (const std::string url = urls && _http ? urls->GetSignedUrl(id) : ""; !url.empty()) {
            HttpRequest request(url);
            request.Timeout(location.timeout);
            if (location.redirectLimit > 0) request.maxRedirects = location.redirectLimit;
            request.progress = percentComplete;
            const auto reply = std::make_shared<HttpReply>(co_await _http->Send(std::move(request)));
            error = reply->NetworkError() ? reply->error : "status " + std::to_string(reply->status);
            if (reply->Success()) {
                enum Outcome { Damaged, Stored, NotStored };
                // The checksum comes first, so a damaged download leaves the stored version alone.
                // The hash is written last, so an archive that was only partly written has none
                // and isn't taken for stored.
                auto store = [reply, crc = location.crc, hash = location.hash, file = *stored, hashFile] {
                    if (crc != 0 && crc != Crc(reply->body)) return Damaged;
                    Files::Delete(hashFile);  // so that it never vouches for other bytes
                    return Files::Write(file, reply->body) && Files::Write(hashFile, hash) ? Stored
                                                                                           : NotStored;
                };
                const Outcome outcome = co_await InBackground(Loop(), store);
                if (outcome == Stored) co_return Bundle(*stored, "");
                // Unlike damage, a failed write isn't tried again.
                if (outcome == NotStored) co_return Bundle({}, "Cannot store the bundle '" + name + "'.");
                error = "the bundle is damaged";
            }
        }
        if (retries >= location.retryCount)
            co_return Bundle(
                {},
                Format("RemoteAssetBundleProvider unable to load from url {0}, result='{1}'.", id, error));
        Log::Warning(Format("Web request {0} failed with error '{1}', retrying ({2}/{3})...", id, error,
                            retries + 1, location.retryCount));
    }
}

void AssetBundleProvider::Release(const BundleLocation& location, AssetBundle* bundle) const {
    if (bundle) return bundle->Unload();
    Log::Warning("Releasing null asset bundle from location " + location.internalId +
                 ".  This is an indication that the bundle failed to load.");
}

void AssetBundleProvider::DeleteUnused(double seconds) const {
    const auto oldest =
        fs::file_time_type::clock::now() -
        std::chrono::duration_cast<fs::file_time_type::duration>(std::chrono::duration<double>(seconds));
    // Collected first, so that nothing is deleted from the folder while it is being walked.
    std::vector<fs::path> unused;
    std::error_code noFolder;
    for (const auto& file : fs::directory_iterator(_files->Data() / _folder, noFolder))
        if (file.path().extension() == ".hash" && Files::LastWriteTime(file.path()) < oldest)
            unused.push_back(file.path());
    // A copy, because replace_extension changes it: "forest.hash" becomes "forest", the archive.
    // The hash goes first, as in Provide.
    for (fs::path hashFile : unused) {
        Files::Delete(hashFile);
        Files::Delete(hashFile.replace_extension());
    }
}

}  // namespace Orvex
