/*
 * Turns typed or pasted text into a code of fixed length and hands it to a callback. A change of
 * the field is tidied by Arrange, OfferPaste then relabels the button, and Finish sends the code
 * unless the button has to be pressed. The button pastes while the clipboard holds a usable code
 * and sends otherwise.
 */
#include "social/CodeEntry.h"

#include "app/screens/SecondTapGuard.h"
#include "engine/device/Device.h"

namespace Orvex {

std::string DigitsOf(std::string text) {
    std::erase_if(text, [](char letter) { return letter < '0' || letter > '9'; });
    return text;
}
std::string InGroups(const std::string& code) {
    std::string text;
    for (size_t i = 0; i < code.size(); ++i) {
        // Testing `i` first keeps a space from leading: "12345678" gets its space before index 4
        // and becomes "1234 5678".
        if (i && i % 4 == 0) text += ' ';
        text += code[i];
    }
    return text;
}

void CodeEntry::OnCreate() {
    _result->Hide();
    _sendButton->Clicked.Add(*this, [this] {
        const std::string copied = CodeToPaste();
        if (copied.empty()) return Finish();
        _input->SetValue(InGroups(copied));
        if (awaitsButton) _sendButton->Host().GetOrAdd<SecondTapGuard>().Await();
    });
    _input->Changed.Add(*this, [this] {
        Arrange();
        OfferPaste();
        if (!awaitsButton) Finish();
    });
}

void CodeEntry::SetUp(size_t digits, std::string action, Send send, std::function<std::string()> own) {
    _digits = digits;
    _action = std::move(action);
    _send = std::move(send);
    _own = std::move(own);
    OfferPaste();
}
void CodeEntry::OnFocus(bool focused) {
    if (focused) OfferPaste();
}

void CodeEntry::Clear() {
    _input->SetValueWithoutNotify("");
    OfferPaste();
}
void CodeEntry::Refuse(const std::string& text) {
    Clear();
    _result->Show();
    _result->SetText(text);
}

// What has been copied, if it may be a code and the player has written nothing.
std::string CodeEntry::CodeToPaste() const {
    std::string copied = _device->Clipboard();
    std::erase(copied, ' ');
    const bool isCode = copied.size() == _digits && DigitsOf(copied) == copied;
    return isCode && _input->Value().empty() && !(_own && copied == _own()) ? copied : "";
}
// Short codes can't be sent.
void CodeEntry::OfferPaste() {
    const bool canPaste = !CodeToPaste().empty();
    _sendButton->SetTextKey(canPaste ? "Paste" : _action);
    _sendButton->SetInteractable(canPaste || DigitsOf(_input->Value()).size() == _digits);
}

// As codes are shown, and no longer than one. The caret stays behind its digit.
void CodeEntry::Arrange() {
    const std::string digits = DigitsOf(_input->Value()).substr(0, _digits);
    // Counted in digits, so that added spaces don't shift the caret: "12345" with the caret at 5
    // becomes "1234 5" with the caret at 6.
    const size_t before = DigitsOf(_input->Value().substr(0, _input->Caret())).size();
    const size_t caret = InGroups(digits.substr(0, before)).size();
    // No notice here, as this runs inside the Changed handler and would set it off again.
    _input->SetValueWithoutNotify(InGroups(digits));
    _input->Select(caret, caret);
}

void CodeEntry::Finish() {
    const std::string code = DigitsOf(_input->Value());
    // Before SetUp `_digits` is 0 and an empty field would match it, with no `_send` to call.
    if (code.empty() || code.size() != _digits || _sending.Running()) return;
    _result->Hide();
    _sending = _send(code);
}

}  // namespace Orvex
