/*
 * Carries an object's position, rotation and scale from the peer with authority to the others.
 * SendData writes a byte of flags and then the flagged values; ReceiveData reads them in that same
 * order, so the two have to change together.
 */
#include "sightframe/networking/objects/NetTransform.h"

namespace Sightframe {

glm::vec3 ValidPlace(const glm::vec3& place) {
    // One infinite or NaN component spoils the dot product, so a single test covers all three.
    // Components around 1e20 overflow it and are refused too.
    if (!std::isfinite(glm::dot(place, place))) throw StreamError("An object can't be there.");
    return place;
}
glm::quat ValidTurn(const glm::quat& turn) {
    const float length = glm::length(turn);
    // Something close to zero has no usable direction: a length of 0.4 is refused, while a length
    // of 2 is scaled to 1.
    if (!std::isfinite(length) || length < 0.5f) throw StreamError("An object can't be turned like that.");
    return turn / length;
}

void NetTransform::SendData(NetWriter& out, const Targets& targets, ReplicationMode mode) {
    const AuthBehaviour* auth = Owner().Auth();
    if (mode.Transport != TransportType::UnreliableUnordered || !targets.all || !auth ||
        auth->LocalRole() != Role::Authority)
        return;
    // Unreliable messages can get lost, so a full state is due again after a second even if the
    // object rests.
    constexpr double kAgain = 1;  // seconds, after which what got lost is made good
    const double now = Loop().clock.realTime;
    const bool all = mode.IsInitial || now - _saidAll >= kAgain;
    if (all) _saidAll = now;
    const glm::vec3 position = Host().Position(), scale = Host().LocalScale();
    const glm::quat rotation = Host().Rotation();
    uint8_t pieces = 0;
    if (all || !NetEqual(position, _prevPosition)) pieces |= TransformPiece::Position;
    if (all || !NetEqual(rotation, _prevRotation)) pieces |= TransformPiece::Rotation;
    if (all || !NetEqual(scale, _prevScale)) pieces |= TransformPiece::Scale;
    pieces &= ReplicatedPieces;
    if (!pieces) return;
    out.Put(pieces);
    // The previous values change only for pieces that are sent, so a slow drift adds up until
    // NetEqual tells the difference.
    if (pieces & TransformPiece::Position) out.Put(_prevPosition = position);
    if (pieces & TransformPiece::Rotation) out.Put(_prevRotation = rotation);
    if (pieces & TransformPiece::Scale) out.Put(_prevScale = scale);
}

void NetTransform::ReceiveData(NetReader& in, const Peer& sender, ReplicationMode) {
    const AuthBehaviour* auth = Owner().Auth();
    if (!auth || auth->RoleOfPeer(sender) != Role::Authority) return;
    const auto pieces = in.Get<uint8_t>();
    const auto take = [&]<class T>(uint8_t piece, T (*valid)(const T&), void (Node::*set)(const T&)) {
        if (!(pieces & piece)) return;
        // The value is read even if this device doesn't replicate the piece, else the next read
        // would start at the wrong bytes.
        const T value = valid(in.Get<T>());
        if (ReplicatedPieces & piece) (Host().*set)(value);
    };
    take(TransformPiece::Position, ValidPlace, &Node::SetPosition);
    take(TransformPiece::Rotation, ValidTurn, &Node::SetRotation);
    take(TransformPiece::Scale, ValidPlace, &Node::SetLocalScale);
}

}  // namespace Sightframe
