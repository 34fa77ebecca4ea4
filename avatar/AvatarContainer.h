#pragma once

#include "avatar/UniversalAvatarSettings.h"
#include "avatar/model/Figure.h"
#include "protocol/Forward.h"

namespace Orvex {

class GameMasterTemplateUpdate;

// Somebody dressed as a message says: the player, other players, people on the map.
//   auto& avatar = parent.Create<AvatarContainer>();
//   avatar.InitCustomizations(player.avatar(), player.faction());
class AvatarContainer : public Figure {
public:
    using Channel = Inventory::AvatarChannelType;

    explicit AvatarContainer(bool closeUp = false);
    ~AvatarContainer() override;

    // Slots without clothes get free ones at random. Who idles at random begins anywhere in the round.
    void InitCustomizations(const Inventory::AvatarProto& avatar, Faction::FactionColor faction,
                            bool randomIdle = false);
    bool initialized() const { return _initialized; }
    // How it looks now, with all changes since.
    const Inventory::AvatarProto& tempProto() const { return *_tempProto; }
    const Inventory::AvatarChannelProto& GetProtoChannel(Channel type) const;
    // Its place among all that can be worn there; -1 when it isn't in the catalogue.
    int GetItemIndex(const Gmt::ClothingProto& clothing) const;

    // What is for sale shows its own colours, not those of the faction.
    void SetChannelItem(const Gmt::ClothingProto& clothing, Faction::FactionColor faction);
    // Weights from 0 to 100; only bodies have some.
    void SetBlendShape(Channel type, int index, int value);
    void SetBodyShape(const BodyShape& shape);
    // Places on the gradients of the palette.
    void SetHairColor(float position);
    void SetEyeColor(float position);
    void SetAllSkinColor(float position);

private:
    Inventory::AvatarChannelProto& ProtoChannel(Channel type);
    const Gmt::ClothingProto* FirstItem(Channel type, bool onlyFree) const;
    void SetFactionColor(Channel type, Faction::FactionColor faction);

    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<UniversalAvatarSettings> _avatarSettings;
    std::unique_ptr<Inventory::AvatarProto> _tempProto;
    std::array<bool, 4> _premium{};
    bool _initialized = false;
};

}  // namespace Orvex
