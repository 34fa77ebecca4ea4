/*
 * Draws a card in two steps: LookOf reduces the proto to a CardLook of plain strings, and Show
 * puts these on the widgets. Show repaints only when the look has changed, but it clears the
 * count, the picked number and the price on each call, so the setters have to come after it.
 * SetLocked and SetCraftable both write the alpha of the picture, so the later one wins. Reveal
 * calls the same Show in the middle of a flip.
 */
#include "economy/cards/CardView.h"

#include "economy/Goods.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/IPlayer.h"

namespace Orvex {

static constexpr float kLargeWidth = 640, kLargeHeight = 560;

static bool IsBoost(const Card::CardProto& card) { return KindOf(card).use == CardUse::Boost; }

// A boost shows what it does, and in the corner that it is one.
static std::string PictureOf(const Card::CardProto& card, const BuildingMappings& buildings) {
    // The mark becomes the picture here, which leaves the corner free for the "boost" that LookOf
    // puts there.
    if (IsBoost(card) && !MarkOf(card).empty()) return MarkOf(card);
    if (card.type() == Card::MINIGAME_CARD) {
        static constexpr const char* kDice[] = {"die", "dice", "threeDice", "fourDice", "fiveDice"};
        // Rarity 0 is one die and rarity 4 five; the clamp keeps other numbers inside the table.
        return kDice[std::clamp<int>(card.rarity(), 0, 4)];
    }
    if (const char* own = KindOf(card).picture; *own) return own;
    auto building = buildings.find(card.building_id());
    // A building that the mappings lack borrows the look of "house"; if that is missing too, the
    // plain "card" is left.
    if (building == buildings.end()) building = buildings.find(card.building_id().empty() ? "" : "house");
    return building == buildings.end() ? "card" : building->second.RenderedSprite;
}

CardLook LookOf(const Card::CardProto& card, const BuildingMappings& buildings) {
    return {card.id(),
            TitleOf(card),
            PictureOf(card, buildings),
            KindOf(card).look,
            FrameOf(card),
            RankOf(card),
            IsBoost(card) ? "boost" : MarkOf(card)};
}

std::string PictureOf(const Card::CardProto& card, const BuildingMappings& buildings,
                      const MonumentMappings& monuments, Faction::FactionColor faction) {
    // The plain names stand for different colours: a blue player gets "hall" here, while below it
    // is a red one who gets plain "cottage".
    if (card.type() == Card::TOWN_HALL_CARD)
        return faction == Faction::RED ? "hallRed" : faction == Faction::YELLOW ? "hallYellow" : "hall";
    if (card.id() == Known::Cards.SoloSettlement)
        return faction == Faction::BLUE     ? "cottageBlue"
               : faction == Faction::YELLOW ? "cottageYellow"
                                            : "cottage";
    // For all other cards, and for a faction without a monument of its own, this is the end
    // iterator, and the picture that needs no faction is taken.
    const auto monument = card.id() == Known::Cards.Monument ? monuments.find(faction) : monuments.end();
    return monument == monuments.end() ? PictureOf(card, buildings) : monument->second;
}

void CardView::Show(const Card::CardProto& card) {
    CardLook look = LookOf(card, *_buildings);
    // Both are optional; where one is absent, the picture from LookOf stays.
    if (_monuments && _playerApi)
        look.picture = PictureOf(card, *_buildings, *_monuments, _playerApi->PlayerFaction());
    if (_inventoryManager && IsMove(card, *_inventoryManager)) look.title = "Move your settlement";
    Show(look);
}
void CardView::Show(const CardLook& look) {
    // The new look is stored before the comparison. A silhouette is repainted even for the same
    // look, since SetUnknown changes the picture without touching _look.
    if (std::exchange(_look, look) != look || std::exchange(_isUnknown, false)) {
        frame->SetStyle(look.frame);
        _picture->SetStyle(look.photo.empty() ? look.style : "art");
        // Set once more after the style, so that a large card keeps its height when it shows
        // something else.
        if (_isLarge) _picture->Transform().SetHeight(kLargeHeight);
        _picture->SetIcon(look.picture);
        _picture->SetFit(look.photo.empty() ? Picture::Fit::Inside : Picture::Fit::Cover);
        _picture->LoadImage(look.photo);
        _mark->Show(!look.mark.empty());
        _mark->SetIcon(look.mark);
        _title->SetTextKey(look.title);
        _rank->Show(!look.rank.empty());
        _rank->SetIcon(look.rank);
        // Read from the frame after its style was set above; earlier it would be the edge of the
        // card shown before.
        _rank->SetColor(frame->GetStyle().edge);
        _pieces->Hide();
    }
    // Outside the condition, so that a view used again for the same card loses its old numbers,
    // and SetLocked(0) brings the picture back to full alpha.
    SetCount(0);
    SetPicked(0);
    SetLocked(0);
}
void CardView::SetCount(int count, int least) {
    // With the default of 2 a single copy has no number; SetCount(1, 1) shows "×1".
    _count->Show(count >= least);
    _count->SetText("×" + NumberText(count));
}
void CardView::SetPicked(int picked) {
    _picked->Show(picked > 0);
    _picked->SetText(NumberText(picked));
}
void CardView::SetLocked(int price) {
    _price->Show(price > 0);
    _price->SetText(NumberText(price));
    _picture->SetAlpha(price > 0 ? 0.45f : 1.f);
}

void CardView::SetCraftable(bool canPay) {
    // Dimmed whether or not the player can pay; only the mark tells the two apart.
    _picture->SetAlpha(0.6f);
    _mark->Show(canPay);
    _mark->SetIcon("craft");
}

// A silhouette.
void CardView::SetUnknown() {
    // Makes the next Show repaint, even if it is for the same card.
    _isUnknown = true;
    _picture->SetColor(Rgb(0x33251F));
}

void CardView::SetPieces(int count, const std::function<bool(int)>& isCovered, int cost, bool hasEnough) {
    // Show hides the pieces when the look changes, so this has to follow it.
    _pieces->Show();
    _pieces->Show<MapScratcherSquare>(size_t(count), [&](MapScratcherSquare& square, size_t piece) {
        if (isCovered(int(piece)))
            square.UpdateRpCost(cost, hasEnough);
        else
            square.Reveal();
        // A square that has its handler keeps it; adding one on each call would run PieceHeld
        // several times for a single press.
        if (square.LongPressFinished.Empty())
            square.LongPressFinished.Add(*this, [this, piece] { PieceHeld.Run(int(piece)); });
    });
}

void CardView::SetLarge() {
    // There is no way back: once large, the view stays so, and further calls do nothing.
    if (std::exchange(_isLarge, true)) return;
    Host().AsRect()->SetWidth(kLargeWidth);
    _picture->Transform().SetHeight(kLargeHeight);
    _title->Hide();
}

// The card is taken by value because the coroutine still needs it after the first wait, when a
// reference might be gone.
Task<> CardView::Reveal(Card::CardProto card) {
    constexpr float kHalf = 0.2f;  // seconds
    if (_sound) _sound->PlaySfx("inv_bc_building_card_flip");
    co_await Scale(frame->Host(), {0, 1, 1}, kHalf).SetEase(Ease::InQuad);
    // At this moment the width is zero, so nobody sees the face change.
    Show(card);
    // A card without an entry in the mappings makes only the sound of the flip.
    if (const auto looks = _buildings->find(card.building_id()); _sound && looks != _buildings->end())
        _sound->PlaySfx("inv_bc_building", looks->second.AudioKey);
    co_await Scale(frame->Host(), glm::vec3(1), kHalf).SetEase(Ease::OutBack);
}

}  // namespace Orvex
