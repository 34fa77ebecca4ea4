#include "world/objects/MapKinds.h"

#include "protocol/world/Mapobjectentity.pb.h"

namespace Orvex {

const MapKind* MapKinds::Find(const Rpc::Entity& entity) const {
    const int type = entity.object_type_case(), subtype = entity.static_object().static_type_case();
    const auto last = std::find_if(_kinds.rbegin(), _kinds.rend(), [&](const MapKind& kind) {
        return kind.type == type && kind.subtype == subtype;
    });
    return last == _kinds.rend() ? nullptr : &*last;
}

}  // namespace Orvex
