/*
 * Sends a request through the OrvexRpcManager and turns what comes back into the state that all
 * responses to the call share. Start makes that ApiCall, marks it as in progress and queues it
 * with a Pending, which is run with the answer. Pending parses and judges the reply, lets Report
 * fire the signals, then ends the call, writes its log and runs the handlers that were waiting.
 * The order matters, as listeners and handlers read the same ApiCall at different stages.
 */
#include "rpc/BasePlatformApi.h"

#include <google/protobuf/message.h>

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "rpc/CrashReporter.h"
#include "rpc/RpcSignals.h"
#include "runtime/messages/Message.h"

namespace Orvex {

namespace {

using Corvane::Platform::Mimeo::ActionResponse;
using Corvane::Platform::Mimeo::RpcException;

constexpr int kSuccess = 1;
constexpr int kOverSpeedLimit = 0;

// The first thing found decides: kAnyResult, then a "success" flag, then the enum "result" or else
// "status". With result 3, an alsoSuccess of {3} gives true and an empty one false; a flag is not
// compared with the list.
bool Succeeded(const Message& reply, std::initializer_list<int> alsoSuccess) {
    const auto counts = [&](int result) {
        return std::find(alsoSuccess.begin(), alsoSuccess.end(), result) != alsoSuccess.end();
    };
    if (counts(kAnyResult)) return true;
    const auto& type = *reply.GetDescriptor();
    if (const auto* success = type.FindFieldByName("success"))
        return reply.GetReflection()->GetBool(reply, success);
    for (const char* name : {"result", "status"}) {
        if (const auto* field = type.FindFieldByName(name)) {
            const int result = reply.GetReflection()->GetEnumValue(reply, field);
            return result == kSuccess || counts(result);
        }
    }
    return true;
}

// Replies to what a player does on the map tell what was wrong with it. The position's reply also tells when
// all is well again; Fabled Harvest deals with its own.
void ProcessCheats(const Message& reply, OrvexRpcManager& frame) {
    const auto& type = *reply.GetDescriptor();
    const auto* field = type.FindFieldByName("cheat_cases");
    if (!field || type.name() == "FabledHarvestResponseProto") return;
    const auto& reflection = *reply.GetReflection();
    const int count = reflection.FieldSize(reply, field);
    bool speeding = count > 0;
    if (type.name() == "UpdatePlayerLocationResponseProto") {
        // Here only kOverSpeedLimit counts, and false is fired too: cases {2, 0} fire true, {2} or
        // none fire false. Another reply fires true for any case and nothing without one.
        speeding = false;
        for (int i = 0; i < count; ++i)
            speeding |= reflection.GetRepeatedEnumValue(reply, field, i) == kOverSpeedLimit;
    } else if (!speeding) {
        return;
    }
    frame.Fire(CheatStatusChange{speeding, type.full_name()});
}

void TellOfCheats(const BasePlatformApiResponse& response, OrvexRpcManager& frame) {
    const Message& reply = *response.Result();
    const auto* field = reply.GetDescriptor()->FindFieldByName("cheat_cases");
    if (!field || response.ResultName() != "CHEAT_DETECTED") return;
    CheatDetected detected;
    for (int i = 0; i < reply.GetReflection()->FieldSize(reply, field); ++i)
        detected.CheatCases.push_back(reply.GetReflection()->GetRepeatedEnumValue(reply, field, i));
    frame.Fire(detected);
}

// What is kept of a call until its answer comes.
struct Pending {
    void operator()(const ActionResponse& answer) const {
        call->Status = answer.RpcStatus;
        call->TimedOut = answer.RpcStatus != RpcStatus::Success;
        if (!call->TimedOut && ParseMessage(answer.Payload, *reply)) {
            call->Result = reply;
            call->Success = Succeeded(*reply, alsoSuccess);
        } else {
            // A parse that fails may have filled some fields already, and CountAsSuccess hands
            // this out as an empty reply.
            reply->Clear();
            call->Blank = reply;
        }
        // An answer that came but could not be read leaves this null, so Await throws its own
        // message then.
        if (call->TimedOut)
            call->RpcException = std::make_exception_ptr(RpcException(answer.RpcId, answer.RpcStatus));
        if (frame)
            frame->CountReply(answer.RpcId, call->Result ? OrvexRpcState::Succeeded : OrvexRpcState::Failed);
        // Whatever others make of it, the call ends.
        if (frame && !unbatched) Log::Guard(call->Label, [&] { Report(); });
        call->Ended = DateTime::Now();
        // Set before the handlers run: one that calls Then on this call again has its handler run
        // at once, instead of put in the list that is cleared below.
        call->InProgress = false;
        WriteLog();
        Log::Guard(call->Label, [&] { call->OnEnd(call); });
        // A handler that holds a response to this call would otherwise keep the call alive through
        // its own list.
        call->OnEnd.Clear();
    }

    void WriteLog() const {
        const BasePlatformApiResponse response(call);
        response.AppendToEventLog(Format("{0} after {1} ms", call->Status, response.DurationMs()));
        if (!call->Success) response.AppendToErrorLog(response.GetErrorCode());
    }

    void Report() const {
        const BasePlatformApiResponse response(call);
        frame->Fire(MimeoActionStatusSignal{StatusType::InternetServices, call->Label, !call->TimedOut});
        if (call->Result) ProcessCheats(*call->Result, *frame);
        if (call->Result) TellOfCheats(response, *frame);
        if (call->Success) return;
        ReportCrash(
            "A call to the server failed",
            {{"RpcName", call->Label},
             {"RpcStatus", EnumText(call->Status)},
             {"RpcResult", std::string(response.ResultName())},
             {"SerializedRequest", DiscreetJson(*call->Request)},
             {"SerializedResponse", call->Result ? DiscreetJson(*call->Result) : ""},
             {"Note", call->TimedOut || response.ResultCode() ? "" : "Failed to parse Result from RPC"}});
        // An unreadable answer gets here with TimedOut false and no Result, so ignoreErrorMessage
        // is not asked and ServerErrorSignal is fired.
        if (call->TimedOut)
            frame->Fire(MimeoActionFailedSignal{call->Label, call->RpcException, call->Status});
        else if (!(call->Result && ignoreErrorMessage(*call->Result)) &&
                 response.ResultName().find("CHEAT") == std::string_view::npos)
            frame->Fire(ServerErrorSignal{response});
    }

    std::shared_ptr<ApiCall> call;
    std::shared_ptr<Message> reply;
    // Copying the list does not copy its numbers; they belong to the static kAlsoSuccess of the
    // row.
    std::initializer_list<int> alsoSuccess;
    ReplyTest ignoreErrorMessage;
    bool unbatched;
    Ref<OrvexRpcManager> frame;  // services may be gone by then
};

}  // namespace

std::shared_ptr<ApiCall> BasePlatformApi::Start(int32_t method, std::string label,
                                                std::shared_ptr<const Message> request,
                                                std::shared_ptr<Message> reply,
                                                std::initializer_list<int> alsoSuccess,
                                                const ProcessActionParams& params) {
    auto call = std::make_shared<ApiCall>();
    call->Method = method;
    call->Label = *params.Label ? params.Label : std::move(label);
    call->Request = request;
    // Without this, Then would take the call for ended and run its handlers before the answer.
    call->InProgress = true;
    BasePlatformApiResponse(call).AppendToLog("Queued");
    if (params.Unbatched)
        Log::Warning(call->Label + " using async ProcessApiAction - be sure this is intended");
    _rpcManager->AddAction({method, std::move(request),
                            Pending{call, std::move(reply), alsoSuccess, params.IgnoreErrorMessage,
                                    params.Unbatched, *_rpcManager}},
                           params);
    return call;
}

}  // namespace Orvex
