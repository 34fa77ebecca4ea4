#include "minigames/dicetoss/DiceTossCards.h"

#include "economy/EconomySignals.h"
#include "engine/core/FrameLoop.h"
#include "engine/device/StoredSettings.h"
#include "minigames/dicetoss/DiceTossGame.h"
#include "minigames/dicetoss/TossCounts.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/messages/Message.h"
#include "runtime/text/Base64.h"
#include "services/inventory/Currency.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "services/season/SeasonUtility.h"

namespace Orvex {

using Inventory::CardItemProto;

constexpr char kUncounted[] = "Orv.DiceToss.Uncounted";

void DiceTossCards::OnCreate() {
    On<DevCardTappedSignal<CardUse::Play>>([this](const DevCardTappedSignal<CardUse::Play>& signal) {
        Fire(kDiceTossGame.With(signal.TappedCardProto));
    });
    On<InventoryApiUpdatedSignal>([this] {
        if (!_isCounting && _settings->HasKey(kUncounted)) CountLeftOver();
    });
}

Task<std::optional<Inventory::RewardsProto>> DiceTossCards::Count(Iap::DiceTossMinigameRequestProto toss,
                                                                  Ref<Component> table) {
    constexpr double kPause = 3;
    _isCounting = true;
    _settings->SetString(kUncounted, Corvane::ToBase64(MessageBytes(toss)));
    _settings->Save();
    std::optional<Inventory::RewardsProto> rewards;
    while (true) {
        const auto reply = co_await _deals->Make(
            [&] {
                const std::vector rolls(toss.rolls().begin(), toss.rolls().end());
                return _harvest->CollectDiceTossMiniGameResult(toss.card_uid(), rolls);
            },
            [] {}, RewardsShown::Later);
        // Without its card it has been counted, though the answer may have been lost.
        if (reply.Success() || !_inventory->Held().Find<CardItemProto>(toss.card_uid()))
            rewards = reply->has_rewards() ? reply->rewards() : WorthOfAll(toss);
        if (rewards || reply.ResultCode()) break;
        co_await RealSeconds(kPause);  // no answer, or another deal is being made
    }
    _settings->DeleteKey(kUncounted);
    _settings->Save();
    _isCounting = false;
    if (rewards && !table) Fire(RewardsCollectedSignal{*rewards});
    co_return rewards;
}

Inventory::RewardsProto DiceTossCards::WorthOfAll(const Iap::DiceTossMinigameRequestProto& toss) const {
    Inventory::RewardsProto rewards;
    for (const auto& roll : toss.rolls())
        AddAmounts(*rewards.mutable_currencies(),
                   WorthOf(roll, *_gameMaster, _season->CurrentMinigameBonusMultiplier()));
    return rewards;
}

Task<> DiceTossCards::CountLeftOver() {
    const auto bytes = Corvane::FromBase64(_settings->GetString(kUncounted));
    const auto toss = ParseMessage<Iap::DiceTossMinigameRequestProto>(bytes.value_or(""));
    if (!toss || toss->card_uid().empty()) co_return _settings->DeleteKey(kUncounted);
    co_await Count(*toss);
}

}  // namespace Orvex
