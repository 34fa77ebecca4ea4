#include "standins/PlayedGame.h"

#include <cstdlib>
#include <system_error>

#include "engine/device/Files.h"
#include "engine/device/StoredSettings.h"
#include "engine/text/DateTime.h"
#include "guide/TutorialSteps.h"
#include "platform/plugin/Tasks.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/Epoch.h"
#include "standins/server/Player.h"
#include "world/hud/MapWarnings.h"

namespace Orvex::StandIns {

using Corvane::Platform::Mimeo::ProcessOnMain;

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

// Whom the content knows by what they have learnt.
static bool HasOwnSteps(const Player& player) {
    const auto& own = player.Account.identities();
    return std::ranges::any_of(player.World.Rules().person(), [&](const Person& person) {
        const auto& known = person.account().identities();
        return !person.completed_step().empty() && !own.empty() && !known.empty() &&
               own[0].subject() == known[0].subject();
    });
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
    Begin();
}

PlayedGame::PlayedGame(PlayedGame& host, const std::string& account)
    : _folder{TemporaryFolder(), true},
      _host(&host),
      _now(host._now),
      outside({.world = _folder.path / "world.textproto",
               .route = From(_now, {StandIns::kStart}),
               .clock = [&host] { return host._now; },
               .server = &host.outside.server}),
      game(outside.ForGame(), _folder.path / "device"),
      ui(game.device) {
    host._guests.push_back(this);
    outside.accounts.account = account;
    Begin();
}

void PlayedGame::Begin() {
    ui.step = [this](double seconds) { Step(seconds); };
    game.loop.workAtOnce = true;
    game.Start();
}

PlayedGame::~PlayedGame() {
    if (_host) {
        std::erase(_host->_guests, this);
        return;
    }
    outside.server.World().NextChange();  // the time at which the next game begins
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
    const bool isSettled =
        std::ranges::all_of(kBasics, [&](const auto& step) { return std::ranges::count(known, step); });
    const auto teach = [&](Player& player) {
        if (known == kBasics && HasOwnSteps(player)) return;
        for (const std::string& step : known) player.Learn(step);
        const auto unlock = [&](const char* package) {
            player.Unlock(player.World.Rule<Loot::LootPackageProto>(package)->client_ui_unlock_id());
        };
        unlock("main-1");
        if (isSettled) unlock("settled");
    };
    WaitFor("Login");
    if (!known.empty())  // nor does the film of the day come
        Utils::SaveDate(game.device.Get<StoredSettings>(), DateTime::Now(), "SAVED_INTRO_TUTORIAL_TIMESTAMP");
    WaitUntil([&] {
        AnswerLogin();
        if (!known.empty()) With(teach);  // before the game reads it
        return !ui.Visible("Login");
    });
    for (MapWarnings* warnings : game.loop.FindAll<MapWarnings>()) warnings->Skip();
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
    if (_host) return _host->Step(seconds);
    _now += seconds;
    DateTime::StopClock(DateTime{std::chrono::duration_cast<Ticks>(std::chrono::duration<double>(_now))});
    game.Step(seconds);
    for (PlayedGame* guest : _guests) {
        ProcessOnMain(1);  // what the one's plugin has told is none of the other's
        guest->game.Step(seconds);
        ProcessOnMain(1);
    }
}

void PlayedGame::TakeTurn() {
    if (&FrameLoop::Current() != &game.loop) game.loop.Step(0);
}

void PlayedGame::Run(double seconds) {
    const double& now = _host ? _host->_now : _now;
    for (const double end = now + seconds; now < end;) Step();
}

void PlayedGame::Sleep(double seconds) {
    if (_host) return _host->Sleep(seconds);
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
    const double& now = _host ? _host->_now : _now;
    for (const double end = now + most; !condition(); Step())
        if (now > end) throw std::runtime_error("waited in vain; the screen shows:\n" + ui.Dump());
}

void PlayedGame::With(const std::function<void(Player&)>& act) {
    GameWorld& world = outside.server.World();
    for (const auto& [account, visitor] : world.Visitors) world.With(account, act);
    world.EndAction(false);
}

}  // namespace Orvex::StandIns
