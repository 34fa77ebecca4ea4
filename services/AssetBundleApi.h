#pragma once

#include "rpc/BasePlatformApi.h"
#include "rpc/calls/Game.h"
#include "runtime/assets/ContentBundles.h"

namespace Orvex {

// Downloadable content lies behind signed addresses, which the server hands out for a build of the client.
class AssetBundleApi : public BasePlatformApi, public ISignedUrls {
public:
    // Once they are there, the content's catalogue follows.
    ResponseTo<Method::GET_ASSET_URLS> GetAssetBundleUrls(const std::string& bucketId,
                                                          const std::string& buildId);
    ResponseTo<Method::GET_ASSET_URLS> LastResponse;

    // Both are empty when the server has told no such address.
    std::string GetCatalogUrl() const;
    std::string GetSignedUrl(std::string_view address) const override;
    // Where to load content from; what lies on the device stays as it is.
    std::string TransformAddressableId(const std::string& internalId) const;

private:
    Inject<ContentBundles> _contentBundles{Need::Optional};
};

}  // namespace Orvex
