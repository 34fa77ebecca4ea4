#pragma once

#include "engine/ui/Graphic.h"
#include "sightframe/kit/ARSession.h"
#include "sightframe/networking/ARNetworking.h"
#include "sightframe/networking/helpers/ARNetworkingStateVisualizer.h"
#include "sightframe/networking/helpers/SessionIDField.h"
#include "sightframe/networking/objects/NetworkSpawner.h"

namespace Engine {
class Texture;
}

namespace Orvex::StandIns {

// The screen of somebody with a phone in the yard, and the world that it shows: one of its own, which only
// the session connects with others. Its node has a scope of its own too.
class YardGuest : public Component {
public:
    enum Thing : Sightframe::NetworkId { Ann = 1, Ben, House, Tree };

    YardGuest(std::string name, Thing look, Thing puts) : _name(std::move(name)), _look(look), _puts(puts) {}
    static std::unique_ptr<Container> MakeScope(Container& outer);

    // What the phone sees, and who else is there.
    void Enter(Own<Sightframe::IARSession> eyes, std::unique_ptr<Sightframe::IMultipeerNetworking> networking,
               std::unique_ptr<Sightframe::IARNetworking> arNetworking);
    void Join(const std::string& session);
    Sightframe::IMultipeerNetworking& Networking() const { return *_networking; }
    Sightframe::IARNetworking& ARNetworking() const { return *_arNetworking; }

    std::string does;  // shown in place of how things are with the session
    void Draw();

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void TakePlace();
    void PutDown();
    void Furnish();

    Slot<Picture> _view{this, "view"};
    Slot<Label> _state{this, "state"};
    Slot<Sightframe::ARNetworkingStateVisualizer> _sync{this, "sync"};
    Slot<Sightframe::SessionIDField> _sessionName{this, "sessionName"};
    Slot<Button> _joinButton{this, "joinButton"}, _putButton{this, "putButton"};

    const std::string _name;
    const Thing _look, _puts;
    std::shared_ptr<Texture> _screen;
    Own<Node> _world;
    Own<Sightframe::IARSession> _eyes;
    std::unique_ptr<Sightframe::IMultipeerNetworking> _networking;
    std::unique_ptr<Sightframe::IARNetworking> _arNetworking;
    std::string _session;
    Ref<Node> _self;  // as the others see it
    glm::vec3 _feet{0};
    glm::quat _turn{1, 0, 0, 0};
};

}  // namespace Orvex::StandIns
