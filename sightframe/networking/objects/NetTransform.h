#pragma once

#include "sightframe/networking/objects/ReplicatedSceneObject.h"

namespace Sightframe {

struct TransformPiece {
    enum : uint8_t { Position = 1, Rotation = 2, PositionAndRotation = 3, Scale = 4, All = 7 };
};

// The device with the authority says where the object is; on all others it goes there.
class NetTransform : public ReplicatedBehaviour, public INetworkChannelHandler {
public:
    uint8_t ReplicatedPieces = TransformPiece::All;  // the same on all devices

    void SendData(NetWriter& out, const Targets& targets, ReplicationMode mode) override;
    void ReceiveData(NetReader& in, const Peer& sender, ReplicationMode mode) override;

private:
    void SetUp(IMultipeerNetworking&) override { Owner().OpenNextChannel(*this); }

    glm::vec3 _prevPosition{0}, _prevScale{0};
    glm::quat _prevRotation{0, 0, 0, 0};
    double _saidAll = -std::numeric_limits<double>::infinity();
};

// What comes from others has to be one, else they raise a failure.
glm::vec3 ValidPlace(const glm::vec3& place);
glm::quat ValidTurn(const glm::quat& turn);

}  // namespace Sightframe
