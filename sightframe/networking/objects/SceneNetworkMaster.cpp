/*
 * Ties network masters to sessions: a scene's master is attached to sessions as they begin, and
 * each session gets one master on demand, which is ticked every update and dropped when the
 * session ends.
 */
#include "sightframe/networking/objects/SceneNetworkMaster.h"

#include <unicode/unistr.h>

namespace Sightframe {

// Even and odd UTF-16 units feed separate hashes, up to a zero unit. For "A" the first becomes
// 5381 * 33 ^ 65 = 177636 and the second stays 5381; the sum wraps at 32 bits.
uint32_t SceneNetworkMaster::HashOf(std::string_view scene) {
    const auto name = icu::UnicodeString::fromUTF8(scene);
    uint32_t hashes[2] = {5381, 5381};
    for (int i = 0; i < name.length() && name[i]; ++i) hashes[i % 2] = hashes[i % 2] * 33 ^ name[i];
    return hashes[0] + hashes[1] * 1566083941;
}

void SceneNetworkMaster::OnCreate() {
    _hub->DidInitialize.Add(*this, [this](IMultipeerNetworking& session) { Master.Attach(session); });
}

NetworkMaster& SessionSpecificNetworkMasterManager::GetOrCreateMaster(IMultipeerNetworking& session) {
    std::unique_ptr<NetworkMaster>& master = _masters[&session];
    if (!master) {
        master = std::make_unique<NetworkMaster>(NetworkMasterTagId);
        master->Attach(session);
        session.WillDeinitialize.Add(*this, [this](IMultipeerNetworking& ended) { _masters.erase(&ended); });
    }
    return *master;
}
void SessionSpecificNetworkMasterManager::OnUpdate() {
    // A tick may end its session.
    for (auto next = _masters.begin(); next != _masters.end();) {
        const auto session = next->first;
        next->second->Tick();
        // Searching by key works even if the tick has erased this entry.
        next = _masters.upper_bound(session);
    }
}

}  // namespace Sightframe
