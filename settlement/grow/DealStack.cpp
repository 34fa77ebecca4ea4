/*
 * Deals cards off a pile by flying clones of its pictures, while the originals stay where they
 * are. DealStackTo turns the ResourceCardUi off and builds one sequence of flights, in which
 * DealCard clones a picture and DecreaseStack lowers the shown amount as the card departs. Reset
 * takes all of that back and belongs before the next deal, or hidden pictures and old clones would
 * remain.
 */
#include "settlement/grow/DealStack.h"

#include "economy/widgets/ResourceCardUi.h"
#include "runtime/data/Pieces.h"

namespace Orvex {

void DealStack::OnCreate() {
    _resourceCardUi = Host().GetInChildren<ResourceCardUi>(true);
    // This is the order of dealing, with mainCard last. A name that isn't found leaves an empty
    // Ref, which the loops skip.
    constexpr const char* kCards[] = {"cardStack1", "cardStack2", "mainCard"};
    for (size_t i = 0; i < _pile.size(); ++i)
        if (const Node* card = Host().Find(kCards[i])) _pile[i] = card->Get<Picture>();
}

int DealStack::GetCost() const { return _resourceCardUi ? _resourceCardUi->CardCost : 0; }
int DealStack::GetCardCount() const { return _resourceCardUi ? _resourceCardUi->CardCount() : 3; }

Tween DealStack::DealStackTo(const Deal& deal) {
    int left = deal.cards < 0 ? GetCost() : deal.cards;
    if (left == 0) return {};
    int inStack = deal.inStack < 0 ? GetCardCount() : deal.inStack;
    if (_resourceCardUi) _resourceCardUi->SetEnabled(false);

    // The time is shared out: five cards in 2 seconds get 0.4 each.
    const float seconds = deal.seconds / float(left);
    Sequence sequence(*this);
    // Cards beyond the three pictures are dealt from the lowest one, which stays visible. With 5
    // in the stack and 5 to deal, two leave here and the last three below.
    for (; inStack > 3 && left > 0; --inStack, --left)
        if (_pile[0]) DealCard(sequence, deal, *_pile[0], seconds, left);
    for (int order = 1; order <= std::min(left, 3); ++order)
        if (const auto& card = _pile[size_t(order - 1)]) {
            // The clone now lies exactly over its picture, so the original can vanish at once.
            DealCard(sequence, deal, *card, seconds, order);
            card->SetAlpha(0);
        }
    return _dealing = sequence.Run();
}

void DealStack::DealCard(Sequence& sequence, const Deal& deal, const Picture& card, float seconds,
                         int order) {
    // A later card starts later and flies shorter, so that cards dealt together land together: at
    // 0.4 seconds, order 3 waits 0.08 and flies 0.32. From order 12 on the delay exceeds the whole
    // time, and the flight is held at 0.
    const float delay = seconds * 0.1f * float(order - 1), flight = std::max(seconds - delay, 0.f);
    Picture& dealt = CloneCard(card);
    Node& node = dealt.Host();
    // The target is given in the pile's space, but MoveLocal works in that of the clone's parent.
    const glm::vec3 to = node.Parent()->ToLocal(Host().ToWorld(glm::vec3(deal.to, 0)));
    Sequence flying(node);
    flying.Call([this] { DecreaseStack(); })
        .Join(MoveLocal(node, to, flight).SetEase(deal.ease))
        .Join(Scale(node, node.LocalScale() + maxScale, flight).SetEase(deal.ease))
        .Join(RotateLocalBy(node, eulerOffset, flight / 2).SetEase(Ease::Linear));
    if (deal.fadesOut) flying.Join(Fade(dealt, 0.4f, flight));
    if (deal.inSequence)
        sequence.Append(flying.Run());
    else
        sequence.Join(flying.Run().SetDelay(delay));
}

Picture& DealStack::CloneCard(const Picture& card) {
    const RectTransform& place = card.Transform();
    // A sibling of the original, so the copied anchors and position mean the same place.
    auto& clone = card.Host().Parent()->Create<Picture>();
    clone.SetSprite(card.Shown());
    clone.Transform().SetAnchors(place.AnchorMin(), place.AnchorMax());
    clone.Transform().SetPivot(place.Pivot());
    clone.Transform().SetSizeDelta(place.SizeDelta());
    clone.Transform().SetAnchoredPosition(place.AnchoredPosition());
    _temporaryCards.push_back(clone.Host());
    return clone;
}

void DealStack::DecreaseStack() {
    if (_resourceCardUi) _resourceCardUi->UpdateDisplay(_resourceCardUi->Tokens - kPiecesPerCard);
}

void DealStack::Reset() {
    // The flights stop before their clones are destroyed and before the pile is turned on again.
    _dealing.Kill();
    for (const auto& card : _pile)
        if (card) card->SetAlpha(1);
    for (const auto& card : std::exchange(_temporaryCards, {}))
        if (card) card->Destroy();
    if (_resourceCardUi) _resourceCardUi->SetEnabled(true);
}

}  // namespace Orvex
