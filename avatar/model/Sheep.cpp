/*
 * Dresses the figure on creation in its four Tolka pieces and gives each slot the same pale cloth
 * and dark skin.
 */
#include "avatar/model/Sheep.h"

namespace Orvex {

void Sheep::OnCreate() {
    for (const auto& [slot, id] :
         {std::pair(Slot::Hair, "TolkaHair"), std::pair(Slot::Head, "TolkaHead"),
          std::pair(Slot::Upper, "TolkaUpper"), std::pair(Slot::Lower, "TolkaLower")}) {
        Wear(slot, id);
        SetCloth(slot, Rgb(0xFFFDF6));
        SetSkin(slot, Rgb(0x5B4C55));
    }
}

}  // namespace Orvex
