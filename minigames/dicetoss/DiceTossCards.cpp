/*
 * Carries a throw from the table to the server and keeps it until there is an answer. Count writes
 * it to the stored settings first, then asks until the throw is taken or refused, and then takes
 * it off the list. When the inventory arrives, throws left from an earlier run are read back and
 * counted in the same way. The same list stops Play from opening the game twice with one card.
 */
#include "minigames/dicetoss/DiceTossCards.h"

#include <sstream>

#include "app/screens/UiGenericConfirmation.h"
#include "economy/EconomySignals.h"
#include "engine/core/FrameLoop.h"
#include "engine/device/StoredSettings.h"
#include "minigames/dicetoss/DiceTossGame.h"
#include "minigames/dicetoss/TossCounts.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/messages/Message.h"
#include "runtime/text/Base64.h"
#include "services/inventory/Currency.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "services/player/PlayerApi.h"
#include "services/season/SeasonUtility.h"

namespace Orvex {

using Inventory::CardItemProto;

const std::string kUncounted = std::string(Engine::StoredSettings::kKept) + "DiceToss.Uncounted";

void DiceTossCards::OnCreate() {
    On<DevCardTappedSignal<CardUse::Play>>(
        [this](const DevCardTappedSignal<CardUse::Play>& signal) { Play(signal.TappedCardProto); });
    On<InventoryApiUpdatedSignal>([this] {
        // The player's id is part of the key, so each player has a list of their own on the
        // device.
        _key = kUncounted + _playerApi->Player().player_id();
        if (_uncounted.empty() && _settings->HasKey(_key)) CountLeftOver();
    });
}

// A card stays in the backpack until its throw is counted, but has been played: another of its kind takes its
// place.
void DiceTossCards::Play(const CardItemProto& card) {
    if (!_uncounted.contains(card.uid())) return Fire(kDiceTossGame.With(card));
    for (const CardItemProto& held : _inventory->Held().All<CardItemProto>())
        if (held.id() == card.id() && !_uncounted.contains(held.uid())) return Fire(kDiceTossGame.With(held));
    Fire(GenericConfirmationSignal{
        .TitleText = "One moment ...",
        .DescriptionText = "What you threw with this card is still being counted."});
}

Task<std::optional<Inventory::RewardsProto>> DiceTossCards::Count(Iap::DiceTossMinigameRequestProto toss,
                                                                  Ref<Component> table) {
    constexpr double kPause = 3;
    // Stored before the first request, so a throw survives if the program ends while it waits.
    _uncounted[toss.card_uid()] = Corvane::ToBase64(MessageBytes(toss));
    Save();
    std::optional<Inventory::RewardsProto> rewards;
    while (true) {
        const auto reply = co_await _deals->Make(
            [&] {
                const std::vector rolls(toss.rolls().begin(), toss.rolls().end());
                return _harvest->CollectDiceTossMiniGameResult(toss.card_uid(), rolls);
            },
            [] {}, RewardsShown::Later);
        if (reply.Success())  // also without an answer, as long as it has taken the card
            rewards = reply->has_rewards() ? reply->rewards() : WorthOfAll(toss);
        // A refusal ends the loop without rewards; a lost request goes round again with the same
        // card and rolls.
        if (rewards || !reply.IsLost()) break;
        co_await RealSeconds(kPause);  // no answer, or another deal is being made
    }
    // Refused throws are dropped as well, so they are not tried again at the next start.
    _uncounted.erase(toss.card_uid());
    Save();
    // A table that is still there fires this signal itself, after it has told the results.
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

void DiceTossCards::Save() {
    std::string all;
    // Base64 has no spaces, so a space can part the throws, and CountLeftOver can read them word
    // by word.
    for (const auto& [card, toss] : _uncounted) all += (all.empty() ? "" : " ") + toss;
    all.empty() ? _settings->DeleteKey(_key) : _settings->SetString(_key, all);
    _settings->Save();
}

void DiceTossCards::CountLeftOver() {
    std::istringstream all(_settings->GetString(_key));
    // The list is emptied first because Count saves each throw again; one that can't be read or
    // has lost its card is gone with it.
    _settings->DeleteKey(_key);
    for (std::string one; all >> one;) {
        const auto toss =
            ParseMessage<Iap::DiceTossMinigameRequestProto>(Corvane::FromBase64(one).value_or(""));
        // Without its card it has been counted.
        if (toss && _inventory->Held().Find<CardItemProto>(toss->card_uid())) Count(*toss);
    }
}

}  // namespace Orvex
