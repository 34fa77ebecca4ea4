#include "guide/Speaker.h"

#include "engine/core/Euler.h"
#include "engine/render/Camera.h"
#include "protocol/inventory/OrvexInventory.pb.h"

namespace Orvex {

using namespace Inventory;

static AvatarProto Look() {
    AvatarProto look;
    look.set_skin_color(0.4f);
    look.set_hair_color(0.93f);
    look.set_eye_color(0.5f);
    for (const auto& [channel, clothing] :
         {std::pair(HAIR, "ClothingItem_HairBraids"), std::pair(HEAD, "ClothingItem_HeadB"),
          std::pair(UPPER_BODY, "ClothingItem_UpperCloak"),
          std::pair(LOWER_BODY, "ClothingItem_LowerLong")}) {
        auto& worn = *look.add_channels();
        worn.set_type(channel);
        worn.set_clothing_id(clothing);
    }
    return look;
}

void Speaker::OnEnable() {
    CustomUiAvatar::OnEnable();
    SetAvatar(Look());
    CharacterContainer()->Host().SetLocalRotation(FromEuler({0, -18, 0}));
    // Down to the hands, which the text hides.
    Eye().SetLocalPosition({0, 6.7f, 20});
    Eye().Get<Camera>()->orthographicSize = 2.75f;
}

void Speaker::SetTalks(bool talks) {
    if (AvatarContainer* figure = CharacterContainer()) figure->talks = talks;
}

}  // namespace Orvex
