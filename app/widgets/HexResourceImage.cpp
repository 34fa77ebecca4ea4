/*
 * Turns a resource's number into the name of an icon, for itself and for MainSprite if there is
 * one.
 */
#include "app/widgets/HexResourceImage.h"

#include "protocol/inventory/Resource.pb.h"

namespace Orvex::UI {

void HexResourceImage::SetResourceType(Resource::ResourceType resourceType) {
    static constexpr std::string_view kIcons[] = {"",      "grain", "lumber",       "wool",
                                                  "brick", "ore",   "researchPoint"};
    // The names must stand in the order of the enum's values; a number beyond them clears the
    // icon.
    const std::string_view icon = size_t(resourceType) < std::size(kIcons) ? kIcons[resourceType] : "";
    SetIcon(icon);
    if (MainSprite) MainSprite->SetIcon(icon);
}

}  // namespace Orvex::UI
