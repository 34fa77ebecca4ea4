/*
 * Reads three optional string lists from a layout's JSON; a missing key keeps the present list.
 */
#include "app/widgets/OwnLooks.h"

#include <nlohmann/json.hpp>

namespace Orvex::UI {

void OwnLooks::Configure(const nlohmann::json& look) {
    for (auto [key, list] : {std::pair("palette", &_colors), {"icons", &_icons}, {"texts", &_texts}})
        *list = look.value(key, *list);
}

}  // namespace Orvex::UI
