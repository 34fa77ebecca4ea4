#include "app/examples/AssetBundleTestController.h"

#include "engine/render/Texture.h"

namespace Orvex {

void AssetBundleTestController::OnStart() {
    _request = ContentAssetRequest<Texture>(Scope(), assetReferenceKey);
    _request.Then([self = Ref<AssetBundleTestController>(this)](const std::shared_ptr<Texture>& picture) {
        if (self) self->_testImage->SetTexture(picture);
    });
}

}  // namespace Orvex
