/*
 * Runs one participant of a shared AR session: draws what that phone shows into a texture and
 * keeps a figure at the phone's place for the others. OnCreate sets up the scene and what can be
 * spawned, and Enter then hands over tracking and networking, which Join needs. A connection leads
 * to TakePlace, which spawns the figure. Tracked frames update _feet and _turn; OnUpdate copies
 * them to the figure, and PutDown places models by them.
 */
#include "standins/ar/YardGuest.h"

#include "app/widgets/ModelShapes.h"
#include "avatar/model/Figure.h"
#include "engine/core/Euler.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Shapes.h"
#include "engine/render/Texture.h"
#include "sightframe/kit/ARCameraView.h"
#include "sightframe/kit/Install.h"
#include "sightframe/kit/MatrixUtils.h"
#include "sightframe/networking/Install.h"
#include "sightframe/networking/objects/NetTransform.h"

namespace Orvex::StandIns {

using namespace Sightframe;

static constexpr glm::ivec2 kScreen{1080, 900};

std::unique_ptr<Container> YardGuest::MakeScope(Container& outer) {
    auto scope = std::make_unique<Container>(outer.Loop(), &outer);
    scope->Single<SceneRenderer>();
    // The same size as the texture that OnCreate makes and Draw fills.
    scope->Get<SceneRenderer>().screenSize = kScreen;
    InstallKit(*scope);
    InstallNetworking(*scope, "Yard");
    return scope;
}

void YardGuest::OnCreate() {
    auto& environment = Scope().Get<SceneRenderer>().environment;
    environment.ambientSky = Rgb(0xAEB6C4);
    environment.shadowDistance = 12;
    _screen = Texture::CreateTarget(kScreen, 4);
    _view->SetTexture(_screen);
    _world = Node::MakeRoot(Scope(), _name);
    _world->Create<Light>().Host().SetLocalRotation(FromEuler({46, 53, 0}));
    _world->Create<ARCameraView>(0).Lens().target = _screen;
    Furnish();
    _putButton->SetText(_puts == House ? "Put down a house" : "Plant a tree");
    _putButton->Clicked.Add(*this, &YardGuest::PutDown);
    _joinButton->Clicked.Add(*this, [this] { Join(_sessionName->GetSessionID()); });
    Scope().Get<ARSession>().DidUpdateFrame.Add(*this, [this](auto&, const Frame& frame) {
        const glm::mat4& pose = frame->Camera().Transform();
        const glm::vec3 ahead(pose[2]);
        // Drops the height, so that figures and models stand at zero: a phone at (2, 1.5, 3) has
        // its feet at (2, 0, 3).
        _feet = MatrixUtils::ToPosition(pose) * glm::vec3(1, 0, 1);
        // Keeps only the turn about the vertical, so a tilted phone does not tilt the figure.
        // Looking along x gives 90 degrees.
        _turn = glm::angleAxis(std::atan2(ahead.x, ahead.z), glm::vec3(0, 1, 0));
    });
}

void YardGuest::OnDestroy() {
    // Let go in the reverse of the order in which they were taken on, the world last.
    _arNetworking = nullptr;
    _networking = nullptr;
    _eyes = nullptr;
    _world = nullptr;
}

// What stands on the photographed ground darkens it.
static void AddShade(Node& copy, float radius) {
    // The discs overlap, so the shade deepens towards the middle in steps: at an opacity of 0.16
    // each, one covers 16 percent, two about 29 and all three about 41.
    for (const float size : {1.f, 0.8f, 0.6f}) {
        auto& shade = copy.AddChild("Shade").Add<MeshRenderer>();
        shade.mesh = std::make_shared<Mesh>(Shapes::Cylinder(radius * size, 0.004f, 32));
        shade.castsShadow = false;
        shade.SetMaterial(Material::Unlit(Color(0.1f, 0.09f, 0.08f, 0.16f)));
    }
}

// The same things as everybody else.
void YardGuest::Furnish() {
    auto& spawner = Scope().Get<NetworkSpawner>();
    spawner.Place = *_world;
    const auto person = [](bool ann) {
        return [ann](Node& copy) {
            copy.Get<ReplicatedSceneObject>()->DestroyIfDestroyerLeaves = true;
            copy.Get<ReplicatedSceneObject>()->DestructionAuthorizedPeers =
                DestructionAuthorizedPeerOptions::Spawner;
            // Authority lies with whoever spawns the copy and not with the host; the spawning
            // calls below ask for it with startingLocalRole.
            copy.Add<AuthBehaviour>().OwnedByHost = false;
            copy.Add<NetTransform>().ReplicatedPieces = TransformPiece::PositionAndRotation;
            AddShade(copy, 0.3f);
            auto& figure = copy.Create<Figure>(true);
            figure.Host().SetLocalScale(glm::vec3(1.72f / 7.4f));
            figure.Wear(Figure::Slot::Hair, ann ? "ClothingItem_HairPonytail" : "ClothingItem_HairShort");
            figure.Wear(Figure::Slot::Head, ann ? "ClothingItem_HeadB" : "ClothingItem_HeadGlasses");
            figure.Wear(Figure::Slot::Upper, ann ? "ClothingItem_UpperScarf" : "ClothingItem_UpperHoodie");
            figure.Wear(Figure::Slot::Lower, ann ? "ClothingItem_LowerJeans" : "ClothingItem_LowerHiker");
            figure.SetCloth(Figure::Slot::Upper, Rgb(ann ? 0xE0564A : 0x2F7FB8));
            figure.SetCloth(Figure::Slot::Hair, Rgb(ann ? 0x6B3F24 : 0x3A2C24));
            for (const auto part : {Figure::Slot::Head, Figure::Slot::Upper, Figure::Slot::Lower})
                figure.SetSkin(part, Rgb(ann ? 0xF0C7A2 : 0xC98F66));
        };
    };
    const auto model = [](Mesh mesh, float size, float shade) {
        // The mesh is made once, and the copies share it. The scale goes on a child, so that the
        // shade keeps the radius given for it.
        return [mesh = std::make_shared<Mesh>(std::move(mesh)), size, shade](Node& copy) {
            copy.Get<ReplicatedSceneObject>()->DestroyIfDestroyerLeaves = true;
            copy.Get<ReplicatedSceneObject>()->DestructionAuthorizedPeers =
                DestructionAuthorizedPeerOptions::Spawner;
            copy.Add<AuthBehaviour>().OwnedByHost = false;
            copy.Add<NetTransform>();
            AddShade(copy, shade);
            Node& body = copy.AddChild("Body");
            body.SetLocalScale(glm::vec3(size));
            body.Add<MeshRenderer>().mesh = mesh;
        };
    };
    spawner.LoadManifest({{{Ann, person(true)},
                           {Ben, person(false)},
                           {House, model(ModelShapes::House(0xC8443F), 0.11f, 0.48f)},
                           {Tree, model(ModelShapes::Tree(), 0.13f, 0.34f)}}});
}

void YardGuest::Enter(Own<IARSession> eyes, std::unique_ptr<IMultipeerNetworking> networking,
                      std::unique_ptr<IARNetworking> arNetworking) {
    // Until these are set, OnUpdate does nothing.
    _eyes = std::move(eyes);
    _networking = std::move(networking);
    _arNetworking = std::move(arNetworking);
    _eyes->Run(ARSharedTrackingConfiguration());
    _networking->DidConnect.Add(*this, &YardGuest::TakePlace);
    // Whoever kept the session has gone: somebody else will.
    _networking->ConnectionDidFailWithError.Add(*this, [this] {
        // Joins the same session again, by the name kept in _session; Join leaves the old
        // connection first.
        if (_networking->Connected()) Join(_session);
    });
}

void YardGuest::Join(const std::string& session) {
    if (_networking->Connected()) _networking->Leave();
    _session = session;
    _networking->Join(ToBytes(session));
}

void YardGuest::TakePlace() {
    _sessionName->SetValue(_session);
    // This runs on each connection, also after joining again, and a figure that is still there
    // must not get a double.
    if (_self) return;
    auto* self = Scope().Get<NetworkSpawner>().NetworkSpawn(
        _look, *_networking, {.position = _feet, .rotation = _turn, .startingLocalRole = Role::Authority});
    _self = self->Host();
    // Only the children are switched off, and only here: the node itself stays active and goes on
    // carrying the place and turn to the others.
    for (Node* body : _self->Children()) body->SetActive(false);  // nobody sees themselves
}

void YardGuest::PutDown() {
    // 3.3 ahead and 0.6 to the left, as seen by the phone. From (2, 0, 3), looking along x, that
    // is (5.3, 0, 3.6).
    const glm::vec3 place = _feet + _turn * glm::vec3(-0.6f, 0, 3.3f);
    Scope().Get<NetworkSpawner>().NetworkSpawn(
        _puts, *_networking,
        {.position = place, .rotation = _turn * FromEuler({0, 25, 0}), .startingLocalRole = Role::Authority});
}

void YardGuest::OnUpdate() {
    if (!_networking) return;
    if (_self) {
        _self->SetLocalPosition(_feet);
        _self->SetLocalRotation(_turn);
    }
    const size_t others = _networking->Peers().size();
    const std::string with = others ? "with " + std::to_string(others) + " more" : "waits";
    // A text in `does` goes before everything else. Otherwise a connected guest with two peers
    // reads "guest · with 2 more", and a host without any "host · waits".
    const std::string state = !does.empty() ? does
                              : !_networking->Connected()
                                  ? "alone"
                                  : (_networking->IsHost() ? "host · " : "guest · ") + with;
    // Set only when it differs, as this runs on every update.
    if (const std::string text = _name + " · " + state; _state->Text() != text) _state->SetText(text);
    // PutDown spawns over the network, so its button works only while connected.
    _putButton->SetInteractable(_networking->Connected());
}

// Fills the texture that _view shows, so OnCreate must have run before.
void YardGuest::Draw() { Scope().Get<SceneRenderer>().Draw(*_screen); }

}  // namespace Orvex::StandIns
