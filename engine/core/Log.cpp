#include "engine/core/Log.h"

#include <cstdio>

namespace Engine::Log {

namespace {

std::mutex& Lock() {
    static std::mutex lock;
    return lock;
}

std::atomic<Level> shown = Level::Warning;

std::shared_ptr<const Sink>& CurrentSink() {
    static auto sink = std::make_shared<const Sink>([](Level level, std::string_view text) {
        if (level > shown) return;
        static constexpr const char* kNames[] = {"error: ", "warning: ", "", ""};
        std::fprintf(stderr, "%s%.*s\n", kNames[static_cast<int>(level)], static_cast<int>(text.size()),
                     text.data());
    });
    return sink;
}

}  // namespace

Sink SetSink(Sink sink) {
    auto replacement = std::make_shared<const Sink>(std::move(sink));
    std::scoped_lock hold(Lock());
    std::swap(CurrentSink(), replacement);
    return *replacement;
}

void SetLevel(Level level) { shown = level; }

void Write(Level level, std::string_view text, std::string_view channel) {
    std::shared_ptr<const Sink> sink;
    {
        std::scoped_lock hold(Lock());
        sink = CurrentSink();
    }
    if (!*sink) return;
    if (channel.empty())
        (*sink)(level, text);
    else
        (*sink)(level, std::string(channel) + ": " + std::string(text));
}

std::string CaughtText() {
    try {
        throw;
    } catch (const std::exception& failure) {
        return failure.what();
    } catch (...) {
        return "unknown failure";
    }
}

void CaughtFailure(std::string_view where) { Error(std::string(where) + ": " + CaughtText()); }

}  // namespace Engine::Log
