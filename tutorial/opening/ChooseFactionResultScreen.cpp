/*
 * Fills in the name and banner of the joined faction, then runs two tweens side by side: the lens
 * flare shrinks and fades while the whole screen springs up to full size.
 */
#include "tutorial/opening/ChooseFactionResultScreen.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/FactionVisuals.h"
#include "engine/ui/Tweens.h"
#include "engine/ui/Ui.h"

namespace Orvex {

void ChooseFactionResultScreen::Show(Faction::FactionColor faction) {
    _teamNameText->SetText(Scope().Get<PlatformAPI::LocalizationManager>().GetTeamNameByColor(faction));
    _banner->SetIcon(UI::FactionColors::Icon(faction));
    _banner->SetColor(UI::FactionColors::Get(*Ui::In(Scope()).theme, faction));
    constexpr float kFrom = 10, kSeconds = 1, kStrength = 0.7f;
    Animate(*this, kFrom, 1.f, kSeconds, [this](float scale) {
        _lensFlare->Scale = scale;
        // Fades out along with the scale: 0.7 at 10, 0.35 at 5.5 and 0 at 1.
        _lensFlare->Strength = kStrength * (scale - 1) / (kFrom - 1);
    }).SetEase(Ease::OutCubic);
    Host().SetLocalScale(glm::vec3(0.8f));
    Scale(Host(), glm::vec3(1), 0.35f).SetEase(Ease::OutBack);
}

}  // namespace Orvex
