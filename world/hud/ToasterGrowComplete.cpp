/*
 * Celebrates new plots with a sound, a toast and confetti until the player closes it. The
 * confetti's orders are shared with whoever makes it rain; setting noMore in them is how this
 * component ends it, on closing, on being disabled or when the next toast comes.
 */
#include "world/hud/ToasterGrowComplete.h"

#include "economy/Goods.h"
#include "engine/ui/Ui.h"
#include "runtime/media/SoundManager.h"
#include "world/effects/Effects.h"

namespace Orvex {

void ToasterGrowComplete::OnCreate() {
    _closeButton->Hide();
    _closeButton->Clicked.Add(*this, [this] {
        _closeButton->Hide();
        _toast->HideToast(0);
        EndConfetti();
        Closed.Run();
    });
}

void ToasterGrowComplete::ShowToast(Resource::ResourceType resource, int diceNumber, int plots,
                                    std::shared_ptr<FlightOrders> confetti) {
    constexpr float kUntilClosed = 99999;
    Scope().Get<SoundManager>().PlaySfx("st_monument_confetti");
    // Must come before the new orders are taken, or the old ones would be let go without noMore.
    // So a call needs fresh orders, not those still held.
    EndConfetti();
    _confetti = std::move(confetti);
    // An unknown resource gives null; the toast then shows just the number, such as "+3", without
    // an icon.
    const Good* good = GoodOf(resource);
    _toast->SetIcon(good ? good->icon : "");
    _toast->ShowToast("+" + std::to_string(plots) + (good ? " " + Ui::In(Scope()).TextFor(good->name) : ""),
                      diceNumber > 0 ? "<sprite name=\"dice5\"> " + std::to_string(diceNumber) : "",
                      kUntilClosed);
    _closeButton->Show();
}

void ToasterGrowComplete::EndConfetti() {
    if (_confetti) _confetti->noMore = true;
    _confetti.reset();
}

}  // namespace Orvex
