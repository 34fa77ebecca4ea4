/*
 * Shows what a finished game has brought and asks whether to go on with another card. Tell fills
 * in the texts, lets ShowNext choose and display a follow-up card, starts the row-by-row intro and
 * then waits for the player. The answer travels through two flags: _isDone ends the wait, and
 * _goesOn decides whether the uid chosen earlier or an empty string is returned. An empty string
 * therefore means both that the player quit and that there was nothing to go on with.
 */
#include "minigames/dicetoss/MinigameResults.h"

#include "app/localization/LocalizationManager.h"
#include "economy/Goods.h"
#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/motion/Tween.h"
#include "guide/ModuleSpawner.h"
#include "minigames/dicetoss/TossCounts.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/math/Random.h"
#include "runtime/media/SoundManager.h"
#include "runtime/text/IconText.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/CardRules.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

using Inventory::CardItemProto;

// A type without a Good gets an empty icon name.
static std::string IconOf(Resource::ResourceType type) {
    const Good* good = GoodOf(type);
    return good ? good->icon : "";
}

// --- A die

// Gold comes first.
void DieRewards::Show(const Iap::DiceTossMinigameRollProto& roll) {
    constexpr float kTilt = 20;
    std::vector<int> won(roll.resources().begin(), roll.resources().end());
    // This works on a copy because the roll is const. The partition is stable, so wool, gold, ore
    // becomes gold, wool, ore, with the rest in the order of the roll.
    std::ranges::stable_partition(won, [](int type) { return type == Resource::GOLD; });
    _die->SetIcon(roll.dice_value() == roll.DOUBLE ? "dice2" : "dice1");
    _missed->Show(won.empty());
    _tokens->Show<Picture>(won.size(), [&](Picture& token, size_t i) {
        token.SetIcon(IconOf(Resource::ResourceType(won[i])));
        token.Host().SetLocalRotation(FromEuler({0, 0, OrvRandom::Range(-kTilt, kTilt)}));
        // Tokens start at scale zero and stay invisible until PlayIntro grows them, so Show has to
        // be followed by it.
        token.Host().SetLocalScale(glm::vec3(0));
    });
}
void DieRewards::PlayIntro() {
    constexpr float kApart = 0.05f;
    // The delay is raised before it is used: three tokens start after 0.05, 0.10 and 0.15 seconds,
    // and overlap because each takes 0.25.
    float delay = 0;
    for (Picture* token : _tokens->Host().GetAllInChildren<Picture>())
        Scale(token->Host(), glm::vec3(1), 0.25f).SetEase(Ease::OutBack).SetDelay(delay += kApart);
}

// --- All of them

void MinigameResults::OnCreate() {
    _quitButton->Clicked.Add(*this, [this] { Quit(); });
    _nextButton->Clicked.Add(*this, [this] { _isDone = _goesOn = true; });
    Host().SetActive(false);
    // The inventory can change while the results are hidden, hence the check for IsOpen. ShowNext
    // looks at the same limit when they open.
    On<InventoryApiUpdatedSignal>([this] {
        if (IsOpen() && _inventoryManager->ResourceCardsFull())
            _more->SetTextKey("You have no room for more resources.");
    });
}

// The first three arguments are copies that live as long as the coroutine. The played card is a
// reference and is read only before the first co_await; a later use would need the caller to keep
// it alive.
Task<std::string> MinigameResults::Tell(TossCounts score, Iap::DiceTossMinigameRequestProto toss,
                                        Inventory::RewardsProto rewards, const Card::CardProto& played,
                                        bool isFirst) {
    auto& sound = Scope().Get<SoundManager>();
    // The flags still hold the answer of the previous game. Without the reset the wait below would
    // end at once.
    _isDone = _goesOn = false;
    _verdict->SetTextKey(score.Verdict());
    _summary->SetText(score.Summary(Scope().Get<PlatformAPI::LocalizationManager>()));
    std::string won;
    for (const Good& good : AllGoods())
        if (const int amount = Amount(rewards.currencies(), good.type))
            won += IconText(good.icon) + " " + AmountText(good.type, amount) + "   ";
    _won->SetText(won);
    _won->Show(!won.empty());
    // The uid is settled before the wait, so what is returned is the card the player saw, even if
    // the inventory changes meanwhile.
    const std::string next = ShowNext(toss.card_uid(), played);
    _nextGame->SetActive(!isFirst);
    _buttons->SetActive(!isFirst);
    Host().SetActive(true);
    sound.PlaySfx("dm_summary_board_slide_in");
    // Kept and not awaited, so that the player can answer while rows are still appearing.
    _intro = ShowDice(toss);
    constexpr bool kAtTop = true;
    // With the buttons hidden, a first game ends through the dialogue and not through _isDone.
    if (isFirst)
        co_await _modules->Dialogue(
            "All this is yours! Every dice card in your backpack is a game like that.",
            ModuleSpawner::Display::Continue, "", kAtTop);
    else
        co_await Until([this] { return _isDone; });
    sound.PlaySfx("dm_summary_board_slide_out");
    Host().SetActive(false);
    co_return _goesOn ? next : "";
}

Task<> MinigameResults::ShowDice(Iap::DiceTossMinigameRequestProto toss) {
    _rows->Show<DieRewards>(size_t(toss.rolls_size()),
                            [&](DieRewards& row, size_t i) { row.Show(toss.rolls(int(i))); });
    // All rows are filled before the first intro plays. A row starts 0.1 seconds after the one
    // before it, whose tokens may still be growing.
    for (DieRewards* row : _rows->Host().GetAllInChildren<DieRewards>()) {
        row->PlayIntro();
        co_await Seconds(0.1f);
    }
}

// Of the same game if possible, the plainest first.
std::string MinigameResults::ShowNext(const std::string& playedUid, const Card::CardProto& played) {
    // Tuples compare from left to right and false sorts before true: the same game wins over the
    // same family, that over lower rarity, and the title settles the rest. A rare card of the same
    // game thus beats a common one of another.
    const auto rank = [&](const Card::CardProto& card) {
        const bool isOtherFamily =
            Card::IsDiceToss(card.minigame_type()) != Card::IsDiceToss(played.minigame_type());
        return std::tuple(card.minigame_type() != played.minigame_type(), isOtherFamily, int(card.rarity()),
                          card.title());
    };
    const bool isFull = _inventoryManager->ResourceCardsFull();
    const CardItemProto* next = nullptr;
    const Card::CardProto* best = nullptr;
    int count = 0;
    for (const CardItemProto& item : _inventory->Held().All<CardItemProto>()) {
        const Card::CardProto* card = _cards->GetCardProtoById(item.id());
        // The card just played may still be in the inventory and must not be offered again.
        if (item.uid() == playedUid || !card || !card->minigame_type()) continue;
        ++count;
        if (!best || rank(*card) < rank(*best)) best = card, next = &item;
    }
    // A full backpack rules out an offer even if games are left. The two pointers are set
    // together, so a best card means that next is set too.
    const bool hasNext = best && !isFull;
    _nextButton->Show(hasNext);
    _nextCard->Host().SetActive(hasNext);
    if (hasNext) _nextCard->Show(*best);
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    // The lack of room is told first, whatever the count. The count includes the card on offer.
    _more->SetText(isFull ? texts.Text("You have no room for more resources.")
                   : best ? texts.Format("Games left: {0}", count)
                          : texts.Text("That was your last game."));
    return hasNext ? next->uid() : "";
}

}  // namespace Orvex
