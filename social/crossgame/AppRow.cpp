/*
 * Fills one list row with a game and resets what an earlier use left, so ShowLevel and tap
 * handlers have to come after Show.
 */
#include "social/crossgame/AppRow.h"

namespace Orvex {

void AppRow::Show(const AppInfo& app, const std::string& name, const std::string& note) {
    _picture->SetIcon(app.GameImage);
    _name->SetText(name);
    _note->SetText(note);
    _note->Show(!note.empty());
    for (Element* part :
         std::initializer_list<Element*>{&*inviteButton, &*online, &*unseen, &*next, &*picked, &*_level})
        part->Hide();
    for (Slot<Button>* button : {&face, &inviteButton}) (*button)->Clicked.Clear();
    // A row that was faded out would stay invisible without this.
    Host().GetOrAdd<CanvasGroup>().SetAlpha(1);
}

void AppRow::ShowLevel(const std::string& level) {
    _level->SetText(level);
    _level->Show();
}

}  // namespace Orvex
