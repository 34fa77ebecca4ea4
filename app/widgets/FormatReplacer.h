#pragma once

#include "engine/ui/Graphic.h"

namespace Orvex {

// Shows its text with some parts of it replaced, in the order of the list.
class FormatReplacer : public Label {
public:
    std::vector<std::pair<std::string, std::string>> Replacements;

protected:
    std::string ShownText() const override;
};

}  // namespace Orvex
