#pragma once

#include "engine/ui/UiDriver.h"
#include "standins/StandIns.h"

namespace Orvex::StandIns {

// The real client against the stand-ins, with clocks that only Step moves on: no window, no waiting, no
// network.
//   PlayedGame game;
//   game.LogIn();
//   game.ui.Press("newsButton");
class PlayedGame {
public:
    // A fresh player on a fresh device, gone at the end; or one whose data stay in a folder, and who goes on
    // at the time at which they stopped.
    explicit PlayedGame(std::filesystem::path folder = {},
                        std::vector<PositionSource::Waypoint> route = {StandIns::kStart});
    // Somebody else in the same world, who signs in by that name. Time passes for both at once.
    PlayedGame(PlayedGame& host, const std::string& account);
    ~PlayedGame();

    // From the title until the login is gone. A newcomer answers whatever is asked: grown up, new, agreed.
    // They have already learnt that much. To those who know the basics more is open than to newcomers; those
    // who know nothing get the opening. The basics are for nobody whom the content gives steps of their own.
    void LogIn(const std::vector<std::string>& known = kBasics);
    static const std::vector<std::string> kBasics;
    // Only what is asked now.
    void AnswerLogin();

    void Step(double seconds = kFrame);
    void Run(double seconds);
    // The phone is put away meanwhile: for the game only one frame passes.
    void Sleep(double seconds);
    // Until that part of the UI can be seen or pressed; a failure that shows the screen when it takes too
    // long.
    void WaitFor(std::string_view part, double most = 60);
    void WaitUntil(const std::function<bool()>& condition, double most = 60);

    // Of two clients, this one is about to do something outside of a frame.
    void TakeTurn();

    // Prepares any situation for whoever has signed in; the client learns of it when it refreshes.
    //   game.With([](auto& player) { player.GiveCard("windmill-card"); });
    void With(const std::function<void(Player&)>& act);

    static constexpr double kFrame = 1.0 / 30;

private:
    void Begin();
    struct Folder {
        std::filesystem::path path;
        bool temporary;
        ~Folder();
    } _folder;
    PlayedGame* _host = nullptr;
    std::vector<PlayedGame*> _guests;
    double _now;

public:
    StandIns outside;
    Game game;
    UiDriver ui;
};

}  // namespace Orvex::StandIns
