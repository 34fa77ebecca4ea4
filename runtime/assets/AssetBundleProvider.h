#pragma once

#include <filesystem>

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Engine {
class Files;
class Http;
}  // namespace Engine

namespace Orvex {

// Turns the plain address of a bundle into the one that opens the store; none while it is unknown.
struct ISignedUrls {
    virtual ~ISignedUrls() = default;
    virtual std::optional<std::string> GetSignedUrl(const std::string& originalUrl) = 0;
};

// What the catalog says about a bundle.
struct BundleLocation {
    BundleLocation(std::string internalId) : internalId(std::move(internalId)) {}

    std::string internalId;  // a file or an address
    std::string bundleName, hash;
    uint32_t crc = 0;  // of all bytes; 0: not checked
    double timeout = 0;
    int retryCount = 0;
};

struct Bundle {
    Bundle(std::filesystem::path file, std::string error) : File(std::move(file)), Error(std::move(error)) {}
    std::filesystem::path File;  // empty after a failure
    std::string Error;
};

// Finds bundles of content on this device or downloads them. Of each it keeps one version, beside a file with
// its hash.
class AssetBundleProvider : public Service {
public:
    explicit AssetBundleProvider(std::string folder) : _folder(std::move(folder)) {}

    Task<Bundle> Provide(BundleLocation location);

private:
    Inject<Files> _files;
    Inject<Http> _http;
    std::string _folder;  // among the game's data
};

struct OrvexAssetBundleProvider : AssetBundleProvider {
    OrvexAssetBundleProvider() : AssetBundleProvider("Bundles") {}
};
struct VideoAssetBundleProvider : AssetBundleProvider {
    VideoAssetBundleProvider() : AssetBundleProvider("Videos") {}
};

}  // namespace Orvex
