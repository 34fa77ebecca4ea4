#pragma once

#include "engine/ui/Graphic.h"

namespace Orvex {

// The title of a screen.
class Title : public Label {
public:
    const char* Kind() const override { return "label title"; }
    void Init(std::string title) { SetText(std::move(title)); }
};

}  // namespace Orvex
