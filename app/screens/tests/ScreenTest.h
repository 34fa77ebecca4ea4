/*
 * Builds what the screen tests share: a container with Ui, history and tap limiter, a root node, a
 * driver that acts as the player, and a record of log lines. The theme and layouts are copied into
 * a folder of the test's own, so a test can add layouts without touching the content. The copy
 * uses relative paths, so the tests must run from the directory that holds `content`.
 */
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "app/screens/ScreenHistoryManager.h"
#include "app/screens/ScreenSpawner.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiDriver.h"
#include "engine/ui/UiInput.h"

namespace Orvex {

// A scene with screens and nothing else, in the game's own looks.
class ScreenTest : public testing::Test {
protected:
    ScreenTest() {
        // Set before anything else, so that lines logged during the setup are kept too.
        _sink = Log::SetSink([this](Log::Level, std::string_view line) { _lines.emplace_back(line); });
        std::filesystem::create_directories(_folder);
        std::filesystem::copy("content/theme.json", _folder);
        std::filesystem::copy("content/layouts", _folder / "layouts",
                              std::filesystem::copy_options::recursive);
        _scope.Instance(_files);
        _scope.Single<Ui, LayoutSource>();
        _scope.Eager<ScreenHistoryManager>();
        _scope.Eager<TapLimiter>();
        _scope.CreateEager();
        _driver = std::make_unique<UiDriver>(_scope);
        _root = Node::MakeRoot(_scope, "root");
    }
    ~ScreenTest() override {
        // The nodes end first, while their services, the files and the sink are still there. The
        // sink captures this fixture, so the old one must be back before the members go.
        _root.reset();
        Log::SetSink(_sink);
        std::filesystem::remove_all(_folder);
    }
    // The layout of a class that only a test has.
    void Layout(const std::string& name, const char* text) {
        // An existing layout of that name is overwritten, and the reload makes the new text count.
        std::ofstream(_folder / "layouts" / (name + ".json")) << text;
        _scope.Get<Ui>().layouts->Reload();
    }

    void Run(double seconds) {
        // Goes by real time in whole steps: Run(0.5) makes 16, Run(0.1) rounds up to 4, or 0.125
        // s. The small margin keeps rounding from adding one.
        for (double end = _loop.clock.realTime + seconds - 1e-6; _loop.clock.realTime < end;)
            _loop.Step(1.0 / 32);
    }
    template <class Signal>
    void Fire(const Signal& signal) {
        _scope.SignalsFor<Signal>().Fire(signal);
    }
    template <class Signal>
    void Hear(std::function<void(const Signal&)> handler) {
        _scope.SignalsFor<Signal>().template Handlers<Signal>().Add(std::move(handler));
    }
    UiInput& Input() { return *_scope.Get<Ui>().input; }
    TapLimiter& Taps() { return _scope.Get<TapLimiter>(); }
    std::vector<std::string> History() { return _scope.Get<ScreenHistoryManager>().ScreenHistory(); }

    std::filesystem::path _folder =
        std::filesystem::temp_directory_path() / ("screen-test-" + std::to_string(getpid()));
    std::vector<std::string> _lines;
    Log::Sink _sink;
    FrameLoop _loop;
    Container _scope{_loop};
    Files _files{_folder, _folder};
    Own<Node> _root;
    std::unique_ptr<UiDriver> _driver;
};

}  // namespace Orvex
