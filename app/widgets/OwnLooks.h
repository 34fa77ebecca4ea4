#pragma once

#include <nlohmann/json_fwd.hpp>

#include "engine/ui/Style.h"

namespace Orvex::UI {

// Looks that a layout gives one element in place of the usual ones, a list with one for each of its states:
//   "palette": ["sand", "#FFAD1D"], "icons": ["star"], "texts": ["No", "Yes"]
class OwnLooks {
public:
    void Configure(const nlohmann::json& look);
    Color ColorOf(size_t state, const Theme& theme, const Color& usual) const {
        return theme.FindColor(At(_colors, state, "")).value_or(usual);
    }
    std::string_view Icon(size_t state, std::string_view usual) const { return At(_icons, state, usual); }
    std::string_view Text(size_t state, std::string_view usual) const { return At(_texts, state, usual); }

private:
    using List = std::vector<std::string>;
    static std::string_view At(const List& list, size_t state, std::string_view usual) {
        return state < list.size() ? list[state] : usual;
    }
    List _colors, _icons, _texts;
};

}  // namespace Orvex::UI
