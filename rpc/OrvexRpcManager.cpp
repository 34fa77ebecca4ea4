/*
 * Gathers calls into batches, hands them to RpcManager and counts their replies. AddAction fills
 * the newest batch; ProcessQueue sends it when it is full, when its delay has run out in OnUpdate,
 * or when a call comes that may not share it. CountReply then finds the batch by its payload id
 * and settles its state once all its calls have ended.
 */
#include "rpc/OrvexRpcManager.h"

#include "engine/core/FrameLoop.h"
#include "rpc/IActionAnswers.h"

namespace Orvex {

using enum OrvexRpcState;

namespace {
constexpr size_t kRpcQueueCap = 3;
constexpr double kProcessDelay = 0.2;  // real time: calls go on while the game stands still
}  // namespace

void OrvexRpcManager::AddAction(ActionRequest action, const ProcessActionParams& params) {
    if (auto* answers = Scope().Find<IActionAnswers>()) return answers->Answer(action);
    // No batch is recorded for such a call, so CountReply finds nothing to count for it.
    if (params.Unbatched) {
        _rpcManager->Send({std::move(action)}, params.TimeoutMs, params.RetryDelayMs);
        return;
    }
    // Only the newest can still be open.
    const auto isOpen = [this] { return !_batchQueue.empty() && _batchQueue.back().State == Populating; };
    const auto mayRepeat = [](const ProcessActionParams& call) { return call.RetryDelayMs >= 0; };
    // The minimum taken below would let one negative retry delay rule the whole batch, so the open
    // batch leaves first and the new call starts another.
    if (isOpen() && mayRepeat(_batchQueue.back().ActionParams) != mayRepeat(params)) {
        ProcessQueue(_batchQueue.back());
        _processDelay = -1;
    }
    // A running delay is not restarted, so a steady trickle of calls cannot hold a batch back.
    if (_processDelay < 0) _processDelay = kProcessDelay;
    if (!isOpen()) _batchQueue.emplace_back().ActionParams = {params.RetryDelayMs, params.TimeoutMs};
    OrvexRpc& batch = _batchQueue.back();
    // Calls with retry delays 500 and 2000 and timeouts 10000 and 30000 make a batch with 500 and
    // 30000.
    batch.ActionParams.RetryDelayMs = std::min(batch.ActionParams.RetryDelayMs, params.RetryDelayMs);
    batch.ActionParams.TimeoutMs = std::max(batch.ActionParams.TimeoutMs, params.TimeoutMs);
    // The method must be read before the action is moved away.
    batch.Methods.push_back(action.Method);
    batch.RequestQueue.push_back(std::move(action));
    if (batch.Methods.size() < kRpcQueueCap) return;
    ProcessQueue(batch);
    _processDelay = -1;
}

void OrvexRpcManager::OnUpdate() {
    if (_processDelay < 0 || _batchQueue.empty()) return;
    _processDelay -= Loop().clock.realDelta;
    if (_processDelay > 0) return;
    // An open batch has no replies counted yet, so it is never taken for a complete one.
    std::erase_if(_batchQueue, [](const OrvexRpc& batch) { return batch.PayloadComplete(); });
    if (!_batchQueue.empty() && _batchQueue.back().State == Populating)
        ProcessQueue(_batchQueue.back());
    else
        _processDelay = kProcessDelay;
}

void OrvexRpcManager::ProcessQueue(OrvexRpc& batch) {
    batch.State = Sent;
    // The requests leave the batch, but Methods stays, as its size tells how many replies to
    // expect.
    batch.PayloadId = _rpcManager->Send(std::exchange(batch.RequestQueue, {}), batch.ActionParams.TimeoutMs,
                                        batch.ActionParams.RetryDelayMs);
    if (batch.PayloadId != RpcManager::InvalidRpcId) return;
    batch.State = Failed;
    // Nothing was sent, so no reply will come. Counting every call as failed makes the batch
    // complete, and OnUpdate can remove it.
    batch.Failures = int32_t(batch.Methods.size());
}

void OrvexRpcManager::CountReply(int32_t payloadId, OrvexRpcState outcome) {
    const auto batch = std::find_if(_batchQueue.begin(), _batchQueue.end(), [&](const OrvexRpc& sent) {
        return sent.PayloadId == payloadId && sent.State == Sent;
    });
    if (batch == _batchQueue.end()) return;
    ++(outcome == Succeeded ? batch->Successes : batch->Failures);
    // With three calls, two successes and one failure add up to three: the batch is complete, and
    // Failed.
    if (batch->PayloadComplete()) batch->State = batch->PayloadCompleteSuccess() ? Succeeded : Failed;
}

}  // namespace Orvex
