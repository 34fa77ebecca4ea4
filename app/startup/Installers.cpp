/*
 * Registers the services of the project container and of the main scene's container. In both,
 * CreateEager comes last, when all the registrations are in place, because what it creates may ask
 * for others: the server error factory, for one, injects GameMasterTemplateUpdate.
 */
#include "app/startup/Installers.h"

#include "app/localization/LocalizationManager.h"
#include "app/media/MusicManager.h"
#include "app/screens/ScreenHistoryManager.h"
#include "app/screens/TapLimiter.h"
#include "app/startup/BenchmarkController.h"
#include "app/startup/ServerErrorUi.h"
#include "rpc/PingApi.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/scheduler/Scheduler.h"
#include "services/NewsApi.h"
#include "services/SafetyApi.h"

namespace Orvex {

void InstallProjectContext(Container& project) {
    project.Eager<ScreenHistoryManager>();
    project.Eager<PlatformAPI::LocalizationApi>();
    project.Eager<PlatformAPI::LocalizationManager>();
    project.Single<BenchmarkController>();
    project.CreateEager();
}

void InstallMainScene(Container& scene) {
    scene.Single<Corvane::Scheduler::Scheduler, Corvane::Scheduler::IScheduler>();
    scene.Single<GameMasterTemplateUpdate>();
    scene.Single<CommonSkipButton>();
    scene.Eager<PingApi>();
    scene.Eager<SafetyApi>();
    scene.Eager<NewsApi>();
    scene.Eager<MusicManager>();
    scene.Eager<TapLimiter>();
    // The factory works by listening for ServerErrorSignal, so it has to exist before the first
    // error, not only once somebody asks for it.
    scene.Eager<ServerErrorUi::Factory>();
    scene.CreateEager();
}

}  // namespace Orvex
