#pragma once

#include <map>

#include "engine/core/Scoped.h"
#include "protocol/Forward.h"
#include "rpc/Call.h"
#include "rpc/IActionAnswers.h"
#include "runtime/messages/Message.h"

namespace Orvex {

// Lets a tutorial be played without the server. The game's own services ask as ever, a table answers them:
// somebody of the red faction with one card to play and nothing else. Whatever isn't in it is refused.
//   scope.Single<PreparedAnswers, IActionAnswers>();
//   scope.Single<OrvexRpcManager>();
//   scope.Single<PlayerApi, IPlayerApi>();
class PreparedAnswers : public Service, public IActionAnswers {
public:
    PreparedAnswers();
    ~PreparedAnswers() override;

    // `answer` is given the request.
    template <auto Id, class F>
    void Prepare(F answer) {
        _answers[int32_t(Id)] = [answer = std::move(answer)](const Message& request) {
            return MessageBytes(answer(static_cast<const RequestOf<Id>&>(request)));
        };
    }
    void Answer(const Corvane::Platform::Mimeo::ActionRequest& action) override;

private:
    std::map<int32_t, std::function<std::string(const Message& request)>> _answers;
    std::unique_ptr<Core::ClientPlayerProto> _player;
};

}  // namespace Orvex
