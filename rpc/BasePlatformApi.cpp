#include "rpc/BasePlatformApi.h"

#include <google/protobuf/message.h>

#include "engine/core/Log.h"
#include "rpc/CrashReporter.h"
#include "rpc/RpcSignals.h"
#include "runtime/messages/Message.h"

namespace Orvex {

namespace {

using Corvane::Platform::Mimeo::ActionResponse;

constexpr int kSuccess = 1;
constexpr int kOverSpeedLimit = 0;

bool Succeeded(const Message& reply, std::initializer_list<int> alsoSuccess) {
    const auto counts = [&](int result) {
        return std::find(alsoSuccess.begin(), alsoSuccess.end(), result) != alsoSuccess.end();
    };
    if (counts(kAnyResult)) return true;
    const auto& type = *reply.GetDescriptor();
    for (const char* name : {"result", "status"}) {
        if (const auto* field = type.FindFieldByName(name)) {
            const int result = reply.GetReflection()->GetEnumValue(reply, field);
            return result == kSuccess || counts(result);
        }
    }
    const auto* success = type.FindFieldByName("success");
    return !success || reply.GetReflection()->GetBool(reply, success);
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
        speeding = false;
        for (int i = 0; i < count; ++i)
            speeding |= reflection.GetRepeatedEnumValue(reply, field, i) == kOverSpeedLimit;
    } else if (!speeding) {
        return;
    }
    frame.Fire(CheatStatusChange{speeding, type.full_name()});
}

// What is kept of a call until its answer comes.
struct Pending {
    void operator()(const ActionResponse& answer) const {
        call->Status = answer.RpcStatus;
        call->TimedOut = answer.RpcStatus != RpcStatus::Success;
        if (!call->TimedOut && ParseMessage(answer.Payload, *reply)) {
            call->Result = reply;
            call->Success = Succeeded(*reply, alsoSuccess);
        }
        // Whatever others make of it, the call ends.
        if (frame) Log::Guard(call->Label, [&] { Report(); });
        call->InProgress = false;
        Log::Guard(call->Label, [&] { call->OnEnd(call); });
        call->OnEnd.Clear();
    }

    void Report() const {
        const BasePlatformApiResponse response(call);
        frame->Fire(MimeoActionStatusSignal{StatusType::InternetServices, call->Label, !call->TimedOut});
        if (call->Result) ProcessCheats(*call->Result, *frame);
        if (call->Success) return;
        ReportCrash("A call to the server failed",
                    {{"RpcName", call->Label},
                     {"RpcStatus", EnumText(call->Status)},
                     {"RpcResult", std::string(response.ResultName())},
                     {"SerializedRequest", DiscreetJson(*call->Request)},
                     {"SerializedResponse", call->Result ? DiscreetJson(*call->Result) : ""}});
        if (call->TimedOut)
            frame->Fire(MimeoActionFailedSignal{call->Label, call->Status});
        else if (!(expectedResult && response.ResultCode() == expectedResult) &&
                 response.ResultName().find("CHEAT") == std::string_view::npos)
            frame->Fire(ServerErrorSignal{response});
    }

    std::shared_ptr<ApiCall> call;
    std::shared_ptr<Message> reply;
    std::initializer_list<int> alsoSuccess;
    std::optional<int> expectedResult;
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
    call->Label = std::move(label);
    call->Request = request;
    call->InProgress = true;
    _rpcManager->AddAction(
        {method, std::move(request),
         Pending{call, std::move(reply), alsoSuccess, params.ExpectedResult, *_rpcManager}},
        params);
    return call;
}

}  // namespace Orvex
