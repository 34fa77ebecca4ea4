/*
 * Tints the pictures and sparks below its host in a faction's colour.
 */
#include "app/widgets/MeterFillUIVFXConfig.h"

#include "app/widgets/FactionVisuals.h"
#include "engine/core/Node.h"
#include "engine/render/Particles.h"

namespace Orvex::UI {

void MeterFillUIVFXConfig::Initialize(FactionColor faction) {
    _faction = faction;
    // A theme colour of kClear gives plain white; otherwise 40% white is mixed in, so a channel of
    // 0.5 becomes 0.7.
    const Color own = FactionColors::Get(*Ui::In(Scope()).theme, faction),
                tint = own == kClear ? kWhite : glm::mix(own, kWhite, 0.4f);
    for (auto* glare : Host().GetAllInChildren<Picture>()) glare->SetColor(tint);
    if (auto* sparks = Host().GetInChildren<Particles>(true))
        sparks->colorOverLife = Gradient({{glm::vec3(kWhite), 0}, {glm::vec3(tint), 0.3f}}, {{1, 0}, {0, 1}});
}

}  // namespace Orvex::UI
