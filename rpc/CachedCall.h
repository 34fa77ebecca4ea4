#pragma once

#include "rpc/BasePlatformApi.h"

namespace Orvex {

// A list that the server need not be asked for twice, as a field of the service that asks:
//   CachedCall<Method::GET_ALL_NPCS> AllNpcs;
//   ResponseTo<Method::GET_ALL_NPCS> CurrencyApi::GetAllNpcs() { return AllNpcs.Get(*this); }
// Whoever asks meanwhile shares the call; after a failure the next one asks again.
template <auto Id>
class CachedCall {
public:
    ResponseTo<Id> Get(BasePlatformApi& service, bool refresh = false,
                       const ProcessActionParams& params = {}) {
        if (refresh || !(_call.InProgress() || _call.Success())) {
            service.Log("<color=orange><b>" + EnumText(Id) + "</b></color> New Request");
            _call = service.Call<Id>(params).Then(service,
                                                  [this](BasePlatformApi&, const ResponseTo<Id>& answer) {
                                                      if (answer.Success()) _good = answer;
                                                  });
        }
        return _call;
    }
    // The last good answer; empty before there is one.
    const ReplyOf<Id>& operator*() const { return *_good; }
    const ReplyOf<Id>* operator->() const { return &*_good; }

private:
    ResponseTo<Id> _call, _good;
};

}  // namespace Orvex
