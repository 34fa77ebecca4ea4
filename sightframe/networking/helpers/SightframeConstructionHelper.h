#pragma once

#include "sightframe/kit/NativeARSession.h"
#include "sightframe/networking/NativeARNetworking.h"

namespace Sightframe {

// Opens what a scene needs, and ends it with its node: a session with the real world, with other devices, or
// both.
class SightframeConstructionHelper : public Component {
public:
    enum class SightframeObjectType : int32_t { AR, Multipeer, ARMultipeer };
    SightframeObjectType SightframeObject = SightframeObjectType::AR;
    bool CreateOnStart = true;

    void Create();
    void Destroy();

    void OnStart() override {
        if (CreateOnStart) Create();
    }
    void OnDestroy() override { Destroy(); }

private:
    Own<NativeARSession> _session;
    std::unique_ptr<NativeMultipeerNetworking> _networking;
    std::unique_ptr<NativeARNetworking> _arNetworking;
};

}  // namespace Sightframe
