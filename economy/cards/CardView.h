#pragma once

#include "app/widgets/UrlImageLoader.h"
#include "economy/cards/CardKinds.h"
#include "economy/cards/MapScratcherSquare.h"
#include "economy/widgets/DevCardListItemGlowSheen.h"
#include "engine/ui/Widgets.h"
#include "runtime/data/Mappings.h"

namespace Orvex {

// The face of a card, or of something that is offered like one.
struct CardLook {
    std::string id, title, picture, style = "art", frame = "frame isCommon", rank = "", mark = "";
    std::string photo = "";  // from the web, in place of the picture
    bool operator==(const CardLook&) const = default;
};

CardLook LookOf(const Card::CardProto& card, const BuildingMappings& buildings);
// As that faction builds it: settlements, halls and monuments wear its colour.
std::string PictureOf(const Card::CardProto& card, const BuildingMappings& buildings,
                      const MonumentMappings& monuments, Faction::FactionColor faction);
class IPlayerApi;
class SoundManager;

// One card, wherever the game shows one: `Slot<CardView> _card{this, "card"};` and `_card->Show(card);`
class CardView : public Component {
public:
    // The card itself; it can be pressed.
    Slot<Button> frame{this, "frame"};

    void OnCreate() override { _window->AsRect()->SetClips(true); }

    // With nothing else on it.
    void Show(const Card::CardProto& card);
    void Show(const CardLook& look);
    // Copies that the player holds, from that many on; mostly a single one needs no number.
    void SetCount(int count, int least = 2);
    // How many of them are chosen; 0 for none.
    void SetPicked(int picked);
    // What research costs, for a card that is not known yet; 0 for all others.
    void SetLocked(int price);
    // One that the player knows but doesn't hold, and whether he could craft it now.
    void SetCraftable(bool canPay);
    // One that the player has never had.
    void SetUnknown();
    // A treasure map, of which some pieces are still covered; each costs so much.
    void SetPieces(int count, const std::function<bool(int)>& isCovered, int cost, bool hasEnough);
    HandlerList<int> PieceHeld;
    // Light sweeps over it, again and again.
    void SetShining(bool shines) { _window->SetActive(shines); }
    // Alone in its place, with its name somewhere else.
    void SetLarge();
    // One that lay face down turns round.
    Task<> Reveal(Card::CardProto card);
    const std::string& CardId() const { return _look.id; }

private:
    Slot<UI::UrlImageLoader> _picture{this, "picture"};
    Slot<Picture> _rank{this, "rank"}, _mark{this, "mark"};
    Slot<Label> _title{this, "title"}, _count{this, "count"}, _picked{this, "picked"}, _price{this, "price"};
    Slot<Grid> _pieces{this, "pieces"};
    Slot<Node> _window{this, "window"};
    Slot<DevCardListItemGlowSheen> _sheen{this, "sheen"};
    Inject<BuildingMappings> _buildings;
    Inject<MonumentMappings> _monuments{"MonumentIcons", Need::Optional};
    Inject<IPlayerApi> _playerApi{Need::Optional};
    Inject<SoundManager> _sound{Need::Optional};
    Inject<InventoryManager> _inventoryManager{Need::Optional};
    CardLook _look;
    bool _isLarge = false, _isUnknown = false;
};

}  // namespace Orvex
