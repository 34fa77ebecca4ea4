/*
 * Holds what the command line can set, with the values that count when it says nothing, and the
 * help that tells of it. ReadOptions overwrites only what is named, so a new option needs a field
 * here, a branch there and a row in kHelp.
 */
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
    int rate = 30;  // pictures in a second of film
    // 0 stands for an option that wasn't given, as ReadOptions takes only 1 to 65535.
    int peers = 0;  // the port where other programs meet
    glm::ivec2 size{540, 960};
    // oldHand stays empty without --as, which sets account to the same name.
    std::string picture, script, account = "ann", oldHand;
    std::filesystem::path data, route;
    // Latitude comes first, as in --at, so x runs north and y runs east.
    glm::dvec2 at{52.5164, 13.3771};  // latitude and longitude
};

// The defaults in brackets are plain text and have to be changed along with the fields above. It
// ends on a heading that the rows of ScriptHelp fit under.
inline constexpr const char* kHelp =
    R"(./run [options]
  --size WIDTHxHEIGHT   of the window or picture (540x960)
  --data FOLDER         where the game and its world are kept
  --at LAT,LNG          where on Earth the player begins (52.5164,13.3771)
  --route FILE          the player's way: lines of seconds, latitude, longitude
  --account NAME        whom the player picks to sign in with Google or Facebook (ann)
  --as NAME             the same, for somebody who has got through everything: all features are open
  --as edda             a player of the older generation: another side menu, other settings and lessons
  --peers PORT          where phones meet that are in one place, for several programs on this machine; see the scenes
                        AnnsYard and BensYard (SharedYard has both). Every tenth message that may get lost does
  --log LEVEL           how much the game tells about itself: error, warning, info or verbose (warning)
  --show-log            show over the game what its services log
                        The arrow keys walk the player about; F12 saves a picture to the desktop

  --headless            play without a window, as fast as possible
  --frames N            so many frames of 1/30 s first
  --do "COMMANDS"       then what a player does, with ; between them: see below
  --picture FILE        write the last frame as PNG
  --rate N              films have so many pictures a second (30): with 2 they are made much faster

Commands:
)";

// What is wrong with them, if anything is.
std::optional<std::string> ReadOptions(std::vector<std::string> arguments, Options& options);
