#pragma once

#include "rpc/BasePlatformApi.h"

namespace Orvex {

// A list that the server need not be asked for twice: `CachedCall<Method::GET_ALL_NPCS> _npcs;` and
// `co_await _npcs.Get(*this)`. Whoever asks meanwhile shares the call; after a failure the next one asks
// again.
template <auto Id>
class CachedCall {
public:
    ResponseTo<Id> Get(BasePlatformApi& service, bool refresh = false) {
        **this;
        if (refresh || !(_call.InProgress() || _call.Success())) _call = service.Call<Id>();
        return _call;
    }
    // The last good answer; empty before there is one.
    const ReplyOf<Id>& operator*() const {
        if (_call.Success()) _good = _call;
        return *_good;
    }
    const ReplyOf<Id>* operator->() const { return &**this; }

private:
    ResponseTo<Id> _call;
    mutable ResponseTo<Id> _good;
};

}  // namespace Orvex
