/*
 * Ties the client together from containers that build on one another: `device` lives as long as
 * the game, and the project container on top of it is made anew by each Start, which then gives it
 * to the scenes as their scope. The constructor binds the device's services and defines the scenes
 * but opens none; that is left to Start.
 */
#include "game/Game.h"

#include "engine/audio/Audio.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/device/StoredSettings.h"
#include "engine/motion/Clip.h"
#include "engine/net/Http.h"
#include "engine/physics/Physics.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Ui.h"
#include "game/Installers.h"
#include "game/Logs.h"
#include "platform/auth/AuthService.h"
#include "rpc/MimeoInstaller.h"
#include "runtime/data/Mappings.h"
#include "runtime/data/ProtoUtils.h"
#include "runtime/log/TextUILogger.h"
#include "runtime/media/RenderQuality.h"
#include "runtime/media/SoundManager.h"
#include "sightframe/kit/Install.h"

namespace Orvex {

// Returns the Ui so that it can run in the initializer list, where the reference members `ui` and
// `scenes` already need their services. `device` is declared before them and so exists by then.
static Ui& InstallDevice(Container& device, std::filesystem::path dataFolder,
                         std::filesystem::path contentFolder) {
    device.Single<Files>(std::move(dataFolder), std::move(contentFolder));
    device.Single<StoredSettings>(device.Get<Files>().Data() / "settings.json");
    device.Single<Device>();
    device.Single<Http>();
    device.Single<Audio>();
    device.Single<ClipLibrary>();
    device.Single<Physics>();
    device.Single<SceneRenderer>();
    device.Get<SceneRenderer>().paper = Rgb(0xF6F1E5);  // that of the screens which come up
    device.Single<SceneManager>();
    device.Single<Ui, LayoutSource>();
    Sightframe::InstallKit(device);
    InstallMappings(device);
    ProtoUtils::AddResourceSprites();
    return device.Get<Ui>();
}

Game::Game(Outside outside, std::filesystem::path dataFolder, std::filesystem::path contentFolder)
    : ui(InstallDevice(device, std::move(dataFolder), std::move(contentFolder))),
      scenes(device.Get<SceneManager>()) {
    ConnectLogs();
    device.Instance<IScenes>(*this);
    if (outside.install) outside.install(device);
    InstallMimeo(device, outside.plugin, outside.serverHost);
    device.CreateEager();
    Corvane::Platform::Auth::AuthService::Install(device, outside.serverHost);
    DefineScenes(scenes);
}

Game::~Game() {
    loop.Quit();
    scenes.SetScope(nullptr);
}

void Game::Start() {
    // The scenes must let go of the old container before the next line destroys it.
    scenes.SetScope(nullptr);
    _project = std::make_unique<Container>(loop, &device);
    device.GetOrAdd<RenderQualityService>();               // now that the screen is known
    device.GetOrAdd<SoundManager>().ApplyStoredVolumes();  // after a logout there are none any more
    InstallProjectContext(*_project);

    scenes.SetScope(_project.get());
    scenes.AddScene("Splash");
}

void Game::Restart() {
    // Start destroys the project container, and the caller may live in it, so this waits until the
    // frame is over.
    loop.AtEndOfFrame([this] { Start(); });
}

void Game::ShowLog() {
    // Made in `device` and not in the project container, so the log outlasts a restart.
    _log = Node::MakeRoot(device, "log");
    _log->Create<CorvaneLabs::Orvex::TextUILogger>();
}

void Game::Draw(Texture& target) {
    ui.SetScreen(glm::vec2(target.Size()), ui.SafeInsets());
    device.Get<SceneRenderer>().Draw(target);
    _painter.Begin(target);
    // Comes after the scene, so that the interface lies over it.
    ui.Draw(_painter);
    _painter.End();
}

}  // namespace Orvex
