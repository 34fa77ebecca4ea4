/*
 * Draws the player's own settlement into a texture by building a second, short-lived settlement in
 * a child container. The model is filled before the scene opens, and the scene is closed once the
 * picture is drawn.
 */
#include "settlement/map/GoldenSettlementPoiPreviewer.h"

#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

// A settlement of its own, with its own world: the open one neither sees nor hears it.
static void InstallPreview(Container& scope, Node& root) {
    scope.DeclareSignal<SettlementPlotsUpdated>();
    scope.DeclareSignal<SettlementTilesUpdated>();
    scope.DeclareSignal<SettlementTownHallUpdated>();
    scope.DeclareSignal<UpdateSettlementSignal>();
    scope.Instance(root);
    scope.Single<SceneRenderer>();
    scope.Single<SettlementModel>();
    scope.Single<SettlementScene>();
}

std::shared_ptr<Texture> GoldenSettlementPoiPreviewer::Render() {
    const auto& town = _inventory->Held().Get<Rpc::PersonalSettlementProto>();
    // Without a settlement there is no picture, so callers have to expect null.
    if (town.id().empty()) return nullptr;
    Container scope(Loop(), &Scope());
    // Declared after the container, so it is destroyed before it.
    const Own<Node> root = Node::MakeRoot(scope, "Preview");
    InstallPreview(scope, *root);
    scope.Get<SettlementModel>().Replace(town);
    auto& scene = scope.Get<SettlementScene>();
    scene.Open(true);

    constexpr int kSize = 2048;
    const auto picture = Texture::CreateTarget({kSize, kSize});
    Camera& lens = scene.View().Lens();
    lens.fixedAspect = 1;
    // Leaves a margin of 4 percent on each side, about 82 of the 2048 pixels.
    scene.View().Frame(scene.OwnGround(), {.low = {0.04f, 0.04f}, .high = {0.96f, 0.96f}}, 0);
    scope.Get<SceneRenderer>().Draw(lens, *picture);
    scene.Close();
    return picture;
}

}  // namespace Orvex
