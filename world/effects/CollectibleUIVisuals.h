#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/core/Node.h"
#include "services/inventory/RewardSignals.h"
#include "world/effects/CollectibleCardVisuals.h"
#include "world/effects/CollectibleTokenVisuals.h"

namespace Orvex {

class AvatarStudio;
class IPlayerApi;
class RewardCurtain;

// Rewards that come from no place of the world: in front of a dimmed screen fly victory points, tokens and
// cards. Any touch ends it, and does whatever else it does.
class CollectibleUIVisuals : public Service, public RewardVisuals {
public:
    // One at a time: others that come meanwhile are over at once.
    Task<> Fly(const RewardsCollectedSignal& signal) override;

    void OnCreate() override;

private:
    void OnOpenScreen(const OpenScreenSignal& signal);
    void PrepareStage();
    void Skip();
    Task<> Show(const Inventory::RewardsProto& rewards);
    Task<> Close();

    Inject<Node> _scene;
    Inject<AvatarStudio> _studio;
    Inject<IPlayerApi> _playerApi{Need::Optional};
    Own<Effects> _stage;
    Ref<Engine::Camera> _camera;
    Ref<CollectibleTokenVisuals> _tokens;
    Ref<CollectibleCardVisuals> _cards;
    Ref<RewardCurtain> _curtain;
    Task<> _closing;
    bool _isPlaying = false, _isInWorkshop = false;
};

}  // namespace Orvex
