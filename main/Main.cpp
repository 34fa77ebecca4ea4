#include <cstdio>
#include <iostream>
#include <set>
#include <thread>

#include "app/screens/ScreenHistoryManager.h"
#include "engine/audio/Audio.h"
#include "engine/audio/Synth.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/render/GraphicsContext.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"
#include "engine/render/Window.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "engine/video/FilmWriter.h"
#include "main/Options.h"
#include "main/Script.h"
#include "main/Texts.h"
#include "runtime/media/Screenshot.h"
#include "standins/PlayedGame.h"
#include "standins/ar/LoopbackPeers.h"

using namespace Orvex;
using StandIns::PlayedGame;

static std::vector<StandIns::PositionSource::Waypoint> ReadRoute(const Options& options) {
    if (options.route.empty()) return {{0, options.at.x, options.at.y}};
    return StandIns::PositionSource::ReadRoute(options.route);
}

// The way a held key walks the player, east and north.
static glm::dvec2 WayOf(Key key) {
    constexpr double kSpeed = 4;  // metres per second
    switch (key) {
        case Key::Left:
            return {-kSpeed, 0};
        case Key::Right:
            return {kSpeed, 0};
        case Key::Up:
            return {0, kSpeed};
        case Key::Down:
            return {0, -kSpeed};
        // Zero also tells the window's key handler that this key doesn't walk.
        default:
            return {0, 0};
    }
}

// What the player sees and hears while something is played, as a film. It goes on as long as the same one is
// asked for.
class FilmCamera {
public:
    FilmCamera(PlayedGame& played, Texture& screen, int rate)
        : _played(played), _screen(screen), _rate(rate) {}
    ~FilmCamera() { Finish(); }

    void Film(const std::string& file, const std::function<void()>& play) {
        // Another file name closes the film before. The same name goes on with its picture count
        // and time, so several parts of a script can share one film.
        if (_file != file) {
            Finish();
            std::string error;
            _film = FilmWriter::Create(file, _screen.Size(), _rate, error);
            if (!_film) throw std::runtime_error("can't make the film: " + error);
            _file = file;
        }
        // A shared_ptr runs its deleter even for a null pointer, so this serves as a guard: the
        // hook is removed when play returns and also when it throws.
        auto& frames = _played.game.loop.beforeUpdate;
        const std::shared_ptr<void> shot(
            nullptr, [&, id = frames.Add([this] { Shoot(); })](void*) { frames.Remove(id); });
        play();
    }

private:
    void Shoot() {
        _time += _played.game.loop.clock.delta;
        // Pictures fall due in the middle of their slot: at a rate of 30 the first comes at 0.5 /
        // 30, the second at 1.5 / 30 seconds. Small rounding errors in the summed time thus don't
        // shift a picture to another frame.
        if (_time * float(_rate) < float(_pictures) + 0.5f) return;
        _played.game.Draw(_screen);
        _film->Add(_screen.Read());
        ++_pictures;
        // Takes the difference of two totals so that remainders aren't lost. Were there 44100
        // samples a second in whole numbers and a rate of 24, the pictures would get 1837 and 1838
        // in turn, and sound and picture would stay together.
        _sound.resize(size_t(kSampleRate * _pictures / _rate - kSampleRate * (_pictures - 1) / _rate));
        _played.game.device.Get<Audio>().Listen(_sound);
        _film->Add(_sound);
    }
    // Can be called without a film and leaves everything at zero for the next one. A failure is
    // only logged, since the destructor comes through here too.
    void Finish() {
        if (_film && !_film->Finish()) Log::Error("can't write " + _file);
        _film.reset();
        _file.clear();
        _pictures = 0;
        _time = 0;
    }

    // The game and the screen have to outlive the camera, whose destructor still finishes the
    // film. RunHeadless therefore creates it after both.
    PlayedGame& _played;
    Texture& _screen;
    std::string _file;
    std::unique_ptr<FilmWriter> _film;
    std::vector<float> _sound;
    const int _rate;
    int _pictures = 0;
    float _time = 0;
};

static void Prepare(StandIns::StandIns& outside, const Options& options) {
    constexpr int kLoseEvery = 10;
    outside.accounts.account = options.account;
    if (!options.oldHand.empty()) outside.server.World().WelcomeOldHand(options.oldHand);
    if (options.peers)
        outside.sharedYard.peers = std::make_unique<StandIns::LoopbackPeers>(options.peers, kLoseEvery);
}

// Plays by itself, with a clock of its own: as fast as the machine can, and always the same.
static int RunHeadless(const Options& options) {
    std::string error;
    auto graphics = GraphicsContext::CreateOffscreen(options.size, error);
    // Not the end: without graphics the script is still played, only pictures and films are left
    // out.
    if (!graphics) Log::Error("nothing can be drawn: " + error);

    PlayedGame played(options.data, ReadRoute(options));
    Prepare(played.outside, options);
    auto draw = [&](const std::string& file) {
        if (!graphics) return;
        played.game.Draw(*graphics->Screen());
        played.Step();  // people move only while they are seen
        played.game.Draw(*graphics->Screen());
        if (!file.empty() && !graphics->Screen()->Read().SavePng(file)) Log::Error("can't write " + file);
    };
    played.game.ui.SetScreen(options.size);
    played.game.device.Get<SceneRenderer>().screenSize = options.size;  // before anything is drawn
    if (options.showLog) played.game.ShowLog();
    // Sleeping for the length of a frame before each update holds the game to real time at most,
    // so a run with peers takes as long as what it plays.
    if (options.peers)  // who don't wait for this one
        played.game.loop.beforeUpdate.Add(
            [] { std::this_thread::sleep_for(std::chrono::duration<double>(PlayedGame::kFrame)); });
    for (int frame = 0; frame < options.frames; ++frame) played.Step();
    std::optional<FilmCamera> camera;
    if (graphics) camera.emplace(played, *graphics->Screen(), options.rate);
    auto film = [&](const std::string& file, const std::function<void()>& play) {
        // The part has to be played even when nobody films it, because later parts of the script
        // build on what it did.
        camera ? camera->Film(file, play) : play();
    };
    if (!RunScript(options.script, played, {draw, film})) return 1;
    draw(options.picture);
    return 0;
}

static int RunInWindow(const Options& options) {
    std::string error;
    auto window = Window::Open("Orvex", options.size, error);
    auto graphics = window ? GraphicsContext::Create(*window, error) : nullptr;
    // Either step may have failed; both leave their reason in the same text.
    if (!graphics) {
        Log::Error("no window can be opened: " + error + "; --headless plays without one");
        return 1;
    }

    Files files(options.data);
    // Declared before the game, which uses them, so that they are destroyed after it.
    StandIns::StandIns standIns({.world = files.Data() / "world.textproto", .route = ReadRoute(options)});
    Prepare(standIns, options);
    Game game(standIns.ForGame(), files.Data());
    auto& device = game.device.Get<Device>();
    device.dotsPerInch = window->DotsPerInch();
    game.device.Get<Audio>().OpenSpeaker();
    game.Start();
    if (options.showLog) game.ShowLog();
    if (!graphics->HasGraphicsCard()) {
        auto& pipeline = game.device.Get<SceneRenderer>().pipeline;
        pipeline.renderScale *= 0.75f;
        pipeline.antiAlias = false;
    }

    // Arrow keys walk the player as long as nothing else wants them.
    std::set<Key> walking;
    const auto walk = [&] {
        glm::dvec2 way{0, 0};
        // Held keys add up: left and up give (-4, 4), about 5.7 metres per second on the diagonal,
        // while left and right cancel out.
        for (const Key key : walking) way += WayOf(key);
        standIns.plugin.Walk(way.x, way.y);
    };
    game.ui.input->KeyPressed.Add([&](const KeyEvent& key) {
        const auto screens = game.loop.FindAll<ScreenHistoryManager>();
        const bool isOnMap = !screens.empty() && screens[0]->CurrentScreenId() == kWorldView;
        // A held key may be reported repeatedly; insert succeeds only the first time, so the walk
        // is not set anew with each report.
        if (isOnMap && WayOf(key.key) != glm::dvec2(0) && walking.insert(key.key).second) walk();
    });

    using SteadyClock = std::chrono::steady_clock;
    bool paused = false;
    for (auto before = SteadyClock::now(); !game.loop.Quitting();) {
        // The last bit of the time is left to the screen, which has a beat of its own.
        std::this_thread::sleep_until(before + std::chrono::duration<double>(0.9 / device.FrameRate()));
        const auto& events = window->Poll();
        for (const InputEvent& event : events) {
            if (std::holds_alternative<QuitEvent>(event)) game.loop.Quit();
            if (auto* focus = std::get_if<FocusEvent>(&event)) game.loop.SetFocus(focus->focused);
            const auto* key = std::get_if<KeyEvent>(&event);
            // Releases are taken from the window itself, not from KeyPressed. A key let go after
            // another screen has opened would otherwise keep the player walking.
            if (key && !key->down && walking.erase(key->key)) walk();
            if (key && key->key == Key::F12 && key->down) {
                const char* home = std::getenv("HOME");
                TakeScreenshot(home ? std::filesystem::path(home) / "Desktop" : ".", window->Size(),
                               [&](Texture& picture) { game.Draw(picture); });
            }
        }
        game.ui.input->Handle(events);
        device.dotsPerInch = window->DotsPerInch();  // it may stand on another screen now
        // True only when the state changes, so SetPaused is called once for each change and not in
        // every round.
        if ((window->Minimized() && !device.runsInBackground) != paused)
            game.loop.SetPaused(paused = !paused);

        // The game stands still while it is out of sight or the machine is too busy; real time goes on.
        const auto now = SteadyClock::now();
        // The exchange moves the starting point on in paused rounds as well, so there is no leap
        // when the game goes on.
        const double passed = std::chrono::duration<double>(now - std::exchange(before, now)).count();
        // After a hang of 0.5 seconds the game plays 0.1 and realTime is given the other 0.4 here.
        // While paused, the whole time goes to realTime.
        const double played = paused ? 0 : std::min(passed, 0.1);
        game.loop.clock.realTime += passed - played;
        // Skips only playing and drawing. Events are still polled above, or the window could never
        // be brought back.
        if (paused) continue;
        game.Step(played);
        game.Draw(*graphics->Screen());
        graphics->Present();
    }
    return 0;
}

int main(int count, char** arguments) {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    // Has its own arguments, so it must be recognised before ReadOptions sees the words.
    if (!words.empty() && words[0] == "texts") return RunTexts(std::span(words).subspan(1));
    Options options;
    if (auto wrong = ReadOptions(words, options)) {
        std::cerr << *wrong << '\n';
        return 2;
    }
    if (options.help) {
        std::cout << kHelp << ScriptHelp();
        return 0;
    }
    Log::SetLevel(options.log);
    // What is thrown further down, such as a film that can't be made, ends here as a logged
    // message and exit code 1.
    try {
        return options.headless ? RunHeadless(options) : RunInWindow(options);
    } catch (const std::exception& failure) {
        Log::Error(failure.what());
        return 1;
    }
}
