#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <variant>

#include "engine/core/HandlerList.h"
#include "engine/core/Task.h"
#include "engine/text/EnumNames.h"

// The libraries of others that the game brings along. Each is one of these interfaces; a device without it
// binds nothing.
namespace Corvane::Platform::Marketing {

// A number has 32 bits where it fits.
using PropertyValue = std::variant<bool, int32_t, int64_t, uint64_t, double, std::string>;
using Properties = std::map<std::string, PropertyValue>;

NAMED_ENUM(PelloraNotificationSubscriptionType, int32_t, OPTED_IN, SUBSCRIBED, UNSUBSCRIBED)

// Messages to players: in the game, as notifications and by mail.
class IPelloraSdk {
public:
    virtual ~IPelloraSdk() = default;
    virtual void SetEnabled(bool isEnabled) = 0;
    virtual void WipeData() = 0;
    virtual void ChangeUser(const std::string& userId) = 0;
    virtual void LogCustomEvent(const std::string& name, const Properties& properties) = 0;
    virtual void SetCustomUserAttribute(const std::string& key, const PropertyValue& value) = 0;
    virtual void RegisterPushMessages(const std::string& token) = 0;
    virtual void SetPushSubscription(PelloraNotificationSubscriptionType type) = 0;
    virtual void SetEmailSubscription(PelloraNotificationSubscriptionType type) = 0;
    virtual void FlushData() = 0;

    Engine::HandlerList<const std::string&> NewsFeedReceived, InAppMessageReceived;
};

NAMED_ENUM(UAEnvironment, int32_t, Sandbox, Production)
NAMED_ENUM(UALogLevel, int32_t, Verbose = 1, Debug, Info, Warn, Error, Assert, Suppress)

struct UAConfig {
    std::string AppToken;
    UAEnvironment Environment = UAEnvironment::Production;
    std::optional<UALogLevel> LogLevel = {};
    std::optional<double> DelayStart = {};
    std::optional<bool> EventBufferingEnabled = {}, SendInBackground = {};
    std::function<void()> OnStarted = {};
    std::function<void(const std::string& link)> OnDeferredDeepLinking = {};
};

// Which advertisement a player came from.
class IAttributionSdk {
public:
    virtual ~IAttributionSdk() = default;
    virtual void Start(const UAConfig& config) = 0;
    virtual void SetEnabled(bool isEnabled) = 0;
    virtual void AddSessionCallbackParameter(const std::string& key, const std::string& value) = 0;
    virtual void OnPause() = 0;
    virtual void OnResume() = 0;

    Engine::HandlerList<const std::string&> AdIdRetrieved;  // the device's own for advertising
};

// Carries notifications to the device.
class IPushMessaging {
public:
    virtual ~IPushMessaging() = default;
    // By which others find the device. Never ends while there is none.
    virtual Engine::Task<std::string> GetToken() = 0;
    virtual void DeleteToken() = 0;

    Engine::HandlerList<const std::map<std::string, std::string>&> MessageReceived;  // with its data
};

}  // namespace Corvane::Platform::Marketing
