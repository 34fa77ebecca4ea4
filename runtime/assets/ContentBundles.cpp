/*
 * Finds content files, shipped or in bundles that a catalogue lists, and has those bundles fetched
 * and unpacked when needed. SetCatalog makes an Entry for each bundle, and the map of files points
 * to the same entries. Find passes a file's entry to Open, which asks a provider for the archive
 * and unpacks it in the background. A ContentFile from a bundle holds that bundle, and the
 * unpacked folder lasts as long as somebody does.
 */
#include "runtime/assets/ContentBundles.h"

#include <nlohmann/json.hpp>

#include "engine/core/Background.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/net/Http.h"
#include "runtime/assets/AssetBundle.h"

namespace Orvex {

static std::optional<std::filesystem::path> FileIn(const std::filesystem::path& folder,
                                                   const std::string& name) {
    auto path = Files::Join(folder, name);
    std::error_code noFile;
    if (path && !std::filesystem::is_regular_file(*path, noFile)) path.reset();
    return path;
}

std::filesystem::path FindContent(const Files& files, const std::string& reference) {
    if (const auto path = FileIn(files.Shipped(), reference)) return *path;
    throw std::runtime_error("Could not load " + reference + ": no such content");
}

std::filesystem::path ContentFile::Beside(const Files& files, const std::string& reference) const {
    const auto path = bundle ? FileIn(bundle->Folder(), reference) : std::nullopt;
    return path ? *path : FindContent(files, reference);
}

struct ContentBundles::Entry {
    // Only the address is required: at raises when it is missing, while the others fall back to
    // these defaults.
    explicit Entry(const nlohmann::json& from) : location(from.at("address").get<std::string>()) {
        location.hash = from.value("hash", "");
        location.crc = from.value("crc", 0u);
        location.timeout = from.value("timeout", 0.0);
        location.redirectLimit = from.value("redirects", 0);
        location.retryCount = from.value("retries", 0);
        videos = from.value("videos", false);
        size = from.value("size", int64_t(0));
        labels = from.value("labels", Labels());
    }
    BundleLocation location;
    int64_t size;  // in bytes
    Labels labels;
    bool videos, loading = false;
    std::string error;  // of the last attempt
    Progress percentComplete = std::make_shared<std::atomic<float>>(0.f);
    // Weak, so that the unpacked files go with their last holder; the archive in the provider's
    // store stays for the next Open.
    std::weak_ptr<AssetBundle> bundle;
};

void ContentBundles::OnCreate() {
    _bundles = Scope().Make<OrvexAssetBundleProvider>();
    _videoBundles = Scope().Make<VideoAssetBundleProvider>();
}

void ContentBundles::SetCatalog(const nlohmann::json& catalog) {
    // Built aside and moved in at the end, so a throw on the way, as from at for an unknown
    // bundle, leaves the present catalogue whole.
    Catalog bundles, content;
    for (const auto& [name, described] : catalog.at("bundles").items()) {
        const auto& entry = bundles[name] = std::make_shared<Entry>(described);
        entry->location.bundleName = name;
    }
    for (const auto& [file, bundle] : catalog.at("content").items())
        content[file] = bundles.at(bundle.get<std::string>());
    _all = std::move(bundles);
    _content = std::move(content);
}

Task<bool> ContentBundles::LoadCatalog(std::string address) {
    if (address.empty() || !_http) co_return false;
    // A count and not a flag, since several loads can overlap.
    ++_loadingCatalogs;
    const HttpReply reply = co_await _http->Send(HttpRequest(std::move(address)));
    --_loadingCatalogs;
    bool read = false;
    // The address opens the store, so it stays out of the log.
    Log::Guard("the content's catalogue", [&] {
        if (!reply.Success())
            throw std::runtime_error("status " + std::to_string(reply.status) + reply.error);
        SetCatalog(nlohmann::json::parse(reply.body));
        read = true;
    });
    co_return read;
}

const AssetBundleProvider& ContentBundles::ProviderOf(const Entry& entry) const {
    return entry.videos ? *_videoBundles : *_bundles;
}

// One shared label is enough. IsStored compares hashes without reading the archive, so a damaged
// one isn't counted here.
auto ContentBundles::Missing(const Labels& labels) const -> std::vector<std::shared_ptr<Entry>> {
    std::vector<std::shared_ptr<Entry>> missing;
    for (const auto& [name, entry] : _all)
        if (std::ranges::find_first_of(entry->labels, labels) != entry->labels.end() &&
            !ProviderOf(*entry).IsStored(entry->location))
            missing.push_back(entry);
    return missing;
}

int64_t ContentBundles::SizeOf(const std::vector<std::shared_ptr<Entry>>& entries) {
    int64_t size = 0;
    for (const auto& entry : entries) size += entry->size;
    return size;
}

int64_t ContentBundles::MissingSize(const Labels& labels) const { return SizeOf(Missing(labels)); }

// Fetches the archives one after another without unpacking them. With sizes 30 and 10 and the
// second half done, the share is (30 + 5) / 40 = 0.875. percentComplete must not be null.
Task<bool> ContentBundles::DownloadMissing(Labels labels, Progress percentComplete) {
    const auto missing = Missing(labels);
    // At least 1, so that sizes of 0 don't lead to a division by zero.
    const double size = std::max(double(SizeOf(missing)), 1.);
    double done = 0;
    bool good = true;
    for (const auto& entry : missing) {
        auto download = ProviderOf(*entry).Provide(entry->location, entry->percentComplete);
        for (; !download.Done(); co_await NextFrame())
            *percentComplete = float((done + double(entry->size) * *entry->percentComplete) / size);
        const Bundle bundle = download.Take();
        if (!bundle.Error.empty()) Log::Warning(bundle.Error);
        good &= bundle.Error.empty();
        // Counted after a failure too, so the next bundle's share starts at the right place.
        done += double(entry->size);
    }
    co_return good;
}

Progress ContentBundles::ProgressOf(const std::string& reference) const {
    const auto entry = _content.find(reference);
    return entry == _content.end() ? nullptr : entry->second->percentComplete;
}

Task<ContentFile> ContentBundles::Find(std::string reference) {
    const auto entry = _content.find(reference);
    if (entry == _content.end() || FileIn(_files->Shipped(), reference))
        co_return ContentFile{FindContent(*_files, reference)};
    // SetCatalog may replace _content during the wait, so Open gets its own pointer to the entry
    // and the iterator isn't used afterwards.
    const auto bundle = co_await Open(entry->second);
    if (const auto path = FileIn(bundle->Folder(), reference)) co_return ContentFile{*path, bundle};
    throw std::runtime_error("Could not load " + reference + ": it isn't in its bundle");
}

ContentSource::ContentSource(Container& scope)
    : _files(scope.Find<Files>()), _bundles(scope.Find<ContentBundles>()) {}

Task<ContentFile> ContentSource::Find(std::string reference) const {
    ContentFile file;
    // Without ContentBundles, or once it is gone, only shipped files are looked for.
    if (_bundles && !reference.empty())
        file = co_await _bundles->Find(reference);
    else if (!reference.empty())
        file.path = FindContent(*_files, reference);
    co_return file;
}

// The first caller loads. One that comes while this runs waits, then shares the bundle or raises
// the same error instead of starting another download.
Task<std::shared_ptr<AssetBundle>> ContentBundles::Open(std::shared_ptr<Entry> entry) {
    const bool follows = entry->loading;
    while (entry->loading) co_await NextFrame();
    if (auto open = entry->bundle.lock()) co_return open;
    if (!follows) {
        // Nothing is awaited since loading was last checked, so no second caller on the loop can
        // start as well.
        entry->loading = true;
        const AssetBundleProvider& provider = ProviderOf(*entry);
        const Bundle bundle = co_await provider.Provide(entry->location, entry->percentComplete);
        auto unpack = [file = bundle.File,
                       folder = Files::Join(_files->Data() / "Unpacked", entry->location.bundleName)] {
            return file.empty() || !folder ? nullptr : AssetBundle::Open(file, *folder);
        };
        auto open = co_await InBackground(Loop(), unpack);
        // Nothing is awaited from here to the end, so whoever sees loading end also finds the
        // bundle or the error.
        entry->loading = false;
        entry->bundle = open;
        if (open) co_return open;
        provider.Release(entry->location, nullptr);
        entry->error = bundle.Error.empty() ? "no bundle: " + entry->location.internalId : bundle.Error;
    }
    throw std::runtime_error(entry->error);
}

}  // namespace Orvex
