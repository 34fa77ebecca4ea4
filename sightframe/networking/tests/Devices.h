#pragma once

#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "sightframe/networking/Install.h"
#include "sightframe/networking/NativeMultipeerNetworking.h"
#include "sightframe/networking/objects/NetworkSpawner.h"
#include "standins/ar/PeerHall.h"

namespace Sightframe {

// A phone with a scene of its own, in the hall with the others.
struct TestDevice {
    TestDevice(FrameLoop& loop, PeerService& hall, std::string name) : Name(std::move(name)), Scope(loop) {
        InstallNetworking(Scope, "Yard");
        Scope.Instance<PeerService>(hall);
        Root = Node::MakeRoot(Scope, Name);
        Spawner().Place = *Root;
    }

    NetworkSpawner& Spawner() { return Scope.Get<NetworkSpawner>(); }
    // Its id in all sessions comes from its name.
    NativeMultipeerNetworking& Open() {
        ServerConfiguration configuration = ServerConfiguration::ARBE();
        configuration.ClientMetadata = ToBytes(Name);
        Session = nullptr;
        Session = std::make_unique<NativeMultipeerNetworking>(Scope, configuration);
        return *Session;
    }
    Peer Id() const { return {Guid::HashOf(Name)}; }

    const std::string Name;
    Container Scope;
    Own<Node> Root;
    std::unique_ptr<NativeMultipeerNetworking> Session;
};

// The warnings and errors meanwhile.
struct HeardLines : std::vector<std::string> {
    HeardLines()
        : outer(Log::SetSink([this](Log::Level level, std::string_view text) {
              if (level <= Log::Level::Warning) emplace_back(text);
          })) {}
    ~HeardLines() { Log::SetSink(outer); }
    Log::Sink outer;
};

}  // namespace Sightframe
