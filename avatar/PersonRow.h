#pragma once

#include "app/screens/ScreenSignals.h"
#include "app/widgets/FactionVisuals.h"
#include "app/widgets/OnlineStatusPip.h"

namespace Orvex {

class ProfileTextureGenerator;

inline constexpr ScreenId<> kFriends{"Friends"}, kAddFriend{"AddFriend"}, kTradeBoxes{"TradeBoxes"};

// Somebody among the player's friends waits for them.
struct FriendsWaiting {
    bool IsTrue;
};
// The player's own, across the maker's games; it opens with nothing.
inline constexpr ScreenId<std::string> kMyCorvaneProfile{"MyCorvaneProfile"};

// Somebody else, as lists show them. Names are texts from outside.
struct Acquaintance {
    std::string id, name;
    Faction::FactionColor faction{};
    int level = 0;
    int64_t sinceMs = 0;  // friends, or invited
    std::shared_ptr<const Inventory::AvatarProto> avatar;
    Resource::ResourceType prefers{};
};

Acquaintance AcquaintanceOf(const Core::ClientPlayerProto& player);

// A face, a faction and a name, with what can be done. What a list doesn't fill stays away.
class PersonRow : public Component {
public:
    void Show(const Acquaintance& person, ProfileTextureGenerator& portraits, const std::string& about);
    void ShowOnline(bool isOnline) { _online->ShowFriendOnline(isOnline); }

    Slot<Button> face{this, "face"}, yesButton{this, "yesButton"}, noButton{this, "noButton"},
        box{this, "box"};
    Slot<Label> hearts{this, "hearts"}, amount{this, "amount"};
    Slot<Picture> next{this, "next"};

private:
    Slot<Picture> _portrait{this, "portrait"};
    Slot<OnlineStatusPip> _online{this, "online"};
    Slot<UI::FactionImage> _faction{this, "faction"};
    Slot<Label> _name{this, "name"}, _note{this, "note"}, _level{this, "level"};
    std::string _look;
};

}  // namespace Orvex
