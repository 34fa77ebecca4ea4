#pragma once

#include <atomic>
#include <filesystem>

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Engine {
class Files;
class Http;
}  // namespace Engine

namespace Orvex {

class AssetBundle;

// Turns the plain address of a bundle into the one that opens the store; empty while it is unknown.
struct ISignedUrls {
    virtual ~ISignedUrls() = default;
    virtual std::string GetSignedUrl(std::string_view address) const = 0;
};

// What the catalog says about a bundle; an address alone is enough.
struct BundleLocation {
    BundleLocation(std::string internalId) : internalId(std::move(internalId)) {}

    std::string internalId;  // a file or an address
    std::string bundleName, hash;
    uint32_t crc = 0;  // of all bytes; 0: not checked
    double timeout = 0;
    int redirectLimit = 0;  // 0: the usual one
    int retryCount = 0;
};

struct Bundle {
    Bundle(std::filesystem::path file, std::string error) : File(std::move(file)), Error(std::move(error)) {}
    std::filesystem::path File;  // empty after a failure
    std::string Error;
};

// How much of something is there, from 0 to 1.
using Progress = std::shared_ptr<std::atomic<float>>;

// Finds bundles of content on this device or downloads them. Of each it keeps one version, beside a file with
// its hash. Whatever is long is read and written away from the main thread.
class AssetBundleProvider : public Service {
public:
    explicit AssetBundleProvider(std::string folder) : _folder(std::move(folder)) {}

    Task<Bundle> Provide(BundleLocation location, Progress percentComplete = nullptr) const;
    // That version was downloaded before. Whether its file is still whole shows when it is provided.
    bool IsStored(const BundleLocation& location) const;
    // Unloads what was made of the bundle; one that never loaded is worth a warning.
    void Release(const BundleLocation& location, AssetBundle* bundle) const;
    // Those that nobody has asked for in that many seconds.
    void DeleteUnused(double seconds) const;

private:
    Inject<Files> _files;
    Inject<Http> _http{Need::Optional};
    std::string _folder;  // among the game's data
};

struct OrvexAssetBundleProvider : AssetBundleProvider {
    OrvexAssetBundleProvider() : AssetBundleProvider("Bundles") {}
};
struct VideoAssetBundleProvider : AssetBundleProvider {
    VideoAssetBundleProvider() : AssetBundleProvider("Videos") {}
};

}  // namespace Orvex
