/*
 * Gives a tile its ground, a volume above it that tells which dice lie there, a land to look at
 * and a ring that glows. OnCreate builds what lasts, and Setup adds the land and may be called
 * again to change it. Glow fades the ring's colour, for a player's own dice and for those of
 * others. The functions at the top turn a tile's type into a resource and that into an amount.
 */
#include "minigames/dicetoss/DiceMinigameOrvex.h"

#include "engine/core/Node.h"
#include "engine/physics/Collider.h"
#include "engine/render/Shapes.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "settlement/scene/BoardKit.h"
#include "world/effects/CollectibleTokenVisuals.h"

namespace Orvex {

constexpr float kRadius = 10, kHeight = 6;  // of what counts as lying on it

Resource::ResourceType ResourceOf(DiceMinigameResourceType type) {
    using namespace Resource;
    // Indexed by the value of the type, so the order must follow that enumeration and a new type
    // needs an entry here.
    static constexpr ResourceType kResources[] = {
        UNSET_RESOURCE, BRICK, LUMBER, WOOL, GRAIN, ORE, GOLD, UNSET_RESOURCE, RESEARCH_POINT};
    return kResources[size_t(type)];
}

int TilePays(Resource::ResourceType type, const GameMasterTemplateUpdate& prices) {
    if (type == Resource::GOLD) return prices.DiceMinigameGoldAmount();
    if (type == Resource::RESEARCH_POINT) return prices.DiceMinigameRpAmount();
    return type ? prices.DiceMinigameResourceAmount() : 0;
}

void DiceMinigameOrvex::OnCreate() {
    constexpr float kDeep = 20;  // for dice that fall fast
    auto& ground = Host().Add<Collider>();
    ground.SetBox({1.5f * kRadius, kDeep, 1.7f * kRadius}, {0, BoardModels::kTileTop - kDeep / 2, 0});
    auto& above = Host().AddChild("Above").Add<Collider>();
    // It begins where the ground ends and is a little narrower, 14 by 16 against 15 by 17, so a
    // die at the very rim does not count.
    above.SetBox({1.4f * kRadius, kHeight, 1.6f * kRadius}, {0, BoardModels::kTileTop + kHeight / 2, 0});
    above.SetTrigger(true);

    auto& glow = _kit->Show(Host(), _kit->Model("tile glow", [] {
        constexpr glm::vec2 kRim[] = {{8.4f, 0}, {kRadius, 0}, {kRadius, 0.3f}, {8.4f, 0.3f}};
        return std::move(Shapes::Turned(kRim, 6, false).Paint(kWhite));
    }));
    // Each tile has a material of its own, or they would glow together; alpha 0 keeps the ring
    // unseen until a glow is started.
    _selectedSprite = Material::Unlit({1, 1, 1, 0});
    _selectedSprite->blend = Material::Blend::Transparent;
    glow.SetMaterial(_selectedSprite);
    glow.castsShadow = false;
    glow.Host().SetLocalPosition({0, BoardModels::kTileTop, 0});
}

// What no land shows.
static const char* SymbolOf(DiceMinigameResourceType type) {
    switch (type) {
        case DiceMinigameResourceType::Gold:
            return "coin";
        case DiceMinigameResourceType::RP:
            return "researchPoint";
        case DiceMinigameResourceType::Desert:
            return "sun";
        default:
            return nullptr;
    }
}

void DiceMinigameOrvex::Setup(DiceMinigameResourceType type) {
    const Resource::ResourceType land = ResourceOf(type);
    _hexType = type;
    _baseColor = type == DiceMinigameResourceType::Gold ? Color(1, 0.8f, 0, 1) : kWhite;
    // The symbol hangs from the land and goes with it; the ground and the ring stay.
    if (_land) _land->Host().Destroy();
    const auto make = [land] { return BoardModels::Tile(land, 0); };
    const auto makeSand = [&] { return std::move(make().Paint(Rgb(0xE9CF8C))); };
    _land = _kit->Show(Host(), type == DiceMinigameResourceType::Desert
                                   ? _kit->Model("tile of sand", makeSand)
                                   : _kit->Model("tile" + std::to_string(land) + "/0", make));
    if (const char* symbol = SymbolOf(type)) {
        auto& picture = _kit->Show(_land->Host(), _kit->Model("tile symbol", [] {
            return Shapes::Plane({12, 12}).Paint(kWhite);
        }));
        picture.SetMaterial(_kit->Icon(symbol));
        picture.castsShadow = false;
        // Slightly above the land, or the two surfaces would fight for the same depth.
        picture.Host().SetLocalPosition({0, BoardModels::kTileTop + 0.05f, 0});
    }
}

Task<> DiceMinigameOrvex::Pay(Inventory::RewardsProto paid, std::optional<FlightTarget> to) {
    // Both signals carry the same id, so that the last coins can be matched to the award that
    // began.
    const int id = int(Host().InstanceId());
    Ref<CollectibleTokenVisuals> tokens = Host().Create<CollectibleTokenVisuals>();
    tokens->Ground = Host().Position().y + BoardModels::kTileTop;
    tokens->CollectionTarget = std::move(to);
    Fire(DiceSounds::CoinAwardSignal{id, _hexType});
    co_await tokens->SpawnTokens(paid);
    Fire(DiceSounds::CoinAwardLastCoinsSignal{id, _hexType});
    tokens->Host().Destroy();
}

Tween DiceMinigameOrvex::Glow(const Color& color, bool on) {
    // Starting from the colour shown now avoids a jump when a fade is cut short. Going out keeps
    // the given colour and takes the alpha to 0: gold ends at (1, 0.8, 0, 0).
    const Color from = _selectedSprite->Vector("_Color"), to(glm::vec3(color), on ? color.a : 0);
    return Animate(*this, from, to, 0.5f,
                   [material = _selectedSprite](const Color& glow) { material->Set("_Color", glow); });
}

void DiceMinigameOrvex::Select(bool on) {
    _isSelected = on;
    _tween.Kill();
    _tween = Glow(_baseColor, on);
}
void DiceMinigameOrvex::GhostSelect(bool on) {
    // A selected tile, or one still fading from Select, is left as it is.
    if (!_isSelected && !_tween.Running()) Glow(ghostColor, on);
}

}  // namespace Orvex
