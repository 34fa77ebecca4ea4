#pragma once

#include "avatar/CustomUiAvatar.h"

namespace Orvex {

// Wendra, who shows players the game.
class Speaker : public CustomUiAvatar {
public:
    void SetTalks(bool talks);
    void OnEnable() override;
};

}  // namespace Orvex
