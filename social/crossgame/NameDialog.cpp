/*
 * Cleans up names while they are typed and runs the dialog that saves them. Both text filters walk
 * the UTF-8 text through Letters and differ in what they keep. Run fills the widgets and then
 * loops between the player's choice and the save, while Check applies the question's rules to the
 * field at the start, after each change and after a failed save.
 */
#include "social/crossgame/NameDialog.h"

#include <unicode/utf8.h>

namespace Orvex {

namespace {

// `keep(letter)` for each letter of a text.
template <class F>
std::string Letters(std::string_view text, F keep) {
    std::string kept;
    // U8_NEXT moves `at` past one letter, so the bytes from `begin` to `at` are that letter.
    // Malformed bytes give a negative value, which both filters below treat like a letter up to
    // 0xFFFF.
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
        // The exchange has to come first: behind another operand of || it would be skipped for
        // some letters and isJoined would go stale. In U+1F3C3 U+200D U+2642 U+FE0F the third is
        // small enough to stay and goes only because it follows a joiner.
        const bool isLeftOut = std::exchange(isJoined, letter == kJoiner) || letter > 0xFFFF ||
                               letter == kPictureFollows || letter == kJoiner;
        return !isLeftOut;
    });
}

std::string FirstUnits(std::string_view text, int units) {
    // `units` only sinks, so once a letter doesn't fit, none after it does, and the result is a
    // true beginning of the text. With 2 units, "a", an emoji and "b" leave 1, -1 and -2, so just
    // "a" stays.
    return Letters(text, [&](UChar32 letter) { return (units -= letter > 0xFFFF ? 2 : 1) >= 0; });
}

void NameDialog::Check(const Question& question) {
    std::string name = question.isPlain ? FilterOutEmojis(_name->Value()) : _name->Value();
    // Cut after filtering, so that emojis which are dropped anyway don't use up the limit.
    name = FirstUnits(name, question.limit);
    if (name != _name->Value()) _name->SetValueWithoutNotify(name);
    _saveButton->SetInteractable(!question.isPlain || !name.empty());
}

Task<std::optional<std::string>> NameDialog::Run(Question question) {
    _title->SetTextKey(question.title);
    _description->SetTextKey(question.description);
    _about->SetText(question.about);
    _about->Show(!question.about.empty());
    _name->SetPlaceholder(question.placeholder);
    _name->SetValueWithoutNotify(question.name);
    _saveButton->SetTextKey(question.yes);
    _cancelButton->SetTextKey(question.no);
    _error->Hide();
    _name->Changed.Add(*this, [this, &question](const std::string&) { Check(question); });
    // The name was set without notifying, so the handler hasn't seen it yet.
    Check(question);
    for (;;) {
        const Button* answer = co_await Choice(*_saveButton, *_cancelButton);
        if (answer != &*_saveButton) co_return std::nullopt;
        const std::string name = _name->Value();
        _saveButton->SetInteractable(false);
        const std::string error = co_await question.save(name);
        if (error.empty()) co_return name;
        _error->SetText(error);
        _error->Show();
        // Turns the save button on again, but by the same rule as before, and the loop then waits
        // for another try.
        Check(question);
    }
}

}  // namespace Orvex
