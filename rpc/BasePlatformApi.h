#pragma once

#include "rpc/ApiResponse.h"
#include "rpc/Call.h"
#include "rpc/OrvexRpcManager.h"
#include "runtime/log/LoggerUtil.h"

namespace Orvex {

template <auto Id>
using ResponseTo = ApiResponse<ReplyOf<Id>>;
template <auto Id>
class CachedCall;

// A service that speaks with the game server. An operation is a line:
//
//   ResponseTo<Method::SET_HOME_SETTLEMENT> PlayerApi::SetHomeSettlement(const std::string& poiId) {
//       return Call<Method::SET_HOME_SETTLEMENT>([&](auto& request) { request.set_poi_id(poiId); });
//   }
//
// Refusals are judged, reported and shown to the player here; a service only adds what it does with the
// reply.
class BasePlatformApi : public Service {
    template <auto Id>
    friend class CachedCall;

protected:
    template <auto Id, std::invocable<RequestOf<Id>&> Fill>
    ResponseTo<Id> Call(Fill&& fill, const ProcessActionParams& params = {}) {
        auto request = std::make_shared<RequestOf<Id>>();
        fill(*request);
        using Reply = ReplyOf<Id>;
        return ResponseTo<Id>(Start(int32_t(Id), EnumText(Id), std::move(request), std::make_shared<Reply>(),
                                    CallOf<Id>::template kAlsoSuccess<Reply>, params));
    }
    template <auto Id>
    ResponseTo<Id> Call(const ProcessActionParams& params = {}) {
        return Call<Id>([](auto&) {}, params);
    }

    static void Log(std::string_view message) { CorvaneLabs::Orvex::LoggerUtil::Log(message); }

private:
    std::shared_ptr<ApiCall> Start(int32_t method, std::string label, std::shared_ptr<const Message> request,
                                   std::shared_ptr<Message> reply, std::initializer_list<int> alsoSuccess,
                                   const ProcessActionParams& params);

    Inject<OrvexRpcManager> _rpcManager;
};

}  // namespace Orvex
