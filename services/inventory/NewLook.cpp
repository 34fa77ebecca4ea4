/*
 * Builds the starting avatar from fixed style numbers, three supplied colours and four channels
 * that have only a type.
 */
#include "services/inventory/NewLook.h"

#include "protocol/inventory/OrvexInventory.pb.h"

namespace Orvex {

using namespace Inventory;

AvatarProto NewLook(const std::function<float()>& color) {
    AvatarProto avatar;
    avatar.set_hair_style(1);
    avatar.set_ethnicity(1);
    // One call for each colour, so the order here decides which value goes to skin, hair and eyes.
    avatar.set_skin_color(color());
    avatar.set_hair_color(color());
    avatar.set_eye_color(color());
    for (const AvatarChannelType type : {HAIR, HEAD, UPPER_BODY, LOWER_BODY})
        avatar.add_channels()->set_type(type);
    return avatar;
}

}  // namespace Orvex
