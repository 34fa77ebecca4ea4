#pragma once

#include "rpc/ApiResponse.h"

namespace Orvex {

NAMED_ENUM(StatusType, int32_t, Unset, InventoryResponse, Player, LocationServices, InternetServices,
           ChatServices, ChatTerms, LoginServicesQueued, LoginServicesQueueCompleted,
           LoginServicesQueueFailed, LoginServicesFailed, LoginServicesSucceeded, LoginServiceResponse,
           LoginServicePrepare, IAPUpdate)

// How something that others wait for or watch went; for every call to the server, whether it was answered.
struct MimeoActionStatusSignal {
    StatusType Type = StatusType::Unset;
    std::string Label;
    bool Success = false;
};

// A call that nobody answered.
struct MimeoActionFailedSignal {
    std::string Action;
    RpcStatus Status;
};

// The player is to be told of a failure.
struct ServerErrorSignal {
    BasePlatformApiResponse Response;
    std::function<void()> DoneCallback;
    std::string MessageOverride;
};

// The server has seen the player cheat, or no longer sees it.
struct CheatStatusChange {
    bool Speeding;
    std::string Method;  // the reply that told
};

struct MimeoSetupSignal {};      // the plugin is there
struct MimeoAuthReadySignal {};  // the session is authorised

}  // namespace Orvex
