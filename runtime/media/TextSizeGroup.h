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

    // For those who set up a group: the largest size, of its own or else of its texts, holds for the longest;
    // the log learns how long and how large each text is.
    void AddCurrentSize();
    void PrintTextInfo() const;

private:
    size_t _maxCharacterCount = 0;
};

}  // namespace Orvex
