#pragma once

#include "app/screens/ScreenSignals.h"
#include "protocol/Forward.h"

namespace Orvex {

// A Fabled Harvest from the room to its rewards, each screen with the room's record.
using HarvestRecord = FabledHarvest::Rpc::FabledHarvestResponseProto;
inline constexpr ScreenId<std::string> kFabledHarvestLobby{"FabledHarvestLobbyViewUI"};  // the event's id
inline constexpr ScreenId<HarvestRecord> kFabledHarvestGame{"FabledHarvestDiceGame"},
    kFabledHarvestComplete{"FabledHarvestCompleteViewUI"};

// Friends can be called into the room while it waits.
struct HarvestRoom {
    std::string gameId, poiId;
    int64_t roomId = 0;
};
inline constexpr ScreenId<HarvestRoom> kInviteToHarvest{"FabledHarvestInviteFriendsViewUI"};

// The player comes because a friend waits there. Follows the screen about that event.
struct InvitedToFabledHarvest {
    std::string SenderId;
};

// In place of the screen that is open.
template <class T>
OpenScreenSignal Instead(ScreenId<T> screen, std::type_identity_t<T> what) {
    OpenScreenSignal signal = screen.With(std::move(what));
    signal.CloseCurrentScreen = true;
    return signal;
}

}  // namespace Orvex
