/*
 * Runs the plugin from loading its functions to stopping it, and puts its managers into the
 * container. The constructor connects log, receivers and entity manager; OnUpdate then drives the
 * work. It first runs queued main-thread tasks and then lets the plugin report more, so the entity
 * updates it collects are handed out by a later call. The destructor undoes the connections before
 * the members go.
 */
#include "platform/plugin/MimeoPlugin.h"

#include "engine/core/FrameLoop.h"
#include "platform/plugin/Tasks.h"

namespace Corvane::Platform::Mimeo {

namespace {
constexpr double kPerFrameProcessingTime = 0.010;
constexpr char kNothing = 0;  // sync requests may come without a record

Bindings Load(GetN2Api getApi) {
    if (!getApi) throw std::invalid_argument("there is no platform plugin");
    return Bindings(getApi);
}
}  // namespace

MimeoPlugin& MimeoPlugin::Install(Engine::Container& scope, const PluginStartInfo& info) {
    // A second call returns the running plugin, and its info goes unused.
    if (auto* running = scope.Find<MimeoPlugin>()) return *running;
    scope.Single<MimeoPlugin>(info);
    auto& plugin = scope.Get<MimeoPlugin>();
    scope.Instance(plugin.ActionManager);
    scope.Instance(plugin.AuthManager);
    scope.Instance(plugin.DeviceManager);
    scope.Instance(plugin.RpcManager);
    scope.Instance(plugin.SettingsManager);
    scope.Instance(plugin.MapViewManager);
    if (plugin.GameEntityManager) scope.Instance(*plugin.GameEntityManager);
    return plugin;
}

MimeoPlugin::MimeoPlugin(const PluginStartInfo& info) : _bindings(Load(info.GetApi)) {
    // The log keeps this pointer into _bindings, so the destructor has to clear it.
    LogApi::SetPlugin(&_bindings.Table());
    LogApi::Log(LogLevel::Info, "", "Starting Mimeo.");
    LogApi::SetHandler(info.LogHandler, info.DefaultLogLevel);
    LogApi::Assert(!info.ProductName.empty(), "The product name is not set.");
    LogApi::Assert(!info.ProductVersion.empty(), "The product version is not set.");

    using Table = N2NativeBindings;
    _bindings.Call(&Table::N2PluginSetUserAgent, info.ProductName.c_str());
    _bindings.Call(&Table::N2PluginSetProduct, info.ProductName.c_str(), info.ProductVersion.c_str());
    _bindings.Call(&Table::N2PluginSetBackgroundMode, 0);

    _onPlatformSyncRequested =
        info.OnPlatformSyncRequested ? info.OnPlatformSyncRequested : [this] { PlatformSync(); };
    const auto syncRequested = [this](const void* record) {
        // Null means that the handle was given back, not a request; a request without a record
        // arrives as the address of kNothing.
        if (record) RunOnMain([this] { LogApi::Guard("", _onPlatformSyncRequested); });
    };
    const auto to = [](auto& manager) {
        return Receivers::Add([&manager](const void* record) { manager.Receive(record); });
    };
    _bindings.Call(&Table::N2PluginSetCallbacks, Receivers::Call, Receivers::Release, to(AuthManager),
                   to(DeviceManager), to(ActionManager), Receivers::Add(syncRequested, &kNothing),
                   to(SettingsManager));
    _bindings.Call(&Table::N2PluginOnStart);
    if (info.GameEntityParser)
        GameEntityManager = std::make_unique<Mimeo::GameEntityManager>(_bindings, info.GameEntityParser);
    OnPause(false);
}

MimeoPlugin::~MimeoPlugin() {
    OnQuit();
    // Receivers go first, so that later plugin calls find none and queue nothing. Then the queued
    // tasks are dropped, since they hold pointers to this object and its managers.
    Receivers::ReleaseAll();
    DiscardMainTasks();
    LogApi::SetHandler(nullptr, LogLevel::Off);
    LogApi::SetPlugin(nullptr);
}

void MimeoPlugin::OnUpdate() {
    // While paused, main-thread tasks are not run from here either, so they stay queued.
    if (_isPaused) return;
    ProcessOnMain(kPerFrameProcessingTime);
    _bindings.Call(&N2NativeBindings::N2PluginOnUpdate);
    if (GameEntityManager) GameEntityManager->ProcessEvents();
    RpcManager.EndOverdue(Loop().clock.realDelta);
}

void MimeoPlugin::OnPause(bool paused) {
    if (_stopped || paused == _isPaused) return;
    _isPaused = paused;
    LogApi::Log(LogLevel::Info, "", paused ? "Pausing Mimeo." : "Resuming Mimeo.");
    _bindings.Call(paused ? &N2NativeBindings::N2PluginOnPause : &N2NativeBindings::N2PluginOnResume);
}

void MimeoPlugin::OnQuit() {
    // The destructor comes through here again after an explicit quit.
    if (_stopped) return;
    // Must come before _stopped is set, as OnPause does nothing after that; a running plugin is
    // paused first and then stopped.
    OnPause(true);
    _stopped = true;
    LogApi::Log(LogLevel::Info, "", "Stopping Mimeo.");
    _bindings.Call(&N2NativeBindings::N2PluginOnStop);
}

}  // namespace Corvane::Platform::Mimeo
