/*
 * Switches one placeholder between a loading state and a message with an optional button; both
 * ways go through Show, which activates the host and decides which slots are visible.
 */
#include "app/widgets/ListFace.h"

namespace Orvex {

void ListFace::OnCreate() {
    _actionButton->Clicked.Add(*this, [this] {
        // Copied before the call, because the callback may itself call ShowEmpty and replace _then
        // while it is running.
        const auto then = _then;
        if (then) then();
    });
}

void ListFace::Show(bool isLoading) {
    Host().SetActive(true);
    _dots->Show(isLoading);
    _picture->Show(!isLoading);
    _heading->Show(!isLoading);
    _text->Show(!isLoading);
    if (isLoading) _actionButton->Hide();
}

void ListFace::ShowLoading() { Show(true); }

void ListFace::ShowEmpty(std::string_view icon, const std::string& heading, const std::string& text,
                         const std::string& action, std::function<void()> then) {
    Show(false);
    _picture->SetIcon(icon);
    _heading->SetTextKey(heading);
    _text->SetTextKey(text);
    _actionButton->Show(!action.empty());
    _actionButton->SetTextKey(action);
    _then = std::move(then);
}

void ListFace::ShowFailed(std::function<void()> retry, const std::string& text) {
    ShowEmpty("offline", "That did not work", text, "Try again", std::move(retry));
}

}  // namespace Orvex
