#include "minigames/dicetoss/DiceTossCards.h"

#include "economy/EconomySignals.h"
#include "engine/core/FrameLoop.h"
#include "engine/device/StoredSettings.h"
#include "minigames/dicetoss/DiceTossGame.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/messages/Message.h"
#include "runtime/text/Base64.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/RewardSignals.h"

namespace Orvex {

constexpr char kUncounted[] = "Orv.DiceToss.Uncounted";

void DiceTossCards::OnCreate() {
    On<DevCardTappedSignal<CardUse::Play>>([this](const DevCardTappedSignal<CardUse::Play>& signal) {
        Fire(kDiceTossGame.With(signal.TappedCardProto));
    });
    On<InventoryApiUpdatedSignal>([this] {
        if (!_isCounting && _settings->HasKey(kUncounted)) CountLeftOver();
    });
}

Task<Inventory::RewardsProto> DiceTossCards::Count(Iap::DiceTossMinigameRequestProto toss) {
    constexpr double kPause = 3;
    _isCounting = true;
    _settings->SetString(kUncounted, Corvane::ToBase64(MessageBytes(toss)));
    _settings->Save();
    Inventory::RewardsProto rewards;
    while (true) {
        const auto reply = co_await _deals->Make(
            [&] {
                const std::vector rolls(toss.rolls().begin(), toss.rolls().end());
                return _harvest->CollectDiceTossMiniGameResult(toss.card_uid(), rolls);
            },
            [] {}, RewardsShown::Later);
        if (reply.ResultCode()) {
            rewards = reply->rewards();
            break;
        }
        co_await RealSeconds(kPause);  // no answer, or another deal is being made
    }
    _settings->DeleteKey(kUncounted);
    _settings->Save();
    _isCounting = false;
    co_return rewards;
}

Task<> DiceTossCards::CountLeftOver() {
    const auto bytes = Corvane::FromBase64(_settings->GetString(kUncounted));
    const auto toss = ParseMessage<Iap::DiceTossMinigameRequestProto>(bytes.value_or(""));
    if (!toss || toss->card_uid().empty()) co_return _settings->DeleteKey(kUncounted);
    const Inventory::RewardsProto rewards = co_await Count(*toss);
    Fire(RewardsCollectedSignal{rewards});
}

}  // namespace Orvex
