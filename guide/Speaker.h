#pragma once

#include "avatar/CustomUiAvatar.h"

namespace Orvex {

// Wendra, who shows players the game.
class Speaker : public CustomUiAvatar {
public:
    // As the catalogue of people has her.
    static const Inventory::AvatarProto& Look(Container& scope);

    void SetTalks(bool talks);
    void OnEnable() override;
};

}  // namespace Orvex
