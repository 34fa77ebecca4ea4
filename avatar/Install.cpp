/*
 * Fills the container with the avatar services. One read of wardrobe.json feeds clothes, colours
 * and body shapes; the other three services are made without data.
 */
#include "avatar/Install.h"

#include <nlohmann/json.hpp>

#include "avatar/AvatarStudio.h"
#include "avatar/NewGame.h"
#include "avatar/ProfileTextureGenerator.h"
#include "avatar/UniversalAvatarSettings.h"
#include "avatar/model/ClothingMappings.h"
#include "engine/device/Files.h"
#include "engine/device/Json.h"

namespace Orvex {

// Lets get<BodyShapeMappings>() read each shape. The JSON keys have to equal the field names, and
// a missing one throws.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(BodyShape, upperBodyBlendShapes, lowerBodyBlendShapes)

void InstallAvatar(Container& scene) {
    const nlohmann::json wardrobe = LoadJson(scene.Get<Files>().Shipped() / "wardrobe.json");
    scene.Single<ClothingMappings>(wardrobe.at("clothes"));
    scene.Single<UniversalAvatarSettings>(UniversalAvatarSettings(wardrobe.at("colors")));
    scene.Single<BodyShapeMappings>(wardrobe.at("bodyShapes").get<BodyShapeMappings>());
    scene.Single<NewGame>();
    scene.Single<AvatarStudio>();
    scene.Single<ProfileTextures>();
}

}  // namespace Orvex
