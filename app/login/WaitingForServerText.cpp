/*
 * Runs an endless task that writes the translated text with one of six dot patterns behind it,
 * 1.625 seconds for a full round. Reset starts it anew and Failed ends it.
 */
#include "app/login/WaitingForServerText.h"

#include "engine/ui/Ui.h"

namespace Orvex {

void WaitingForServerText::Failed(std::string msg) {
    // Stopped first, or the next pattern would overwrite the message.
    _waiting.Stop();
    SetText(std::move(msg));
}

void WaitingForServerText::Reset() {
    _waiting.Stop();
    _waiting = Wait();
}

Task<> WaitingForServerText::Wait() {
    static constexpr struct {
        const char* dots;
        double seconds;
    } kTexts[] = {{" . . .", 0.125}, {"   . .", 0.125}, {"     .", 0.125},
                  {"      ", 1},     {" .    ", 0.125}, {" . .  ", 0.125}};
    const std::string text = Ui::In(Scope()).TextFor("WAITING FOR SERVER");
    for (size_t i = 0;; i = (i + 1) % std::size(kTexts)) {
        SetText(text + kTexts[i].dots);
        co_await Seconds(kTexts[i].seconds);
    }
}

}  // namespace Orvex
