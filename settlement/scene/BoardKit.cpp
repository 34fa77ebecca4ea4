/*
 * Picks and keeps the looks of the board's pieces. Meshes come from BoardModels under a key that
 * holds whatever changes their shape; the pictures on chits are painted once and then kept by
 * number or icon name. Number hands values that have no digits to Icon, and both paint through
 * Painted.
 */
#include "settlement/scene/BoardKit.h"

#include "engine/core/Node.h"
#include "engine/paint/Painter.h"
#include "engine/paint/TextLayout.h"
#include "engine/render/Texture.h"
#include "runtime/data/Mappings.h"
#include "world/looks/TeamColor.h"

namespace Orvex {

// Only a mesh with a second range gets the faction's material, so one painted wholly in its own
// colours stays as it is.
MeshRenderer& BoardKit::Show(Node& parent, std::shared_ptr<Mesh> mesh, Faction::FactionColor team) {
    MeshRenderer& renderer = ModelKit::Show(parent, std::move(mesh));
    if (renderer.mesh->RangeCount() > 1) renderer.SetMaterial(Plain(TeamColor(team)), 1);
    return renderer;
}

std::shared_ptr<Mesh> BoardKit::TownHall(int level) {
    return Model("townHall" + std::to_string(level), [level] { return BoardModels::TownHall(level); });
}
std::shared_ptr<Mesh> BoardKit::Building(const std::string& id, int level) {
    const auto& buildings = Scope().Get<BuildingMappings>();
    const auto mapping = buildings.find(id);
    // Ids that share a template share a key too. The mappings must hold a house row, as unknown
    // ids fall back on it.
    const std::string& look =
        (mapping == buildings.end() ? buildings.at("house") : mapping->second).SettlementTemplate;
    return Model(look + std::to_string(level), [&] { return BoardModels::Building(look, level); });
}
std::shared_ptr<Mesh> BoardKit::Platform(bool isOpen) {
    return Model(isOpen ? "plot" : "platform", [isOpen] { return BoardModels::Platform(isOpen); });
}

// What stands on a chit, in a square of that size.
static std::shared_ptr<Material> Painted(const std::function<void(Painter&, float size)>& paint) {
    constexpr float kSize = 160;
    static Painter painter;  // the first use of each costs a frame
    auto picture = Texture::CreateTarget({kSize, kSize});
    // Cleared without alpha, so only what is painted covers the chit; the material has to blend
    // for that.
    painter.Begin(*picture, Color(1, 1, 1, 0));
    paint(painter, kSize);
    painter.End();
    auto material = Material::Lit(kWhite, picture);
    material->blend = Material::Blend::Transparent;
    return material;
}

std::shared_ptr<Material> BoardKit::Icon(const std::string& name) {
    auto& material = _icons[name];
    if (!material)
        material = Painted([&](Painter& painter, float size) {
            painter.Icon(name, {30, 30, size - 60, size - 60}, Rgb(0x3A3024));
        });
    return material;
}

// The dots tell how often two dice show that number.
static void PaintNumber(Painter& painter, float size, int value) {
    const Color ink = value == 6 || value == 8 ? Rgb(0xC8362F) : Rgb(0x3A3024);
    TextStyle style;
    style.font = "Quicksand";
    style.size = 88;
    style.bold = true;
    style.color = ink;
    style.horizontal = style.vertical = TextAlign::Center;
    painter.Text(TextLayout(std::to_string(value), style, {size, 120}), {0, 8});
    // 8 gets 6 - 1 = 5 dots and 2 gets one. Five dots, 17 apart around the middle of 160, run from
    // 46 to 114.
    const int dots = 6 - std::abs(7 - value);
    for (int i = 0; i < dots; ++i)
        painter.Circle({size / 2 + (float(i) - float(dots - 1) / 2) * 17, 124}, 6, ink);
}
std::shared_ptr<Material> BoardKit::Number(int value) {
    // Any negative value other than kWild gets the spark as well, like 0.
    if (value <= 0) return Icon(value == kWild ? "star" : "spark");
    auto& material = _numbers[value];
    if (!material)
        material = Painted([&](Painter& painter, float size) { PaintNumber(painter, size, value); });
    return material;
}

}  // namespace Orvex
