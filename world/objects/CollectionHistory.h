#pragma once

#include "engine/core/Scoped.h"
#include "world/objects/MapEntity.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

// Where the player has picked something up in the last minutes: the server may go on reporting it for a
// while. It stays on this device.
class CollectionHistory : public Service {
public:
    void RecordShrubCollection(const Coordinates::Point& point);
    // Only scrolls, cards and bundles are ever looked up.
    bool IsShrubCollectionInLocalHistory(const Rpc::Entity& entity) const;
    // An expired scroll makes room for the next one at its place.
    void ExpireShrubGmoFromLocalHistory(const Rpc::Entity& entity);

private:
    struct ShrubHistoryItem {
        std::string Key;
        int32_t CollectedOnGmtEpoch;
    };
    using Items = std::vector<ShrubHistoryItem>;

    Items LoadShrubHistoryItems() const;
    void SaveShrubCollectionHistory(const Items& items) const;

    Inject<StoredSettings> _settings;
};

}  // namespace Orvex
