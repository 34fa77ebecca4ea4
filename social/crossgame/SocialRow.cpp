/*
 * Fills one row of a list that may be used again for another entry. Show comes first: it hides the
 * optional parts and drops the old click handlers, so chips, marks and handlers belong after it.
 */
#include "social/crossgame/SocialRow.h"

#include <unicode/brkiter.h>

namespace Orvex {

std::string FirstLetter(const std::string& text) {
    UErrorCode error = U_ZERO_ERROR;
    static const std::unique_ptr<icu::BreakIterator> letters(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), error));
    const auto all = icu::UnicodeString::fromUTF8(text);
    letters->setText(all);
    letters->first();
    std::string letter;
    const int32_t end = letters->next();
    // An empty text has no boundary after the start, so DONE gives "". An "e" followed by a
    // combining accent comes back as both code points.
    return end == icu::BreakIterator::DONE ? "" : all.tempSubString(0, end).toUTF8String(letter);
}

void SocialRow::Show(const std::string& icon, const std::string& name, const std::string& note) {
    _picture->SetIcon(icon);
    _letter->SetText(icon.empty() ? FirstLetter(name) : "");
    _name->SetText(name);
    _note->SetText(note);
    _note->Show(!note.empty());
    for (Element* part :
         std::initializer_list<Element*>{&*inviteButton, &*online, &*unseen, &*next, &*_picked, &*_chip})
        part->Hide();
    // Otherwise a row filled twice would also answer for its earlier entry.
    for (Slot<Button>* button : {&face, &inviteButton}) (*button)->Clicked.Clear();
    Host().GetOrAdd<CanvasGroup>().SetAlpha(1);
}

void SocialRow::ShowChip(const std::string& text) {
    _chip->SetText(text);
    _chip->Show();
}

void SocialRow::ShortenNote() {
    Style style = _note->GetStyle();
    style.text.maxLines = 1;
    _note->SetStyle(style);
}

void SocialRow::ShowPicked(bool isPicked) {
    face->SetStyle(isPicked ? "item picked" : "item");
    _picked->Show(isPicked);
}

}  // namespace Orvex
