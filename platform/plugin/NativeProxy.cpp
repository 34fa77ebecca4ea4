/*
 * Moves JSON messages between the client and the operating system's side and finds the handler for
 * each one that arrives. Answers are matched by request id, incoming requests by name. Both kinds
 * come through the one event that the constructor subscribes to, and the message mode tells them
 * apart.
 */
#include "platform/plugin/NativeProxy.h"

#include "engine/core/Log.h"
#include "runtime/log/Log.h"

namespace Corvane::Platform::NativeUtil {

using Debugging::Assert;
using Debugging::Log;

NativeProxy::NativeProxy(INativeProxyMessagePasser& messagePasser) : _messagePasser(messagePasser) {
    messagePasser.ReceivedMessageFromNative.Add(*this, [this](const ProxyMessageInfo& message) {
        Engine::Log::Guard("NativeProxy", [&] { Receive(message); });
    });
}

NativeProxy::~NativeProxy() {
    EndOwned();
    // The handlers are moved out first, so that one which changes the map while it runs does not
    // disturb the loop below. Null tells each of them that no answer will come, which cancels its
    // promise.
    const auto open = std::exchange(_nativeResponseHandlers, {});
    if (open.empty()) return;
    Log::Warn("[NativeProxy] Force cancelling {0} requests in progress", open.size());
    for (const auto& [id, handler] : open) Engine::Log::Guard("NativeProxy", [&] { handler(nullptr); });
}

void NativeProxy::Register(const std::string& name, RequestHandler handler) {
    // try_emplace leaves an existing handler in place, so a second registration of a name changes
    // nothing and only trips the assert.
    const bool added = _managedRequestHandlers.try_emplace(name, std::move(handler)).second;
    Assert::That(added, "There is a managed request handler for '{0}' already", name);
}

void NativeProxy::Send(MessageModes mode, const std::string& name, int32_t id, std::string json) {
    _messagePasser.SendMessageToNative({std::string(Engine::EnumName(mode)), name, id, std::move(json)});
}

void NativeProxy::Receive(const ProxyMessageInfo& message) {
    const auto mode = Engine::ParseEnum<MessageModes>(message.MessageMode);
    if (!mode)
        return Assert::Fail("Received invalid value for message mode '{0}'.  Ignoring message",
                            message.MessageMode);
    switch (*mode) {
        case MessageModes::Response: {
            // Taking the handler out before the call means that it runs once: a second answer with
            // the same id finds nothing and ends in the warning. The request name plays no part
            // here.
            const auto answered = _nativeResponseHandlers.extract(message.RequestId);
            if (answered) return answered.mapped()(&message.ContentsJson);
            return Log::WarnToChannel(
                "NativeUtil", "Could not find native response handler for request!  Response contents: {0}",
                message.ContentsJson);
        }
        case MessageModes::OneWayRequest:
        case MessageModes::TwoWayRequest: {
            const auto found = _managedRequestHandlers.find(message.RequestName);
            if (found == _managedRequestHandlers.end())
                return Log::WarnToChannel(
                    "NativeUtil",
                    "Could not find managed request handler for request!  Request name: "
                    "'{0}'.  Request contents: {1}",
                    message.RequestName, message.ContentsJson);
            // Handlers are kept in a single map and all of them are two-way, so a one-way request
            // that finds one is a mismatch between the two sides.
            Assert::That(*mode == MessageModes::TwoWayRequest,
                         "Received one way managed request from native side but only two way managed request "
                         "handler found");
            const auto handler = found->second;  // it may unregister itself
            return handler(message.RequestId, message.ContentsJson);
        }
        default:
            Assert::Fail("Invalid message mode '{0}'", message.MessageMode);
    }
}

}  // namespace Corvane::Platform::NativeUtil
