/*
 * Builds a podium of up to three steps, each carrying a council player's avatar and nickname. The
 * steps are built once on creation and rebuilt from nothing whenever CouncilLoaded fires, so the
 * component keeps no state of its own between two runs.
 */
#include "settlement/harvest/DicePodium.h"

#include "avatar/AvatarContainer.h"
#include "engine/core/Euler.h"
#include "engine/paint/TextRenderer.h"
#include "engine/render/Shapes.h"
#include "protocol/player/ClientEntity.pb.h"
#include "settlement/council/SettlementCouncil.h"
#include "settlement/scene/BoardKit.h"
#include "world/looks/TeamColor.h"

namespace Orvex {

void DicePodium::OnCreate() {
    On<CouncilLoaded>([this] { ShowCouncil(); });
    ShowCouncil();
}

void DicePodium::ShowCouncil() {
    // Clearing first keeps a second run from stacking new steps on the old ones.
    Host().DestroyChildren();
    // The order of the council's players alone decides the place: index 0 is highest and in the
    // middle, 1 stands at x -6, 2 at x 6 and lowest. Players past the third get no step, and
    // missing ones leave a gap.
    static constexpr struct { float x, height; } kSteps[] = {{0, 3}, {-6, 2}, {6, 1.4f}};
    const auto& players = _council->Players();
    for (size_t i = 0; i < std::min(players.size(), std::size(kSteps)); ++i) {
        const auto [x, height] = kSteps[i];
        Node& step = Host().AddChild("Step");
        step.SetLocalPosition({x, 0, 0});
        _kit->Show(step, _kit->Model("podium" + std::to_string(i),
                                     [height = height] { return Shapes::HexPrism(3, height).Paint(kWhite); }))
            .SetMaterial(_kit->Plain(TeamColor(players[i].faction())));
        auto& avatar = step.Create<AvatarContainer>();
        avatar.InitCustomizations(players[i].avatar(), players[i].faction(), true);
        avatar.Host().SetLocalPosition({0, height, 0});
        avatar.Host().SetLocalRotation(FromEuler({0, 180, 0}));
        avatar.Host().SetLocalScale(glm::vec3(1.4f));
        auto& name = step.Create<TextRenderer>();
        name.SetText(players[i].nickname(),
                     {.size = 11, .color = kWhite, .outline = 1, .outlineColor = Rgb(0x14263A)});
        name.Host().SetLocalPosition({0, height, -2.8f});
        name.Host().SetLocalRotation(FromEuler({60, 0, 0}));
    }
}

}  // namespace Orvex
