/*
 * Gives services two ways to send requests to the operating system's side: Send expects no reply,
 * while Ask waits for one and turns an exception from the wait into a Failure. Both go through a
 * proxy built on a message passer, whose queue OnUpdate flushes.
 */
#pragma once

#include "engine/core/Scoped.h"
#include "platform/plugin/ProxyMessagePasser.h"
#include "services/social/Answer.h"

namespace Orvex {

// What a feature asks of the operating system's side; each has an object of its own there.
class NativeRequests : public Service {
public:
    void OnCreate() override {
        // The passer comes first, since the proxy is built on it.
        _passer.emplace(*_api);
        _proxy.emplace(*_passer);
    }
    void OnUpdate() override { _passer->FlushMessageQueue(); }

protected:
    explicit NativeRequests(const char* managedApi) : _api(managedApi) {}

    template <class... Request>
    void Send(const std::string& name, const Request&... request) {
        _proxy->SendOneWayNativeRequest(name, request...);
    }
    // Takes its arguments by value, as the coroutine may outlive the caller's.
    template <class Reply, class... Request>
    Task<Answer<Reply>> Ask(std::string name, Request... request) {
        const auto reply = _proxy->SendTwoWayNativeRequest<Reply>(name, request...);
        try {
            co_return co_await reply;
        } catch (const std::exception& failure) {
            co_return Failure{failure.what()};
        }
    }

private:
    Inject<Corvane::Platform::NativeUtil::IManagedApi> _api;
    std::optional<Corvane::Platform::NativeUtil::ProxyMessagePasser> _passer;
    std::optional<Corvane::Platform::NativeUtil::NativeProxy> _proxy;
};

}  // namespace Orvex
