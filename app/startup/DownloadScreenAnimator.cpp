/*
 * Collects one spark from each group and, at each hammer event of the animation, deals them out
 * anew before playing the explosion.
 */
#include "app/startup/DownloadScreenAnimator.h"

#include "runtime/math/Random.h"

namespace Orvex {

void DownloadScreenAnimator::OnCreate() {
    for (Node* group : _sparkGroups->Host().Children()) _sparks.push_back(group->Children().front());
    _sparkGroups->SetAlpha(0);
    _settlementAnimator = Host().Add<Animator>();
    _settlementAnimator->Event("HammerParticlesSparks").Add(*this, [this](const std::string&) {
        HammerParticlesSparks();
    });
}

void DownloadScreenAnimator::HammerParticlesSparks() {
    Shuffle(_sparks);
    // There are as many sparks as groups, so each group gets exactly one again and the index stays
    // in range.
    for (size_t i = 0; i < _sparks.size(); ++i) _sparks[i]->SetParent(*_sparkGroups->Host().Children()[i]);
    _settlementAnimator->Play("Explosion", 1);
}

}  // namespace Orvex
