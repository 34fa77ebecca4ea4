#pragma once

#include <memory>
#include <vector>

#include "engine/core/HandlerList.h"

namespace Engine {

// A small number for each type, for tables.
size_t NextTypeNumber();
template <class T>
size_t TypeNumber() {
    static const size_t number = NextTypeNumber();
    return number;
}

// Typed signals, delivered at once and in order of subscription; a signal fired by a handler is heard by
// everybody before that handler goes on.
class SignalBus {
public:
    template <class Signal>
    HandlerList<const Signal&>& Handlers() {
        size_t number = TypeNumber<Signal>();
        if (number >= _channels.size()) _channels.resize(number + 1);
        if (!_channels[number]) _channels[number] = std::make_unique<Channel<Signal>>();
        return static_cast<Channel<Signal>&>(*_channels[number]).handlers;
    }
    template <class Signal>
    void Fire(const Signal& signal) {
        size_t number = TypeNumber<Signal>();
        if (number < _channels.size() && _channels[number])
            static_cast<Channel<Signal>&>(*_channels[number]).handlers.Run(signal);
    }

    // A scope hears and fires a signal on its own bus once it is declared there, else on its parent's.
    template <class Signal>
    void Declare() {
        Handlers<Signal>();
        _channels[TypeNumber<Signal>()]->declared = true;
    }
    bool Declares(size_t type) const {
        return type < _channels.size() && _channels[type] && _channels[type]->declared;
    }

private:
    struct ChannelBase {
        virtual ~ChannelBase() = default;
        bool declared = false;
    };
    template <class Signal>
    struct Channel : ChannelBase {
        HandlerList<const Signal&> handlers;
    };
    std::vector<std::unique_ptr<ChannelBase>> _channels;
};

}  // namespace Engine
