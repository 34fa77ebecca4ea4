#pragma once

#include <deque>
#include <set>

#include "engine/ui/Widgets.h"
#include "social/Friends.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

class MapMoments;
class OrvexTelemetry;
class SeasonUtility;

// Something that the player doesn't know yet.
struct FriendNotice {
    enum Kind { Asks, IsFriend, HasSentBox } kind;
    std::string name;
    bool operator==(const FriendNotice&) const = default;
};

// What the player has been told of. The first friends and invitations that are seen count as known; boxes are
// always told.
class FriendMemory {
public:
    std::vector<FriendNotice> Compare(const std::vector<Friend>& friends,
                                      const std::vector<Acquaintance>& invitations,
                                      const std::vector<FriendElsewhere>& elsewhere = {});
    // Friends and boxes are remembered on the device.
    void Load(const StoredSettings& settings);
    void Save(StoredSettings& settings) const;

private:
    std::vector<std::string> _friends;
    std::map<std::string, int> _boxes;  // the last one of each friend
    std::set<std::string> _invitations;
    bool _knowsFriends = false, _knowsInvitations = false;
};

// A line on the map that leads to the friends.
class FriendToast : public Component {
public:
    void OnJoin() override;
    void OnCreate() override;
    Task<> Play(const char* icon, std::string title, std::string text);

private:
    Slot<Button> _face{this, "face"};
    Slot<Picture> _icon{this, "icon"};
    Slot<Label> _title{this, "title"}, _text{this, "text"};
};

// Tells on the map who has asked, who has agreed and who has sent a box. A mark stays until the player looks
// at their friends.
class FriendNews : public Service {
public:
    void OnCreate() override;

private:
    bool IsDue();
    Task<> Look();
    Task<> Tell();

    Inject<Friends> _all;
    Inject<MapMoments> _moments;
    Inject<OrvexTelemetry> _telemetry;
    Inject<SeasonUtility> _season;
    Inject<StoredSettings> _settings;
    Inject<PlatformAPI::LocalizationManager> _texts;
    FriendMemory _memory;
    std::deque<FriendNotice> _notices;
    double _lastAsked = 0, _onMap = 0, _pause = 6;  // seconds
    Task<> _looking;
};

}  // namespace Orvex
