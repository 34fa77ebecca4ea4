#include "minigames/dicetoss/MinigameResults.h"

#include "app/localization/LocalizationManager.h"
#include "economy/Goods.h"
#include "engine/core/FrameLoop.h"
#include "guide/ModuleSpawner.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/CardRules.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

using Inventory::CardItemProto;

static constexpr struct {
    Resource::ResourceType type;
    const char* icon;
} kKinds[] = {{Resource::GRAIN, "grain"}, {Resource::LUMBER, "lumber"},
              {Resource::WOOL, "wool"},   {Resource::BRICK, "brick"},
              {Resource::ORE, "ore"},     {Resource::GOLD, "coin"},
              {Resource::RESEARCH_POINT, "researchPoint"}};
static std::string Sprite(Resource::ResourceType type) {
    const auto* kind = std::ranges::find(kKinds, type, [](const auto& row) { return row.type; });
    return kind == std::end(kKinds) ? "" : "<sprite name=\"" + std::string(kind->icon) + "\">";
}

void MinigameResults::OnCreate() {
    _quitButton->Clicked.Add(*this, [this] { Quit(); });
    _nextButton->Clicked.Add(*this, [this] { _isDone = _goesOn = true; });
    Host().SetActive(false);
}

Task<std::string> MinigameResults::Tell(std::string verdict, Iap::DiceTossMinigameRequestProto toss,
                                        Inventory::RewardsProto rewards, const Card::CardProto& played,
                                        bool isFirst) {
    auto& sound = Scope().Get<SoundManager>();
    _isDone = _goesOn = false;
    _verdict->SetTextKey(verdict);
    std::string won;
    for (const auto& [type, icon] : kKinds)
        if (const int amount = Amount(rewards.currencies(), type))
            won += Sprite(type) + " " + NumberText(amount) + "   ";
    _won->SetText(won);
    _won->Show(!won.empty());
    ShowDice(toss);
    const std::string next = ShowNext(toss.card_uid(), played);
    _nextGame->SetActive(!isFirst);
    _buttons->SetActive(!isFirst);
    Host().SetActive(true);
    sound.PlaySfx("dm_summary_board_slide_in");
    if (isFirst)
        co_await _modules->Dialogue("All this is yours! Every dice card in your backpack is a game like that.");
    else
        co_await Until([this] { return _isDone; });
    sound.PlaySfx("dm_summary_board_slide_out");
    Host().SetActive(false);
    co_return _goesOn ? next : "";
}

// A row for each die.
void MinigameResults::ShowDice(const Iap::DiceTossMinigameRequestProto& toss) {
    _rows->Show<Label>(size_t(toss.rolls_size()), [&](Label& row, size_t i) {
        const auto& roll = toss.rolls(int(i));
        std::string text;
        for (const int type : roll.resources()) text += Sprite(Resource::ResourceType(type)) + " ";
        row.SetStyle("label heading");
        row.SetIcon(roll.dice_value() == roll.DOUBLE ? "dice2" : "dice1");
        row.SetText(text.empty() ? Scope().Get<PlatformAPI::LocalizationManager>().Text("Missed") : text);
    });
}

// Of the same game if possible, the plainest first.
std::string MinigameResults::ShowNext(const std::string& playedUid, const Card::CardProto& played) {
    const auto rank = [&](const Card::CardProto& card) {
        const bool isOtherFamily =
            Card::IsDiceToss(card.minigame_type()) != Card::IsDiceToss(played.minigame_type());
        return std::tuple(card.minigame_type() != played.minigame_type(), isOtherFamily, int(card.rarity()),
                          card.title());
    };
    const bool isFull = _inventory->ResourceCardsFull();
    const CardItemProto* next = nullptr;
    const Card::CardProto* best = nullptr;
    int count = 0;
    for (const CardItemProto& item : _update->Held().All<CardItemProto>()) {
        const Card::CardProto* card = _cards->GetCardProtoById(item.id());
        if (item.uid() == playedUid || !card || !card->minigame_type()) continue;
        ++count;
        if (!best || rank(*card) < rank(*best)) best = card, next = &item;
    }
    const bool hasNext = best && !isFull;
    _nextButton->Show(hasNext);
    _nextCard->Host().SetActive(hasNext);
    if (hasNext) _nextCard->Show(*best);
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    _more->SetText(isFull ? texts.Text("You have no room for more resources.")
                   : best ? texts.Format("Games left: {0}", count)
                          : texts.Text("That was your last game."));
    return hasNext ? next->uid() : "";
}

}  // namespace Orvex
