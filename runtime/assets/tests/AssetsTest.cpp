/*
 * Tests pools, priority requests, content requests, tiered factories and bundle downloads with
 * real files in a temporary folder and a frame loop that is stepped by hand. A Stage brings the
 * folder, scope and root node, and records the screen signals; HTTP replies come from a function
 * that the test sets, which can also count requests. Much of the work waits for a frame, so the
 * place of an expectation before or after Frames is part of what it checks. Object pools are
 * static and outlive their test, unlike everything on a Stage.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/core/tests/Eventually.h"
#include "engine/net/Http.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "runtime/assets/AssetBundleProvider.h"
#include "runtime/assets/ContentRequest.h"
#include "runtime/assets/ObjectPool.h"
#include "runtime/assets/PriorityRequester.h"
#include "runtime/assets/TieredFactory.h"

namespace Orvex {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Folder {
    Folder() {
        // An array and not a pointer to the literal, because mkdtemp writes the unique name over
        // the X's.
        char name[] = "/tmp/assets.XXXXXX";
        path = mkdtemp(name);
    }
    ~Folder() { std::filesystem::remove_all(path); }
    std::filesystem::path path;
};

// The surroundings of one test. Signals that reach the scope end up in the journal as "block" or
// "free".
struct Stage {
    Stage() {
        loop.workAtOnce = true;
        scope.Instance(files);
        scope.Instance(*root);
        scope.SignalsFor<BlockScreenSignal>().Handlers<BlockScreenSignal>().Add(
            *root,
            [this](const BlockScreenSignal& signal) { journal.push_back(signal.Enable ? "block" : "free"); });
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) loop.Step(0.1);
    }
    // Empties the journal as well, so each expectation sees only what came since the last call.
    std::vector<std::string> Heard() { return std::exchange(journal, {}); }

    // The order counts: files needs the folder's path, scope needs the loop and root needs the
    // scope. Destruction runs backwards, so the folder is deleted after everything that may still
    // use it.
    Folder folder;
    Files files{folder.path / "data", folder.path / "content"};
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
    std::vector<std::string> journal;
};

// Collects log lines while it lives. The sink holds a pointer to this object, so it has to stay
// where it was made until the destructor puts the previous sink back.
struct HeardLines : std::vector<std::string> {
    HeardLines() : outer(Log::SetSink([this](auto, std::string_view text) { emplace_back(text); })) {}
    ~HeardLines() { Log::SetSink(outer); }
    Log::Sink outer;
};

TEST(ObjectPoolTest, TypesHaveTheirPoolAndTheLastComesFirst) {
    using Corvane::ObjectPool;
    // A local type, so no other test can have created its pool; the checks for the missing pool
    // depend on that.
    struct Coin {
        explicit Coin(int value) : value(value) {}
        int value;
    };
    // Gives the message of the error, so that a test can compare the text and not just the type.
    const auto failure = [](auto action) -> std::string {
        try {
            action();
        } catch (const std::logic_error& error) {
            return error.what();
        }
        return "";
    };
    EXPECT_EQ(failure([] { ObjectPool::GetObject<Coin>(); }),
              "Attempt to get pooled object of type Coin when pool has not been created");
    EXPECT_EQ(failure([] { ObjectPool::PutObject(std::make_unique<Coin>(1)); }),
              "Attempt to put pooled object of type Coin when pool has not been created");
    EXPECT_EQ(failure([] { ObjectPool::CreatePool<Coin>(); }),
              "Can't create pool for class Coin because it doesn't have a parameterless constructor");

    ObjectPool::CreatePool<Coin>([] { return std::make_unique<Coin>(5); }, [](Coin& coin) { ++coin.value; });
    // Has no effect, as the first pool counts: new coins still start at 5 and a returned one still
    // gains 1.
    ObjectPool::CreatePool<Coin>([] { return std::make_unique<Coin>(9); }, {});
    auto a = ObjectPool::GetObject<Coin>(), b = ObjectPool::GetObject<Coin>();
    const auto *first = a.get(), *second = b.get();
    ObjectPool::PutObject(std::move(a));
    ObjectPool::PutObject(std::move(b));
    // Coin b came back after a, so it lies on top. It was made with 5 and its reset made it 6. As
    // last keeps it, the next call gets a.
    const auto last = ObjectPool::GetObject<Coin>();
    EXPECT_EQ(last.get(), second);
    EXPECT_EQ(last->value, 6);
    EXPECT_EQ(ObjectPool::GetObject<Coin>().get(), first);
    // The pool takes objects it never made. This one becomes 8 on its return, and the 5 below
    // proves that Clear dropped it.
    ObjectPool::PutObject(std::make_unique<Coin>(7));
    ObjectPool::Clear();
    EXPECT_EQ(ObjectPool::GetObject<Coin>()->value, 5);

    auto list = ObjectPool::ToPooledList(std::set{3, 1, 2});
    EXPECT_EQ(*list, (std::vector{1, 2, 3}));
    // The list of three goes back and is the next one handed out, emptied by the reset of list
    // pools.
    ObjectPool::PutList(std::move(list));
    EXPECT_TRUE(ObjectPool::GetList<int>()->empty());
}

TEST(PriorityRequesterTest, TheHighestAndEarliestHasIt) {
    using Request = PriorityRequester::PriorityRequest;
    PriorityRequester requester;
    std::vector<std::string> journal;
    const auto queue = [&](const std::string& name, int priority) {
        return requester.QueueRequest(std::make_shared<Request>(
            priority, [&, name] { journal.push_back("+" + name); },
            [&, name] { journal.push_back("-" + name); }));
    };
    // Low is alone at first and gets "+low"; high beats it, which gives "-low" and "+high"; equal
    // has 500 too but came later, so it changes nothing.
    const auto low = queue("low", -5), high = queue("high", 500), equal = queue("equal", 500);
    EXPECT_THAT(journal, ElementsAre("+low", "-low", "+high"));
    journal.clear();
    // Queued already, so it is not added twice; otherwise one removal would have to take out two
    // entries.
    requester.QueueRequest(high);
    // The removed holder gets no "-high", because its callbacks are gone before the switch. The
    // second removal finds nothing and leaves the new holder alone.
    requester.RemoveRequest(high);
    EXPECT_FALSE(high->IsActive);
    requester.RemoveRequest(high);
    EXPECT_THAT(journal, ElementsAre("+equal"));
    // Hands the thing to low, whose removal then leaves the list empty and nobody as the current
    // request.
    requester.RemoveRequest(equal);
    requester.RemoveRequest(low);
    EXPECT_EQ(requester.CurrentRequest(), nullptr);

    // One that gives up as soon as it has it.
    std::shared_ptr<Request> brief;
    // RemoveRequest empties the very EnableCallback that is running. Reading the captured name
    // afterwards works only because EnableNext runs a copy that has captures of its own.
    const auto giveUp = [&, name = std::string(40, 'x')] {
        requester.RemoveRequest(brief);
        EXPECT_EQ(name.size(), 40);
    };
    brief = std::make_shared<Request>(1, giveUp, nullptr);
    // The removal happens inside this call: the inner EnableNext sets the current request to null,
    // and the outer one must not bring brief back.
    requester.QueueRequest(brief);
    EXPECT_EQ(requester.CurrentRequest(), nullptr);
}

struct Thing : Component {};
// Requires a content file, while Thing does without one.
struct Looks : Component {
    Inject<ContentReference> file;
};

TEST(ContentRequestTest, LoadsInTheNextFrameOrSaysWhyNot) {
    Stage stage;
    Files::Write(stage.files.Shipped() / "broken.png", "no picture");
    // Really exists one level above the content folder, so the error for "../secret.png" can't
    // come from a file that isn't there.
    Files::Write(stage.folder.path / "secret.png", "outside");
    for (const char* reference : {"missing.png", "broken.png", "../secret.png"}) {
        SCOPED_TRACE(reference);
        const ContentAssetRequest<Texture> request(stage.scope, reference);
        std::string error;
        request.Then([] { ADD_FAILURE(); }).Error([&](const std::string& text) { error = text; });
        // Handlers don't run before the frame, even where the request is bound to fail.
        EXPECT_EQ(error, "");
        stage.Frames(1);
        EXPECT_EQ(error.find(std::string("Could not load ") + reference), 0) << error;
        request.Release();  // changes nothing
        // A handler added after the failure is called at once with the same text. The exchange
        // empties error, so the next expectation shows that it did run.
        request.Error([&](const std::string& text) { EXPECT_EQ(text, std::exchange(error, "")); });
        EXPECT_EQ(error, "");
    }

    const ContentComponentInstanceRequest<Thing> request(*stage.root);
    int loaded = 0;
    request.Then([&] { ++loaded; });
    stage.Frames(1);
    // Added after loading and so run at once. It adds 1 only if it gets the request's own asset,
    // which takes the count from 1 to 2.
    request.Then([&](const std::shared_ptr<Thing>& thing) { loaded += thing.get() == request.Asset(); });
    EXPECT_EQ(loaded, 2);
    request.Release();
    request.Release();
    stage.Frames(1);
    EXPECT_THAT(stage.root->Children(), IsEmpty());

    // Released before its frame: neither the handler nor a node under the root may turn up later.
    const ContentComponentInstanceRequest<Thing> early(*stage.root);
    early.Then([] { ADD_FAILURE(); });
    early.Release();
    stage.Frames(2);
    EXPECT_THAT(stage.root->Children(), IsEmpty());
}

TEST(ContentRequestTest, MaterialsAndInstancesTakeTheirLooksFromAFile) {
    Stage stage;
    const HeardLines lines;
    Files::Write(stage.files.Shipped() / "grass.json", R"({"color": "#00FF00", "lit": false})");
    // The material itself is readable and only its texture is absent, so the error has to name
    // gone.png and not bare.json.
    Files::Write(stage.files.Shipped() / "bare.json", R"({"color": "#00FF00", "texture": "gone.png"})");
    Files::Write(stage.files.Shipped() / "broken.json", "{");
    // Whoever asks may be gone before the file is read.
    auto scope = std::make_unique<Container>(stage.loop, &stage.scope);
    const ContentMaterialRequest grass(*scope, "grass.json"), bare(*scope, "bare.json"),
        broken(*scope, "broken.json");
    // The requests are still waiting here, so from now on they have to manage without the scope
    // they were made with.
    scope.reset();
    const ContentComponentInstanceRequest<Looks> instance(*stage.root, "grass.json"),
        missing(*stage.root, "gone.json");
    stage.Frames(1);
    ASSERT_TRUE(grass.Asset());
    // Green is FF, or 255 of 255, which gives 1; the text has no alpha, and the material takes 1
    // for it.
    EXPECT_EQ(grass.Asset()->Vector("_Color"), glm::vec4(0, 1, 0, 1));
    std::vector<std::string> errors;
    const auto keep = [&](const std::string& error) { errors.push_back(error); };
    bare.Error(keep);
    broken.Error(keep);
    missing.Error(keep);
    EXPECT_THAT(errors, ElementsAre("Could not load gone.png: no such content",
                                    "Could not load broken.json: no material",
                                    "Could not load gone.json: no such content"));
    ASSERT_TRUE(instance.Asset());
    EXPECT_EQ(instance.Asset()->file->path, "grass.json");
    // One child for the instance that loaded; the request for gone.json left no node behind.
    EXPECT_EQ(stage.root->Children().size(), 1);
}

// Serves both the factory and the pool. The pool binds no Data and no Stage, so those are
// optional; the content reference is bound for every instance and can be required.
struct Shrub : Component {
    struct Data {
        std::string name;
    };
    // Data is passed by value and becomes the scope's own; Stage is passed by reference, so the
    // instance finds the test's object itself.
    struct Factory : TieredFactory<Shrub, Data, Stage&> {};
    struct Pool : TieredMemoryPool<Shrub, int> {
        void Reinitialize(const int& size, Shrub& item, Node& parent) override {
            // The base puts the item in its place first; only the size is added here.
            TieredMemoryPool::Reinitialize(size, item, parent);
            item.size = size;
        }
    };
    Inject<Data> data{Need::Optional};
    Inject<Stage> stage{Need::Optional};
    Inject<ContentReference> content;
    Inject<int> extra{Need::Optional};
    int size = 0;
};

// Starts the task and appends its result when it is there, a null included. The vector is held by
// reference and must outlive the task.
template <class T>
Task<> Keep(Task<T> task, std::vector<T>& results) {
    results.push_back(co_await task);
}

TEST(TieredFactoryTest, LoadsOnceAndBindsTheArguments) {
    Stage stage;
    Files::Write(stage.files.Shipped() / "shrubs/high.json", "{}");
    auto factory = stage.scope.Make<Shrub::Factory>();
    factory->Init({.tieredAssets = {.Highest = "shrubs/high.json", .Low = "shrubs/low.json"},
                   .installer = [](Container& scope) { scope.Single<int>(7); },
                   .trackInstances = true});
    std::vector<Ref<Shrub>> made;
    // Both calls come before the template is there: the first starts loading, the second waits for
    // the same load.
    for (const char* name : {"a", "b"}) Keep(factory->CreateAsync({name}, stage), made);
    EXPECT_THAT(made, IsEmpty());
    stage.Frames(2);
    // One pair for two callers, since only the one that loads raises the signals.
    EXPECT_THAT(stage.Heard(), ElementsAre("block", "free"));
    // The template is there now, so the shrub is made within the call, without a frame.
    Keep(factory->CreateAsync({"c"}, stage), made);
    ASSERT_EQ(made.size(), 3);
    EXPECT_EQ(made[0]->data->name + made[1]->data->name + made[2]->data->name, "abc");
    EXPECT_EQ(made[2]->stage.Get(), &stage);
    EXPECT_EQ(made[2]->content->path, "shrubs/high.json");
    EXPECT_EQ(*made[2]->extra, 7);

    // Two of three instances end, which leaves a count of 1. The template stays, so "d" is made at
    // once and the screen is not blocked.
    made[0]->Host().DestroyNow();
    made[1]->Host().DestroyNow();
    Keep(factory->CreateAsync({"d"}, stage), made);
    EXPECT_THAT(stage.Heard(), IsEmpty());
    // The count goes from 2 to 0, which drops the template as trackInstances is set; "e" therefore
    // blocks the screen and needs a frame again.
    made[2]->Host().DestroyNow();
    made[3]->Host().DestroyNow();
    Keep(factory->CreateAsync({"e"}, stage), made);
    stage.Frames(1);
    EXPECT_THAT(stage.Heard(), ElementsAre("block", "free"));
    // Instances survive their factory. When this one ends later, its counter finds an empty Ref
    // and leaves it at that.
    factory.reset();
    EXPECT_EQ(made[4]->data->name, "e");
}

TEST(TieredFactoryTest, AMissingTemplateIsFinal) {
    Stage stage;
    const HeardLines lines;
    auto factory = stage.scope.Make<Shrub::Factory>();
    factory->Init({.tieredAssets = {.Medium = "gone.json"}});
    std::vector<Ref<Shrub>> made;
    Keep(factory->CreateAsync({"a"}, stage), made);
    stage.Frames(1);
    // No frame follows: the remembered failure answers "b" with null at once. One pair of signals
    // and one log line show that the file was tried only once.
    Keep(factory->CreateAsync({"b"}, stage), made);
    EXPECT_THAT(made, ElementsAre(nullptr, nullptr));
    EXPECT_THAT(stage.Heard(), ElementsAre("block", "free"));
    EXPECT_THAT(lines, ElementsAre("a template: Could not load gone.json: no such content"));
}

TEST(TieredMemoryPoolTest, ReusesItemsInTheirFirstPlace) {
    Stage stage;
    auto pool = stage.scope.Make<Shrub::Pool>();
    // Items are parked under a node of their own, which makes it visible whether a spawn moved
    // them.
    pool->UnderNewSceneObject("pool");
    std::vector<Ref<Shrub>> items;
    Keep(pool->SpawnAsync(1), items);
    stage.Frames(1);
    // The first item is in use, so a second is made; the template is there already and no frame is
    // needed.
    Keep(pool->SpawnAsync(2, *stage.root), items);
    ASSERT_EQ(items.size(), 2);
    EXPECT_EQ(items[0]->Host().Parent()->Name(), "pool");
    // Moved away from where it was made, so that the next spawn has something to put right.
    items[1]->Host().SetLocalPosition({1, 2, 3});
    // The second item is parked first and so comes out first: this pool is a queue, while
    // ObjectPool is a stack.
    for (const auto& item : {items[1], items[0]}) {
        pool->Despawn(*item);
        EXPECT_FALSE(item->Host().Active());
    }
    Keep(pool->SpawnAsync(3), items);
    EXPECT_EQ(items[2], items[1]);
    EXPECT_EQ(items[2]->size, 3);
    // Back at the position noted when the pool made its first item, not at 1, 2, 3.
    EXPECT_EQ(items[2]->Host().LocalPosition(), glm::vec3(0));
    EXPECT_TRUE(items[2]->Host().ActiveInHierarchy());
    // This leaves an empty Ref in the queue. SpawnAsync sweeps those out before it looks for a
    // free item, finds none and makes a new one.
    items[0]->Host().DestroyNow();  // parked ones may go as well
    Keep(pool->SpawnAsync(4), items);
    EXPECT_TRUE(items[3]);
}

TEST(TieredMemoryPoolTest, SaysThatItsTemplateIsMissing) {
    Stage stage;
    const HeardLines lines;
    auto pool = stage.scope.Make<Shrub::Pool>();
    pool->Init({.tieredAssets = {.Medium = "gone.json"}});
    // Kept as a task, because the failed load comes out as the exception of MakeScope, which is
    // held until Take throws it.
    auto spawn = pool->SpawnAsync(1);
    stage.Frames(1);
    ASSERT_TRUE(spawn.Done());
    EXPECT_THROW(spawn.Take(), std::runtime_error);
}

// Signs addresses by adding a query. With known off it returns an empty string, which the provider
// reports as "no signed address".
struct Store : ISignedUrls {
    std::string GetSignedUrl(std::string_view url) const override {
        return known ? std::string(url) + "?key=secret" : "";
    }
    bool known = true;
};

TEST(AssetBundleProviderTest, DownloadsStoresAndChecks) {
    Stage stage;
    Store store;
    const HeardLines lines;
    stage.scope.Instance<Store, ISignedUrls>(store);
    stage.scope.Single<Http>();
    int requests = 0, failures = 0;
    std::string sent = "123456789";
    stage.scope.Get<Http>().standIn = [&](const HttpRequest& request) -> std::optional<HttpReply> {
        EXPECT_EQ(request.url, "https://store/intro?key=secret");
        ++requests;
        // Each failure that a case orders costs one request and is answered with 503; after that
        // the normal reply follows.
        if (failures > 0) return --failures, HttpReply{.status = 503};
        return HttpReply{.status = 200, .body = sent};
    };
    auto provider = stage.scope.Make<VideoAssetBundleProvider>();
    const auto folder = stage.files.Data() / "Videos";
    BundleLocation location("https://store/intro");
    location.bundleName = "intro";
    // The CRC-32 of the nine digits in sent. The body "x" of a later case doesn't match it, and
    // that is how damage is found.
    location.crc = 0xCBF43926;
    const auto provide = [&] {
        // Starts from zero so that the count belongs to one case alone, then steps frames until
        // the task is done.
        requests = 0;
        auto task = provider->Provide(location);
        Eventually([&] { stage.Frames(1); }, [&] { return task.Done(); });
        return task.Take();
    };

    const std::string unable =
        "RemoteAssetBundleProvider unable to load from url https://store/intro, result='";
    const auto damage = [&] { Files::Write(folder / "intro", "damaged"); };
    struct Case {
        const char* what;
        std::function<void()> change;
        int requests;
        std::string error;
    };
    // The cases build on each other and can't be reordered: "stored" needs no request because
    // "first" left the file under hash "one". For "retries", two ordered failures and a retryCount
    // of 2 make three requests, the last of which succeeds. "damaged" sets the count back to 0, so
    // each failure after it ends with its first request.
    const Case cases[] = {
        {"first", [&] { location.hash = "one"; }, 1, ""},
        {"stored", [] {}, 0, ""},
        {"stored copy damaged", damage, 1, ""},
        {"new version", [&] { location.hash = "two"; }, 1, ""},
        {"retries", [&] { location.hash = "three", location.retryCount = failures = 2; }, 3, ""},
        {"damaged", [&] { location.hash = "four", location.retryCount = 0, sent = "x"; }, 1,
         unable + "the bundle is damaged'."},
        {"server fails", [&] { failures = 1; }, 1, unable + "status 503'."},
        {"no address", [&] { store.known = false; }, 0, unable + "no signed address'."},
        {"no file", [&] { location.internalId = "intro"; }, 0,
         "Invalid path in AssetBundleProvider: 'intro'."},
        {"no possible file", [&] { location.internalId = std::string(300, 'x'); }, 0,
         "Invalid path in AssetBundleProvider: '" + std::string(300, 'x') + "'."},
        {"plain file", [&] { location.internalId = folder / "intro"; }, 0, ""},
        {"leaves its folder", [&] { location.bundleName = "../intro"; }, 0,
         "Invalid bundle name: '../intro'."},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        one.change();
        const Bundle bundle = provide();
        EXPECT_EQ(bundle.Error, one.error);
        // A bundle has either a file or an error; after an error the file is empty, even though an
        // older version is still stored.
        EXPECT_EQ(bundle.File, one.error.empty() ? folder / "intro" : "");
        EXPECT_EQ(requests, one.requests);
    }
    const std::string retry = "Web request https://store/intro failed with error 'status 503', retrying (";
    // Only "retries" writes to the log, once before each new attempt; a failure that ends the
    // request is reported in Bundle::Error instead.
    EXPECT_THAT(lines, ElementsAre(retry + "1/2)...", retry + "2/2)..."));

    // Failures leave the last good version, and nothing else.
    std::vector<std::string> left;
    for (const auto& file : std::filesystem::recursive_directory_iterator(stage.files.Data()))
        left.push_back(file.path().filename());
    EXPECT_THAT(left, testing::UnorderedElementsAre("Videos", "intro", "intro.hash"));
    // The last hash that was stored with a good file; "four" came with damaged content and must
    // not replace it.
    EXPECT_EQ(Files::Read(folder / "intro.hash"), "three");
}

TEST(AssetBundleProviderTest, AnAddressAloneIsEnoughAndTheUnusedGo) {
    Stage stage;
    Store store;
    stage.scope.Instance<Store, ISignedUrls>(store);
    stage.scope.Single<Http>();
    stage.scope.Get<Http>().standIn = [](const HttpRequest&) {
        return HttpReply{.status = 200, .body = "x"};
    };
    auto provider = stage.scope.Make<OrvexAssetBundleProvider>();
    const auto provide = [&](BundleLocation location) {
        auto task = provider->Provide(std::move(location));
        Eventually([&] { stage.Frames(1); }, [&] { return task.Done(); });
        return task.Take();
    };
    // Neither name nor hash is given, so the provider has to find a file name by itself.
    const Bundle unnamed = provide({"https://store/a"});
    EXPECT_EQ(unnamed.Error, "");
    EXPECT_EQ(Files::Read(unnamed.File), "x");

    BundleLocation old("https://store/old"), used("https://store/used");
    for (BundleLocation* location : {&old, &used}) {
        location->bundleName = location->internalId.substr(14);
        location->hash = "one";
        const auto hashFile = provide(*location).File.string() + ".hash";
        // The age is read from the hash file. 200 hours are 720000 seconds, more than the 604800
        // that DeleteUnused gets below, so both bundles count as old for now.
        std::filesystem::last_write_time(
            hashFile, std::filesystem::file_time_type::clock::now() - std::chrono::hours(200));
    }
    // Asking again is all that sets this bundle apart from the other, and must be enough to keep
    // it.
    provide(used);
    provider->DeleteUnused(604800);
    EXPECT_FALSE(std::filesystem::exists(stage.files.Data() / "Bundles/old"));
    EXPECT_TRUE(std::filesystem::exists(stage.files.Data() / "Bundles/used"));
}

// An archive of one file, as `tar` makes it.
std::string Archive(const std::string& name, const std::string& content) {
    // A tar header is one block of 512 bytes with fields at fixed offsets; what isn't set stays
    // zero.
    std::string header(512, 0), body = content;
    header.replace(0, name.size(), name);
    char octal[12];
    // The size as eleven octal digits: 2 bytes give 00000000002. The twelfth place in the array is
    // for the closing zero.
    std::snprintf(octal, sizeof octal, "%011o", unsigned(content.size()));
    header.replace(124, 11, octal);
    header[156] = '0';
    header.replace(257, 5, "ustar");
    // Content fills whole blocks: 2 bytes become (2 + 511) / 512 * 512 = 512, while an empty file
    // adds no block.
    body.resize((content.size() + 511) / 512 * 512);
    // Two blocks of zeros mark the end of a tar archive.
    return header + body + std::string(1024, 0);
}

TEST(ContentBundlesTest, NoBundleIsUnpackedOutsideOfItsFolder) {
    Stage stage;
    const HeardLines lines;
    const std::string archive = stage.folder.path / "archive";
    Files::Write(archive, Archive("grass.json", "{}"));
    // Bait for an unpacking that goes astray: bundles get their folder below Unpacked, so "."
    // would mean Unpacked itself with the forest in it, and "../precious" the folder beside it.
    Files::Write(stage.files.Data() / "precious/game", "");
    Files::Write(stage.files.Data() / "Unpacked/forest/pine.json", "");
    stage.scope.Single<ContentBundles>();
    for (const std::string name : {"", ".", "../precious"}) {
        SCOPED_TRACE(name);
        stage.scope.Get<ContentBundles>().SetCatalog(
            {{"bundles", {{name, {{"address", archive}}}}}, {"content", {{"grass.json", name}}}});
        bool failed = false;
        const ContentMaterialRequest request(stage.scope, "grass.json");
        request.Error([&](const std::string&) { failed = true; });
        // Stops at either outcome, so a bundle that is unpacked after all fails the expectation
        // below and not the wait.
        Eventually([&] { stage.Frames(1); }, [&] { return failed || request.Asset(); });
        EXPECT_TRUE(failed);
    }
    EXPECT_TRUE(Files::Read(stage.files.Data() / "precious/game"));
    EXPECT_TRUE(Files::Read(stage.files.Data() / "Unpacked/forest/pine.json"));
}

TEST(ContentBundlesTest, DownloadedContentIsFoundLikeWhatWasShipped) {
    Stage stage;
    const HeardLines lines;
    Store store;
    stage.scope.Instance<Store, ISignedUrls>(store);
    stage.scope.Single<Http>();
    // Replies by full address: the catalog is asked for as it is, bundles with the signed query.
    // An address that isn't listed makes at() throw.
    std::map<std::string, std::string> files{
        {"https://store/catalog", R"({"bundles": {"forest": {"address": "https://store/forest", "hash": "a"},
                                                  "bad": {"address": "https://store/bad"},
                                                  "sly": {"address": "https://store/sly"}},
                                      "content": {"pine.json": "forest", "gone.json": "forest",
                                                  "bad.json": "bad", "sly.json": "sly"}})"},
        {"https://store/forest?key=secret", Archive("pine.json", R"({"color": "#00FF00"})")},
        {"https://store/bad?key=secret", "no archive"},
        {"https://store/sly?key=secret", Archive("../../sly.json", "{}")}};
    int requests = 0;
    stage.scope.Get<Http>().standIn = [&](const HttpRequest& request) {
        ++requests;
        return HttpReply{.status = 200, .body = files.at(request.url)};
    };
    stage.scope.Single<ContentBundles>();
    const auto wait = [&](auto done) { Eventually([&] { stage.Frames(1); }, done); };
    auto catalog = stage.scope.Get<ContentBundles>().LoadCatalog("https://store/catalog");
    wait([&] { return catalog.Done(); });
    ASSERT_TRUE(catalog.Take());

    // Two requests for one file at the same time, to see that they share a single download.
    const ContentMaterialRequest pine(stage.scope, "pine.json"), again(stage.scope, "pine.json");
    EXPECT_EQ(pine.PercentComplete(), 0);
    wait([&] { return pine.Asset() && again.Asset(); });
    ASSERT_TRUE(pine.Asset() && again.Asset());
    EXPECT_EQ(pine.Asset()->Vector("_Color"), glm::vec4(0, 1, 0, 1));
    // One for the catalog and one for the forest, although two requests wanted it.
    EXPECT_EQ(requests, 2);
    const auto unpacked = stage.files.Data() / "Unpacked/forest/pine.json";
    int released = 0;
    // The callback runs with the first release and the second does nothing. In particular it must
    // not count for again, which still needs the unpacked file.
    pine.Release([&] { ++released; });
    pine.Release();
    EXPECT_EQ(released, 1);
    EXPECT_TRUE(std::filesystem::exists(unpacked));
    // The last user lets go, and the unpacked file goes with it.
    again.Release();
    EXPECT_FALSE(std::filesystem::exists(unpacked));

    // Three ways to fail: the catalog promises a file that the archive lacks, the download is no
    // archive, and the archive holds a path that leads out of its folder.
    const std::pair<const char*, std::string> failures[] = {
        {"gone.json", "Could not load gone.json: it isn't in its bundle"},
        {"bad.json", "no bundle: https://store/bad"},
        {"sly.json", "no bundle: https://store/sly"}};
    for (const auto& [reference, expected] : failures) {
        // Declared before the request, whose handler writes to it, and so destroyed after it.
        std::string error;
        const ContentMaterialRequest request(stage.scope, reference);
        request.Error([&](const std::string& text) { error = text; });
        wait([&] { return !error.empty(); });
        EXPECT_EQ(error, expected);
    }
    // Where "../../sly.json" would land when followed from Unpacked/sly.
    EXPECT_FALSE(std::filesystem::exists(stage.files.Data() / "sly.json"));
    EXPECT_THAT(lines,
                testing::Contains("Releasing null asset bundle from location https://store/bad.  This is an "
                                  "indication that the bundle failed to load."));
}

}  // namespace
}  // namespace Orvex
