#pragma once

#include "avatar/model/Motions.h"
#include "avatar/model/Tailor.h"
#include "engine/core/Scoped.h"
#include "engine/device/Files.h"

namespace Orvex {

// What all figures share: the mesh of each piece of clothing, and how they move.
class ClothingMappings : public Service {
public:
    explicit ClothingMappings(const nlohmann::json& rows);

    bool Contains(const std::string& clothingId) const { return _tailors[0].Knows(clothingId); }
    Tailor& TailorFor(bool closeUp) { return _tailors[closeUp]; }
    // By the name of the file with their clips.
    const Motions& MotionsOf(const std::string& clips);

private:
    explicit ClothingMappings(std::shared_ptr<const nlohmann::json> rows)
        : _tailors{Tailor(rows, 0.6f), Tailor(rows, 1)} {}

    Inject<Files> _files;
    std::array<Tailor, 2> _tailors;
    std::map<std::string, Motions> _motions;
};

}  // namespace Orvex
