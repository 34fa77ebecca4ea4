/*
 * Registers the telemetry services with the project's container, options and consent first. Shop
 * and OrvexTelemetry follow ClientTelemetryService, which is registered along with
 * ITelemetryRecorder, the interface that both of them inject.
 */
#include "telemetry/Install.h"

#include "engine/device/Files.h"
#include "runtime/math/Random.h"
#include "telemetry/ClientTelemetryService.h"
#include "telemetry/OrvexTelemetry.h"
#include "telemetry/TelemetryConsent.h"
#include "telemetry/TelemetryOptions.h"
#include "telemetry/game/TelemetryUtility.h"
#include "telemetry/marketing/PelloraSender.h"
#include "telemetry/marketing/PelloraWrapper.h"
#include "telemetry/marketing/UAWrapper.h"

namespace Orvex {

void InstallTelemetry(Container& project) {
    using namespace Corvane::Platform::Analytics::Telemetry;
    project.Single<TelemetryOptions>(project.Get<Files>().Shipped() / "telemetry.json");
    project.Eager<TelemetryConsent>();
    // Drawn once, here, so the value that sampling compares with stays the same for the whole run;
    // 53 bits fill the precision of a double.
    project.Eager<ClientTelemetrySettingsDownloader>(std::generate_canonical<double, 53>(SharedRandom()));
    project.Eager<Corvane::Platform::Marketing::PelloraWrapper>();
    project.Eager<Corvane::Platform::Marketing::PelloraSender>();
    project.Eager<ClientTelemetryService, ITelemetryRecorder>();
    project.Single<Shop>();
    project.Eager<OrvexTelemetry>();
    project.Single<TelemetryUtility>();
    project.Eager<Corvane::Platform::Marketing::UAWrapper>();
}

}  // namespace Orvex
