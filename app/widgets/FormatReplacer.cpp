/*
 * Replaces in a copy, pair by pair, so a later pair also finds what an earlier one put in, while
 * the stored text stays as it was.
 */
#include "app/widgets/FormatReplacer.h"

#include "runtime/text/ReplaceText.h"

namespace Orvex {

std::string FormatReplacer::ShownText() const {
    std::string text = Text();
    for (const auto& [match, replacement] : Replacements) Utils::ReplaceAll(text, match, replacement);
    return text;
}

}  // namespace Orvex
