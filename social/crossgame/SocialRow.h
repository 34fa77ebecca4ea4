#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// As players see it: an accent belongs to its letter.
std::string FirstLetter(const std::string& text);

// A game, a person or an address, with what is said about it and what can be done. What a list doesn't fill
// stays away.
class SocialRow : public Component {
public:
    // Without an icon there is the first letter of the name.
    void Show(const std::string& icon, const std::string& name, const std::string& note);
    // A level, or a few words.
    void ShowChip(const std::string& text);
    void ShowPicked(bool isPicked);
    // To one line, from now on.
    void ShortenNote();

    Slot<Button> face{this, "face"}, inviteButton{this, "inviteButton"};
    Slot<Panel> online{this, "online"}, unseen{this, "unseen"};
    Slot<Picture> next{this, "next"};

private:
    Slot<Picture> _picture{this, "picture"}, _picked{this, "picked"};
    Slot<Label> _letter{this, "letter"}, _name{this, "name"}, _note{this, "note"}, _chip{this, "chip"};
};

}  // namespace Orvex
