#pragma once

#include "sightframe/remote/RemoteConnection.h"

namespace Sightframe {

// Raises a failure for a version that is none.
std::unique_ptr<IRemoteConnectionCompat> MakeTransport(RemoteConnection::Version version, Container& scope,
                                                       IRemoteConnectionCompat::Hear hear);

// All messages travel in this on the cable.
struct RemoteMessage {
    Bytes Contents, ID;
    static constexpr std::string_view kName = "Sightframe.Remote.RemoteMessageHandler+Data";
    static void Fields(auto field, auto& self) {
        field("Contents", self.Contents);
        field("ID", self.ID);
    }
};

}  // namespace Sightframe
