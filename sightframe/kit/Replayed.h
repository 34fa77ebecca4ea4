#pragma once

#include "engine/core/HandlerList.h"

namespace Sightframe {

// Handlers that come late are told at once of what is so already: `now` gives it, once for each time.
template <class... Args>
class Replayed : public Engine::HandlerList<Args...> {
public:
    using Now = std::function<std::vector<std::tuple<Args...>>()>;
    explicit Replayed(Now now) : _now(std::move(now)) {}

    template <class... Handler>
    Engine::HandlerId Add(Handler&&... handler) {
        Engine::HandlerList<Args...> late;
        late.Add(handler...);
        const Engine::HandlerId id = Engine::HandlerList<Args...>::Add(std::forward<Handler>(handler)...);
        for (const auto& args : _now()) std::apply([&](auto&&... each) { late.Run(each...); }, args);
        return id;
    }

private:
    const Now _now;
};

}  // namespace Sightframe
