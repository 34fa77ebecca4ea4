#pragma once

#include "engine/core/FrameLoop.h"
#include "platform/plugin/NativeProxy.h"

namespace Corvane::Platform::NativeUtil {

// An object of the operating system's side that takes requests and answers them. The device's scope knows it
// by the name of its class.
class IManagedApi {
public:
    using Receiver = std::function<void(ProxyMessageInfo)>;

    virtual ~IManagedApi() = default;
    // The receiver may be called from any thread.
    virtual void Start(Receiver receiver) = 0;
    virtual void ReceiveMessage(const ProxyMessageInfo& message) = 0;
};

// Keeps what that object says until the main thread asks for it, once a frame.
class ProxyMessagePasser : public INativeProxyMessagePasser {
public:
    explicit ProxyMessagePasser(IManagedApi& api) : _api(api) {
        api.Start([this, queue = _nativeMessageQueue](ProxyMessageInfo message) {
            queue->Post([this, message = std::move(message)] { ReceivedMessageFromNative(message); });
        });
    }
    void SendMessageToNative(const ProxyMessageInfo& message) override { _api.ReceiveMessage(message); }
    void FlushMessageQueue() {
        while (_nativeMessageQueue->Run(std::numeric_limits<double>::infinity()) > 0) {
        }
    }

private:
    IManagedApi& _api;
    // Outlives this for those who still answer then.
    const std::shared_ptr<Engine::MainThreadQueue> _nativeMessageQueue =
        std::make_shared<Engine::MainThreadQueue>();
};

}  // namespace Corvane::Platform::NativeUtil
