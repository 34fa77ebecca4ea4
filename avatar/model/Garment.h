#pragma once

#include <optional>

#include <nlohmann/json_fwd.hpp>

#include "avatar/model/Body.h"
#include "engine/render/Mesh.h"

namespace Orvex {

// Sews the mesh of one item together, from the pieces that a row of content/wardrobe.json names. Range 0 is
// cloth, range 1 skin. Vertices with uv.x = 1 take the colour of their material.
class Garment {
public:
    using Json = nlohmann::json;
    enum class Half : uint8_t { None, Upper, Lower };

    explicit Garment(float detail) : _detail(detail) {}

    void Face(const Json& face);
    void Eyes(const Json& face);
    void Hair(const Json& shell, bool underHat);
    void Beard(const Json& beard);
    // What no line covers of that half of the body is skin.
    void Wear(const Json& lines, Half half);
    // A piece that stands off the body. Those on the head count from its middle.
    void Add(const Json& piece);
    std::shared_ptr<Mesh> Finish();

private:
    struct Dye;
    struct Cover;
    struct Part;
    struct Skull;
    static const std::map<std::string, Part>& Parts();

    void Dress(const Part& part, const std::vector<Cover>& covers);
    void Shoe(float low, float high, float size, const Dye& dye);
    void Skirt(float length, float flare, const Dye& dye);
    void Cloak(float length, float flare, const Dye& dye);
    void Spot(const Skull& skull, glm::vec2 at, const std::vector<glm::vec2>& outline, float above,
              const std::string& color, Body::Joint joint);
    void Sew(Mesh mesh, const Dye& dye, std::optional<Body::Joint> joint = {});
    void SewPair(const Mesh& mesh, const Dye& dye);
    int Sides(int count) const;

    float _detail;
    Mesh _cloth, _skin;
};

}  // namespace Orvex
