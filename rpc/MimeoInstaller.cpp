/*
 * Sets up the platform plugin in a scope and adds what calls to the game server need there. The
 * plugin gets two callbacks from here, one that reads map entities and one that passes its log
 * lines on to the engine's log.
 */
#include "rpc/MimeoInstaller.h"

#include "engine/core/Log.h"
#include "platform/plugin/MimeoPlugin.h"
#include "platform/plugin/NativeLog.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/OrvexRpcManager.h"

namespace Orvex {

using Corvane::Platform::Mimeo::LogLevel;
using Corvane::Platform::Mimeo::MimeoPlugin;

// Fatal matches no branch, so nothing is written for it.
static void WriteLog(LogLevel level, const std::string& message) {
    if (level == LogLevel::Error)
        Log::Error("<b><color='#800000ff'>Mimeo (Error)</color></b>\n" + message);
    else if (level == LogLevel::Warning)
        Log::Warning("<b><color='#ffa500ff'>Mimeo (Warning)</color></b>\n" + message);
    else if (level != LogLevel::Fatal)
        Log::Info("<b>Mimeo " + EnumText(level) + "</b>\n" + message);
}

// The plugin's parser takes two arguments, but only the payload matters here. A payload that does
// not parse gives null, not a half-filled entity.
static std::shared_ptr<google::protobuf::Message> ParseEntity(std::string_view, std::string_view payload) {
    auto entity = std::make_shared<Rpc::Entity>();
    return ParseMessage(payload, *entity) ? entity : nullptr;
}

void InstallMimeo(Container& scope, Corvane::Platform::Mimeo::GetN2Api getApi, std::string serverHost) {
    MimeoPlugin::Install(scope, {.GetApi = getApi,
                                 .ProductName = "Orvex",
                                 .ProductVersion = "1.0",
                                 .GameEntityParser = ParseEntity,
                                 .LogHandler = WriteLog,
                                 .DefaultLogLevel = LogLevel::Fatal});
    scope.Single<ServerAddress>(std::move(serverHost));
    // OrvexRpcManager has a RpcManager injected, which this function does not bind itself, so keep
    // this after the plugin's installation.
    scope.Eager<OrvexRpcManager>();
    scope.Single<Corvane::Platform::NativeUtil::NativeLog>();
}

}  // namespace Orvex
