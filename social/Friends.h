#pragma once

#include <set>
#include <span>

#include "avatar/PersonRow.h"
#include "engine/core/Task.h"
#include "protocol/Forward.h"
#include "social/TradeStatus.h"

namespace Corvane::Platform::Protos {
class PlayerSummaryProto;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class SocialApi;

namespace PlatformAPI {
class LocalizationManager;
}

struct Friend : Acquaintance {
    bool isOnline = false;
    int hearts = 0;
    int points = 0, nextPoints = 1;  // towards the next heart
    std::shared_ptr<const Trading::OrvexTradingMessageProto> fromMe, toMe;
    // None for a box that isn't there.
    const Inventory::TradeBoxProto* BoxFromMe() const;
    const Inventory::TradeBoxProto* BoxToMe() const;
};

// Plays others of the maker's games.
struct FriendElsewhere {
    std::string id, name;
    bool isInvited = false;  // to this one
};

// Friends or invitations are others now.
struct FriendsChanged {};

Acquaintance AcquaintanceOf(const Corvane::Platform::Protos::PlayerSummaryProto& player);

// Everybody whom the player knows. All screens with friends show this; it is asked for anew, not kept in step
// by hand. Of friends the list says little more than their names: whoever shows one calls LookAt.
class Friends : public Service {
public:
    const std::vector<Friend>& All() const { return _friends; }
    const std::vector<FriendElsewhere>& Elsewhere() const { return _elsewhere; }
    const std::vector<Acquaintance>& Invitations() const { return _invitations; }
    const std::vector<Acquaintance>& Asked() const { return _asked; }
    const Friend* Find(std::string_view id) const;
    const FriendElsewhere* FindElsewhere(std::string_view id) const;
    // Or they are friends already: an answer may get lost, the lists tell.
    bool HasAsked(std::string_view id) const;
    bool AreKnown() const { return _areKnown; }
    // With those who play elsewhere.
    size_t Count() const { return _friends.size() + _elsewhere.size(); }
    // No more than the settings allow; the server has the last word.
    bool HasRoom() const;
    // Whether friends send each other boxes in this game.
    bool MayTrade() const;
    TradeState StateOf(const Friend& other) const;
    // How long they have been friends, or an invitation waits: "today", "3 days ago"
    std::string Since(const Acquaintance& person) const;

    // False when the service can't say; what is known remains.
    Task<bool> Refresh();
    // Asks once for their looks, level, wish and whether they are here. FriendsChanged follows.
    void LookAt(const std::string& id);
    // Ends when all have been looked at.
    Task<> LookAtAll();
    // From now on they are asked for again: people come, go and change.
    void LookAnew() { _seen.clear(); }

private:
    struct Lists {
        std::vector<Friend> here;
        std::vector<FriendElsewhere> elsewhere;
    };
    Task<bool> ReadList(Lists& friends);
    void Keep(Lists friends);
    Task<> ReadDetails();
    Task<bool> ReadPage(std::span<const std::string> ids);

    Inject<SocialApi> _social;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlatformAPI::LocalizationManager> _texts;
    bool _areKnown = false;
    std::vector<Friend> _friends;
    std::vector<FriendElsewhere> _elsewhere;
    std::vector<Acquaintance> _invitations, _asked;
    std::set<std::string> _seen;
    std::vector<std::string> _unread;  // of those
    Task<> _reading;
};

}  // namespace Orvex
