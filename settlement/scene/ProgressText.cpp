/*
 * Adds a dot every half second until three stand behind the text, then starts again from the text
 * without dots.
 */
#include "settlement/scene/ProgressText.h"

#include "engine/ui/Graphic.h"

namespace Orvex {

Task<> ProgressText::Count() {
    constexpr size_t kDots = 3;
    auto& label = *Host().Get<Graphic>();
    const std::string text = label.Text().substr(0, label.Text().find_last_not_of('.') + 1);
    for (;;) {
        co_await Seconds(0.5f);
        label.SetText(label.Text().size() < text.size() + kDots ? label.Text() + "." : text);
    }
}

}  // namespace Orvex
