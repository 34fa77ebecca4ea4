#pragma once

#include "avatar/AvatarStudio.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Graphic.h"
#include "protocol/Forward.h"
#include "settlement/scene/BoardKit.h"

namespace Orvex {

// A small settlement with what stands there, turning to and fro in a picture on a screen.
class SoloSettlementPicture : public Picture {
public:
    void ShowSettlement(const Rpc::SettlementProto& settlement, Faction::FactionColor faction);
    // Dice hover above its town hall.
    void SetHarvestable(bool isHarvestable);
    // It falls into its place.
    void Drop();

    void OnJoin() override;
    void OnEnable() override;
    void OnDisable() override { _stage->SetActive(false); }
    void OnDestroy() override;
    void OnUpdate() override;

private:
    Inject<AvatarStudio> _studio;
    Inject<BoardKit> _kit;
    Ref<Node> _stage, _board, _dice;
    float _yaw = 0;  // the side from which its players look at it
    std::shared_ptr<Texture> _renderTexture;
    Tween _move;
};

}  // namespace Orvex
