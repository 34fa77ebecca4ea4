#pragma once

#include "sightframe/networking/MultipeerNetworking.h"

namespace Sightframe {

// This device is there itself, by the service of its scope.
class NativeMultipeerNetworking : public IMultipeerNetworking {
public:
    // What the configuration lacks is added to a copy. Raises a failure when it asks for a secure connection.
    explicit NativeMultipeerNetworking(Container& scope,
                                       ServerConfiguration configuration = ServerConfiguration::ARBE(),
                                       const Guid& stageIdentifier = Guid::New(),
                                       bool broadcastExistence = true);
    ~NativeMultipeerNetworking() override;

    size_t MostBytes = 1 << 20;  // of a message, in and out

    // For who shares more than messages: what it says to the
    // service, and what the service tells of states and poses.
    void Call(PeerCall call) { (*_line)(std::move(call)); }
    HandlerList<const PeerCall&> Heard;

    const ICoordinatedClock& CoordinatedClock() const override { return _clock; }
    void Join(const Bytes& metadata, const Bytes& token = {}, int64_t timestamp = 0) override;
    void Leave(const std::optional<Bytes>& metadata = {}) override;
    void StorePersistentKeyValue(const std::string& key, const Bytes& value) override;
    void StartARMSession(const Bytes& sessionID, const Bytes& configData, const Bytes& token,
                         int64_t timestamp) override;
    void JoinARMSession(const Bytes& sessionID, const Bytes& token, int64_t timestamp) override;
    void LeaveARMSession(const Bytes& sessionID) override;

private:
    void Send(uint32_t tag, const Bytes& data, const std::vector<Peer>& peers, TransportType transportType,
              bool sendToSelf) override;
    void Hear(const PeerCall& call);

    const EngineMemory::Share _held{10'485'760};
    NativeCoordinatedClock _clock;
    Bytes _joinedSessionMetadata;
    const std::shared_ptr<NativeMultipeerNetworking*> _alive =
        std::make_shared<NativeMultipeerNetworking*>(this);
    std::shared_ptr<PeerService::Line> _line;
};

}  // namespace Sightframe
