/*
 * Fetches the signed addresses of downloadable content and looks them up later in the last
 * response. That response is shared by all the lookups, so they find only what the latest request
 * brought.
 */
#include "services/AssetBundleApi.h"

#include "engine/device/Device.h"
#include "protocol/player/SettingsRpc.pb.h"

namespace Orvex {

ResponseTo<Method::GET_ASSET_URLS> AssetBundleApi::GetAssetBundleUrls(const std::string& bucketId,
                                                                      const std::string& buildId) {
    return Call<Method::GET_ASSET_URLS>([&](auto& request) {
               request.set_bucket_id(bucketId);
               request.set_build_id(buildId);
           })
        .Then(*this, [](AssetBundleApi& self, const auto& response) {
            // Must be stored before the catalogue is loaded, since GetCatalogUrl searches it.
            self.LastResponse = response;
            if (self._contentBundles) self._contentBundles->LoadCatalog(self.GetCatalogUrl());
        });
}

std::string AssetBundleApi::GetCatalogUrl() const {
    return GetSignedUrl("catalog_" + Scope().Get<Device>().appVersion + ".json");
}

std::string AssetBundleApi::GetSignedUrl(std::string_view address) const {
    // A signed address contains the plain one, so the first that has it as a part is taken.
    for (const std::string& url : LastResponse->urls())
        if (url.find(address) != url.npos) return url;
    return {};
}

std::string AssetBundleApi::TransformAddressableId(const std::string& internalId) const {
    // An address on localhost needs no signature and is kept, like a path on the device.
    const bool remote = internalId.starts_with("http") && internalId.find("localhost") == internalId.npos;
    return remote ? GetSignedUrl(internalId) : internalId;
}

}  // namespace Orvex
