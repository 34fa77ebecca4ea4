#pragma once

#include <exception>
#include <functional>
#include <list>
#include <type_traits>
#include <utility>

namespace Corvane::Promises {

// Those who wait for the end of an operation, in phases: what both kinds of promises are built on.
// A handler may add further ones while it runs; these wait for the next run.
template <class End>
class Handlers {
public:
    using Handler = std::function<void(const End&)>;

    void Add(int phase, Handler handler) { _entries.push_back({phase, std::move(handler)}); }

    void Clear() { _entries.clear(); }

    // Every handler of the phase runs; the first failure among them is raised afterwards.
    void Run(int phase, const End& end) {
        std::exception_ptr failure;
        auto entry = _entries.begin();
        for (size_t left = _entries.size(); left > 0; --left, ++entry) {
            if (entry->Phase != phase) continue;
            try {
                entry->Run(end);
            } catch (...) {
                if (!failure) failure = std::current_exception();
            }
        }
        if (failure) std::rethrow_exception(failure);
    }

private:
    struct Entry {
        int Phase;
        Handler Run;
    };
    std::list<Entry> _entries;
};

// Calls a handler that may or may not care for the value.
template <class F, class... T>
void CallWith(F& handler, const T&... value) {
    if constexpr (std::is_invocable_v<F&, const T&...>)
        handler(value...);
    else
        handler();
}

template <class F>
void RequireHandler(const F& handler, const char* name) {
    if constexpr (std::is_constructible_v<bool, const F&>)
        if (!static_cast<bool>(handler)) throw std::invalid_argument(name);
}

}  // namespace Corvane::Promises
