#include "runtime/text/Highlights.h"

namespace Orvex {

std::string SwapHighlights(std::string text) {
    for (const auto& [mark, markup] :
         {std::pair<std::string_view, std::string_view>("<tag>", "<b><color=#D26818>"),
          {"<off>", "</b></color>"}})
        for (size_t at = 0; (at = text.find(mark, at)) != text.npos; at += markup.size())
            text.replace(at, mark.size(), markup);
    return text;
}

}  // namespace Orvex
