#pragma once

#include "standins/ar/ArPhone.h"
#include "standins/ar/PeerHall.h"
#include "standins/ar/YardGuest.h"

namespace Orvex::StandIns {

// For developers: two phones in one yard, one above the other. Ann opens a session and puts up its code;
// Ben, whose app runs at a desk while a phone is there for it, finds the code and joins. Then they see each
// other and what they put down. Each can also be there by themselves, with the other in another program.
class SharedYard : public Component {
public:
    // What all phones have in common; outlives the game.
    struct Place {
        Yard yard;
        YardCamera camera{yard};
        std::unique_ptr<Sightframe::PeerService> peers = std::make_unique<PeerHall>();
    };
    // Also RemoteConnection, for a phone whose app runs at a desk in another program.
    static void Define(Container& device, Place& place);

    SharedYard(Place& place, bool withAnn, bool withBen)
        : _place(place), _withAnn(withAnn), _withBen(withBen) {}

    void OnJoin() override;
    void OnCreate() override;
    void OnDestroy() override;

private:
    YardGuest& Add(const std::string& name, YardGuest::Thing look, YardGuest::Thing puts,
                   std::unique_ptr<Container> scope);
    std::unique_ptr<Container> PlugIn();
    Task<> PlayAnn();
    Task<> PlayBen();

    Slot<Node> _phones{this, "phones"};

    Place& _place;
    const bool _withAnn, _withBen;
    std::unique_ptr<ArPhone> _annsPhone, _bensPhone;
    // Ben's app runs at a desk. Each end of the cable has a scope, and whoever speaks over it one inside.
    PeerHall _cable;
    std::unique_ptr<Container> _phoneEnd, _deskEnd, _onBensPhone;
    Ref<YardGuest> _ann, _ben;
};

}  // namespace Orvex::StandIns
