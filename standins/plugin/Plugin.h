#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>
#include <unordered_map>

#include "standins/PositionSource.h"
#include "standins/plugin/GameServer.h"

namespace Orvex::StandIns {

// What can go wrong with a batch on its way.
enum class Fault {
    None,
    NoId,          // no id for the batch
    SameId,        // an id that is in use
    Refused,       // the plugin does not take it
    Late,          // the answer comes seconds later, after those of newer batches
    Twice,         // the answer comes twice
    ServerError,   // a failure for an answer
    Partial,       // the last action gets no payload
    Garbage,       // payloads that nobody can read
    BrokenRecord,  // an answer whose record makes no sense
    GivenUp,       // no answer at all
    AfterTheEnd,   // an answer after the plugin has given the batch up
    Silent,        // nothing ever happens
    Lost,          // it never arrives, once or for a while
    Unanswered     // it arrives, but its answer gets lost, once or for a while
};

struct PluginOptions {
    std::function<double()> clock;  // seconds; the time that has passed, unless given
    bool ownThread = true;
    bool isGuest = false;
    std::function<void(std::string_view)> log;  // the client's lines, from any thread
    std::string country = "US", language = "en", timezone = "Europe/Berlin";
};

// Stands behind the platform plugin's functions and takes everything to a game server in the same process.
// Its work is done by a thread of its own or, without one, in Pump, which every frame of the client calls. It
// outlives the client's bridge.
class Plugin : public GameClient {
public:
    Plugin(GameServer& server, PositionSource& position, PluginOptions options = {});
    ~Plugin() override;

    // What the plugin exports: the functions of the newest Plugin.
    static void GetN2Api(Corvane::Platform::Mimeo::N2NativeBindings* table);
    // The same for a second client in this process.
    static void GetGuestN2Api(Corvane::Platform::Mimeo::N2NativeBindings* table);

    // The player walks on at that speed, in metres per second.
    void Walk(double east, double north) { _position.Steer(_options.clock(), east, north); }

    // Does the work that is due.
    void Pump();
    // Without a network nothing comes or goes; the phone still knows where it is.
    std::atomic<bool> isOnline = true;
    // For the next batch.
    void Misbehave(Fault fault) { _fault = fault; }
    // For the next with that call in it; loss may go on for some seconds, whoever calls again meanwhile. A
    // service behind the game server is called inside of its proxy.
    void Misbehave(Fault fault, int32_t method, double seconds = 0, int32_t proxied = 0);

    // What the player's maps show.
    std::vector<ViewPoint> Views();

    void Push(int32_t method, std::string payload) override;
    void PushSettings(std::string payload) override;
    void PushAuthEvent(NativeChannelAuthEvent event) override;

private:
    template <bool kGuest>
    struct Functions;
    struct Sent;
    enum Event { kChannelAuth, kLocation, kDownstreamAction, kSyncRequested, kClientSettings, kEvents };
    struct Change {
        Corvane::Platform::Mimeo::GameEvent event;
        std::string guid;
        uint64_t timestamp = 0;
        std::string payload;
    };
    struct Known {
        enum { kNew, kVisible, kGone } state = kNew;
        uint64_t timestamp = 0;
        uint64_t seen = 0;  // the look that saw it last
    };
    struct Trouble {
        Fault fault;
        double seconds = 0, end = 0;  // 0: once
    };
    using Work = std::function<void()>;

    void Do(Work work, double delay = 0);
    void Every(double seconds, void (Plugin::*work)());
    bool DoNext(std::unique_lock<std::mutex>& hold);
    void RunWorker();

    void Start();
    void Stop();
    void Raise(Event event, const void* record);
    void LogIn(const std::string& provider, const std::string& token, bool mayCreateAccount);
    void LogOut();
    std::optional<Trouble> TroubleWith(const Action& action);
    void Handle(const std::shared_ptr<Sent>& sent);
    void SendAgain(const std::shared_ptr<Sent>& sent);
    void Answer(const Sent& sent, Reply reply);
    void ReportPosition();
    void Look();
    Corvane::Platform::Mimeo::Location Fix() const;

    GameServer& _server;
    PositionSource& _position;
    const PluginOptions _options;

    std::mutex _lock;  // guards what follows
    std::condition_variable _wake;
    std::multimap<double, Work> _work;
    Corvane::Platform::Mimeo::CallFunction _call = nullptr;
    Corvane::Platform::Mimeo::ReleaseFunction _release = nullptr;
    void* _receivers[kEvents] = {};
    std::map<int32_t, ViewPoint> _views;
    std::map<int32_t, std::vector<std::string>> _inView;
    std::deque<std::vector<Change>> _scenes;
    std::map<std::pair<int32_t, int32_t>, Trouble> _troubles;  // by method, and what that proxies
    bool _running = false;

    // the worker's own
    std::string _account;
    std::unordered_map<std::string, Known> _objects;
    std::vector<std::shared_ptr<Sent>> _forgotten;
    uint64_t _looks = 0;
    uint64_t _lastActionId = 0;
    bool _lookingSoon = false;

    // the main thread's
    Corvane::Platform::Mimeo::EventFunction _onEvent = nullptr;
    int32_t _lastRpcId = 0;

    std::atomic<Fault> _fault = Fault::None;
    std::atomic<bool> _paused = true;
    std::thread _worker;
};

}  // namespace Orvex::StandIns
