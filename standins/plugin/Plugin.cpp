/*
 * Stands in for the native plugin: it fills the client's function table, passes what the client
 * sends to a GameServer, and brings answers, positions and map changes back through callbacks. The
 * table's functions carry no object, so they find their plugin through a static pointer. Most of
 * them queue work by due time, which a thread of the plugin's own or the client's update works
 * off. Map changes take another way: Look compares what the server shows with what is known and
 * stores scenes, which ProcessEvents hands out one by one. The lock is let go before a callback or
 * the server is called, so these may come back in.
 */
#include "standins/plugin/Plugin.h"

#include "engine/core/Log.h"
#include "protocol/chat/ChatProxyActions.pb.h"
#include "rpc/calls/Chat.h"
#include "rpc/calls/Platform.h"
#include "runtime/messages/Message.h"

namespace Orvex::StandIns {

using namespace Corvane::Platform::Mimeo;
using Corvane::Chat::Protos::ChatProxyRequestProto;

namespace {

constexpr double kFixInterval = 1;
constexpr double kLookInterval = 1;
// The longest wait in seconds for a late answer or for giving up: with a timeout of 10 it is 3,
// with a timeout of 2 it is 2.
constexpr double kLate = 3;

// Counts from its first call, on a clock that doesn't jump when the time of day is changed.
double PassedTime() {
    static const auto start = std::chrono::steady_clock::now();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Fills in a clock before the options are stored, so nobody else has to check for an empty one.
PluginOptions WithClock(PluginOptions options) {
    if (!options.clock) options.clock = PassedTime;
    return options;
}

// Takes its parameters from the table entry that it is assigned to, so this one template fits
// entries of different signatures.
template <class... Arguments>
ApiError NotImplemented(Arguments...) {
    return ApiError::NotImplementedYet;
}

}  // namespace

// A batch on its way; the client's handle goes back with it.
struct Plugin::Sent {
    // Runs when the last reference goes, be it in the queue or after the answer, so a batch that
    // is dropped unanswered gives its handle back too.
    ~Sent() { release(handle); }

    Fault fault;
    double troubleEnd;  // of a loss; 0: once
    double timeout;     // seconds, as all times here
    double retryDelay;  // below 0: it goes once
    double end;
    int32_t rpcId;
    void* handle;
    CallFunction call;
    ReleaseFunction release;
    std::string bodies;
    std::vector<Action> actions;
    std::string account = {};  // who sent it: somebody else may have signed in since
    // The server's first answer, which it gives again to the same batch without doing anything.
    std::optional<Reply> reply = {};
};

// Each value of kGuest makes a class with a static pointer of its own, so a game and a guest can
// have their plugins in one process. Of several plugins of one kind, the table reaches the one
// made last.
template <bool kGuest>
struct Plugin::Functions {
    static inline Plugin* newest = nullptr;

    // The text belongs to the plugin's options, so the pointer holds as long as the plugin does.
    static ApiError Text(const std::string& text, const char** out) {
        *out = text.c_str();
        return ApiError::Success;
    }
    static ApiError Look() {
        // Keeps the plugin of this moment: another one may be the newest by the time the work
        // runs.
        newest->Do([plugin = newest] { plugin->Look(); });
        return ApiError::Success;
    }

    static ApiError Send(int32_t timeoutMs, int32_t retryDelayMs, int32_t count, const int32_t* methods,
                         const void* bodies, const int32_t* sizes, int32_t rpcId, void* handle,
                         CallFunction call, ReleaseFunction release) {
        // A fault for the next batch is used up here, even if the batch is then turned down. A
        // trouble that fits one of the actions takes its place; if several fit, the last action's
        // counts.
        Trouble trouble{newest->_fault.exchange(Fault::None)};
        {
            std::scoped_lock hold(newest->_lock);
            if (!newest->_running) return ApiError::PluginNotReady;
            const char* body = static_cast<const char*>(bodies);
            for (int32_t i = 0; i < count; body += sizes[i++])
                trouble = newest->TroubleWith({methods[i], {body, size_t(sizes[i])}}).value_or(trouble);
        }
        // No Sent exists yet on this way out or the one above, so the handle isn't released and
        // stays with the client. From the making of Sent on, the plugin has to give it back.
        if (trouble.fault == Fault::Refused) return ApiError::PluginNotReady;
        const auto size = std::accumulate(sizes, sizes + count, size_t{0});
        // Milliseconds become seconds: a timeout of 10000 at clock 5 gives an end of 15.
        const double timeout = timeoutMs / 1000., end = newest->_options.clock() + timeout;
        std::shared_ptr<Sent> sent(new Sent{trouble.fault, trouble.end, timeout, retryDelayMs / 1000., end,
                                            rpcId, handle, call, release});
        // The batch keeps a copy, because it is handled after this call has returned. The actions
        // point into the copy, which must not change from here on: with sizes 3 and 2, the second
        // payload starts at its byte 3.
        sent->bodies.assign(static_cast<const char*>(bodies), size);
        const char* body = sent->bodies.data();
        for (int32_t i = 0; i < count; body += sizes[i++])
            sent->actions.push_back({methods[i], {body, static_cast<size_t>(sizes[i])}});
        newest->Do([plugin = newest, sent = std::move(sent)] { plugin->Handle(sent); });
        return ApiError::Success;
    }

    // Takes at most one scene out under the lock and reports it without, framed by a begin and an
    // end. With no scene waiting there are no events at all.
    static ApiError ProcessEvents(EventFunction event, AllocateFunction allocate, ReleaseFunction,
                                  int32_t* left) {
        newest->_onEvent = event;
        std::vector<Change> scene;
        {
            std::scoped_lock hold(newest->_lock);
            auto& scenes = newest->_scenes;
            if (!scenes.empty()) {
                scene = std::move(scenes.front());
                scenes.pop_front();
            }
            *left = 0;
            // Counts changes, not scenes: when one look has left 130, cut into 60, 60 and 10, the
            // first call reports 70 left.
            for (const auto& later : scenes) *left += static_cast<int32_t>(later.size());
        }
        if (!scene.empty()) {
            event(GameEvent::SCENE_BEGIN, nullptr);
            for (const Change& change : scene) {
                GameEntityTranslateParams record{change.guid.c_str(), change.timestamp, nullptr};
                if (change.event == GameEvent::GAME_ENTITY_TRANSLATE) {
                    void* data = nullptr;
                    // The client provides the memory for an object's data. If it gives none, that
                    // change is left out and the rest of the scene goes on.
                    allocate(static_cast<int32_t>(change.payload.size()), &data, &record.entityData);
                    if (!record.entityData) continue;
                    std::memcpy(data, change.payload.data(), change.payload.size());
                }
                event(change.event, &record);
            }
            event(GameEvent::SCENE_END, nullptr);
        }
        return ApiError::Success;
    }

    // Reports through the function last given to ProcessEvents, so that call has to come first.
    // The names are copied because the lock can't be held during the events; a view that nothing
    // is known of reports nothing.
    static ApiError FindEntitiesInView(int32_t viewId) {
        std::vector<std::string> inView;
        {
            std::scoped_lock hold(newest->_lock);
            inView = newest->_inView[viewId];
        }
        for (const std::string& guid : inView) {
            const GameEntityParams record{guid.c_str()};
            newest->_onEvent(GameEvent::GAME_ENTITY_IN_VIEW, &record);
        }
        return ApiError::Success;
    }

    static ApiError SetView(int32_t id, const ViewPoint* view) {
        {
            std::scoped_lock hold(newest->_lock);
            const auto known = newest->_views.find(id);
            // View 0 is the player's own and may be set without being added; other ids must have
            // come from AddView.
            if (id != 0 && known == newest->_views.end()) return ApiError::InvalidParameters;
            // A view with the same bytes as before isn't worth another look, so the client may set
            // it as often as it likes.
            const bool same = known != newest->_views.end() && !memcmp(&known->second, view, sizeof *view);
            if (same) return ApiError::Success;
            newest->_views[id] = *view;
        }
        return Look();
    }

    static ApiError AddView(int32_t* id, const ViewPoint* view) {
        {
            std::scoped_lock hold(newest->_lock);
            // One more than the highest id, which leaves 0 to the player: no views or just 0 give
            // 1, while 0 and 2 give 3.
            const auto& views = newest->_views;
            *id = views.empty() ? 1 : views.rbegin()->first + 1;
            newest->_views[*id] = *view;
        }
        return Look();
    }

    static void Fill(N2NativeBindings* table);
};

template <bool kGuest>
void Plugin::Functions<kGuest>::Fill(N2NativeBindings* table) {
// Gives each entry of the list a function first; the assignments below then replace those that do
// something. Moved to the end, this would undo them.
#define N2_DEFAULT(name, ...) table->name = NotImplemented;
    N2_ENTRIES(N2_DEFAULT)
#undef N2_DEFAULT

    constexpr auto kDone = ApiError::Success;
    table->N2PluginAddSnitchLog = [](const char*, const char* group, LogLevel, const char* message) {
        if (newest->_options.log) newest->_options.log(std::string(group) + ": " + message);
        return kDone;
    };
    table->N2PluginGetDeviceCountryCode = [](const char** out) {
        return Functions::Text(newest->_options.country, out);
    };
    table->N2PluginGetDeviceLanguageCode = [](const char** out) {
        return Functions::Text(newest->_options.language, out);
    };
    table->N2PluginGetDeviceTimezone = [](const char** out) {
        return Functions::Text(newest->_options.timezone, out);
    };
    table->N2PluginOnStart = [] { return newest->Start(), kDone; };
    table->N2PluginOnStop = [] { return newest->Stop(), kDone; };
    table->N2PluginOnPause = [] { return newest->_paused = true, kDone; };
    table->N2PluginOnResume = [] {
        newest->_paused = false;
        newest->Do([plugin = newest] { plugin->Raise(kSyncRequested, nullptr); });
        return kDone;
    };
    // Without a thread of the plugin's own, the queue moves only here, and the callbacks come on
    // the client's updating thread.
    table->N2PluginOnUpdate = [] {
        if (!newest->_options.ownThread) newest->Pump();
        return kDone;
    };
    table->N2PluginSetBackgroundMode = [](int32_t) { return kDone; };
    table->N2PluginSetProduct = [](const char*, const char*) { return kDone; };
    table->N2PluginSetUserAgent = [](const char*) { return kDone; };
    // The receivers are stored in this order and Raise picks them by Event, so the two orders must
    // agree.
    table->N2PluginSetCallbacks = [](CallFunction call, ReleaseFunction release, void* auth, void* location,
                                     void* action, void* sync, void* settings) {
        std::scoped_lock hold(newest->_lock);
        newest->_call = call;
        newest->_release = release;
        std::copy_n(std::array{auth, location, action, sync, settings}.begin(), kEvents, newest->_receivers);
        return kDone;
    };
    table->N2PluginSync = Functions::Look;

    table->N2MapAddView = Functions::AddView;
    table->N2MapSetView = Functions::SetView;
    table->N2MapClearCache = [] {
        newest->Do([plugin = newest] {
            // What is visible counts as new again, so the look queued behind this sends its data
            // even though no timestamp has grown. Objects that are gone stay so, for that look to
            // dispose of.
            for (auto& [guid, known] : plugin->_objects)
                if (known.state == Known::kVisible) known.state = Known::kNew;
        });
        return Functions::Look();
    };
    table->N2MapGetCompassHeading = [](CompassHeading* heading) {
        const double now = newest->_options.clock();
        *heading = {newest->_position.At(now).heading, now};
        return kDone;
    };
    table->N2MapGetCurrentLocation = [](Location* location) { return *location = newest->Fix(), kDone; };
    table->N2ServerProcessEvents = Functions::ProcessEvents;
    table->N2GameFindEntitiesInView = Functions::FindEntitiesInView;

    table->N2ServerSetServer = [](const char*) { return kDone; };
    table->N2ServerRequestAuthToken = [](const char* provider, const void* credentials, int32_t size,
                                         const SessionOptionsData* options) {
        newest->Do(
            [plugin = newest, provider = std::string(provider),
             token = std::string(static_cast<const char*>(credentials), size),
             mayCreate = !options->preventAccountCreation] { plugin->LogIn(provider, token, mayCreate); });
        return kDone;
    };
    table->N2ServerTerminateSession = [] {
        newest->Do([plugin = newest] { plugin->LogOut(); });
        return kDone;
    };
    // NoId gives 0 although the counter moves on, and SameId repeats the last id. Both are used up
    // here; another fault stays for Send to take.
    table->N2ServerGenerateRpcId = [](int32_t* rpcId) {
        const Fault fault = newest->_fault;
        if (fault != Fault::SameId) ++newest->_lastRpcId;
        *rpcId = fault == Fault::NoId ? 0 : newest->_lastRpcId;
        if (fault == Fault::NoId || fault == Fault::SameId) newest->_fault = Fault::None;
        return kDone;
    };
    table->N2ServerSend = Functions::Send;
    table->N2ServerSetDebugInfo = [](const void*, int32_t) { return kDone; };
}

void Plugin::GetN2Api(N2NativeBindings* table) { Functions<false>::Fill(table); }
void Plugin::GetGuestN2Api(N2NativeBindings* table) { Functions<true>::Fill(table); }

Plugin::Plugin(GameServer& server, PositionSource& position, PluginOptions options)
    : _server(server), _position(position), _options(WithClock(std::move(options))) {
    (_options.isGuest ? Functions<true>::newest : Functions<false>::newest) = this;
}

// Stops first, while everything that the work needs still exists. The pointer is cleared only if
// it is still this plugin's, since a later one may have taken it over.
Plugin::~Plugin() {
    Stop();
    for (Plugin** newest : {&Functions<true>::newest, &Functions<false>::newest})
        if (*newest == this) *newest = nullptr;
}

// Replaces an earlier trouble of the same key. With 0 for what is proxied, it holds for any
// request of the method that has no trouble of its own.
void Plugin::Misbehave(Fault fault, int32_t method, double seconds, int32_t proxied) {
    std::scoped_lock hold(_lock);
    _troubles[{method, proxied}] = {fault, seconds};
}

// The caller holds the lock. With 0 seconds a trouble strikes once and is erased. Otherwise its
// time begins with the first action that meets it: 5 seconds first met at clock 12 end at 17, and
// an action at 17 or later finds it over and removes it.
auto Plugin::TroubleWith(const Action& action) -> std::optional<Trouble> {
    // Both proxies' requests begin with what they are for.
    const bool isProxy = action.method == int32_t(PlatformClientAction::PROXY_SOCIAL_ACTION) ||
                         action.method == int32_t(ChatAction::PROXY_CHAT_ACTION);
    const auto request = isProxy ? ParseMessage<ChatProxyRequestProto>(action.payload) : std::nullopt;
    auto found = _troubles.find({action.method, request ? int32_t(request->action()) : 0});
    if (found == _troubles.end()) found = _troubles.find({action.method, 0});
    if (found == _troubles.end()) return {};
    Trouble& trouble = found->second;
    const double now = _options.clock();
    if (trouble.seconds > 0 && trouble.end == 0) trouble.end = now + trouble.seconds;
    // A copy, because the entry that the reference points to may be erased next.
    const std::optional<Trouble> known =
        trouble.end == 0 || now < trouble.end ? std::optional(trouble) : std::nullopt;
    if (trouble.end <= now) _troubles.erase(found);
    return known;
}

void Plugin::Start() {
    {
        std::scoped_lock hold(_lock);
        _running = true;
    }
    // Both come for the first time after a whole interval, not at once.
    Every(kFixInterval, &Plugin::ReportPosition);
    Every(kLookInterval, &Plugin::Look);
    if (_options.ownThread) _worker = std::thread([this] { RunWorker(); });
}

// Whatever the client still waits for is given back to it.
void Plugin::Stop() {
    // Declared outside the lock, so that the work is destroyed without it: that releases the
    // client's handles, which calls into the client.
    decltype(_work) dropped;
    {
        std::scoped_lock hold(_lock);
        // A second call, such as the destructor's after the client's own stop, ends here.
        if (!std::exchange(_running, false)) return;
    }
    _wake.notify_all();
    // The worker has to be finished before the logout, since the server takes calls from one
    // thread at a time.
    if (_worker.joinable()) _worker.join();
    LogOut();
    {
        std::scoped_lock hold(_lock);
        // This also ends the repeating work of Every, so a new Start doesn't have it twice.
        std::swap(dropped, _work);
    }
    for (void*& receiver : _receivers)
        if (receiver) _release(std::exchange(receiver, nullptr));
}

void Plugin::Do(Work work, double delay) {
    {
        std::scoped_lock hold(_lock);
        _work.emplace(_options.clock() + delay, std::move(work));
    }
    _wake.notify_one();
}

void Plugin::Every(double seconds, void (Plugin::*work)()) {
    Do(
        [this, seconds, work] {
            // A pause skips the work but keeps the rhythm going. The next round is counted from
            // the end of this one: done at 5.2 with an interval of 1, it is due at 6.2.
            if (!_paused) (this->*work)();
            Every(seconds, work);
        },
        seconds);
}

// Does the oldest piece of work that is due, if there is one.
bool Plugin::DoNext(std::unique_lock<std::mutex>& hold) {
    // Comes with the lock held and leaves with it held, but lets go during the work, which may
    // itself call Do.
    if (!_running || _work.empty() || _work.begin()->first > _options.clock()) return false;
    Work work = std::move(_work.begin()->second);
    _work.erase(_work.begin());
    hold.unlock();
    Engine::Log::Guard("plugin", work);
    // Destroys what the work has captured before the lock is taken again; the last reference to a
    // batch may be among it, and its release calls the client.
    work = nullptr;
    hold.lock();
    return true;
}

void Plugin::Pump() {
    std::unique_lock hold(_lock);
    // Work that is added meanwhile and already due is done in the same call.
    while (DoNext(hold)) {
    }
}

void Plugin::RunWorker() {
    std::unique_lock hold(_lock);
    while (_running) {
        if (DoNext(hold)) continue;
        // The clock may run at a pace of its own.
        _wake.wait_for(hold, std::chrono::milliseconds(5));
    }
}

void Plugin::Raise(Event event, const void* record) {
    CallFunction call;
    void* receiver;
    {
        // Copied under the lock and called without it, so that the client can use the table from
        // inside its callback. The record lives only as long as the call.
        std::scoped_lock hold(_lock);
        call = _call;
        receiver = _receivers[event];
    }
    if (receiver) call(receiver, record);
}

void Plugin::PushAuthEvent(NativeChannelAuthEvent event) {
    Do([this, event] {
        const MarshallableChannelAuthEventParams record{event};
        Raise(kChannelAuth, &record);
    });
}

void Plugin::Push(int32_t method, std::string payload) {
    // Actions pushed while offline are lost, not kept for later; settings and auth events come
    // through regardless.
    if (!isOnline) return;
    Do([this, method, payload = std::move(payload)] {
        const MarshallableDownstreamAction action{method, ++_lastActionId, payload.data(),
                                                  static_cast<int32_t>(payload.size())};
        const MarshallableDownstreamActionEventParams record{&action, 1};
        Raise(kDownstreamAction, &record);
    });
}

void Plugin::PushSettings(std::string payload) {
    Do([this, payload = std::move(payload)] {
        const MarshallableClientSettingsUpdatedEventParams record{payload.data(),
                                                                  static_cast<int32_t>(payload.size())};
        Raise(kClientSettings, &record);
    });
}

void Plugin::LogIn(const std::string& provider, const std::string& token, bool mayCreateAccount) {
    const Location here = Fix();
    // The view takes longitude first, the other way round from Fix's position.
    const SignIn signIn =
        _server.LogIn({provider, token, mayCreateAccount, {here.LongitudeDeg, here.LatitudeDeg}}, *this);
    if (signIn.result == NativeChannelAuthEvent::GotAuthToken) {
        // The former account is logged out only once another has been let in, so a failed attempt
        // leaves the player signed in as before.
        if (_account != signIn.account) LogOut();
        _account = signIn.account;
    }
    PushAuthEvent(signIn.result);
    if (signIn.result == NativeChannelAuthEvent::AuthTokenRequestFailed)
        PushAuthEvent(NativeChannelAuthEvent::AuthTokenRequested);
}

void Plugin::LogOut() {
    // Does nothing when nobody is signed in, so callers needn't check.
    if (!_account.empty()) _server.LogOut(std::exchange(_account, {}));
}

void Plugin::Handle(const std::shared_ptr<Sent>& sent) {
    // A batch given up goes back unanswered as soon as its last reference ends, whereas a silent
    // one is kept, so that the client gets neither an answer nor its handle.
    if (sent->fault == Fault::GivenUp) return;
    if (sent->fault == Fault::Silent) return _forgotten.push_back(sent);
    // Fixed at the first try with somebody signed in. If another account has taken over by the
    // time of a retry, the batch gets an AuthenticationError instead of acting for the wrong
    // player.
    if (sent->account.empty()) sent->account = _account;
    if (sent->troubleEnd > 0 && sent->troubleEnd <= _options.clock()) sent->fault = Fault::None;
    // Remembers the fault for this round, since a loss that strikes once is cleared next, to let
    // the retry through. A loss with an end stays on the batch until that time has passed.
    const Fault loss = sent->fault;
    if (sent->troubleEnd == 0 && (loss == Fault::Lost || loss == Fault::Unanswered))
        sent->fault = Fault::None;
    // Here the server doesn't see the batch. With Unanswered below it does, and its reply is kept
    // on the batch, so that a retry doesn't do the same actions twice.
    if (!isOnline || loss == Fault::Lost) return SendAgain(sent);
    Reply reply{RpcStatus::ServerError, {}};
    if (_account.empty() || _account != sent->account)
        reply.status = RpcStatus::AuthenticationError;
    else if (sent->reply)
        reply = std::move(*sent->reply);
    else if (sent->fault != Fault::ServerError)
        Engine::Log::Guard("game server", [&] { reply = _server.Handle({_account, sent->actions}); });

    // The server has acted by now; only its answer is held back. With a timeout of 10 the real
    // reply comes after 3 seconds, with a timeout of 2 a NoRetriesError comes after 2.
    if (sent->fault == Fault::Late) {
        if (sent->timeout < kLate) reply = {RpcStatus::NoRetriesError, {}};
        Do([this, sent, reply = std::move(reply)] { Answer(*sent, reply); }, std::min(sent->timeout, kLate));
    } else if (loss == Fault::Unanswered) {
        sent->reply = std::move(reply);
        SendAgain(sent);
    } else {
        Answer(*sent, std::move(reply));
    }

    // The batch may have changed the map.
    if (std::exchange(_lookingSoon, true)) return;
    Do([this] {
        _lookingSoon = false;
        Look();
    });
}

// After its delay, as long as its time isn't up.
void Plugin::SendAgain(const std::shared_ptr<Sent>& sent) {
    // With an end of 15 and a delay of 1, a loss at 13.5 is tried again at 14.5. If that is lost
    // too, the half second left is too short for another try, and NoRetriesError follows at 15. A
    // batch without retries is answered after its remaining time or 3 seconds, whichever is less.
    const double left = sent->end - _options.clock();
    if (sent->retryDelay >= 0 && sent->retryDelay < left)
        return Do([this, sent] { Handle(sent); }, sent->retryDelay);
    Do([this, sent] { Answer(*sent, {RpcStatus::NoRetriesError, {}}); }, std::min(left, kLate));
}

void Plugin::Answer(const Sent& sent, Reply reply) {
    // Faults that alter the reply come before the loop, because the records made there point into
    // its strings.
    if (sent.fault == Fault::Partial && !reply.payloads.empty()) reply.payloads.pop_back();
    if (sent.fault == Fault::Garbage) reply.payloads.assign(sent.actions.size(), "\xff\xff\xff");
    if (sent.fault == Fault::AfterTheEnd) sent.release(sent.handle);

    std::vector<MarshallableByteArray> payloads;
    for (const std::string& payload : reply.payloads)
        payloads.push_back({payload.data(), static_cast<int32_t>(payload.size())});
    MarshallableRpcResponseEventParams record{sent.rpcId, reply.status, payloads.data(),
                                              static_cast<int32_t>(payloads.size())};
    // Claims success with three payloads but has no array for them.
    if (sent.fault == Fault::BrokenRecord) record = {sent.rpcId, RpcStatus::Success, nullptr, 3};
    sent.call(sent.handle, &record);
    if (sent.fault == Fault::Twice) sent.call(sent.handle, &record);
}

Location Plugin::Fix() const {
    const double now = _options.clock();
    const auto [latitude, longitude, heading] = _position.At(now);
    return {latitude, longitude, 0, 5, now, ProviderStatus::Running, LocationType::Measured};
}

std::vector<ViewPoint> Plugin::Views() {
    std::scoped_lock hold(_lock);
    std::vector<ViewPoint> views;
    for (const auto& [id, view] : _views) views.push_back(view);
    return views;
}

void Plugin::ReportPosition() {
    const Location fix = Fix();
    Raise(kLocation, &fix);
}

// Offline, nothing changes and the objects stay as they are. Signed out, there are no views, so
// everything known goes out of sight.
void Plugin::Look() {
    if (!isOnline) return;
    std::map<int32_t, ViewPoint> views;
    {
        std::scoped_lock hold(_lock);
        if (!_account.empty()) views = _views;
    }
    std::vector<Change> scene;
    // What went away in an earlier scene is forgotten, so that it can come back.
    std::erase_if(_objects, [&](const auto& object) {
        // An object hidden in one look is disposed of in the next. If the server shows it again in
        // that same look, it gets a fresh entry further down and appears as new, after its
        // disposal.
        if (object.second.state != Known::kGone) return false;
        scene.push_back({GameEvent::GAME_ENTITY_DISPOSE, object.first});
        return true;
    });

    // Numbers this look. Objects that still bear an older number after the loop over the views
    // were seen in none of them.
    ++_looks;
    std::map<int32_t, std::vector<std::string>> inView;
    // The player's own, 0, comes last: the server takes it for where they are.
    for (const auto& [id, view] : views | std::views::reverse) {
        for (auto& [guid, timestamp] : _server.Look(_account, view)) {
            Known& known = _objects[guid];
            known.seen = _looks;
            // An object in two views is sent for the first one only, as its timestamp and state
            // are then up to date; it is still listed in both.
            const bool changed = timestamp > known.timestamp || known.state == Known::kNew;
            if (changed) {
                // The data goes ahead of the event that shows or updates the object, so the client
                // has it by then.
                scene.push_back({GameEvent::GAME_ENTITY_TRANSLATE, guid, timestamp,
                                 _server.MapObject(_account, guid).value_or("")});
                scene.push_back({known.state == Known::kNew ? GameEvent::GAME_ENTITY_VISIBLE
                                                            : GameEvent::GAME_ENTITY_UPDATE,
                                 guid});
                known.timestamp = timestamp;
                known.state = Known::kVisible;
            }
            inView[id].push_back(std::move(guid));
        }
    }
    for (auto& [guid, known] : _objects) {
        if (known.seen == _looks) continue;
        // Signed out, the server isn't asked and the object counts as merely hidden. Otherwise it
        // is deleted if the server no longer has it.
        const bool exists = _account.empty() || _server.MapObject(_account, guid);
        scene.push_back({exists ? GameEvent::GAME_ENTITY_HIDDEN : GameEvent::GAME_ENTITY_DELETE, guid});
        known.state = Known::kGone;
    }

    std::scoped_lock hold(_lock);
    _inView = std::move(inView);
    // A frame takes one scene, and no frame has to read many objects.
    constexpr ptrdiff_t kMostInScene = 60;
    // Cut in the order in which the changes were found, so an object's data still comes first when
    // a cut falls between it and its event.
    for (auto from = scene.begin(); from != scene.end();) {
        const auto to = from + std::min(kMostInScene, scene.end() - from);
        _scenes.emplace_back(std::move_iterator(from), std::move_iterator(to));
        from = to;
    }
}

}  // namespace Orvex::StandIns
