#pragma once

#include "engine/core/Scoped.h"
#include "platform/plugin/ActionManager.h"
#include "platform/plugin/AuthManager.h"
#include "platform/plugin/DeviceManager.h"
#include "platform/plugin/GameEntityManager.h"
#include "platform/plugin/LogApi.h"
#include "platform/plugin/MapViewManager.h"
#include "platform/plugin/RpcManager.h"
#include "platform/plugin/SettingsManager.h"

namespace Corvane::Platform::Mimeo {

struct PluginStartInfo {
    GetN2Api GetApi = nullptr;
    std::string ProductName;
    std::string ProductVersion;
    Mimeo::GameEntityParser GameEntityParser;  // without it there are no map objects
    LogApi::Handler LogHandler;
    LogLevel DefaultLogLevel = LogLevel::Off;
    std::function<void()> OnPlatformSyncRequested;  // otherwise the plugin is told to go ahead
};

// The bridge to the platform plugin: starts it, steps it with the frames and stops it with the application.
class MimeoPlugin : public Engine::Service {
public:
    // Starts the plugin in that scope, once, and binds it and its managers there.
    static MimeoPlugin& Install(Engine::Container& scope, const PluginStartInfo& info);

    explicit MimeoPlugin(const PluginStartInfo& info);
    ~MimeoPlugin() override;

private:
    Bindings _bindings;

public:
    Mimeo::ActionManager ActionManager;
    Mimeo::AuthManager AuthManager{_bindings};
    Mimeo::DeviceManager DeviceManager{_bindings};
    Mimeo::RpcManager RpcManager{_bindings};
    Mimeo::SettingsManager SettingsManager;
    std::unique_ptr<Mimeo::GameEntityManager> GameEntityManager;
    Mimeo::MapViewManager MapViewManager{_bindings};

    // The plugin reports all map objects anew.
    void ClearCache() { _bindings.Call(&N2NativeBindings::N2MapClearCache); }
    void PlatformSync() { _bindings.Call(&N2NativeBindings::N2PluginSync); }

    void OnUpdate() override;
    void OnPause(bool paused) override;
    void OnQuit() override;

private:
    std::function<void()> _onPlatformSyncRequested;
    bool _isPaused = true;
    bool _stopped = false;
};

}  // namespace Corvane::Platform::Mimeo
