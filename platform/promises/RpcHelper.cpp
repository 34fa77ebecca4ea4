/*
 * Makes the exceptions for calls without a usable reply: a payload that does not parse, or a
 * status other than Success.
 */
#include "platform/promises/RpcHelper.h"

#include "engine/core/TypeName.h"
#include "runtime/log/Log.h"

namespace Corvane::Platform::RpcExtensions {

// RpcId takes the method number that also stands in the text, such as 5045.
FailedToParseRpcResponseException::FailedToParseRpcResponseException(int32_t rpcMethod,
                                                                     const std::type_info& responseType)
    : std::runtime_error("Invalid response received for RPC '" + std::to_string(rpcMethod) +
                         "'. Unable to parse data to type '" + Engine::TypeName(responseType) + "'!"),
      RpcId(rpcMethod),
      RpcResponseType(Engine::TypeName(responseType)) {}

// Returns the exception instead of throwing it, because the caller puts it into the promise.
Mimeo::RpcException RpcHelper::Failure(int32_t rpcMethod, const Mimeo::ActionResponse& reply) {
    Debugging::Log::ErrorToChannel("Mimeo", "RPC failed!  Rpc Method: {0}, Rpc Id: {1}, Rpc Status: {2}",
                                   rpcMethod, reply.RpcId, reply.RpcStatus);
    return Mimeo::RpcException(reply.RpcId, reply.RpcStatus);
}

}  // namespace Corvane::Platform::RpcExtensions
