#include "engine/core/Owner.h"

namespace Engine {

void Owned::BelongTo(Owner& owner) { InsertBefore(*owner._collecting); }

Owner::Owner() {
    static std::atomic<uint32_t> last = 0;
    _life = new Life{++last};
}

Owner::~Owner() {
    EndOwned();
    _life->alive = false;
    _life->Release();
}

void Owner::End(Link& ring) {
    Link ending;  // what is started while ending belongs to the next round
    ending.Take(ring);
    while (ending.Linked()) {
        auto* owned = static_cast<Owned*>(ending.prev);
        owned->Leave();
        owned->OnOwnerEnded();
    }
}

}  // namespace Engine
