#pragma once

#include "engine/core/Node.h"
#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "world/objects/MapEntity.h"

namespace Orvex {

// How one kind of thing gets onto the map.
struct MapKind {
    int type;         // Rpc::Entity::ObjectTypeCase
    int subtype = 0;  // Rpc::StaticMapEntity::StaticTypeCase, of what always stands there
    // Puts it on its anchor, where 1 is a step of the player's, x goes east and z north. The anchor is
    // destroyed if that fails or takes longer than the thing is there. False when there is nothing to see.
    std::function<Task<bool>(Node& anchor, MapEntity entity)> make;
    // Asked first; without it, always.
    std::function<bool(const Rpc::Entity& entity)> shows = {};
};

// Most are a component that is made with what the server says: `.make = ShowAs<MapPickup>`.
template <class T>
Task<bool> ShowAs(Node& anchor, MapEntity entity) {
    anchor.Create<T>(std::move(entity));
    co_return true;
}

// The table of all kinds. Each folder names its own where it installs itself:
//   scene.Get<MapKinds>().Add({.type = Rpc::Entity::kRoadObject, .make = ShowRoad});
// A later row takes the place of an earlier one for the same kind.
class MapKinds : public Service {
public:
    void Add(MapKind kind) { _kinds.push_back(std::move(kind)); }
    const MapKind* Find(const Rpc::Entity& entity) const;

    // Made on the same anchor as well, once the thing itself is there, and gone with it. What it does has no
    // effect on the thing.
    void AddBeside(MapKind kind) { _beside.push_back(std::move(kind)); }
    void MakeBeside(Node& anchor, const MapEntity& entity) const;

private:
    std::vector<MapKind> _kinds, _beside;
};

// A place that can be entered, also from afar. On the anchor of its map object, or below.
struct IPoiEnterable {
    virtual ~IPoiEnterable() = default;
    virtual void EnterPoi() = 0;
    // The player has agreed that the totem acts there.
    virtual void UseTotem() { EnterPoi(); }
    virtual bool InRange() const = 0;        // of the avatar or the totem, whichever the player follows
    virtual bool InPlayerRange() const = 0;  // of the avatar
};

}  // namespace Orvex
