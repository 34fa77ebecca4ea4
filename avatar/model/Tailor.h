#pragma once

#include <map>

#include <nlohmann/json_fwd.hpp>

#include "engine/core/Names.h"
#include "engine/render/Mesh.h"

namespace Orvex {

// Makes the meshes of clothes, hair and faces, each once, from rows of data.
//
//   "UpperA": {"wear": [["Torso", 0.3, 1, "dye", 0.05], ["Arm", 0, 0.5, "dye", 0.05]],
//              "add": [{"box": [0.4, 0.3, 0.1], "on": "Chest", "at": [0.4, 3.6, 0.7], "color": "FFFFFF"}]}
//
// "wear" covers a part of the body from one height to another (0 to 1, along the torso, an arm, a leg) with a
// colour and a thickness; later lines lie above earlier ones, and what nothing covers is skin. "add" are
// pieces that stand off the body. A colour is a code, "dye" (the faction's colour, or that of the hair), or
// "skin"; "dye*C0C0C0" is a darker shade of it. What is worn on a head names the "face" below it.
class Tailor {
public:
    enum Slot : uint8_t { Hair, Head, Upper, Lower };

    // For figures that are small in the picture a detail of 0.6 is enough.
    Tailor(std::shared_ptr<const nlohmann::json> rows, float detail)
        : _rows(std::move(rows)), _detail(detail) {}

    bool Knows(const std::string& id) const;
    // A hat hides what would pierce it.
    bool IsHat(const std::string& head) const;
    // The bare one below what is worn on the head.
    std::string FaceOf(const std::string& head) const;
    std::shared_ptr<Mesh> Make(Slot slot, const std::string& id, bool underHat = false);
    std::shared_ptr<Mesh> MakeEyes(const std::string& head);

private:
    const nlohmann::json& Row(const std::string& id) const;

    const std::shared_ptr<const nlohmann::json> _rows;
    const float _detail;
    std::map<std::string, std::shared_ptr<Mesh>> _made;
};

}  // namespace Orvex
