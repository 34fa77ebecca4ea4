/*
 * Each benchmark gathers well-formed messages, then feeds altered copies of them to the code that
 * receives such messages: the record reader, the marker reader, a networked scene, and both ends
 * of a remote connection. Spoiler alters the copies, Quiet silences the log meanwhile, and Wire
 * takes the place of the network, keeping what is said and delivering what it is told to. Run
 * counts a std::exception as a refusal and goes on; BrokenMessages has a loop of its own without a
 * catch, so there an exception ends the run.
 */
#include <benchmark/benchmark.h>

#include <random>

#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/device/Device.h"
#include "engine/ui/Ui.h"
#include "sightframe/kit/Install.h"
#include "sightframe/markers/MarkerScanner.h"
#include "sightframe/networking/Install.h"
#include "sightframe/networking/NativeMultipeerNetworking.h"
#include "sightframe/networking/ObjectReplicator.h"
#include "sightframe/networking/objects/NetTransform.h"
#include "sightframe/networking/objects/NetworkSpawner.h"
#include "sightframe/networking/objects/SceneNetworkMaster.h"
#include "sightframe/remote/EditorARNetworking.h"
#include "sightframe/remote/Install.h"
#include "sightframe/remote/Records.h"
#include "standins/ar/ArPhone.h"
#include "standins/ar/DeskARSession.h"

// What other devices send, with a few bytes changed: how fast it is refused. Built with a sanitizer, and run
// for long, it also tells whether it can do any harm.

using namespace Sightframe;

namespace {

// Copies one of the good messages and makes one to four random edits to it. The seed is fixed, so
// the same calls give the same sequence in each run and a failure can be met again. The list must
// not be empty.
struct Spoiler {
    Bytes operator()(const std::vector<Bytes>& good) {
        Bytes bytes = good[Below(good.size())];
        for (size_t changes = 1 + Below(4); changes > 0; --changes) {
            // The place may be just past the last byte, so that inserting can also append. The
            // iterator is made anew for each edit, because erasing and inserting invalidate the
            // old one.
            const size_t place = Below(bytes.size() + 1);
            const auto at = bytes.begin() + static_cast<ptrdiff_t>(place);
            switch (Below(6)) {
                case 0:
                    // Takes away between nothing and all of the rest: with 10 bytes and place 7,
                    // Below(4) gives 0 to 3, never past the end.
                    bytes.erase(at, at + static_cast<ptrdiff_t>(Below(bytes.size() - place + 1)));
                    break;
                case 1:
                    bytes.insert(at, Below(9), static_cast<uint8_t>(random()));
                    break;
                case 2: {  // a piece of another one
                    // This may be the very message that was copied. That does no harm to the
                    // insertion, since `bytes` is a separate copy.
                    const Bytes& other = good[Below(good.size())];
                    const size_t from = Below(other.size() + 1), size = Below(other.size() - from + 1);
                    bytes.insert(at, other.begin() + ptrdiff_t(from), other.begin() + ptrdiff_t(from + size));
                    break;
                }
                // Covers 3, 4 and 5, so half of the edits overwrite a single byte and keep the
                // length. At the very end there is no byte to overwrite, and the edit changes
                // nothing.
                default:
                    static constexpr uint8_t kEdges[] = {0, 1, 2, 127, 128, 255};
                    if (place < bytes.size())
                        *at = Below(2) ? kEdges[Below(6)] : static_cast<uint8_t>(random());
            }
        }
        return bytes;
    }
    // Gives 0 to end - 1. The end must not be 0, as a remainder by zero is undefined; callers add
    // one wherever a size can be zero.
    size_t Below(size_t end) { return random() % end; }
    std::mt19937 random{12345};
};

// SetSink hands back the sink it replaces, and the destructor puts that one back. Several of these
// may nest, as long as they end in reverse order.
struct Quiet {
    Quiet() : outer(Log::SetSink([](auto, auto) {})) {}
    ~Quiet() { Log::SetSink(outer); }
    Log::Sink outer;
};

// Plays all other devices.
struct Wire : PeerService {
    // Keeps the line on which the caller listens and returns the one on which it speaks. Only what
    // is sent is kept in `said`; other calls are dropped. The returned line points to this object,
    // which therefore has to outlive whoever speaks on it.
    std::shared_ptr<Line> Open(const ServerConfiguration&, Line hear) override {
        lines.push_back(std::move(hear));
        return std::make_shared<Line>([this](const PeerCall& call) {
            if (call.kind == PeerCall::Send) said.push_back(call.data);
        });
    }
    // Reaches only lines that are already open, so sessions have to be made first. All lines are
    // given the same identity, `own`, and hear of the same peer, `other`.
    void Connect() {
        for (const Line& line : lines) {
            line({.kind = PeerCall::Connected, .peers = {own, own}});
            line({.kind = PeerCall::Added, .peers = {other}});
        }
    }
    // Every open line hears the message as if `other` had sent it. What the lines say themselves
    // is never passed on between them.
    void Tell(uint32_t tag, Bytes data) {
        for (const Line& line : lines)
            line({.kind = PeerCall::Received, .tag = tag, .peers = {other}, .data = data});
    }
    const Guid own = Guid::New(), other = Guid::New();
    std::vector<Line> lines;
    std::vector<Bytes> said;
};

template <class Read>
void Run(benchmark::State& state, const std::vector<Bytes>& good, Read read) {
    // The log is silenced for the whole loop, so that the time goes into refusing and not into
    // writing about it.
    const Quiet quiet;
    Spoiler spoil;
    for (auto _ : state) {
        const Bytes bytes = spoil(good);
        try {
            read(bytes);
        } catch (const std::exception&) {
        }
    }
    state.SetItemsProcessed(state.iterations());
}

void BrokenRecords(benchmark::State& state) {
    RegisterRecords();
    std::vector<Bytes> good;
    ForEachRecord([&]<class T>(std::type_identity<T>) { good.push_back(SerializeToArray(T{})); });
    // A record made by default has little in it to damage. This frame is filled by hand, so that
    // the edits also reach anchors, plane geometry and picture data.
    ARFrame::Serialized frame;
    frame.serializedAnchors.resize(2);
    frame.serializedPlaneAnchors.resize(2);
    frame.serializedPlaneAnchors[0].planeGeometry =
        ARPlaneGeometry{.vertices = {{1, 2, 3}}, .triangleIndices = {0, 0, 0}};
    // The sizes agree with the data: 8 rows of 8 bytes are 64, and 4 rows of 8 bytes are 32. The
    // disparity buffer below likewise has 4 times 4 values, so before the edits all of it is
    // consistent.
    frame.serializedImageBuffer =
        ImageBuffer(ImageFormat::YCbCr12, {{8, 8, 8, 1, Bytes(64)}, {4, 4, 8, 2, Bytes(32)}}).Serialize();
    frame.serializedDisparityBuffer =
        DisparityBuffer(std::vector<float>(16), {4, 4}, glm::mat4(1), true).SubSerialize();
    good.push_back(SerializeToArray(frame));
    good.push_back(
        SerializeToArray(std::vector<Value>{1, std::string("a"), std::vector<Value>{Guid::New()}}));
    Run(state, good, [](const Bytes& bytes) {
        const auto value = DeserializeFromArray<Value>(bytes);
        // The pointer form of any_cast gives null for another type instead of throwing. A frame
        // that could still be read is put to use, because a wrong size or index may show only when
        // the picture or the planes are looked at.
        const auto* told = value ? std::any_cast<ARFrame::Serialized>(&*value) : nullptr;
        if (!told) return;
        const SerializedARFrame seen(*told);
        if (const auto image = seen.CapturedImageBuffer()) benchmark::DoNotOptimize(Luminance(*image));
        benchmark::DoNotOptimize(seen.HitTest({{100, 200}}, {50, 50}, ARHitTestResultType::All));
    });
}
BENCHMARK(BrokenRecords);

void BrokenMarkers(benchmark::State& state) {
    // With a single good message, the pieces that Spoiler inserts come from that message too.
    const std::vector<Bytes> good{MarkerMetadata{.SessionIdentifier = "yard", .Data = {1, 2, 3}}.Serialize()};
    Run(state, good,
        [](const Bytes& bytes) { benchmark::DoNotOptimize(BasicMetadataSerializer().Deserialize(bytes)); });
}
BENCHMARK(BrokenMarkers);

// Into a scene with things that others move, make and take away.
void BrokenPackets(benchmark::State& state) {
    FrameLoop loop;
    // Declared before the scope and the session, so that it is still there when they are taken
    // down.
    Wire wire;
    Container scope(loop);
    InstallNetworking(scope, "Yard");
    scope.Instance<PeerService>(wire);
    const Own<Node> root = Node::MakeRoot(scope, "Yard");
    auto& spawner = scope.Get<NetworkSpawner>();
    // Spawned copies are placed under the root, where the calls to Find below look for them.
    spawner.Place = *root;
    spawner.LoadManifest({{{1, [](Node& copy) {
                                copy.Add<AuthBehaviour>();
                                copy.Add<NetTransform>();
                            }}}});
    NativeMultipeerNetworking session(scope);
    // Has to follow the making of the session, whose line must be open to hear of the peers.
    wire.Connect();
    loop.Step(0.1);
    // This side has the authority over the fields, and all peers of the session are told of them.
    // The lambdas refer to the wire and the session, which outlive the replicator made below.
    const auto rules = [&](const char* name) {
        return ReplicatedMemberDescriptor{name, [&] { return Peer{wire.own}; },
                                          [&] { return session.Peers(); },
                                          [] { return TransportType::ReliableOrdered; }};
    };
    ObjectReplicator fields(session);
    fields.CreateField<std::string>(rules("name")).SetValue("oak");
    fields.CreateField<glm::vec3>(rules("place")).SetValue(glm::vec3(1));
    NetworkMaster& master = scope.Get<SessionSpecificNetworkMasterManager>().GetOrCreateMaster(session);
    master.CreateGroup(5);
    master.Open(5, 0, fields);
    for (NetworkId id = 1; id < 4; ++id)
        spawner.NetworkSpawn(1, {.startingLocalRole = Role::Authority, .newNetId = id});
    // Moving the objects before each step gives their transforms something to report, so the
    // recording holds updates as well as spawns.
    for (int i = 0; i < 10; ++i) {
        for (NetworkId id = 1; id < 4; ++id)
            root->Find("Object " + std::to_string(id))->SetPosition(glm::vec3(i));
        loop.Step(0.3);
    }
    // Puts a removal into the recording too. Objects 2 and 3 stay for the broken packets to act
    // on.
    spawner.NetworkDestroy(*root->Find("Object 1")->Get<ReplicatedSceneObject>());
    loop.Step(0.1);
    // All that the scene has said up to here becomes the good messages, so this has to come after
    // the spawning, moving and destroying.
    const std::vector<Bytes> good = std::move(wire.said);
    int step = 0;
    Run(state, good, [&](Bytes bytes) {
        wire.Tell(SessionSpecificNetworkMasterManager::NetworkMasterTagId, std::move(bytes));
        // Answers are thrown away at once, or they would pile up for as long as the benchmark
        // runs.
        wire.said.clear();
        // One frame for 16 packets lets deferred work run without the frames taking up most of the
        // time.
        if (++step % 16 == 0) loop.Step(0.02);
    });
}
BENCHMARK(BrokenPackets);

// To a phone that works for a desk, and to the desk.
void BrokenMessages(benchmark::State& state) {
    // Silences the setting up as well, which Run could not do.
    const Quiet quiet;
    const Orvex::StandIns::Yard yard;
    Orvex::StandIns::YardCamera camera(yard);
    Orvex::StandIns::ArPhone inYard(camera);
    FrameLoop loop;
    Wire wire;
    Container desk(loop), phone(loop);
    // Both ends share one loop and one wire. Each gets the wire as its PeerService after
    // networking is installed and before it connects.
    for (Container* end : {&desk, &phone}) {
        end->Single<Device>();
        end->Single<Ui, LayoutSource>();
        InstallKit(*end);
        InstallNetworking(*end, "Yard");
        end->Instance<PeerService>(wire);
        InstallRemoteConnection(*end);
    }
    inYard.Install(phone);
    InstallPlayers(phone);
    for (Container* end : {&desk, &phone}) {
        end->Get<RemoteConnection>().Init(RemoteConnection::Version::RemoteConnectionV2Proto);
        end->Get<RemoteConnection>().Connect("KOLIBR");
    }
    // The session and both stage objects are made for the same stage, and the messages below name
    // it, so that they find somebody to receive them.
    const Guid stage = Guid::New();
    auto eyes = Own<Orvex::StandIns::DeskARSession>(new Orvex::StandIns::DeskARSession(desk, stage));
    auto session = std::make_unique<EditorMultipeerNetworking>(desk, ServerConfiguration::ARBE(), stage);
    auto places = std::make_unique<EditorARNetworking>(desk, *eyes, *session);

    std::vector<std::pair<uint32_t, Bytes>> good;
    ForEachRecord([&]<class T>(std::type_identity<T>) {
        // Takes only records with a static ID of type Guid, from which a tag can be made. Each
        // gives two messages, one tagged with the empty Guid and one with the stage.
        if constexpr (requires { requires std::is_same_v<decltype(&T::ID), const Guid*>; })
            for (const Guid& about : {Guid(), stage}) {
                T message;
                if constexpr (requires { message.StageIdentifier; }) message.StageIdentifier = stage;
                good.emplace_back(Combine(T::ID, about).Hash(), SerializeToArray(message));
            }
    });
    Spoiler spoil;
    int step = 0;
    for (auto _ : state) {
        const auto& [tag, body] = good[spoil.Below(good.size())];
        // One message in four goes out whole, so that the ends move on to other states in which
        // the broken ones then meet them.
        wire.Tell(tag, spoil.Below(4) ? spoil({body}) : body);
        if (++step % 16 == 0) {
            // The peers are announced again, so the ends also hear of connections in whatever
            // state the messages have left them.
            wire.Connect();
            loop.Step(0.02);
            wire.said.clear();
        }
    }
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(BrokenMessages);

}  // namespace
