#include "runtime/assets/AssetBundleProvider.h"

#include <zlib.h>

#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/net/Http.h"
#include "engine/text/Format.h"

namespace Orvex {

static bool IsWhole(const BundleLocation& location, std::string_view bytes) {
    return location.crc == 0 ||
           location.crc == crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size());
}

Task<Bundle> AssetBundleProvider::Provide(BundleLocation location) {
    const std::string& id = location.internalId;
    const auto stored = Files::Join(_files->Data() / _folder, location.bundleName);
    const std::filesystem::path hashFile = stored ? stored->string() + ".hash" : "";
    if (stored && !location.hash.empty() && Files::Read(hashFile) == location.hash) {
        const auto bytes = Files::Read(*stored);
        if (bytes && IsWhole(location, *bytes)) co_return Bundle(*stored, "");
    }

    std::error_code noFile;
    if (std::filesystem::is_regular_file(id, noFile)) {
        const auto bytes = Files::Read(id);
        if (bytes && IsWhole(location, *bytes)) co_return Bundle(id, "");
        co_return Bundle({}, "The bundle is damaged: '" + id + "'.");
    }
    if (id.find("://") == id.npos) co_return Bundle({}, "Invalid path in AssetBundleProvider: '" + id + "'.");
    if (!stored) co_return Bundle({}, "Invalid bundle name: '" + location.bundleName + "'.");

    for (int retries = 0;; ++retries) {
        // The signed address opens the store, so it stays out of texts.
        std::string error = "no signed address";
        auto* urls = Scope().Find<ISignedUrls>();
        if (const auto url = urls ? urls->GetSignedUrl(id) : std::nullopt) {
            HttpRequest request(*url);
            request.Timeout(location.timeout);
            const HttpReply reply = co_await _http->Send(std::move(request));
            error = reply.NetworkError() ? reply.error : "status " + std::to_string(reply.status);
            if (reply.Success() && IsWhole(location, reply.body)) {
                Files::Delete(hashFile);  // so that it never vouches for other bytes
                if (Files::Write(*stored, reply.body) && Files::Write(hashFile, location.hash))
                    co_return Bundle(*stored, "");
                co_return Bundle({}, "Cannot store the bundle '" + location.bundleName + "'.");
            }
            if (reply.Success()) error = "the bundle is damaged";
        }
        if (retries >= location.retryCount)
            co_return Bundle(
                {},
                Format("RemoteAssetBundleProvider unable to load from url {0}, result='{1}'.", id, error));
        Log::Warning(Format("Web request {0} failed with error '{1}', retrying ({2}/{3})...", id, error,
                            retries + 1, location.retryCount));
    }
}

}  // namespace Orvex
