#pragma once

#include "app/widgets/SlideInPanel.h"
#include "protocol/gamemaster/ServerGmt.pb.h"

namespace Orvex {

class Deals;
class IStore;
class PlayerInventoryUpdate;
class PurchaseApi;

// Clothing that is for sale, while the player tries it on.
class CharacterCreationPremiumPanel : public SlideInPanel {
public:
    HandlerList<const Gmt::ClothingProto&> Bought;
    HandlerList<> Closed;  // by the player, or as nobody sells it

    // Comes in as soon as its price is known.
    void Offer(const Gmt::ClothingProto& clothing);
    void Withdraw();
    const Gmt::ClothingProto& CurrentClothingItem() const { return _clothing; }
    double ViewTime() const;  // seconds since the offer began

    void OnCreate() override;

private:
    Task<> Load();
    Task<> Purchase();
    bool Unaffordable() const;

    Slot<Label> _name{this, "name"}, _hint{this, "hint"};
    Slot<Button> _purchaseButton{this, "purchaseButton"}, _closeButton{this, "closeButton"};
    Inject<Deals> _deals;
    Inject<PurchaseApi> _purchaseApi;
    Inject<IStore> _store;
    Inject<PlayerInventoryUpdate> _inventory;
    Gmt::ClothingProto _clothing;
    int32_t _price = 0;
    double _since = 0;
    Task<> _loading, _purchasing;
};

}  // namespace Orvex
