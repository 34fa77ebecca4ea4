#include <benchmark/benchmark.h>
#include <malloc.h>

#include "engine/device/Device.h"
#include "engine/ui/Ui.h"
#include "sightframe/kit/Install.h"
#include "sightframe/kit/NativeARSession.h"
#include "standins/ar/ArPhone.h"

using namespace Sightframe;

namespace {

// A second with the phone's camera, from the first frame to the last: an hour of them has to leave nothing.
void ArSessions(benchmark::State& state) {
    const Orvex::StandIns::Yard yard;
    Orvex::StandIns::YardCamera camera(yard);
    Orvex::StandIns::ArPhone phone(camera);
    FrameLoop loop;
    Container scope(loop);
    scope.Single<Device>();
    scope.Single<Ui, LayoutSource>();
    InstallKit(scope);
    phone.Install(scope);
    phone.SetMonodepthUrl("https://localhost/depth");
    phone.hold.down = 40;  // at the ground
    const auto play = [&] {
        const Own<NativeARSession> session = NativeARSession::Create(scope);
        ARWorldTrackingConfiguration configuration;
        configuration.isDepthEstimationEnabled = true;
        configuration.depthTargetFrameRate = 1;
        session->Run(configuration);
        for (int frame = 0; frame < 30; ++frame) {
            phone.hold.right += 1;
            loop.Step(1.0 / 30);
        }
    };
    // Ten sessions go first, so that what is allocated once and then kept is not counted as left
    // over.
    for (int i = 0; i < 10; ++i) play();
    // The count is made signed, so a heap that shrinks gives a negative number instead of a huge
    // one.
    const auto before = int64_t(mallinfo2().uordblks);
    for (auto _ : state) play();
    state.counters["bytes_left"] = double(int64_t(mallinfo2().uordblks) - before);
}
// 3600 sessions of 30 frames at 1/30 second make the hour.
BENCHMARK(ArSessions)->Iterations(3600)->Unit(benchmark::kMicrosecond);

}  // namespace
