#pragma once

#include "game/Game.h"
#include "standins/ClientLibraries.h"
#include "standins/ContentStore.h"
#include "standins/HelpDesk.h"
#include "standins/PhotoAlbum.h"
#include "standins/PositionSource.h"
#include "standins/ar/SharedYard.h"
#include "standins/phone/Phone.h"
#include "standins/plugin/Plugin.h"
#include "standins/server/Server.h"
#include "standins/server/town/MapServer.h"
#include "standins/signin/AccountChooser.h"
#include "standins/signin/KidsAccounts.h"
#include "standins/web/SocialApp.h"
#include "standins/web/WebViews.h"

namespace Orvex::StandIns {

// Everything that answers the game on this machine.
class StandIns {
public:
    struct Options {
        std::filesystem::path content = Files::Content();
        std::filesystem::path world;  // where the server keeps its world
        std::vector<PositionSource::Waypoint> route{kStart};
        // Seconds since 1970. When given, nothing works on by itself: the frames of the game drive it all.
        std::function<double()> clock;
        Server* server = nullptr;  // of another client in the same world
    };
    static constexpr PositionSource::Waypoint kStart{0, 52.5163, 13.3777};

    explicit StandIns(const Options& options);
    // For the game; this outlives it.
    Outside ForGame();
    // Takes the network away from the game, or gives it back.
    void SetOnline(bool isOnline);
    // The latest message that lies on the phone, which leads into the game. False when there is none.
    bool TapMessage();

    PositionSource position;

private:
    Device* _device = nullptr;
    std::unique_ptr<Server> _ownServer;

public:
    Server& server;
    Plugin plugin;
    AccountChooser accounts;
    KidsAccounts kidsAccounts;
    ClientLibraries libraries;
    HelpDesk helpDesk;
    Phone phone;
    ContentStore contentStore;
    PhotoAlbum photos;
    SocialApp socialApp;
    WebViews webViews;
    MapServer maps;
    Yard yard;
    YardCamera yardCamera{yard};
    ArPhone arPhone{yardCamera};
    SharedYard::Place sharedYard;
};

}  // namespace Orvex::StandIns
