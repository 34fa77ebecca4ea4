#pragma once

#include <nlohmann/json_fwd.hpp>

#include "engine/data/InsertionMap.h"
#include "runtime/assets/AssetBundleProvider.h"

namespace Orvex {

// A file of the game's content.
struct ContentFile {
    // Another one that it names: it came with it or was shipped.
    std::filesystem::path Beside(const Files& files, const std::string& reference) const;

    std::filesystem::path path;
    std::shared_ptr<AssetBundle> bundle{};  // that it came in; the file stays as long as somebody holds it
};

// The file that was shipped under content/ with that name; raises why there is none.
std::filesystem::path FindContent(const Files& files, const std::string& reference);

// Content that is not shipped with the game: a catalogue names the bundles in which it comes, and each is
// downloaded when something of it is first needed.
//   {"bundles": {"forest": {"address": "https://...", "hash": "5e3f", "crc": 7, "size": 7340032,
//                           "retries": 2, "timeout": 60, "redirects": 3, "videos": false,
//                           "labels": ["MQAssets"]}},
//    "content": {"world/pine.obj": "forest"}}
class ContentBundles : public Service {
public:
    // Raises what is wrong with it; the present one then stays.
    void SetCatalog(const nlohmann::json& catalog);
    // False, with the reason in the log, when there is none that can be read.
    Task<bool> LoadCatalog(std::string address);

    bool IsLoadingCatalog() const { return _loadingCatalogs > 0; }

    // The bundles with one of the labels that are not on the device yet: what they weigh in bytes, and their
    // download before anybody needs them. False when one did not come; the others stay.
    using Labels = std::vector<std::string>;
    int64_t MissingSize(const Labels& labels) const;
    Task<bool> DownloadMissing(Labels labels, Progress percentComplete);

    // What was shipped goes first. Raises why there is no such file.
    Task<ContentFile> Find(std::string reference);
    // Of the download that file needs; null if it needs none.
    Progress ProgressOf(const std::string& reference) const;

    void OnCreate() override;

private:
    struct Entry;
    using Catalog = InsertionMap<std::string, std::shared_ptr<Entry>>;
    Task<std::shared_ptr<AssetBundle>> Open(std::shared_ptr<Entry> entry);
    const AssetBundleProvider& ProviderOf(const Entry& entry) const;
    std::vector<std::shared_ptr<Entry>> Missing(const Labels& labels) const;
    static int64_t SizeOf(const std::vector<std::shared_ptr<Entry>>& entries);

    Inject<Files> _files;
    Inject<Http> _http{Need::Optional};
    Own<AssetBundleProvider> _bundles, _videoBundles;
    Catalog _all, _content;  // the bundles by name, and that of each file
    int _loadingCatalogs = 0;
};

// Looks for content wherever a scope may have it, also when that scope is gone meanwhile.
class ContentSource {
public:
    explicit ContentSource(Container& scope);
    // No file for no reference; raises why there is none.
    Task<ContentFile> Find(std::string reference) const;

private:
    const Files* _files;
    Ref<ContentBundles> _bundles;
};

}  // namespace Orvex
