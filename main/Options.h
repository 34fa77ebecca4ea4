#pragma once

#include <filesystem>
#include <glm/vec2.hpp>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Log.h"

struct Options {
    bool headless = false, help = false, showLog = false;
    Engine::Log::Level log = Engine::Log::Level::Warning;
    int frames = 1;
    glm::ivec2 size{540, 960};
    std::string picture, script, account = "ann", oldHand;
    std::filesystem::path data, route;
    glm::dvec2 at{52.5164, 13.3771};  // latitude and longitude
};

inline constexpr const char* kHelp =
    R"(./run [options]
  --size WIDTHxHEIGHT   of the window or picture (540x960)
  --data FOLDER         where the game and its world are kept
  --at LAT,LNG          where on Earth the player begins (52.5164,13.3771)
  --route FILE          the player's way: lines of seconds, latitude, longitude
  --account NAME        whom the player picks to sign in with Google or Facebook (ann)
  --as NAME             the same, for somebody who has got through everything: all features are open
  --log LEVEL           how much the game tells about itself: error, warning, info or verbose (warning)
  --show-log            show over the game what its services log
                        The arrow keys walk the player about; F12 saves a picture to the desktop

  --headless            play without a window, as fast as possible
  --frames N            so many frames of 1/30 s first
  --do "COMMANDS"       then what a player does, with ; between them:
                        login | wait SECONDS | for PART | press PART | type PART TEXT | drag PART X Y | back |
                        walk EAST NORTH (metres per second) | zoom FACTOR (2: twice as far) | open SCREEN |
                        hold RIGHT DOWN SECONDS (turns the phone that shows its camera's picture, in degrees) |
                        stand EAST NORTH SECONDS (goes there with it, in metres) |
                        tap THING (in the world) | parks (their borders) | scene NAME (beside the one that is open) |
                        effect NAME AMOUNT (a wrong name tells the right ones) | language NAME (such as German) |
                        focus PLOT (the panel of a building or a free plot, such as [1,0,-1,L]) |
                        ideas (why a settlement suggests what it does; with --log info) |
                        read PART | show | picture FILE | film FILE SECONDS
  --picture FILE        write the last frame as PNG
)";

// What is wrong with them, if anything is.
std::optional<std::string> ReadOptions(std::vector<std::string> arguments, Options& options);
