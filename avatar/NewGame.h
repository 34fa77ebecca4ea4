/*
 * Holds a newcomer's name, look and faction in memory, each saved on its own. LoadData hands out a
 * reference to the same data, so later saves show through it.
 */
#pragma once

#include <optional>

#include "engine/core/Scoped.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"

namespace Orvex {

// What a newcomer has chosen before the server knows about it.
class NewGame : public Service {
public:
    struct Data {
        std::string Name;
        std::optional<Inventory::AvatarProto> Avatar;
        // Read as a truth value elsewhere: unset means not chosen yet.
        Faction::FactionColor Faction = Faction::UNSET_FACTION;
    };

    void SaveName(std::string name) { _data.Name = std::move(name); }
    void SaveAvatar(const Inventory::AvatarProto& avatar) { _data.Avatar = avatar; }
    void SaveFaction(Faction::FactionColor faction) { _data.Faction = faction; }
    const Data& LoadData() const { return _data; }

private:
    Data _data;
};

}  // namespace Orvex
