#pragma once

#include <array>
#include <set>
#include <string>

#include "protocol/Forward.h"

namespace Orvex {

class PlayerInventoryUpdate;

// All that replies have told to be the player's from then on.
struct Arrivals {
    Arrivals();
    ~Arrivals();
    void Note(const Inventory::RewardsProto& rewards);

    const std::unique_ptr<Inventory::RewardsProto> total;  // without the cards
    std::set<std::string, std::less<>> uids;               // of cards and trade boxes
};

// What the player owned at some moment. Later it tells what has come and gone since, beside those arrivals,
// which is all that is known of a call whose answer got lost.
class Belongings {
public:
    Belongings(const PlayerInventoryUpdate& inventory, const Arrivals& arrived, bool isCurrent);
    ~Belongings();

    const bool IsCurrent;  // else the server was changing them even then

    // Whether something has been bought, or what one could pay with has become less.
    bool HavePaid() const;
    Inventory::RewardsProto Gained() const;

private:
    // What there would be without the arrivals.
    int Amount(int resource) const;
    int Experience() const;

    const PlayerInventoryUpdate& _inventory;
    const Arrivals& _arrived;
    std::array<int, 16> _amounts{};  // by resource
    std::set<std::string, std::less<>> _uids;
    int _purchases, _experience;
};

}  // namespace Orvex
