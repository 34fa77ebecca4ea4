/*
 * Plays one reward counter as a timed animation: after a wait it pops in, counts, stands a while
 * and fades out. Add restarts that sequence with the sum so far, and the sum goes back to 0 when a
 * sequence reaches its end. SetLook has to come before Add, because the text that Tell writes
 * depends on the type and mark it stores.
 */
#include "economy/rewards/ResourceCollectorToken.h"

#include "protocol/inventory/Resource.pb.h"
#include "runtime/data/Pieces.h"
#include "runtime/text/IconText.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

void ResourceCollectorToken::SetLook(std::string_view picture, Resource::ResourceType type,
                                     std::string_view mark) {
    _type = type;
    _count->SetIcon(picture);
    _have->Show(type != Resource::UNSET_RESOURCE);
    if (!mark.empty()) _mark = " " + IconText(mark);
}

void ResourceCollectorToken::Add(int amount) {
    _amount += amount;
    // Read before Kill ends the sequence. A counter already on its way keeps its alpha and skips
    // the delay.
    const bool isShowing = _show.Running();
    _show.Kill();
    if (!isShowing) {
        _chip->SetAlpha(0);
        Host().SetActive(false);
    }
    Node& chip = _chip->Host();
    // After the delay the steps last 0.3 + 0.2 + 2 + 0.5 = 3 seconds, which is kLifetime.
    // RewardsManagerController plans with that constant, so change both together.
    _show = Sequence(*this)
                .Interval(isShowing ? 0 : kDelay)
                .Call([this] { Host().SetActive(true); })
                .Append(Animate(*this, float(amount), float(_amount), 0.3f, [this](float n) { Tell(n); }))
                .Join(Fade(*_chip, 1, 0.2f))
                .Join(Scale(chip, glm::vec3(1.3f), 0.2f))
                .Append(Scale(chip, glm::vec3(1), 0.2f))
                .Interval(2)
                .Append(Fade(*_chip, 0, 0.5f))
                .Call([this] {
                    _amount = 0;
                    Host().SetActive(false);
                })
                .Run();
    _show.SetUnscaled();
}
void ResourceCollectorToken::Tell(float amount) {
    _count->SetText("+" + AmountText(_type, std::lround(amount)) + _mark);
    _have->SetText(AmountText(_type, Amount(_inventory->Balances(), _type)));
}

}  // namespace Orvex
