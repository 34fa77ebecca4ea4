#include "rpc/OrvexRpcManager.h"

#include "engine/core/FrameLoop.h"

namespace Orvex {

namespace {
constexpr size_t kRpcQueueCap = 3;
constexpr double kProcessDelay = 0.2;  // real time: calls go on while the game stands still
}  // namespace

void OrvexRpcManager::AddAction(ActionRequest action, const ProcessActionParams& params) {
    if (_batch.empty()) {
        _params = params;
        _sendTime = Loop().clock.realTime + kProcessDelay;
    }
    _params.RetryDelayMs = std::min(_params.RetryDelayMs, params.RetryDelayMs);
    _params.TimeoutMs = std::max(_params.TimeoutMs, params.TimeoutMs);
    _batch.push_back(std::move(action));
    if (_batch.size() == kRpcQueueCap) ProcessQueue();
}

void OrvexRpcManager::OnUpdate() {
    if (!_batch.empty() && Loop().clock.realTime >= _sendTime) ProcessQueue();
}

void OrvexRpcManager::ProcessQueue() {
    _rpcManager->Send(std::exchange(_batch, {}), _params.TimeoutMs, _params.RetryDelayMs);
}

}  // namespace Orvex
