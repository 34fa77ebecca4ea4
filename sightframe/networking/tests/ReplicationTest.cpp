/*
 * Drives the replication code end to end on simulated devices that share one frame loop and one
 * peer hall, and checks what the receiving side ends up with. Some tests build a NetworkMaster by
 * hand on a device's session and open handlers as channels of a group; data then needs two moves
 * to arrive, Tick on the sending master and Step on the loop. Others go through the Spawner, where
 * stepping alone carries spawns, roles and positions across. The order of joining, opening,
 * ticking and stepping is often the very thing under test.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/device/Json.h"
#include "sightframe/networking/ObjectReplicator.h"
#include "sightframe/networking/objects/NetTransform.h"
#include "sightframe/networking/objects/SceneNetworkMaster.h"
#include "sightframe/networking/tests/Devices.h"
#include "sightframe/serialization/tests/Hex.h"

using namespace Sightframe;
using nlohmann::json;

namespace {

constexpr uint32_t kTag = 5;

// Members are built in the order they stand, so the loop and the hall exist before the devices
// that are given them, and go after them. The devices load the same manifest because a spawn
// message names its template by number alone.
struct ReplicationTest : testing::Test {
    ReplicationTest() {
        for (TestDevice* device : {&ann, &ben, &cem}) {
            device->Spawner().LoadManifest(things);
            device->Open();
        }
    }
    // A frame is 0.02 seconds, so the default of 4 passes 0.08 seconds and Step(50) one second.
    void Step(int frames = 4) {
        while (frames-- > 0) loop.Step(0.02);
    }
    // Steps after the call so that the device is connected on return. The order of joining counts:
    // the scene test relies on Ann, who joins first, being the host.
    void Join(TestDevice& device) {
        device.Session->Join(ToBytes("yard"));
        Step();
    }
    // Spawned copies are found by node name, such as "Object 300" for id 300. Null means this
    // device has no such copy.
    static ReplicatedSceneObject* Find(TestDevice& device, NetworkId id) {
        Node* node = device.Root->Find("Object " + std::to_string(id));
        return node ? node->Get<ReplicatedSceneObject>() : nullptr;
    }

    enum Thing : NetworkId { Tree = 5, Figure, Guarded };
    const TemplateManifest things{{{Tree,
                                    [](Node& copy) {
                                        copy.Add<AuthBehaviour>().OwnedByHost = false;
                                        copy.Add<NetTransform>();
                                    }},
                                   {Figure,
                                    [](Node& copy) {
                                        auto& object = *copy.Get<ReplicatedSceneObject>();
                                        object.DestructionAuthorizedPeers =
                                            DestructionAuthorizedPeerOptions::Spawner;
                                        object.DestroyIfDestroyerLeaves = true;
                                    }},
                                   {Guarded, [](Node& copy) {
                                        copy.Get<ReplicatedSceneObject>()->DestructionAuthorizedPeers =
                                            DestructionAuthorizedPeerOptions::None;
                                    }}}};
    FrameLoop loop;
    Orvex::StandIns::PeerHall hall;
    TestDevice ann{loop, hall, "Ann"}, ben{loop, hall, "Ben"}, cem{loop, hall, "Cem"};
};

// Says the same with every packet, and remembers what it hears.
struct Parrot : INetworkChannelHandler {
    explicit Parrot(std::string words = "") : says(std::move(words)) {}
    void SendData(NetWriter& out, const Targets& targets, ReplicationMode mode) override {
        if (mode.Transport == transport && targets.all) out.Block(ToBytes(says));
    }
    void ReceiveData(NetReader& in, const Peer& sender, ReplicationMode mode) override {
        // Five bytes stand for unwelcome data: "wrong" makes this throw, "sure" and "well" don't.
        if (in.Rest().size() == 5) throw std::runtime_error("doesn't like it");
        hears += ToText(in.Rest()) + (mode.IsInitial ? "! " : " ");
        from = sender;
    }
    std::string says, hears;
    TransportType transport = TransportType::ReliableOrdered;
    Peer from;
};

}  // namespace

// Sends the groups and channels of each case from Ann and compares the whole packet, as hex, with
// the one in the JSON file. Ben has no master here and listens on the raw session, so the bytes
// are seen before anything decodes them.
TEST_F(ReplicationTest, PacketsHaveTheirBytes) {
    std::string heard;
    ben.Session->DidReceiveDataFromPeer.Add([&](auto&, uint32_t tag, const Bytes& data, auto&) {
        if (tag == kTag) heard = ToHex(data);
    });
    Join(ben);
    const json cases = LoadJson("sightframe/serialization/tests/cases/net.json");
    for (const json& example : cases["packets"]) {
        NetworkMaster master(kTag);
        master.Attach(*ann.Session);
        std::vector<std::unique_ptr<Parrot>> parrots;
        for (const auto& [group, channels] : example["groups"].items()) {
            master.CreateGroup(std::stoull(group));
            for (const auto& [channel, says] : channels.items()) {
                parrots.push_back(std::make_unique<Parrot>(ToText(FromHex(says))));
                parrots.back()->says = std::string(AsChars(FromHex(says)));
                master.Open(std::stoull(group), std::stoull(channel), *parrots.back());
            }
        }
        heard.clear();
        if (!ann.Session->Connected()) Join(ann);
        // The first Tick of a new master gives the initial packet, the second a later one. Both
        // are sent, but the case is compared with just the one it describes.
        for (const bool initial : {true, false}) {
            master.Tick();
            Step(1);
            if (initial == example["initial"]) {
                EXPECT_EQ(heard, example["bytes"]);
            }
        }
    }
}

// Ids are written in groups of seven bits, low group first, with the top bit saying that more
// follow. 5 stays 05; 300 is 2 * 128 + 44, so it becomes AC (44 + 128) and then 02.
TEST(SpawnMessageTest, IsSmall) {
    NetWriter out;
    out.Put(NetworkSpawner::SpawnMessage{.TemplateId = 5, .NewId = 300});
    EXPECT_EQ(ToHex(out.bytes),
              "05 AC 02 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 80 3F");
}

// Ann's packet reaches Ben's session while his master has no group yet, and must be kept until the
// channel opens. The later parts use the same masters for a failing handler and for the limit on
// what is kept.
TEST_F(ReplicationTest, WhatComesEarlyWaits) {
    Join(ann), Join(ben);
    NetworkMaster anns(kTag), bens(kTag);
    anns.Attach(*ann.Session), bens.Attach(*ben.Session);
    Parrot sure("sure"), vague("vague"), hears, never;
    vague.transport = TransportType::UnreliableOrdered;
    anns.CreateGroup(1);
    anns.Open(1, 1, sure);
    anns.Open(1, 2, vague);
    anns.Tick();
    Step(1);
    bens.CreateGroup(1);
    bens.Open(1, 1, hears);
    bens.Open(1, 2, never);
    EXPECT_THROW(bens.CreateGroup(1), std::invalid_argument);
    bens.Tick();
    EXPECT_EQ(hears.hears, "sure! ");
    EXPECT_EQ(hears.from, ann.Id());
    EXPECT_EQ(never.hears, "");

    // One who fails doesn't keep the others from hearing.
    HeardLines log;
    // Five letters make the receiving Parrot throw. That must end as one log line, not as an
    // exception out of Step.
    sure.says = "wrong";
    vague.says = "well", vague.transport = TransportType::ReliableOrdered;
    anns.Tick();
    Step(1);
    EXPECT_EQ(hears.hears, "sure! ");
    EXPECT_EQ(never.hears, "well ");
    EXPECT_EQ(log.size(), 1);

    // A peer can't fill the memory with what nobody wants.
    sure.says = std::string(60'000, 'x');
    bens.CloseGroup(1);
    // Each round sends 60,000 characters, starting with the round's digit, to a group that Ben has
    // closed. Four of the ten survive, 6 to 9, and each adds one space when heard, hence 4 *
    // 60,001.
    for (int i = 0; i < 10; ++i) {
        sure.says[0] = char('0' + i);
        anns.Tick();
        Step(1);
    }
    hears.hears.clear();
    bens.CreateGroup(1);
    bens.Open(1, 1, hears);
    bens.Tick();
    EXPECT_EQ(hears.hears.size(), 4 * 60'001);
    EXPECT_EQ(hears.hears[0], '6') << "the oldest go first";
}

// Ann is the sender and Ben the receiver, while Cem has the same fields but is named in neither
// role and must hear nothing. The whole run is played once for each of two transports.
TEST_F(ReplicationTest, FieldsReachWhoShouldHaveThem) {
    // The event handlers capture this, so a Side has to stay where it was built.
    struct Side {
        Side(TestDevice& device, const Peer& sender, std::vector<Peer> receivers, TransportType transport)
            : master(kTag), fields(*device.Session) {
            master.Attach(*device.Session);
            master.CreateGroup(1);
            master.Open(1, 1, fields);
            // The rules are functions that are called after the constructor's arguments are gone,
            // so they capture by copy.
            const auto rules = [=](const char* name) {
                return ReplicatedMemberDescriptor{name, [=] { return sender; }, [=] { return receivers; },
                                                  [=] { return transport; }};
            };
            level = &fields.CreateFieldWithDefault<int32_t>(rules("level"), 3);
            name = &fields.CreateField<std::string>(rules("name"));
            // told shows which events fired and in what order: no prefix for ValueChanged, "s:"
            // for the sender's event, "r:" for the receiver's. Setting "oak" at the sender gives
            // "oak s:oak ".
            for (auto* list :
                 {&name->ValueChanged, &name->ValueChangedIfSender, &name->ValueChangedIfReceiver})
                list->Add([this, list](auto& field) {
                    told += (list == &name->ValueChanged           ? ""
                             : list == &name->ValueChangedIfSender ? "s:"
                                                                   : "r:") +
                            field.Value().value_or("none") + " ";
                });
            EXPECT_THROW(fields.CreateField<int32_t>(rules("name")), std::invalid_argument);
        }
        NetworkMaster master;
        ObjectReplicator fields;
        ObjectReplicator::ReplicatedField<int32_t, Net<int32_t>>* level;
        ObjectReplicator::ReplicatedField<std::string, Net<std::string>>* name;
        std::string told;
    };
    Join(ann), Join(ben), Join(cem);
    size_t packets = 0;
    ben.Session->DidReceiveDataFromPeer.Add(
        [&](auto&, uint32_t tag, auto&, auto&) { packets += tag == kTag; });
    const auto play = [&](TransportType transport) {
        Side anns(ann, ann.Id(), {ben.Id()}, transport), bens(ben, ann.Id(), {ben.Id()}, transport);
        Side cems(cem, ann.Id(), {ben.Id()}, transport);
        const auto pass = [&] {
            anns.master.Tick();
            Step(1);
        };
        pass();
        EXPECT_EQ(bens.told, "none r:none ") << "an empty value is one, a default goes without saying";
        anns.level->SetIfSender(3);
        anns.name->SetIfSender("oak");
        anns.name->SetIfSender("oak");
        EXPECT_EQ(anns.told, "oak s:oak ");
        pass();
        EXPECT_EQ(bens.name->Value(), "oak");
        EXPECT_EQ(bens.level->Value(), 3);
        EXPECT_EQ(cems.told, "");
        // On a side that isn't the sender, SetIfSender must pass quietly where SetValue throws.
        bens.name->SetIfSender("elm");
        EXPECT_THROW(bens.name->SetValue("elm"), std::logic_error);
        anns.name->SetValue({});
        anns.level->SetValue(4);
        pass();
        EXPECT_FALSE(bens.name->Value());
        EXPECT_EQ(bens.level->Value(), 4);
        // Counting starts once the changes have gone through, so what is left is repetition: two
        // passes give 0 packets by reliable transport and 2, one per pass, by unreliable.
        packets = 0;
        pass(), pass();
    };
    play(TransportType::ReliableOrdered);
    EXPECT_EQ(packets, 0);
    play(TransportType::UnreliableOrdered);
    EXPECT_EQ(packets, 2) << "said again, as it may have got lost";
}

// Keeps just the first letter of each long message in got, so the finished alphabet proves both
// that nothing is missing and that the order held.
TEST_F(ReplicationTest, MessagesArriveAllAndInOrder) {
    Join(ann), Join(ben);
    NetworkMaster anns(kTag), bens(kTag);
    MessageStreamReplicator<std::string> out(*ann.Session), in(*ben.Session);
    std::string own, got;
    out.MessageReceive.Add([&](const std::string& message, const Peer&) { own += message; });
    in.MessageReceive.Add([&](const std::string& message, const Peer& from) {
        EXPECT_EQ(from, ann.Id());
        got += message[0];
    });
    anns.Attach(*ann.Session), bens.Attach(*ben.Session);
    anns.CreateGroup(1), bens.CreateGroup(1);
    anns.Open(1, 1, out), bens.Open(1, 1, in);
    out.SendMessage("self", {ann.Id()});
    EXPECT_EQ(own, "self");
    for (char letter = 'a'; letter <= 'z'; ++letter) out.SendMessage(std::string(10'000, letter), {ben.Id()});
    // The first packet takes four messages of 10,000 characters. At that rate 26 need seven Ticks,
    // and ten leave room to spare.
    for (int i = 0; i < 10; ++i) {
        anns.Tick();
        Step(1);
        if (i == 0) {
            EXPECT_EQ(got, "abcd") << "more than fits into one packet goes with the next";
        }
    }
    EXPECT_EQ(got, "abcdefghijklmnopqrstuvwxyz");
}

// While there is more in the packet.
TEST_F(ReplicationTest, AHandlerMayEndItAll) {
    // Both fields start out empty and are told in Ann's first packet, so Ben's side is destroyed
    // by the first field's event while the second is still to come. That is why told must stop at
    // 1.
    struct Side {
        Side(TestDevice& device, const Peer& sender, const Peer& receiver) : fields(*device.Session) {
            master.Attach(*device.Session);
            master.CreateGroup(1);
            for (const char* name : {"level", "size"})
                all.push_back(&fields.CreateField<int32_t>({name, [=] { return sender; },
                                                            [=] { return std::vector{receiver}; },
                                                            [] { return TransportType::ReliableOrdered; }}));
        }
        NetworkMaster master{kTag};
        ObjectReplicator fields;
        std::vector<ObjectReplicator::ReplicatedField<int32_t, Net<int32_t>>*> all;
    };
    Join(ann), Join(ben);
    int told = 0;
    // With the channel open, the data is handled as it arrives during Step. When early, it waits
    // for Ben's own Tick, so the master is destroyed inside its own method.
    for (const bool isEarly : {false, true}) {
        Side anns(ann, ann.Id(), ben.Id());
        auto bens = std::make_unique<Side>(ben, ann.Id(), ben.Id());
        // Counts before it destroys, because resetting bens takes away the very field whose event
        // is running.
        for (auto* field : bens->all) field->ValueChanged.Add([&] { ++told, bens = nullptr; });
        anns.master.Open(1, 1, anns.fields);
        if (!isEarly) bens->master.Open(1, 1, bens->fields);
        anns.master.Tick();
        Step(1);
        if (isEarly) {
            bens->master.Open(1, 1, bens->fields);
            bens->master.Tick();
        }
        EXPECT_EQ(std::exchange(told, 0), 1) << isEarly;
    }
    // The same for spawning: two trees are on their way, and the handler for the first drops the
    // session that brings the second.
    ben.Spawner().DidNetworkSpawnObject.Add([&] { ++told, ben.Session = nullptr; });
    for (int i = 0; i < 2; ++i) ann.Spawner().NetworkSpawn(Tree);
    Step();
    EXPECT_EQ(told, 1);
}

// Follows one tree through its life. events notes what Ben is told: + or -, the id, and who did
// it, with a for Ann and b for anyone else.
TEST_F(ReplicationTest, ThingsStandWithEverybody) {
    Join(ann), Join(ben);
    std::string events;
    ben.Spawner().DidNetworkSpawnObject.Add([&](ReplicatedSceneObject& object, auto&, const Peer& by) {
        events += "+" + std::to_string(object.Id) + (by == ann.Id() ? "a" : "b");
    });
    ben.Spawner().DidNetworkDestroyObject.Add([&](ReplicatedSceneObject& object, auto&, const Peer& by) {
        events += "-" + std::to_string(object.Id) + (by == ann.Id() ? "a" : "b");
    });
    auto* tree = ann.Spawner().NetworkSpawn(
        Tree, *ann.Session,
        {.position = glm::vec3(1, 2, 3), .startingLocalRole = Role::Authority, .newNetId = 300});
    // Both come back null: id 300 is taken, and the manifest has no template 99.
    EXPECT_FALSE(ann.Spawner().NetworkSpawn(Tree, {.newNetId = 300}));
    EXPECT_FALSE(ann.Spawner().NetworkSpawn(99));
    Step();
    auto* copy = Find(ben, 300);
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->Host().Position(), glm::vec3(1, 2, 3));
    EXPECT_EQ(copy->Auth()->RoleOfPeer(ann.Id()), Role::Authority);
    EXPECT_EQ(copy->Auth()->LocalRole(), Role::Observer);

    // It goes where the one with the authority puts it; others can't have that too.
    std::string claim;
    copy->Auth()->TryClaimRole(
        Role::Authority, [&] { claim = "passed"; }, [&] { claim = "failed"; });
    EXPECT_EQ(claim, "failed");
    tree->Host().SetPosition({4, 2, 3});
    // A move by an observer doesn't last: the place Ann sends overwrites it, so both copies end at
    // (4, 2, 3).
    copy->Host().SetPosition({9, 9, 9});
    Step();
    EXPECT_EQ(copy->Host().Position(), glm::vec3(4, 2, 3));
    EXPECT_EQ(tree->Host().Position(), glm::vec3(4, 2, 3));

    // Who comes later sees it where it is now, once.
    Join(cem);
    ASSERT_TRUE(Find(cem, 300));
    EXPECT_EQ(Find(cem, 300)->Host().Position(), glm::vec3(4, 2, 3));
    EXPECT_EQ(cem.Root->Children().size(), 1);

    // Anyone may take it away.
    ben.Spawner().NetworkDestroy(*copy);
    Step();
    EXPECT_FALSE(Find(ann, 300));
    EXPECT_FALSE(Find(cem, 300));
    EXPECT_EQ(events, "+300a-300b");
}

TEST_F(ReplicationTest, ThingsGoWithTheirOwners) {
    Join(ann), Join(ben), Join(cem);
    auto* own = ann.Spawner().NetworkSpawn(Figure, {.newNetId = 1});
    ann.Spawner().NetworkSpawn(Tree, {.newNetId = 2});
    auto* guarded = ann.Spawner().NetworkSpawn(Guarded, {.newNetId = 3});
    Step();
    HeardLines log;
    // Ben didn't spawn the Figure, and a Guarded refuses even its spawner, so both calls end as
    // log lines.
    ben.Spawner().NetworkDestroy(*Find(ben, 1));
    ann.Spawner().NetworkDestroy(*guarded);
    Step();
    EXPECT_EQ(log, (std::vector<std::string>{"Local peer is not a valid destructor for object: 1",
                                             "Local peer is not a valid destructor for object: 3"}));
    EXPECT_TRUE(Find(ben, 1) && Find(cem, 1));

    ben.Session->Leave();
    Step();
    EXPECT_TRUE(Find(cem, 1));
    EXPECT_FALSE(Find(ben, 1)) << "for Ben, everybody has left";
    // With Ann goes the one peer who could destroy the Figure, and DestroyIfDestroyerLeaves takes
    // it away. The Tree's template doesn't set that flag, so Cem keeps his copy.
    ann.Session = nullptr;
    Step();
    EXPECT_FALSE(Find(cem, 1));
    EXPECT_TRUE(Find(cem, 2));
    EXPECT_TRUE(ann.Root->Children().empty());
    (void)own;
}

TEST_F(ReplicationTest, AMoveThatGotLostIsMadeGood) {
    Join(ann), Join(ben);
    auto* tree = ann.Spawner().NetworkSpawn(Tree, {.startingLocalRole = Role::Authority, .newNetId = 1});
    // 60 frames are 1.2 seconds, which lets the traffic after the spawn settle before packets are
    // counted.
    Step(60);
    size_t packets = 0;
    ben.Session->DidReceiveDataFromPeer.Add([&] { ++packets; });
    hall.LoseEvery = 1;
    tree->Host().SetPosition({1, 0, 0});
    Step(2);
    hall.LoseEvery = 0;
    EXPECT_EQ(packets, 0);
    // Fifty frames make one second, time for one repeat, and that repeat must carry the position
    // that was lost.
    Step(50);
    EXPECT_EQ(packets, 1) << "who rests is quiet but for once a second";
    EXPECT_EQ(Find(ben, 1)->Host().Position(), glm::vec3(1, 0, 0));
}

// A position that isn't finite must not take effect on the other device. For a spawn that means no
// copy and one log line; for a move, the copy keeps the place it had, here the origin.
TEST_F(ReplicationTest, APlaceThatIsNoneIsRefused) {
    Join(ann), Join(ben);
    ann.Spawner().NetworkSpawn(Tree, {.position = glm::vec3(NAN, 0, 0), .newNetId = 1});
    auto* tree = ann.Spawner().NetworkSpawn(Tree, {.startingLocalRole = Role::Authority, .newNetId = 2});
    HeardLines log;
    Step();
    EXPECT_FALSE(Find(ben, 1));
    EXPECT_EQ(log.size(), 1);
    tree->Host().SetPosition({INFINITY, 0, 0});
    Step();
    EXPECT_EQ(Find(ben, 2)->Host().Position(), glm::vec3(0));
}

TEST_F(ReplicationTest, ScenesHaveThingsOfTheirOwn) {
    for (const auto& [name, hash] :
         std::map<std::string, uint32_t>{{"abc", 1099313834}, {"a", 372029373}, {"", 371857150}})
        EXPECT_EQ(SceneNetworkMaster::HashOf(name), hash);
    // The door isn't spawned, so both devices build it themselves and give it the same id by hand,
    // which ties the two together.
    for (TestDevice* device : {&ann, &ben}) {
        Node& door = device->Root->AddChild("door");
        door.Add<ReplicatedSceneObject>().Id = 7;
        door.Add<AuthBehaviour>();
        door.Add<NetTransform>();
    }
    auto* auth = ann.Root->Find("door")->Get<AuthBehaviour>();
    Step();
    // Before joining there is no role to ask for, so this throws. A claim is accepted even then,
    // but it doesn't keep the host from getting the authority.
    EXPECT_THROW(auth->LocalRole(), std::logic_error);
    auth->TryClaimRole(Role::Observer);
    Join(ann), Join(ben);
    EXPECT_EQ(auth->LocalRole(), Role::Authority) << "of the host";
    ann.Root->Find("door")->SetPosition({1, 0, 0});
    Step(8);
    EXPECT_EQ(ben.Root->Find("door")->Position(), glm::vec3(1, 0, 0));
    // Even the host, who holds the authority here, may not destroy an object that belongs to the
    // scene.
    EXPECT_FALSE(ann.Root->Find("door")->Get<ReplicatedSceneObject>()->IsDestructionAuthorizedPeer(ann.Id()));
}

TEST(DestructionTest, ItIsSaidWhoMay) {
    using enum DestructionAuthorizedPeerOptions;
    struct Case {
        DestructionAuthorizedPeerOptions options;
        std::array<bool, 4> may;  // unrelated, spawner, authority, both
    };
    // who counts through the four relations as bits, 1 for spawner and 2 for authority. With who =
    // 2, the authority alone, Spawner refuses and Spawner | Authority lets it pass.
    for (const Case& c :
         {Case{None, {false, false, false, false}}, Case{Anyone, {true, true, true, true}},
          Case{UnrelatedPeers, {true, false, false, false}}, Case{Spawner, {false, true, false, true}},
          Case{Authority, {false, false, true, true}}, Case{Spawner | Authority, {false, true, true, true}}})
        for (int who = 0; who < 4; ++who)
            EXPECT_EQ(MayDestroy(c.options, who & 1, who & 2), c.may[size_t(who)])
                << int(c.options) << " " << who;
}
