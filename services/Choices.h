#pragma once

#include <any>
#include <map>

#include "engine/core/Scoped.h"
#include "platform/auth/AuthService.h"
#include "rpc/UntilAnswered.h"

namespace Orvex {

// What the player chooses costs nothing, and the server may hear it as often as one likes: it is sent until
// the server has judged it, also when the screen is gone by then. Of each kind only the latest counts.
class Choices : public Service {
public:
    // An empty response if a newer choice has taken its place, or nobody is signed in any more.
    //   const auto reply = co_await _choices->Send("nickname", [players = Ref(*_players), name] {
    //       return players->ChangeNickname(name);
    //   });
    // `chosen` is for whoever asks for it with `OnItsWay` meanwhile.
    template <class Ask>
    auto Send(std::string kind, Ask ask, std::any chosen = {}) -> Task<ReplyTo<Ask>> {
        const int mine = ++_latest[kind].number;
        _latest[kind].chosen = std::move(chosen);
        const auto isLatest = [this, &kind, mine] { return _latest[kind].number == mine; };
        while (isLatest() && _latest[kind].isSending) co_await NextFrame();  // or it could arrive first
        ReplyTo<Ask> reply;
        if (!isLatest()) co_return reply;
        const std::shared_ptr<void> end(nullptr, [this, kind](void*) { _latest[kind].isSending = false; });
        _latest[kind].isSending = true;
        reply = co_await ask();
        while (reply.IsLost() && isLatest()) {
            co_await RealSeconds(2);
            if (isLatest()) reply = co_await ask();
        }
        if (!isLatest()) co_return ReplyTo<Ask>();
        _latest[kind].chosen.reset();
        co_return reply;
    }
    // The latest choice, as long as the server hasn't judged it; else null.
    template <class T>
    const T* OnItsWay(std::string_view kind) const {
        const auto found = _latest.find(kind);
        return found == _latest.end() ? nullptr : std::any_cast<T>(&found->second.chosen);
    }

    void OnCreate() override {
        _authService->OnLogout.Add(*this, [this] {
            for (auto& [kind, choice] : _latest) {
                ++choice.number;
                choice.chosen.reset();
            }
        });
    }

private:
    struct Choice {
        int number = 0;
        bool isSending = false;
        std::any chosen;
    };

    Inject<Corvane::Platform::Auth::AuthService> _authService;
    std::map<std::string, Choice, std::less<>> _latest;
};

}  // namespace Orvex
