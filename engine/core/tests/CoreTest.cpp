/*
 * Runs small trees of nodes frame by frame and compares what their components report with what is
 * expected. A Stage bundles the loop, the scope and the root node, and its Frames moves time on in
 * steps of 0.1 s. Recorder writes its hooks to the journal, which the whole file shares, so a test
 * that reads it clears it first. Listener counts signals and carries coroutines for the task
 * tests, while Bank, Purse and Buyer are there to be wired up by a container.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/Node.h"

using namespace Engine;

namespace {

struct Ping {
    int value;
};

// The order of the members matters: the scope refers to the loop and the root is made in the
// scope, so they are built in this order and go in reverse, the root first.
struct Stage {
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
    void Frames(int count) {
        for (int i = 0; i < count; ++i) loop.Step(0.1);
    }
};

std::vector<std::string> journal;

struct Recorder : Component {
    void OnCreate() override { journal.push_back("create"); }
    void OnEnable() override { journal.push_back("enable"); }
    void OnStart() override { journal.push_back("start"); }
    void OnFixedUpdate() override { journal.push_back("fixed"); }
    void OnUpdate() override { journal.push_back("update"); }
    void OnLateUpdate() override { journal.push_back("late"); }
    void OnDisable() override { journal.push_back("disable"); }
    void OnDestroy() override { journal.push_back("destroy"); }
};

}  // namespace

TEST(ComponentTest, HooksComeInOrder) {
    journal.clear();
    Stage stage;
    stage.loop.clock.fixedStep = 0.1f;
    Node& node = stage.root->AddChild("node");
    node.Add<Recorder>();
    EXPECT_EQ(journal, (std::vector<std::string>{"create", "enable"}));
    stage.Frames(1);
    // Takes effect at the end of the next frame: the node is still there on the next line, and its
    // component gets fixed, update and late once more before disable and destroy.
    node.Destroy();
    EXPECT_FALSE(Ref<Node>(&node) == nullptr);
    stage.Frames(1);
    EXPECT_EQ(journal, (std::vector<std::string>{"create", "enable", "start", "update", "late", "fixed",
                                                 "update", "late", "disable", "destroy"}));
}

TEST(ComponentTest, WhatIsAddedBelowAHiddenNodeCanBeUsedAtOnce) {
    journal.clear();
    Stage stage;
    Node& parent = stage.root->AddChild("parent", false);
    parent.AddChild("child").Add<Recorder>();
    stage.Frames(2);
    EXPECT_EQ(journal, std::vector<std::string>{"create"});
    parent.SetActive(true);
    parent.SetActive(false);
    parent.SetActive(true);
    EXPECT_EQ(journal, (std::vector<std::string>{"create", "enable", "disable", "enable"}));
}

TEST(NodeTest, ChildrenThatLeaveTheTreeEndWithTheirParentAtTheLatest) {
    journal.clear();
    Stage stage;
    auto scope = std::make_unique<Container>(stage.loop, &stage.scope);
    auto scene = Node::MakeRoot(*scope, "scene");
    // Both locals are captured by reference, which holds because the frame runs inside this test.
    // The scene goes before the scope it was made in.
    stage.loop.AtEndOfFrame([&] {  // as when the game starts anew
        scene.reset();
        scope.reset();
    });
    scene->Create<Recorder>();
    scene->DestroyChildren();
    // The child leaves the list at once, while its last hooks need to have come by the end of the
    // frame. It gets no start, as it went before its first frame.
    EXPECT_TRUE(scene->Children().empty());
    stage.Frames(1);
    EXPECT_EQ(journal, (std::vector<std::string>{"create", "enable", "disable", "destroy"}));
}

TEST(NodeTest, KeepsItsScopeWhenMovedOutOfTheNodeThatOwnsIt) {
    journal.clear();
    Stage stage;
    Node& view = stage.root->AddChild("view", std::make_unique<Container>(stage.loop, &stage.scope));
    Node& list = view.AddChild("list", std::make_unique<Container>(stage.loop, &view.Scope()));
    Node& item = list.AddChild("item");
    item.Add<Recorder>();
    // Moves the item out from below two nodes with scopes of their own. The journal has no disable
    // between enable and start, so moving does not switch it off and on.
    item.SetParent(stage.root->Root());
    EXPECT_FALSE(item.IsBelow(view));
    view.DestroyNow();
    stage.Frames(1);
    item.DestroyNow();
    EXPECT_EQ(journal, (std::vector<std::string>{"create", "enable", "start", "update", "late", "disable",
                                                 "destroy"}));
}

TEST(NodeTest, StaysInTheWorldWhenMovedToAnotherParent) {
    Stage stage;
    Node& from = stage.root->AddChild("from");
    from.SetLocalPosition({10, 0, 5});
    from.SetLocalRotation(glm::angleAxis(1.0f, glm::vec3(0, 1, 0)));
    from.SetLocalScale(glm::vec3(2));
    Node& to = stage.root->AddChild("to");
    to.SetLocalPosition({0, 3, 0});
    to.SetLocalScale(glm::vec3(0.5f));
    // Besides the plain case there are a mirrored, a tiny, a flat and a vanishing node, whose
    // matrices have a negative, almost zero or zero determinant. For scale 1 the scale relative to
    // the root is 2, so below a parent of 0.5 the local scale has to become 4.
    for (glm::vec3 scale : {glm::vec3(1), {-1, 3, 1}, glm::vec3(0.001f), {1, 0, 1}, glm::vec3(0)}) {
        Node& node = from.AddChild("node");
        node.SetLocalPosition({1, 2, 3});
        node.SetLocalScale(scale);
        const glm::mat4 before = node.World();
        node.SetParent(to, true);
        for (int column = 0; column < 4; ++column)
            EXPECT_LT(glm::distance(node.World()[column], before[column]), 1e-5f) << scale.y;
    }
}

TEST(NodeTest, MayBeDestroyedByEachOfItsHooks) {
    // Destroys the parent, and with it its own host, from inside the hook whose number it was
    // given. OnDestroy asks for the end of a host that is already ending.
    struct Fragile : Component {
        explicit Fragile(int hook) : hook(hook) {}
        void Reach(int now) {
            if (now == hook) Host().Parent()->DestroyNow();
        }
        void OnCreate() override { Reach(0); }
        void OnEnable() override { Reach(1); }
        void OnStart() override { Reach(2); }
        void OnDisable() override { Reach(3); }
        void OnDestroy() override { Host().DestroyNow(); }
        int hook;
    };
    Stage stage;
    for (int hook = 0; hook < 4; ++hook) {
        Ref<Node> parent = stage.root->AddChild("parent", false);
        parent->AddChild("child").Add<Fragile>(hook);
        if (parent) parent->SetActive(true);
        // Hook 0 strikes in Add and hook 1 in SetActive, so the parent is gone by now. Hook 2
        // waits for the frame below, and hook 3 for the child's own end after it.
        EXPECT_EQ(static_cast<bool>(parent), hook > 1);
        stage.Frames(1);
        if (parent) parent->Children()[0]->DestroyNow();
        EXPECT_FALSE(parent);
    }
    Ref<Node> parent = stage.root->AddChild("parent");
    for (int i = 0; i < 2; ++i) parent->AddChild("child").Add<Fragile>(3);
    parent->DestroyChildren();
    EXPECT_FALSE(parent);
}

namespace {

struct Listener : Component {
    // Subscribes anew at each enabling. As the subscription ends with the disabling, a node
    // switched off and on hears a signal once, not twice.
    void OnEnable() override { On(&Listener::Hear); }
    void Hear(const Ping& ping) {
        heard += ping.value;
        if (ping.value == 100) Host().DestroyNow();
    }
    Task<> Count() {
        for (;;) {
            co_await Seconds(0.25);
            ++ticks;
        }
    }
    Task<int> Answer() {
        co_await NextFrame();
        co_return 42;
    }
    Task<> Ask(Listener& other, int& answer) { answer = co_await other.Answer(); }
    int heard = 0, ticks = 0;
};

}  // namespace

TEST(SignalTest, SubscriptionsEndWithTheirComponent) {
    Stage stage;
    Ref<Listener> a = stage.root->Create<Listener>();
    Ref<Listener> b = stage.root->Create<Listener>();
    auto fire = [&](int value) { stage.scope.SignalsFor<Ping>().Fire(Ping{value}); };
    fire(1);
    b->Host().SetActive(false);
    fire(1);
    b->Host().SetActive(true);
    fire(1);
    EXPECT_EQ(a->heard, 3);
    EXPECT_EQ(b->heard, 2);
    fire(100);  // both destroy themselves inside their own handler
    EXPECT_FALSE(a);
    EXPECT_FALSE(b);
    fire(1);
}

TEST(SignalTest, HandlersMayChangeTheListDuringDelivery) {
    Stage stage;
    SignalBus& bus = stage.scope.SignalsFor<Ping>();
    std::vector<int> order;
    HandlerId second = 0;
    bus.Handlers<Ping>().Add([&](const Ping& ping) {
        order.push_back(1);
        if (ping.value == 0) return;
        bus.Handlers<Ping>().Remove(second);
        bus.Handlers<Ping>().Add([&] { order.push_back(3); });
        bus.Fire(Ping{0});
        order.push_back(-1);
    });
    second = bus.Handlers<Ping>().Add([&] { order.push_back(2); });
    // The first handler pushes 1, removes the second, adds a third and fires again from within.
    // That inner delivery calls the first, which returns at 0, and the third, giving 1 and 3; then
    // -1 follows. The outer delivery calls neither the removed handler nor the new one, hence no 2
    // and no second 3.
    bus.Fire(Ping{1});
    EXPECT_EQ(order, (std::vector<int>{1, 1, 3, -1}));
}

TEST(FrameLoopTest, WorkThatPostsItselfAgainRunsOnceInAFrame) {
    FrameLoop loop;
    int ran = 0;
    // Posts itself again as it runs. If work posted during a frame ran in that same frame, Step
    // would not come back; instead the direct call and two steps count 1, 2, 3.
    std::function<void()> again = [&] { ++ran, loop.posted.Post(again); };
    again();
    loop.Step(0.1);
    EXPECT_EQ(ran, 2);
    loop.Step(0.1);
    EXPECT_EQ(ran, 3);
}

TEST(TaskTest, WaitsAndResults) {
    Stage stage;
    auto& asker = stage.root->Create<Listener>();
    auto& other = stage.root->Create<Listener>();
    int answer = 0;
    asker.Count();
    asker.Ask(other, answer);
    EXPECT_EQ(answer, 0);
    stage.Frames(1);
    EXPECT_EQ(answer, 42);
    stage.Frames(9);
    // A wait ends with the first frame at or after its time, and the next one counts from there:
    // 0.25 gives 0.3, 0.55 gives 0.6, 0.85 gives 0.9. The fourth would fall at 1.2, after the ten
    // frames.
    EXPECT_EQ(asker.ticks, 3);  // at 0.3, 0.6 and 0.9
}

TEST(TaskTest, EndsWithOnDisableWhenStartedWhileEnabled) {
    Stage stage;
    auto& owner = stage.root->Create<Listener>();
    auto start = [&] { owner.WhileEnabled([&] { owner.Count(); }); };
    start();
    owner.Host().SetActive(false);
    start();
    owner.Host().SetActive(true);
    // Long enough for a tick at 0.3, so 0 ticks means that neither task is left: the first ended
    // with the disabling, and the second was started while the owner was disabled.
    stage.Frames(4);
    EXPECT_EQ(owner.ticks, 0);
    start();
    stage.Frames(4);
    EXPECT_EQ(owner.ticks, 1);
}

TEST(TaskTest, EndsWhereItWaitsWithItsOwner) {
    Stage stage;
    struct Witness {
        int& count;
        ~Witness() { ++count; }
    };
    int ended = 0, answer = 0;
    auto& owner = stage.root->Create<Listener>();
    auto& other = stage.root->Create<Listener>();
    auto wait = [&ended](auto& self) -> Task<> {
        Witness witness{ended};
        co_await Seconds(10);
        self.ticks = 1000;
    };
    // The first argument of a free coroutine owns it.
    struct Free {
        static Task<> Wait(Listener& self, int& ended) {
            Witness witness{ended};
            co_await Seconds(10);
            self.ticks = 1000;
        }
        static Task<> Kill(Listener& self, int& ended) {
            Witness witness{ended};
            // The owner of this coroutine goes while it is running. It still gets as far as the
            // next co_await and ends there, so its witness counts and the 1000 is not added.
            self.Host().DestroyNow();
            co_await NextFrame();
            ended += 1000;
        }
    };
    Free::Wait(owner, ended);
    owner.Ask(other, answer);
    other.Host().DestroyNow();  // whoever waits for a task that is dropped never goes on
    Free::Kill(owner, ended);
    EXPECT_EQ(ended, 2);
    stage.Frames(200);
    EXPECT_EQ(answer, 0);
    EXPECT_EQ(ended, 2);
    auto& third = stage.root->Create<Listener>();
    wait(third);  // nobody owns it but the loop
}

TEST(TaskTest, FailuresReachWhoAwaits) {
    Stage stage;
    struct Free {
        static Task<int> Fail(bool later) {
            if (later) co_await NextFrame();
            throw std::runtime_error("no luck");
        }
        static Task<> Catch(bool later, std::string& text) {
            try {
                co_await Fail(later);
            } catch (const std::exception& failure) {
                text = failure.what();
            }
        }
    };
    struct Twice {
        static Task<> Await(Task<int>& task, std::string& text) {
            try {
                co_await task;
            } catch (const std::exception& failure) {
                text += failure.what();
            }
        }
    };
    std::string first, second;
    Task<int> shared = Free::Fail(true);
    Twice::Await(shared, first);
    Twice::Await(shared, second);  // would never go on
    EXPECT_EQ(second, "a task can be awaited by one other only");
    stage.Frames(1);
    EXPECT_EQ(first, "no luck");

    std::string now, later, logged;
    Free::Catch(false, now);
    Free::Catch(true, later);
    stage.Frames(1);
    EXPECT_EQ(now, "no luck");
    EXPECT_EQ(later, "no luck");
    // The sink writes to a local, so the former one is put back before the test ends. Nobody
    // awaits the task that fails below, so its text must turn up in the log.
    auto before = Log::SetSink([&](Log::Level, std::string_view text) { logged = text; });
    Free::Fail(true);
    stage.Frames(1);
    Log::SetSink(before);
    EXPECT_NE(logged.find("no luck"), std::string::npos);
}

namespace {

struct IBank {
    virtual ~IBank() = default;
    virtual int Balance() = 0;
};
struct Purse;
// Bank and Purse want each other, which is why Purse is declared ahead; the container has to fill
// both fields of the circle.
struct Bank : Service, IBank {
    int Balance() override { return 7; }
    void OnUpdate() override { ++updates; }
    Inject<Purse> purse;
    int updates = 0;
};
struct Purse : Service {
    Inject<IBank> bank;
    Inject<std::string> label{"uid"};
    Inject<Recorder> none{Need::Optional};
};
struct Buyer : Component {
    Inject<Purse> purse;
    Slot<Node> picture{this, "picture"};
    Slot<Listener> ear{this, "ear"};
    // Uses the injected purse, so the fields must be filled before OnCreate runs.
    void OnCreate() override { balance = purse->bank->Balance(); }
    int balance = 0;
};

}  // namespace

TEST(ContainerTest, FillsFieldsFromTheNearestScope) {
    Stage stage;
    std::string outer = "outer", inner = "inner";
    stage.scope.Single<Bank, IBank>();
    stage.scope.Single<Purse>();
    stage.scope.Instance(outer, "uid");
    auto& buyer = stage.root->Create<Buyer>();
    EXPECT_EQ(buyer.balance, 7);
    EXPECT_EQ(*buyer.purse->label, "outer");
    EXPECT_FALSE(buyer.purse->none);
    EXPECT_EQ(stage.scope.Get<Bank>().purse.Get(), buyer.purse.Get());
    EXPECT_TRUE(buyer.ear);
    EXPECT_EQ(stage.root->Find("picture"), buyer.picture.Get());
    stage.Frames(2);
    EXPECT_EQ(stage.scope.Get<Bank>().updates, 2);

    auto scope = std::make_unique<Container>(stage.loop, &stage.scope);
    scope->Instance(inner, "uid");
    // Gives the inner scope a Purse of its own, with the label from there. Its bank is registered
    // in the outer scope alone and has to be found through the parent.
    scope->Single<Purse>();
    auto& child = stage.root->AddChild("own scope", std::move(scope)).Add<Buyer>();
    EXPECT_EQ(*child.purse->label, "inner");
    child.Host().Destroy();
    stage.Frames(1);

    Container empty(stage.loop);
    // Neither the bank nor the label is registered here, and both are required.
    EXPECT_THROW(empty.Make<Purse>(), std::logic_error);
}
