/*
 * Matches server records to the rows of the table, by type and by static subtype.
 */
#include "world/objects/MapKinds.h"

#include "engine/core/Log.h"
#include "protocol/world/Mapobjectentity.pb.h"

namespace Orvex {

// For kinds that aren't static, static_object() is an empty default with case 0, which equals the
// default subtype of a row.
static bool IsOf(const MapKind& kind, const Rpc::Entity& entity) {
    return kind.type == int(entity.object_type_case()) &&
           kind.subtype == int(entity.static_object().static_type_case());
}

const MapKind* MapKinds::Find(const Rpc::Entity& entity) const {
    // Searched from the back, so the latest row wins. The pointer leads into the vector, so a
    // later Add can invalidate it.
    const auto last =
        std::find_if(_kinds.rbegin(), _kinds.rend(), [&](const MapKind& kind) { return IsOf(kind, entity); });
    return last == _kinds.rend() ? nullptr : &*last;
}

void MapKinds::MakeBeside(Node& anchor, const MapEntity& entity) const {
    // Unlike Find, this makes each row that matches, in the order they were added.
    for (const MapKind& kind : _beside)
        if (IsOf(kind, *entity) && (!kind.shows || kind.shows(*entity)))
            Log::Guard("MapKinds", [&] { kind.make(anchor, entity); });
}

}  // namespace Orvex
