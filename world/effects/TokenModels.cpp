/*
 * Puts together the meshes of tokens, crates, ships and medallions from simple shapes. Builder
 * gathers painted parts in one mesh, and Plate and Star are unfinished builders that others add
 * to. ModelOf keeps what Build makes, one mesh for each token, and Crate lays those same models on
 * top. Crate, Ship and Medallion build a new mesh at every call, so a caller that needs one often
 * should keep it.
 */
#include "world/effects/TokenModels.h"

#include <glm/gtc/constants.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Euler.h"
#include "engine/render/Shapes.h"
#include "protocol/inventory/Resource.pb.h"
#include "world/looks/MapModels.h"

namespace Orvex {

using namespace Engine;

namespace {

constexpr Color kGold = Rgb(0xF2B632), kLight = Rgb(0xFFE08A), kWood = Rgb(0x8A6242), kPaper = Rgb(0xF7E6BE);

// Gathers parts in one mesh. Put and Turn give back the builder itself, so calls can be chained,
// and Done hands out a copy.
class Builder {
public:
    Builder& Put(Mesh part, const Color& color, glm::vec3 at = glm::vec3(0), glm::vec3 turn = glm::vec3(0)) {
        _mesh.Add(part.Paint(color), glm::translate(glm::mat4(1), at) * glm::mat4_cast(FromEuler(turn)));
        return *this;
    }
    // For parts that are painted already, such as whole models: they keep their colours.
    Builder& Put(const Mesh& part, glm::vec3 at, glm::vec3 turn) {
        _mesh.Add(part, glm::translate(glm::mat4(1), at) * glm::mat4_cast(FromEuler(turn)));
        return *this;
    }
    Builder& Turn(std::vector<glm::vec2> profile, int sides, const Color& color, glm::vec3 at = glm::vec3(0),
                  glm::vec3 turn = glm::vec3(0)) {
        return Put(Shapes::Turned(profile, sides, false), color, at, turn);
    }
    std::shared_ptr<Mesh> Done(float size = 1) {
        auto done = std::make_shared<Mesh>();
        // Scales around the origin, so the distances between parts shrink with them: at 0.85 a
        // part placed at 2 ends up at 1.7.
        done->Add(_mesh, glm::scale(glm::mat4(1), glm::vec3(size)));
        return done;
    }

private:
    Mesh _mesh;
};

// An upright plate of so many corners, to be read from both sides.
Builder Plate(const Color& rim, const Color& face) {
    Builder plate;
    // Both prisms are tipped upright and moved by half their depth to lie around the middle. The
    // face is 0.46 deep and the rim 0.36, so the face stands out by 0.05 on either side.
    plate.Put(Shapes::HexPrism(1.2f, 0.36f), rim, {0, 0, 0.18f}, {-90, 0, 0});
    plate.Put(Shapes::HexPrism(0.92f, 0.46f), face, {0, 0, 0.23f}, {-90, 0, 0});
    return plate;
}

// Its points stand out of the plate on both sides.
Builder Star(int points, float outer, float inner, const Color& color, Builder star = {}) {
    // Half the angle from one point to the next: 36 degrees for a star of five.
    const float step = glm::pi<float>() / float(points);
    // Sine before cosine, so that angle 0 points straight up once the star stands upright.
    const auto at = [](float angle, float far) { return far * glm::vec2(std::sin(angle), std::cos(angle)); };
    for (int i = 0; i < points; ++i) {
        const float angle = 2 * step * float(i);
        // From the middle over an inner corner to the tip and back over the next inner corner.
        // With five points the second tip is at 72 degrees, its corners at 36 and 108, and
        // neighbours share a corner without a gap.
        const glm::vec2 kite[] = {{0, 0}, at(angle - step, inner), at(angle, outer), at(angle + step, inner)};
        star.Put(Shapes::FromPolygon(kite, 0.6f), color, {0, 0, 0.3f}, {-90, 0, 0});
    }
    return star;
}

std::shared_ptr<Mesh> Goods(Resource::ResourceType resource, float size) {
    return Builder().Put(MapModels::PieceOf(resource), glm::vec3(0), glm::vec3(0)).Done(size);
}

std::shared_ptr<Mesh> Build(Token token) {
    Builder model;
    switch (token) {
        case Token::Grain:
            return Goods(Resource::GRAIN, 0.55f);
        case Token::Lumber:
            return Goods(Resource::LUMBER, 0.55f);
        case Token::Wool:
            return Goods(Resource::WOOL, 0.7f);
        case Token::Brick:
            return Goods(Resource::BRICK, 0.7f);
        case Token::Ore:
            return Goods(Resource::ORE, 0.7f);
        case Token::Research:
            // The roll is 2.6 high and set down by 1.3, its band 0.5 high and set down by 0.25, so
            // both have their middle at the origin. The band is wider than the roll and lies
            // around it.
            return model.Turn({{0, 0}, {0.6f, 0}, {0.6f, 2.6f}, {0, 2.6f}}, 10, kPaper, {0, -1.3f, 0})
                .Turn({{0.68f, 0}, {0.72f, 0.25f}, {0.68f, 0.5f}}, 10, Rgb(0x3F77C8), {0, -0.25f, 0})
                .Done();
        case Token::Gold:
            return Plate(kGold, kLight).Done();
        case Token::Totem:
            // The box is 0.56 deep, 0.1 more than the face of the plate, and so can be seen from
            // both sides.
            return Plate(Rgb(0x11756B), Rgb(0x2FBF9F))
                .Put(Shapes::Box({0.5f, 1.1f, 0.56f}), Rgb(0xFFF6E3))
                .Done();
        case Token::Explorer:
            return Star(4, 0.8f, 0.26f, Rgb(0xFFF6E3), Plate(Rgb(0x155580), Rgb(0x1F76AC))).Done();
        case Token::Xp:
            return Star(5, 1.3f, 0.6f, Rgb(0x3F76D6)).Done();
    }
    // Reached by a number that is no Token. There is no default above, so that a compiler can warn
    // about a token without a case.
    return nullptr;
}

}  // namespace

std::optional<Token> TokenOf(Resource::ResourceType resource) {
    using namespace Resource;
    // Xp is missing because no resource in this table stands for it; callers ask for it by its
    // token.
    static constexpr std::pair<ResourceType, Token> kTokens[] = {
        {GRAIN, Token::Grain}, {LUMBER, Token::Lumber}, {WOOL, Token::Wool},
        {BRICK, Token::Brick}, {ORE, Token::Ore},       {RESEARCH_POINT, Token::Research},
        {GOLD, Token::Gold},   {TOTEM, Token::Totem},   {EXPLORER, Token::Explorer}};
    for (const auto& [known, token] : kTokens)
        if (known == resource) return token;
    return std::nullopt;
}

const std::shared_ptr<Mesh>& ModelOf(Token token) {
    // Built when first asked for and kept from then on. A map leaves its entries in place when
    // others are added, so the returned reference stays good. Everyone shares the mesh: who
    // changes it changes it for all.
    static std::map<Token, std::shared_ptr<Mesh>> models;
    auto& model = models[token];
    if (!model) model = Build(token);
    return model;
}

std::shared_ptr<Mesh> Crate(std::optional<Token> goods, bool isFabled) {
    Builder crate;
    const Color wood = isFabled ? Rgb(0x8A62C8) : Rgb(0xA87B52), rim = isFabled ? kGold : kWood;
    crate.Put(Shapes::Box({5, 3.4f, 5}), wood, {0, 1.7f, 0})
        .Put(Shapes::Box({4.4f, 0.2f, 4.4f}), rim, {0, 3.4f, 0});
    // Four corner posts from 0 to 3.7, a little higher than the walls, which end at 3.4.
    for (float x : {-2.3f, 2.3f})
        for (float z : {-2.3f, 2.3f}) crate.Put(Shapes::Box({0.7f, 3.7f, 0.7f}), rim, {x, 1.85f, z});
    if (isFabled) crate.Put(Shapes::HexPrism(1.5f, 0.5f), kLight, {0, 3.5f, 0});
    // Three copies of the same model. The turn comes from the place, -70, 77 and 0 degrees, so
    // that they don't lie alike.
    if (goods)
        for (glm::vec3 at : {glm::vec3(-1, 4.2f, 0.8f), {1.1f, 4.2f, 0.6f}, {0, 4.4f, -1}})
            crate.Put(*ModelOf(*goods), at, {0, 70 * at.x, 0});
    return crate.Done();
}

std::shared_ptr<Mesh> Ship() {
    // The outline from above: a flat stern at -2.6, the widest part at 0.6 and the bow at 3.4.
    const glm::vec2 deck[] = {{-1.1f, -2.6f}, {1.1f, -2.6f}, {1.3f, 0.6f}, {0, 3.4f}, {-1.3f, 0.6f}};
    Builder ship;
    ship.Put(Shapes::FromPolygon(deck, 1.2f), kWood, {0, 1.2f, 0})
        .Put(Shapes::Box({2.2f, 0.8f, 1.2f}), kPaper, {0, 1.6f, -2});
    // The sails are placed from the foot of their mast, so a mast can be moved without touching
    // them.
    for (const glm::vec3 mast : {glm::vec3(0, 1.2f, -0.8f), {0, 1.2f, 1.4f}})
        ship.Put(Shapes::Cylinder(0.12f, 5, 6), kWood, mast)
            .Put(Shapes::Box({3, 1.9f, 0.12f}), kPaper, mast + glm::vec3(0, 1.6f, 0.2f))
            .Put(Shapes::Box({2.3f, 1.4f, 0.12f}), kPaper, mast + glm::vec3(0, 3.6f, 0.2f));
    return ship.Done();
}

std::shared_ptr<Mesh> Medallion(const Color& face) { return Plate(kGold, face).Done(0.85f); }

}  // namespace Orvex
