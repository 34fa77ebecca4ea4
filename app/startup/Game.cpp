/*
 * Registers the device-wide services once, at construction, and puts a fresh session container on
 * top of them at each Start. The scene tree is rooted in the session, so wherever both go, the
 * scene goes first. Drawing renders the 3D scene into the target and then paints the UI over it.
 */
#include "app/startup/Game.h"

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
#include "runtime/data/Mappings.h"
#include "runtime/data/ProtoUtils.h"
#include "runtime/media/RenderQuality.h"

namespace Orvex {

static Ui& InstallDevice(Container& device, std::filesystem::path dataFolder,
                         std::filesystem::path contentFolder) {
    device.Single<Files>(std::move(dataFolder), std::move(contentFolder));
    // Files is fetched right here for its path, so it has to be registered by now.
    device.Single<StoredSettings>(device.Get<Files>().Data() / "settings.json");
    device.Single<Device>();
    device.Single<Http>();
    device.Single<Audio>();
    device.Single<ClipLibrary>();
    device.Single<Physics>();
    device.Single<SceneRenderer>();
    device.Single<Ui, LayoutSource>();
    InstallMappings(device);
    ProtoUtils::AddResourceSprites();
    return device.Get<Ui>();
}

Game::Game(Outside outside, std::filesystem::path dataFolder, std::filesystem::path contentFolder)
    : ui(InstallDevice(device, std::move(dataFolder), std::move(contentFolder))),
      _outside(std::move(outside)) {
    // Runs after the game's own services are registered, so the outside can build on them.
    if (_outside.install) _outside.install(device);
}

Game::~Game() {
    loop.Quit();
    _scene.reset();
    _session.reset();
}

void Game::Start() {
    // The next line destroys the old session, and its scene must be gone by then.
    _scene.reset();
    _session = std::make_unique<Container>(loop, &device);
    device.GetOrAdd<RenderQualityService>();  // now that the screen is known
    _scene = Node::MakeRoot(*_session, "Game");
}

void Game::Draw(Texture& target) {
    // The UI takes its size from the target at each draw, so a resized target counts from the same
    // frame on.
    ui.SetScreen(glm::vec2(target.Size()), ui.SafeInsets());
    device.Get<SceneRenderer>().Draw(target);
    _painter.Begin(target);
    ui.Draw(_painter);
    _painter.End();
}

}  // namespace Orvex
