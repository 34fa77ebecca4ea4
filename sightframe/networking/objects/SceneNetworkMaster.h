#pragma once

#include "sightframe/networking/NetworkMaster.h"

namespace Sightframe {

// For what stands in a scene from the start. It speaks over the first session there is.
class SceneNetworkMaster : public Service {
public:
    explicit SceneNetworkMaster(const std::string& scene) : Master(HashOf(scene)) {}
    static uint32_t HashOf(std::string_view scene);

    NetworkMaster Master;

    void OnCreate() override;
    void OnFixedUpdate() override { Master.Tick(); }

private:
    Inject<MultipeerNetworking> _hub;
};

// For what comes and goes with a session: one master each.
class SessionSpecificNetworkMasterManager : public Service {
public:
    static constexpr uint32_t NetworkMasterTagId = 920348;
    NetworkMaster& GetOrCreateMaster(IMultipeerNetworking& session);
    void OnUpdate() override;

private:
    std::map<IMultipeerNetworking*, std::unique_ptr<NetworkMaster>> _masters;
};

}  // namespace Sightframe
