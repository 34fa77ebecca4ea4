/*
 * Requests the texture named by assetReferenceKey when the component starts and hands it to the
 * picture; the callback holds a Ref, so a late answer is dropped when the component is gone.
 */
#include "app/examples/AssetBundleTestController.h"

#include "engine/core/Log.h"
#include "engine/render/Texture.h"

namespace Orvex {

void AssetBundleTestController::OnStart() {
    _request = ContentAssetRequest<Texture>(Scope(), assetReferenceKey);
    _request.Then([self = Ref<AssetBundleTestController>(this)](const std::shared_ptr<Texture>& picture) {
        if (self) self->_testImage->SetTexture(picture);
    });
    _request.Error([](const std::string& error) { Log::Error(error); });
}

}  // namespace Orvex
