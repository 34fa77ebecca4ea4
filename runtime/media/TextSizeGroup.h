#pragma once

#include "engine/ui/Graphic.h"

namespace Orvex {

// Gives several texts one size, that of the longest. It never grows back.
class TextSizeGroup : public Component {
public:
    struct SizeConstraints {
        size_t CharacterCount;
        float FontSize;
    };
    std::vector<Ref<Graphic>> Texts;
    // The first whose count is enough; for longer texts the smallest size.
    std::vector<SizeConstraints> Sizes;

    void OnEnable() override { UpdateFontSize(); }
    void OnLateUpdate() override;
    void UpdateFontSize();

private:
    size_t _maxCharacterCount = 0;
};

}  // namespace Orvex
