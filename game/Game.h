#pragma once

#include <filesystem>
#include <string>

#include "app/startup/Scenes.h"
#include "engine/core/Node.h"
#include "engine/device/Files.h"
#include "engine/paint/Painter.h"
#include "platform/plugin/N2Api.h"
#include "runtime/scenes/SceneManager.h"

namespace Engine {
class Texture;
class Ui;
}  // namespace Engine

namespace Orvex {

// What answers the game from outside of it.
struct Outside {
    Corvane::Platform::Mimeo::GetN2Api plugin = nullptr;
    std::string serverHost = "play.orvex.invalid/plfe";
    // Binds whatever else stands in for the world, before the game starts.
    std::function<void(Container&)> install;
};

// The whole client: its frames, the services of the device and the scenes.
class Game : private IScenes {
public:
    Game(Outside outside, std::filesystem::path dataFolder,
         std::filesystem::path contentFolder = Files::Content());
    ~Game();

    // Begins with the first scene, now and again after a logout.
    void Start();
    void Step(double seconds) { loop.Step(seconds); }
    // Shows what the services log, over everything and from now on.
    void ShowLog();
    // What the player sees; the screen's size is the target's.
    void Draw(Texture& target);

    // What the present scene is made of.
    Container& Scene() { return scenes.Active()->Scope(); }

    FrameLoop loop;
    Container device{loop};  // lives as long as the program
    Ui& ui;
    SceneManager& scenes;

private:
    void LoadMainScene() override { scenes.LoadScene("Main"); }
    void Restart() override;

    std::unique_ptr<Container> _project;  // from one start to the next
    Own<Node> _log;
    Painter _painter;
};

}  // namespace Orvex
