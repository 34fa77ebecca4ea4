#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

class CardApi;
class Deals;
class DevCardCollection;
class PingApi;
class PlayerApi;
class SettlementModel;
struct ChitFlipperBoost;

// Lets the player make a tile of the open settlement a wildcard, which pays with every throw: with a card, or
// once as its mayor.
class ChitFlipperButton : public Button {
public:
    // Shows while it can be done, if it is offered at all. Cards wait until no other wildcard runs.
    void Offer(bool isOffered, bool isOneRunning);

    void OnCreate() override;

private:
    enum class Office { None, Due, Used };  // of the mayor
    Office MayorsBoost() const;
    void OnBoost(const ChitFlipperBoost& signal);
    Task<> Flip(std::string tileId);

    Slot<Label> _count{this, "count"};
    Inject<CardApi> _cards;
    Inject<Deals> _deals;
    Inject<DevCardCollection> _collection;
    Inject<PingApi> _ping;
    Inject<PlayerApi> _playerApi;
    Inject<SettlementModel> _model;
    bool _isMayor = false;
};

}  // namespace Orvex
