#include "standins/PlayedGame.h"

#include <cstdlib>
#include <system_error>

#include "engine/device/Files.h"
#include "engine/device/StoredSettings.h"
#include "engine/text/DateTime.h"
#include "guide/TutorialSteps.h"
#include "runtime/Epoch.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {

static std::filesystem::path TemporaryFolder() {
    std::string name = std::filesystem::temp_directory_path() / "orvex-XXXXXX";
    if (!mkdtemp(name.data())) throw std::system_error(errno, std::generic_category(), name);
    return name;
}

static std::vector<PositionSource::Waypoint> From(double start, std::vector<PositionSource::Waypoint> route) {
    for (auto& point : route) point.seconds += start;
    return route;
}

static double StartOf(const std::filesystem::path& world) {
    constexpr double kFirst = 1'800'000'000;
    constexpr std::string_view kLast = "last_change: ";  // milliseconds
    const auto text = Files::Read(world);
    const size_t last = text ? text->find(kLast) : std::string::npos;
    return last == std::string::npos ? kFirst
                                     : std::max(kFirst, std::atof(&(*text)[last + kLast.size()]) / 1000);
}

PlayedGame::Folder::~Folder() {
    std::error_code ignored;
    if (temporary) std::filesystem::remove_all(path, ignored);
}

PlayedGame::PlayedGame(std::filesystem::path folder, std::vector<PositionSource::Waypoint> route)
    : _folder{folder.empty() ? TemporaryFolder() : folder, folder.empty()},
      _now(StartOf(_folder.path / "world.textproto")),
      outside({.world = _folder.path / "world.textproto",
               .route = From(_now, std::move(route)),
               .clock = [this] { return _now; }}),
      game(outside.ForGame(), _folder.path / "device"),
      ui(game.device) {
    game.loop.workAtOnce = true;
    game.Start();
}

PlayedGame::~PlayedGame() {
    Utils::Epoch::SetServerTime(std::nullopt);
    DateTime::StopClock(std::nullopt);
}

const std::vector<std::string> PlayedGame::kBasics = {MainTutorialSteps::CORE_FTUE,
                                                      MainTutorialSteps::CORE_FTUE_NAME_CHOSEN,
                                                      MainTutorialSteps::CORE_FTUE_FACTION_CHOSEN,
                                                      MainTutorialSteps::PUBLIC_PARK_GARDEN_TUTORIAL,
                                                      "BACKPACK_TUTORIAL",
                                                      "TOTEMS_INTRO"};

void PlayedGame::LogIn(const std::vector<std::string>& known) {
    const auto teach = [&known](Player& player) {
        for (const std::string& step : known) player.Learn(step);
    };
    WaitFor("Login");
    if (!known.empty())  // nor does the film of the day come
        Utils::SaveDate(game.device.Get<StoredSettings>(), DateTime::Now(), "SAVED_INTRO_TUTORIAL_TIMESTAMP");
    WaitUntil([&] {
        AnswerLogin();
        if (!known.empty()) With(teach);  // before the game reads it
        return !ui.Visible("Login");
    });
}

void PlayedGame::AnswerLogin() {
    static constexpr const char* kBirthday[][2] = {{"month", "Jan"}, {"day", "1"}, {"year", "1990"}};
    static constexpr const char* kAnswers[] = {"submitButton",
                                               "newButton",
                                               "googleButton",
                                               "startDownloadButton",
                                               "termsYesButton",
                                               "acceptPrivacyButton",
                                               "acceptNotificationsButton"};
    if (ui.CanPress("month") && !ui.Visible("submitButton"))
        for (const auto& [dropdown, choice] : kBirthday) {
            ui.Press(dropdown);
            ui.Press(choice);
        }
    for (const char* button : kAnswers)
        if (ui.CanPress(button)) return ui.Press(button);
}

void PlayedGame::Step(double seconds) {
    _now += seconds;
    DateTime::StopClock(DateTime{std::chrono::duration_cast<Ticks>(std::chrono::duration<double>(_now))});
    game.Step(seconds);
}

void PlayedGame::Run(double seconds) {
    for (double end = _now + seconds; _now < end;) Step();
}

void PlayedGame::Sleep(double seconds) {
    game.loop.SetPaused(true);
    _now += seconds;
    game.loop.clock.realTime += seconds;
    game.loop.SetPaused(false);
    Step();
}

void PlayedGame::WaitFor(std::string_view part, double most) {
    WaitUntil([&] { return ui.Visible(part); }, most);
}

void PlayedGame::WaitUntil(const std::function<bool()>& condition, double most) {
    for (double end = _now + most; !condition(); Step())
        if (_now > end) throw std::runtime_error("waited in vain; the screen shows:\n" + ui.Dump());
}

void PlayedGame::With(const std::function<void(Player&)>& act) {
    GameWorld& world = outside.server.World();
    for (const auto& [account, visitor] : world.Visitors) world.With(account, act);
    world.EndAction(false);
}

}  // namespace Orvex::StandIns
