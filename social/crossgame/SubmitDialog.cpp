/*
 * Runs a dialog that sends a text and asks again after an error. Run fills the parts, then waits
 * for a button; Check cleans the field at the start, after each change and after each failed try.
 * Both text filters walk UTF-8 by code point through Letters, so no letter is cut in half.
 */
#include "social/crossgame/SubmitDialog.h"

#include <unicode/utf8.h>

namespace Orvex {

namespace {

// `keep(letter)` for each letter of a text.
template <class F>
std::string Letters(std::string_view text, F keep) {
    std::string kept;
    for (int32_t at = 0, size = int32_t(text.size()); at < size;) {
        const int32_t begin = at;
        UChar32 letter;
        U8_NEXT(text.data(), at, size, letter);
        if (keep(letter)) kept += text.substr(begin, at - begin);
    }
    return kept;
}

}  // namespace

std::string FilterOutEmojis(std::string_view text) {
    constexpr UChar32 kPictureFollows = 0xFE0F, kJoiner = 0x200D;
    bool isJoined = false;
    return Letters(text, [&](UChar32 letter) {
        // The exchange stands first so that it runs for each letter, whatever the other tests say.
        // It also drops the letter after a joiner: in "a", joiner, "b", "c" the "b" goes too.
        const bool isLeftOut = std::exchange(isJoined, letter == kJoiner) || letter > 0xFFFF ||
                               letter == kPictureFollows || letter == kJoiner;
        return !isLeftOut;
    });
}

std::string FirstUnits(std::string_view text, int units) {
    // Once units is below zero it stays there, so the result is an unbroken beginning: with 3
    // units, "ab🌻c" gives "ab", without the "c".
    return Letters(text, [&](UChar32 letter) { return (units -= letter > 0xFFFF ? 2 : 1) >= 0; });
}

void SubmitDialog::Check(const Question& question) {
    std::string text = question.isName ? FilterOutEmojis(_field->Value()) : _field->Value();
    if (question.limit) text = FirstUnits(text, question.limit);
    // Without notifying, or the correction would call Check again through Changed.
    if (text != _field->Value()) _field->SetValueWithoutNotify(text);
    _sendButton->SetInteractable(!question.isName || !text.empty());
}

Task<std::optional<std::string>> SubmitDialog::Run(Question question) {
    const auto show = [](Graphic& part, const std::string& text) {
        part.SetTextKey(text);
        part.Show(!text.empty());
    };
    show(*_title, question.title);
    show(*_description, question.description);
    show(*_about, question.about);
    _body->SetText(question.body);
    _letter->Show(!question.body.empty());
    _field->Show(question.limit > 0);
    _field->SetPlaceholder(question.placeholder);
    _field->SetValueWithoutNotify(question.text);
    _sendButton->SetTextKey(question.yes);
    _cancelButton->SetTextKey(question.no);
    _error->Hide();
    _field->Changed.Add(*this, [this, &question](const std::string&) { Check(question); });
    Check(question);
    for (;;) {
        const Button* answer = co_await Choice(*_sendButton, *_cancelButton);
        if (answer != &*_sendButton) co_return std::nullopt;
        // Kept before the wait, so that what is returned is what was sent.
        const std::string text = _field->Value();
        _sendButton->SetInteractable(false);
        const std::string error = co_await question.send(text);
        if (error.empty()) co_return text;
        _error->SetText(error);
        _error->Show();
        // Makes the send button usable again if the text allows it.
        Check(question);
    }
}

}  // namespace Orvex
