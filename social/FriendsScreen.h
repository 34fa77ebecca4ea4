/*
 * Holds the state of the friends screen between redraws. The people belong to the shared Friends
 * service; the screen adds a sorted copy, the chosen order and the id of whoever the last answer
 * failed for. Follow polls while the screen is enabled, ShowPeople redraws from that state, and
 * Answer runs one request at a time through Settle.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/FoldButton.h"
#include "app/widgets/ListFace.h"
#include "app/widgets/SortPicker.h"
#include "engine/core/Flow.h"
#include "engine/ui/ListView.h"
#include "social/Friends.h"

namespace Orvex {

class CorvaneFriendService;
class InventoryManager;
class PlayerInventoryUpdate;
class PlayerProfileManager;
class SocialRow;

namespace PlatformAPI {
class LocalizationManager;
}

// Invitations, friends and those who have not answered yet.
class FriendsScreen : public Screen {
public:
    void OnCreate() override;
    void OnEnable() override;
    // Follow has no end of its own once the lists are known, so without this it would go on asking
    // for a disabled screen.
    void OnDisable() override { _following.Stop(); }

private:
    Task<> Follow();
    void ShowPeople();
    void SortFriends();
    void ShowFriend(PersonRow& row, const Friend& person);
    std::string LastTrade(const Friend& person) const;
    void ShowElsewhere(SocialRow& row, const FriendElsewhere& person);
    void OfferEnd(Button& row, const std::string& id);
    Task<> End(std::string id);
    void ShowOwnBoxes();
    // What is said about somebody, unless the last answer to them didn't get through.
    std::string About(const std::string& id, const std::string& text) const;
    using Act = Task<std::string> (FriendsScreen::*)(std::string id);  // ends with why it failed
    void Answer(Act act, std::string id);
    Task<> Settle(Act act, std::string id);
    // This and the next three are the acts for Answer: they share one signature, and an empty text
    // means success.
    Task<std::string> Accept(std::string id);
    Task<std::string> Decline(std::string id);
    Task<std::string> Cancel(std::string id);
    Task<std::string> Invite(std::string id);

    Slot<Button> _backButton{this, "backButton"}, _addButton{this, "addButton"},
        _gamesButton{this, "gamesButton"}, _boxesButton{this, "boxesButton"},
        _guideButton{this, "guideButton"};
    Slot<FoldButton> _invitationFold{this, "invitationFold"}, _friendFold{this, "friendFold"},
        _elsewhereFold{this, "elsewhereFold"}, _askedFold{this, "askedFold"};
    Slot<ListFace> _face{this, "face"};
    Slot<Node> _invitationGroup{this, "invitationGroup"}, _friendGroup{this, "friendGroup"},
        _elsewhereGroup{this, "elsewhereGroup"}, _askedGroup{this, "askedGroup"};
    Slot<Label> _count{this, "count"}, _invitationCount{this, "invitationCount"},
        _askedCount{this, "askedCount"}, _boxCount{this, "boxCount"};
    Slot<Picture> _boxesFull{this, "boxesFull"};
    Slot<SortPicker> _sort{this, "sort"};
    Slot<ListSection> _friends{this, "friends"}, _elsewhere{this, "elsewhere"};
    Slot<Column> _invitations{this, "invitations"}, _asked{this, "asked"};

    Inject<Friends> _all;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerProfileManager> _gates;
    Inject<CorvaneFriendService> _otherGames;
    Inject<SocialApi> _social;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Ref<ProfileTextureGenerator> _portraits;
    // A copy, so that sorting leaves the order in Friends alone; SortFriends refills it on each
    // redraw.
    std::vector<Friend> _sorted;
    Flow _following, _removing;
    // One task for accepting, declining, cancelling and inviting: while it runs, further taps on
    // these are dropped.
    Task<> _answering;
    std::string _failed;  // whom the last answer didn't reach
    // Place in the picker's labels: 0 by name, 1 by date with the newest friendship first, 2 by
    // level with the highest first.
    int _order = 0;
    bool _isReversed = false;  // the same order chosen again
};

}  // namespace Orvex
