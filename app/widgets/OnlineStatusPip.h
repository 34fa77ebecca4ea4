#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Graphic.h"

namespace Orvex {

class SocialApi;

// A dot beside somebody who plays just now.
class OnlineStatusPip : public Panel {
public:
    const char* Kind() const override { return "panel pip"; }
    // For the player: whether others can see it, also when that changes. Stays as it was if the server can't
    // say.
    Task<> ShowMeOnline();
    void ShowFriendOnline(bool isOnline);

    void OnCreate() override { SetAlpha(0); }

private:
    bool _isMe = false;
    Inject<SocialApi> _social;
    Tween _fade;
};

}  // namespace Orvex
