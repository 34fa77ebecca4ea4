/*
 * Waits kSeconds, fades out over 0.75 seconds, then destroys its own host.
 */
#include "world/objects/totems/TotemLoadingUi.h"

namespace Orvex {

void TotemLoadingUi::Hide() {
    Fade(*_root, 0, 0.75f).OnComplete([this] { Host().Destroy(); });
}

Task<> TotemLoadingUi::Leave() {
    co_await Seconds(kSeconds);
    Hide();
}

}  // namespace Orvex
