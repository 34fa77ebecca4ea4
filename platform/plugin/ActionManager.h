#pragma once

#include <memory>
#include <string_view>
#include <typeinfo>
#include <unordered_map>

#include "engine/core/HandlerList.h"
#include "platform/plugin/Bindings.h"
#include "runtime/messages/Message.h"

namespace Corvane::Platform::Mimeo {

// An action that the server sent of its own accord.
template <class Message>
struct DownstreamAction {
    Message Action;
    uint64_t Id;
};

template <class Message>
using DownstreamActions = std::vector<DownstreamAction<Message>>;

// Hands actions that the server pushes to those who listen to their method. Main thread.
class ActionManager {
public:
    // The handler takes the DownstreamActions of that method that came together; an owner may go before it.
    // Returns false when others listen to the method with another type of message.
    template <class Message, class... Handler>
    bool ListenTo(int32_t method, Handler&&... handler) {
        auto& channel = _channels[method];
        if (!channel) channel = std::make_unique<TypedChannel<Message>>();
        auto* typed = dynamic_cast<TypedChannel<Message>*>(channel.get());
        if (!typed) return ReportOtherType(method);
        typed->handlers.Add(std::forward<Handler>(handler)...);
        return true;
    }

    // On the plugin's thread.
    void Receive(const void* record);

private:
    struct Channel {
        virtual ~Channel() = default;
        virtual bool Add(std::string_view payload, uint64_t id) = 0;
        virtual void Deliver() = 0;
    };
    template <class Message>
    struct TypedChannel : Channel {
        bool Add(std::string_view payload, uint64_t id) override {
            auto& action = actions.emplace_back(Message(), id);
            if (Orvex::ParseMessage(payload, action.Action)) return true;
            actions.pop_back();
            return false;
        }
        void Deliver() override { handlers(std::exchange(actions, {})); }

        DownstreamActions<Message> actions;
        Engine::HandlerList<const DownstreamActions<Message>&> handlers;
    };
    struct Pushed {
        int32_t method;
        uint64_t id;
        std::string payload;
    };

    static bool ReportOtherType(int32_t method);
    void Deliver(const std::vector<Pushed>& actions);

    std::unordered_map<int32_t, std::unique_ptr<Channel>> _channels;
};

}  // namespace Corvane::Platform::Mimeo
