#pragma once

#include <map>
#include <optional>
#include <vector>

#include "engine/net/Http.h"

namespace Orvex::StandIns {

// Where the game downloads content that isn't shipped with it: the files in content/bundles, which are a
// catalogue ("catalog_1.63.2.json", see ContentBundles) and the bundles that it names. Without them there is
// nothing to download.
class ContentStore {
public:
    explicit ContentStore(const std::filesystem::path& folder);

    // Opens the store for everybody who has it; without its signature an address is refused.
    std::vector<std::string> SignedUrls() const;
    // None when the request goes to somebody else.
    std::optional<HttpReply> Answer(const HttpRequest& request) const;

    static constexpr const char* kAddress = "https://content.orvex.invalid/";
    std::map<std::string, std::string> files;  // by name
    bool isReachable = true;
};

}  // namespace Orvex::StandIns
