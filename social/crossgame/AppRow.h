#pragma once

#include "engine/ui/Widgets.h"
#include "social/crossgame/AppInfoList.h"

namespace Orvex {

// One of the maker's games, with what is said about it: played, offered, new, or asked for. What a list
// doesn't fill stays away.
class AppRow : public Component {
public:
    void Show(const AppInfo& app, const std::string& name, const std::string& note);
    void ShowLevel(const std::string& level);

    Slot<Button> face{this, "face"}, inviteButton{this, "inviteButton"};
    Slot<Panel> online{this, "online"}, unseen{this, "unseen"};
    Slot<Picture> next{this, "next"}, picked{this, "picked"};

private:
    Slot<Picture> _picture{this, "picture"};
    Slot<Label> _name{this, "name"}, _note{this, "note"}, _level{this, "level"};
};

}  // namespace Orvex
