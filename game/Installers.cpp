/*
 * Names the scenes and fills the containers they draw on. DefineScenes only registers makers; a
 * scene is built when SceneManager is asked for its name, so the names must match those used
 * elsewhere, such as "Splash" and "Main" in Game. InstallProjectContext binds what lasts from one
 * start to the next, InstallMainScene what belongs to a single scene, online or offline. Both bind
 * first and call CreateEager last, so that eager services find the other bindings.
 */
#include "game/Installers.h"

#include "app/examples/AssetBundleTestController.h"
#include "app/examples/DateTimeTest.h"
#include "app/examples/ModuleTestSceneController.h"
#include "app/examples/OpenDebugPanel.h"
#include "app/examples/StateMachineExample.h"
#include "app/features/UnlockMappings.h"
#include "app/localization/LocalizationManager.h"
#include "app/login/InternetConnectivityCheck.h"
#include "app/login/VersionCheckService.h"
#include "app/media/MusicManager.h"
#include "app/media/VideoController.h"
#include "app/safety/WarningUi.h"
#include "app/screens/AndroidExitApp.h"
#include "app/screens/FullScreenBlocker.h"
#include "app/screens/ScreenHistoryManager.h"
#include "app/screens/ScreenSpawner.h"
#include "app/screens/TapLimiter.h"
#include "app/screens/UiGenericConfirmation.h"
#include "app/settings/SettingsLogout.h"
#include "app/startup/BenchmarkController.h"
#include "app/startup/PreloaderController.h"
#include "app/startup/SceneObjects.h"
#include "app/startup/ServerErrorUi.h"
#include "app/startup/SplashScreenController.h"
#include "app/startup/TitleIsland.h"
#include "app/startup/TitleSceneController.h"
#include "app/support/HelpDeskManager.h"
#include "app/support/LogShareController.h"
#include "app/widgets/ModelPictures.h"
#include "app/widgets/ModelShapes.h"
#include "ar/Install.h"
#include "avatar/Install.h"
#include "chat/Install.h"
#include "economy/Install.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "guide/DemoTutorialHand.h"
#include "guide/Install.h"
#include "minigames/Install.h"
#include "progression/Install.h"
#include "quests/Install.h"
#include "rpc/OrvexRpcManager.h"
#include "rpc/PingApi.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/math/CameraTestController.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/scenes/SampleSceneController.h"
#include "runtime/scheduler/Scheduler.h"
#include "services/AssetBundleApi.h"
#include "services/Install.h"
#include "settlement/Install.h"
#include "social/Install.h"
#include "telemetry/Install.h"
#include "tutorial/Install.h"
#include "tutorial/offline/OfflineWorld.h"
#include "world/Install.h"

namespace Orvex {

// For developers: a scene of its own, which can also lie over others as a sample.
static void DefineExample(SceneManager& scenes, const std::string& name, const SceneManager::Make& make) {
    scenes.Define(name, make);
    // The same maker under a second name: for DateTimeTest the path is made from
    // "DateTimeTestSample".
    scenes.Define(SampleSceneController::GetSampleScenePath(name + "Sample"), make);
}

// A test scene with one house and a camera on the same raised stage, so the distance between them
// doesn't depend on the stage's height.
static void LookAtAHouse(Node& scene) {
    Node& stage = scene.AddChild("Stage");
    stage.SetLocalPosition({0, 500, 0});  // above whatever other scene is open
    Node& house = stage.AddChild("House");
    house.Add<MeshRenderer>().mesh = std::make_shared<Mesh>(ModelShapes::House(0xBF3B3B));
    Node& camera = stage.AddChild("Camera");
    // Relative to the stage, thus at a height of 502 if the scene itself stands at 0.
    camera.SetLocalPosition({0, 2, -20});
    camera.Add<Camera>().depth = 1;
    auto& controller = camera.Add<CameraTestController>();
    // Set after Add, so the controller's constructor doesn't see these values yet.
    controller.target = house;
    controller.viewportPosition = {0.5f, 0.3f};
    controller.pitch = -30;
    controller.animate = true;
}

void DefineScenes(SceneManager& scenes) {
    scenes.Define("Splash", [](Node& scene) {
        scene.Create<PreloaderController>();
        scene.Create<SplashScreenController>().Delay = 1.2f;
    });
    scenes.Define("Main", [](Node& scene) {
        // Has to come first, since it binds the SceneObjects of the next line and adds objects to
        // it.
        InstallMainScene(scene.Scope());
        scene.Scope().Get<SceneObjects>().Create(scene);
        scene.Create<TitleIsland>();
        scene.Create<TitleSceneController>();
    });
    // In place of whatever is open, however it is asked for.
    scenes.Define("OfflineWorld", [&scenes](Node&) { scenes.LoadScene("OfflineWorldAlone"); });
    scenes.Define("OfflineWorldAlone", [](Node& scene) {
        // Bound before InstallMainScene, because its CreateEager already makes services such as
        // PingApi, and these may ask for the answers or the rpc manager.
        scene.Scope().Single<OfflineWorldAnswers, IActionAnswers>();
        scene.Scope().Single<OrvexRpcManager>();
        // The same services and objects as in "Main"; OfflineWorld takes the place of the two
        // title components.
        InstallMainScene(scene.Scope());
        scene.Scope().Get<SceneObjects>().Create(scene);
        scene.Create<OfflineWorld>();
    });
    DefineExample(scenes, "DateTimeTest", [](Node& scene) { scene.Create<DateTimeTest>(); });
    DefineExample(scenes, "DemoTutorialHand", [](Node& scene) { scene.Create<DemoTutorialHand>(); });
    DefineExample(scenes, "StateMachineExample", [](Node& scene) { scene.Create<StateMachineExample>(); });
    DefineExample(scenes, "ModuleTest", [](Node& scene) { scene.Create<ModuleTestSceneController>(); });
    DefineExample(scenes, "OpenDebugPanel", [](Node& scene) { scene.Create<OpenDebugPanel>().Open(); });
    DefineExample(scenes, "AssetBundleTest", [](Node& scene) {
        scene.Create<AssetBundleTestController>().assetReferenceKey = "examples/house.png";
    });
    DefineExample(scenes, "CameraTest", LookAtAHouse);
}

// Runs for each new project container, thus again after a logout: what is bound here starts afresh
// then, while the device's services stay.
void InstallProjectContext(Container& project) {
    InstallTelemetry(project);
    project.Eager<ScreenHistoryManager>();
    project.Eager<PlatformAPI::LocalizationApi>();
    project.Eager<PlatformAPI::LocalizationManager>();
    project.Single<ContentBundles>();
    // One object under two types, so that others can ask for the interface alone.
    project.Single<AssetBundleApi, ISignedUrls>();
    project.Single<BenchmarkController>();
    project.Single<SampleSceneController>();
    InstallUnlockMappings(project);
    project.Eager<LogShareController>();
    project.Eager<HelpDeskManager>();
    project.CreateEager();
}

// Shared by "Main" and "OfflineWorldAlone", so a change here affects both. It adds objects to
// SceneObjects but leaves the call of Create to the scene's maker.
void InstallMainScene(Container& scene) {
    scene.Single<Corvane::Scheduler::Scheduler, Corvane::Scheduler::IScheduler>();
    scene.Single<GameMasterTemplateUpdate>();
    scene.Single<CommonSkipButton>();
    scene.Eager<PingApi>();
    InstallServices(scene);
    scene.Single<VersionCheckService>();
    scene.Eager<SettingsLogout>();
    scene.Eager<MusicManager>();
    scene.Eager<TapLimiter>();
    scene.Eager<ServerErrorUi::Factory>();
    scene.Single<WarningUi::Factory>();
    scene.Eager<InternetConnectivityCheck>();
    scene.Single<SceneObjects>();

    // Makes SceneObjects here, ahead of CreateEager, so what its constructor needs has to be bound
    // above. The order of the Add calls matters, as the back key shows.
    auto& objects = scene.Get<SceneObjects>();
    objects.Add<AndroidExitApp>();  // hears the back key before it leads to the map
    objects.Add<ModelPictures>();
    objects.Add<ScreenSpawner>();
    objects.Add<VideoController>();
    objects.Add<GenericConfirmations>();
    objects.Add<FullScreenBlocker>();

    // Each feature's InstallX(scene) stands here, in the order of the folders.
    InstallWorld(scene);
    // The features come after the common services and objects, so an installer may already use
    // those.
    InstallGuide(scene);
    InstallEconomy(scene);
    InstallAvatar(scene);
    InstallSettlement(scene);
    InstallMinigames(scene);
    InstallQuests(scene);
    InstallTutorial(scene);
    InstallProgression(scene);
    InstallSocial(scene);
    InstallChat(scene);
    InstallAr(scene);

    // Must stay behind the last installer: an eager service made earlier could miss a binding that
    // a feature adds.
    scene.CreateEager();
}

}  // namespace Orvex
