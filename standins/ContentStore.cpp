/*
 * Answers downloads from files that are read into memory once, in the constructor, so later
 * changes on the disk go unseen. SignedUrls and Answer rely on the same address and signature, one
 * to put them together and the other to take them apart.
 */
#include "standins/ContentStore.h"

#include "engine/device/Files.h"

namespace Orvex::StandIns {

static constexpr std::string_view kSignature = "?signature=local";

ContentStore::ContentStore(const std::filesystem::path& folder) {
    std::error_code noFolder;
    // With the error code a missing folder gives an empty range instead of an exception, and so an
    // empty store.
    for (const auto& file : std::filesystem::directory_iterator(folder, noFolder))
        files[file.path().filename()] = Files::Read(file.path()).value_or("");
}

std::vector<std::string> ContentStore::SignedUrls() const {
    std::vector<std::string> urls;
    for (const auto& [name, bytes] : files) urls.push_back(kAddress + name + std::string(kSignature));
    return urls;
}

std::optional<HttpReply> ContentStore::Answer(const HttpRequest& request) const {
    if (!request.url.starts_with(kAddress)) return std::nullopt;
    if (!isReachable) return HttpReply{.error = "the connection was lost"};
    if (!request.url.ends_with(kSignature)) return HttpReply{.status = 403};
    const size_t start = std::string_view(kAddress).size();
    const auto file = files.find(request.url.substr(start, request.url.size() - start - kSignature.size()));
    if (file == files.end()) return HttpReply{.status = 404};
    return HttpReply{.status = 200, .body = file->second};
}

}  // namespace Orvex::StandIns
