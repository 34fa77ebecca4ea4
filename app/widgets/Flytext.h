#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// A short text that pops up, rises and fades: `Flytext::At(element, "x2")`.
class Flytext : public Component {
public:
    // Over an element, and gone afterwards.
    static Task<> At(Element& element, std::string text, std::string_view icon = "");

    void SetIcon(std::string_view icon);
    void MultiplyFontSize(float times);
    // Ends when it has faded; at once while it still floats.
    Task<> Play(std::string text);

    void OnCreate() override { _label->Hide(); }

private:
    Slot<Label> _label{this, "label"};
    bool _isPlaying = false;
};

}  // namespace Orvex
