#pragma once

#include "rpc/ApiResponse.h"

namespace Orvex {

NAMED_ENUM(StatusType, int32_t, Unset, InventoryResponse, Player, LocationServices, InternetServices,
           ChatServices, ChatTerms, LoginServicesQueued, LoginServicesQueueCompleted,
           LoginServicesQueueFailed, LoginServicesFailed, LoginServicesSucceeded, LoginServiceResponse,
           LoginServicePrepare, IAPUpdate)

// An operation has ended, well or not. Every call to the server also reports here whether it was answered.
struct MimeoActionStatusSignal {
    StatusType Type = StatusType::Unset;
    std::string Label;
    bool Success = false;
    int32_t Numeric = 0;
    DateTime Timestamp{};
};

// A call that nobody answered.
struct MimeoActionFailedSignal {
    std::string Action;
    std::exception_ptr Exception;  // an RpcException
    RpcStatus Status;
};

// Opens the dialog that tells the player about a failed call.
struct ServerErrorSignal {
    BasePlatformApiResponse Response;
    std::function<void()> DoneCallback;
    std::string MessageOverride;
};

// The server says that the player moves too fast or cheats, or that this is over.
struct CheatStatusChange {
    bool Speeding;
    std::string Method;  // whose reply said so
};

// It has refused something for that.
struct CheatDetected {
    std::vector<int32_t> CheatCases;
};

struct MimeoSetupSignal {};      // the plugin is there
struct MimeoAuthReadySignal {};  // the session is authorised
struct MimeoAuthFailedSignal {};
struct MimeoAuthValidationStartedSignal {};
struct MimeoAuthValidationFinishedSignal {
    bool Result;
    std::string Error;
};

}  // namespace Orvex
