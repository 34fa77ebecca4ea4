#pragma once

#include "sightframe/remote/RemoteConnection.h"

namespace Sightframe {

// A desk's session with other devices: a phone is there for it, at the other end of the remote link.
class EditorMultipeerNetworking : public IMultipeerNetworking {
public:
    explicit EditorMultipeerNetworking(Container& scope,
                                       ServerConfiguration configuration = ServerConfiguration::ARBE(),
                                       const Guid& stageIdentifier = Guid::New());
    ~EditorMultipeerNetworking() override;

    const ICoordinatedClock& CoordinatedClock() const override { return _clock; }
    void Join(const Bytes& metadata, const Bytes& token = {}, int64_t timestamp = 0) override;
    void Leave(const std::optional<Bytes>& metadata = {}) override;
    void StorePersistentKeyValue(const std::string& key, const Bytes& value) override;

private:
    void Send(uint32_t tag, const Bytes& data, const std::vector<Peer>& peers, TransportType transportType,
              bool sendToSelf) override;
    // Turns a message of the phone into what a service would have said.
    template <class Message>
    void Hear(PeerCall (*translate)(const Message&));

    RemoteConnection& _link;
    LocalCoordinatedClock _clock;
};

}  // namespace Sightframe
