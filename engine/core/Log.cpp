/*
 * Sends each line to the registered listeners and then to one replaceable sink, which at first
 * prints to standard error. One mutex guards the set of receivers, and they are held by shared
 * pointers so that a line can be delivered without the lock.
 */
#include "engine/core/Log.h"

#include <cstdio>

#include "engine/core/LogListener.h"

namespace Engine::Log {

namespace {

std::mutex& Lock() {
    static std::mutex lock;
    return lock;
}

std::atomic<Level> shown = Level::Warning;

std::shared_ptr<const Sink>& CurrentSink() {
    static auto sink = std::make_shared<const Sink>([](Level level, std::string_view text) {
        // The level filters this default sink alone; listeners and a replacement sink get lines of
        // any level.
        if (level > shown) return;
        static constexpr const char* kNames[] = {"error: ", "warning: ", "", ""};
        std::fprintf(stderr, "%s%.*s\n", kNames[static_cast<int>(level)], static_cast<int>(text.size()),
                     text.data());
    });
    return sink;
}

std::vector<std::shared_ptr<const Sink>>& Listeners() {
    static std::vector<std::shared_ptr<const Sink>> listeners;
    return listeners;
}

}  // namespace

Listener::Listener(Sink hear) : _hear(std::make_shared<const Sink>(std::move(hear))) {
    std::scoped_lock hold(Lock());
    Listeners().push_back(_hear);
}
Listener::~Listener() {
    std::scoped_lock hold(Lock());
    std::erase(Listeners(), _hear);
}

Sink SetSink(Sink sink) {
    auto replacement = std::make_shared<const Sink>(std::move(sink));
    std::scoped_lock hold(Lock());
    std::swap(CurrentSink(), replacement);
    // After the swap this holds the former sink, which the caller can put back later.
    return *replacement;
}

void SetLevel(Level level) { shown = level; }

void Write(Level level, std::string_view text, std::string_view channel) {
    // Copied under the lock and called outside it, so a receiver may itself write a line or
    // replace the sink without a deadlock.
    std::vector<std::shared_ptr<const Sink>> sinks;
    {
        std::scoped_lock hold(Lock());
        sinks = Listeners();
        sinks.push_back(CurrentSink());
    }
    const std::string named = channel.empty() ? "" : std::string(channel) + ": " + std::string(text);
    for (const auto& sink : sinks)
        if (*sink) (*sink)(level, channel.empty() ? text : named);
}

std::string CaughtText() {
    try {
        // Raises the exception being handled again to learn its type. Outside a catch block this
        // would end the program.
        throw;
    } catch (const std::exception& failure) {
        return failure.what();
    } catch (...) {
        return "unknown failure";
    }
}

void CaughtFailure(std::string_view where) { Error(std::string(where) + ": " + CaughtText()); }

}  // namespace Engine::Log
