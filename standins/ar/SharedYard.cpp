/*
 * Sets up scenes in which two simulated phones meet in one yard. Define names them, OnCreate hangs
 * up the code and starts a script for each guest, and the scripts run as coroutines that wait
 * frame by frame for the network. Ann has her app on her phone, while Ben's runs in a scope of its
 * own, tied to his phone by _cable. Both meet through the peers of the Place, which is shared by
 * all scenes and stays when one ends.
 */
#include "standins/ar/SharedYard.h"

#include "avatar/Install.h"
#include "engine/render/Camera.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Canvas.h"
#include "runtime/scenes/SceneManager.h"
#include "sightframe/kit/NativeARSession.h"
#include "sightframe/markers/MarkerScanner.h"
#include "sightframe/markers/QrMarkerGenerator.h"
#include "sightframe/networking/Install.h"
#include "sightframe/networking/NativeARNetworking.h"
#include "sightframe/remote/EditorARNetworking.h"
#include "sightframe/remote/Install.h"
#include "sightframe/remote/PlayerARNetworking.h"
#include "sightframe/remote/RemoteConnectionUI.h"
#include "standins/ar/DeskARSession.h"

namespace Orvex::StandIns {

using namespace Sightframe;

static constexpr int kOverTheGame = 90;

// The scenes hold a reference to place and use it when they are opened, so it has to outlive them.
void SharedYard::Define(Container& device, Place& place) {
    const auto define = [&](const char* name, bool withAnn, bool withBen) {
        device.Get<SceneManager>().Define(name, [&place, withAnn, withBen](Node& scene) {
            InstallAvatar(scene.Scope());
            scene.Create<SharedYard>(place, withAnn, withBen);
        });
    };
    define("SharedYard", true, true);
    define("AnnsYard", true, false);
    define("BensYard", false, true);
    device.Get<SceneManager>().Define("RemoteConnection", [&place](Node& scene) {
        scene.Scope().Instance(*place.peers);
        InstallNetworking(scene.Scope(), scene.Name());
        InstallRemoteConnection(scene.Scope());
        InstallPlayers(scene.Scope());
        Node& screen = scene.AddChild("Screen");
        screen.Add<Canvas>().SetOrder(kOverTheGame);
        screen.Create<RemoteConnectionUI>();
    });
}

// The code of Ann's session hangs there, whoever comes.
static constexpr glm::vec3 kCode{0.1f, 1.05f, 4.6f};
static constexpr float kCodeSize = 0.55f;
static constexpr const char* kSession = "yard";

void SharedYard::OnJoin() { Host().GetOrAdd<Canvas>().SetOrder(kOverTheGame); }

void SharedYard::OnCreate() {
    Scope().Instance(*_place.peers);
    // The yard stays when the scene ends, so a code from an earlier visit may still hang there. A
    // second one would stand in the same spot.
    if (std::ranges::none_of(_place.yard.Things(),
                             [](const Yard::Thing& thing) { return thing.print != nullptr; })) {
        const MarkerMetadata marker{.SessionIdentifier = kSession, .Data = ToBytes("Ann")};
        _place.yard.PutUp(QrMarkerGenerator::GenerateBarcode(marker, 300, 300).RawPixels, kCode, kCodeSize);
    }
    if (_withAnn) PlayAnn();
    if (_withBen) PlayBen();

    // A camera that sees nothing, so that the phones take pictures only when somebody looks at the screen.
    auto& watcher = Host().Create<Camera>();
    // It draws no layer into a single pixel. What counts is beforeDraw, which comes only when
    // there is drawing to do. A guest who isn't in this scene is null and passed over.
    watcher.target = Texture::CreateTarget({1, 1});
    watcher.cullingMask = 0;
    watcher.beforeDraw.Add(*this, [this] {
        for (const auto& guest : {_ann, _ben})
            if (guest) guest->Draw();
    });
}

void SharedYard::OnDestroy() {
    // The guests go before the scopes below, as Ben's lives inside _deskEnd and his session sends
    // a last message over the link it got from there.
    for (const auto& guest : {_ann, _ben})
        if (guest) guest->Host().DestroyNow();
    // From the inside out: _onBensPhone was made within _phoneEnd, so it has to go first.
    for (auto* scope : {&_onBensPhone, &_phoneEnd, &_deskEnd}) scope->reset();
}

YardGuest& SharedYard::Add(const std::string& name, YardGuest::Thing look, YardGuest::Thing puts,
                           std::unique_ptr<Container> scope) {
    return _phones->AddChild(name, std::move(scope)).Add<YardGuest>(name, look, puts);
}

Task<> SharedYard::PlayAnn() {
    _annsPhone = std::make_unique<ArPhone>(_place.camera);
    _annsPhone->hold = {{-1.7f, 1.5f, 0.9f}, 24, 10};
    auto annsScope = YardGuest::MakeScope(Scope());
    _annsPhone->Install(*annsScope);
    _annsPhone->SetDbowUrl("https://localhost/words");
    _ann = Add("Ann", YardGuest::Ann, YardGuest::House, std::move(annsScope));
    Container& scope = _ann->Scope();
    Own<IARSession> eyes = NativeARSession::Create(scope);
    ServerConfiguration asAnn = ServerConfiguration::ARBE();
    // PeerHall makes the seat's id from these bytes, so Ann is the same peer each time, and a
    // second Ann in the same room is refused.
    asAnn.ClientMetadata = ToBytes("Ann");
    auto [networking, arNetworking] = NativeARNetworking::Open(scope, *eyes, asAnn);
    _ann->Enter(std::move(eyes), std::move(networking), std::move(arNetworking));

    co_await NextFrame();  // her field has begun with a name of its own
    _ann->Join(kSession);
    while (!_ann->Networking().IsHost()) co_await NextFrame();
    // From the upper left corner down, across and up again. With a size of 0.55 each lies 0.275
    // from the middle, so the first is at (-0.175, 1.325, 4.6). They have to match the print that
    // OnCreate put up, or others would place themselves wrongly.
    std::vector<glm::vec3> corners;
    for (const glm::vec2 corner : {glm::vec2(-1, 1), glm::vec2(-1, -1), glm::vec2(1, -1), glm::vec2(1, 1)})
        corners.push_back(kCode + glm::vec3(corner, 0) * kCodeSize / 2.f);
    _ann->ARNetworking().InitializeForMarkerScanning(corners);
    while (_ann->Networking().Peers().empty()) co_await NextFrame();
    co_await Seconds(4.5);
    _annsPhone->MoveTo({{-1.8f, 1.5f, 0.2f}, 36, 12}, 1.5f);
}

std::unique_ptr<Container> SharedYard::PlugIn() {
    auto end = std::make_unique<Container>(Loop(), &Scope());
    // Takes the place of the yard's peers for all within this scope, so the two ends of the cable
    // meet each other and nobody else.
    end->Instance<PeerHall, PeerService>(_cable);
    InstallRemoteConnection(*end);
    return end;
}

Task<> SharedYard::PlayBen() {
    _phoneEnd = PlugIn();
    _deskEnd = PlugIn();
    _bensPhone = std::make_unique<ArPhone>(_place.camera);
    _bensPhone->hold = {{1.9f, 1.5f, 0.3f}, -85, 8};
    // Inside the phone's end, so it finds that end's connection, while the line below gives it the
    // yard's peers again.
    _onBensPhone = YardGuest::MakeScope(*_phoneEnd);
    _onBensPhone->Instance(*_place.peers);  // the phone meets others, not the desk
    _bensPhone->Install(*_onBensPhone);
    InstallPlayers(*_onBensPhone);
    // Both ends connect under the same name, without which they wouldn't find each other.
    for (const auto& end : {&_phoneEnd, &_deskEnd}) {
        auto& connection = (*end)->Get<RemoteConnection>();
        connection.Init(RemoteConnection::Version::Default);
        connection.Connect("KOLIBR");
    }
    // In the desk's end, so that the session below gets that end's connection as its link.
    _ben = Add("Ben", YardGuest::Ben, YardGuest::Tree, YardGuest::MakeScope(*_deskEnd));
    Own<IARSession> eyes(new DeskARSession(_ben->Scope()));
    ServerConfiguration asBen = ServerConfiguration::ARBE();
    asBen.ClientMetadata = ToBytes("Ben");
    auto [networking, arNetworking] = EditorARNetworking::Open(_ben->Scope(), *eyes, asBen);
    _ben->Enter(std::move(eyes), std::move(networking), std::move(arNetworking));

    _ben->does = "looks for the code";
    _bensPhone->MoveTo({{0.9f, 1.5f, 2.3f}, -19, 10}, 2.5f);
    // Outside the block, because the scanner's handler writes to it. Empty means that nothing has
    // been found yet.
    std::string session;
    {
        // The block ends the scanner before Ben joins, so that it doesn't go on looking at frames.
        ARFrameMarkerScanner scanner(Loop(), _ben->ARNetworking());
        scanner.GotResult.Add([&](const BarcodeParserResult& result) {
            session = BasicMetadataSerializer().Deserialize(result.Data).SessionIdentifier;
        });
        scanner.Scan();
        while (session.empty()) co_await NextFrame();
    }
    _ben->does = "found it: " + session;
    co_await Seconds(1.5);
    // Who is host is asked only after the connection stands. PeerHall counts sightings of the code
    // only from those who aren't the host, so only then is the phone told to scan.
    _ben->Join(session);
    while (!_ben->Networking().Connected()) co_await NextFrame();
    _ben->does.clear();
    // The phone itself sees where it is, unless the others go by it.
    if (auto* there = _onBensPhone->Get<PlayerARNetworking>().Current();
        there && !_ben->Networking().IsHost())
        there->ScanForMarker(MarkerScanOption::ScanToSync);
    co_await Seconds(1);
    _bensPhone->MoveTo({{1.5f, 1.5f, 4.7f}, -144, 12}, 3);
}

}  // namespace Orvex::StandIns
