#pragma once

#include <map>
#include <nlohmann/json.hpp>

#include "engine/text/EnumNames.h"
#include "platform/promises/Promise.h"

namespace Corvane::Platform::NativeUtil {

NAMED_ENUM(MessageModes, int32_t, OneWayRequest, TwoWayRequest, Response)

struct ProxyMessageInfo {
    std::string MessageMode;  // the name of a MessageModes value
    std::string RequestName;
    int32_t RequestId;
    std::string ContentsJson;  // empty without a payload
};

// The way to the operating system's side and back; each feature has its own.
class INativeProxyMessagePasser {
public:
    virtual ~INativeProxyMessagePasser() = default;
    virtual void SendMessageToNative(const ProxyMessageInfo& message) = 0;
    Engine::HandlerList<const ProxyMessageInfo&> ReceivedMessageFromNative;  // main thread
};

// Requests and answers as records in JSON, in both directions. Whoever still waits when it ends hears of a
// cancellation. Main thread.
class NativeProxy : public Engine::Owner {
public:
    explicit NativeProxy(INativeProxyMessagePasser& messagePasser);
    ~NativeProxy() override;

    void SendOneWayNativeRequest(const std::string& name) {
        Send(MessageModes::OneWayRequest, name, ++_lastId, {});
    }
    template <class Request>
    void SendOneWayNativeRequest(const std::string& name, const Request& request) {
        Send(MessageModes::OneWayRequest, name, ++_lastId, nlohmann::json(request).dump());
    }

    template <class Response>
    Promises::Future<Response> SendTwoWayNativeRequest(const std::string& name) {
        return Ask<Response>(name, {});
    }
    template <class Response, class Request>
    Promises::Future<Response> SendTwoWayNativeRequest(const std::string& name, const Request& request) {
        return Ask<Response>(name, nlohmann::json(request).dump());
    }

    // The handler takes the request and gives a future of the response; a failed one is not answered. A name
    // has one handler, the first.
    template <class Request, class F>
    void RegisterTwoWayManagedRequestHandler(const std::string& name, F handler) {
        Register(name,
                 [self = Engine::Ref<NativeProxy>(this), name, handler](int32_t id, const std::string& json) {
                     handler(Read<Request>(json)).OnSucceeded([self, name, id](const auto& response) {
                         if (self)
                             self->Send(MessageModes::Response, name, id, nlohmann::json(response).dump());
                     });
                 });
    }
    void UnregisterManagedRequestHandler(const std::string& name) { _managedRequestHandlers.erase(name); }

private:
    // The answer's JSON, or null when there will be none.
    using ResponseHandler = std::function<void(const std::string* json)>;
    using RequestHandler = std::function<void(int32_t id, const std::string& json)>;

    template <class Response>
    Promises::Future<Response> Ask(const std::string& name, std::string json) {
        const Promises::Promise<Response> promise;
        _nativeResponseHandlers[++_lastId] = [promise](const std::string* json) {
            if (!json) return promise.CompleteCancelled();
            std::optional<Response> response;
            try {
                response = Read<Response>(*json);
            } catch (...) {
                return promise.CompleteFailed(std::current_exception());
            }
            promise.CompleteSucceeded(std::move(*response));
        };
        Send(MessageModes::TwoWayRequest, name, _lastId, std::move(json));
        return promise.CreateFuture();
    }
    template <class Record>
    static Record Read(const std::string& json) {
        return json.empty() ? Record() : nlohmann::json::parse(json).template get<Record>();
    }
    void Register(const std::string& name, RequestHandler handler);
    void Send(MessageModes mode, const std::string& name, int32_t id, std::string json);
    void Receive(const ProxyMessageInfo& message);

    INativeProxyMessagePasser& _messagePasser;
    std::map<std::string, RequestHandler> _managedRequestHandlers;
    std::map<int32_t, ResponseHandler> _nativeResponseHandlers;
    int32_t _lastId = 0;
};

}  // namespace Corvane::Platform::NativeUtil
