/*
 * Dresses a figure from an avatar message and keeps a working copy of that message, which the
 * setters for items, weights and colours update together with the figure. InitCustomizations
 * converts the message, finds an item for each channel, then applies weights and colours.
 * SetChannelItem notes in _premium whether the worn item has a store id, and the colour methods
 * read that to choose between white and a tint.
 */
#include "avatar/AvatarContainer.h"

#include "avatar/AvatarLook.h"
#include "engine/core/Log.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/math/Random.h"

namespace Orvex {

using namespace Inventory;
using Gmt::ClothingProto;

// The order counts: InitCustomizations draws from one generator along this list, so another order
// would give the same colours different clothes.
static constexpr AvatarChannelType kChannels[] = {HAIR, HEAD, UPPER_BODY, LOWER_BODY};
// Works only while the channel types from HAIR on and the tailor's slots run in the same order.
static Tailor::Slot SlotOf(AvatarChannelType type) { return Tailor::Slot(type - HAIR); }
static bool IsBody(AvatarChannelType type) { return type == UPPER_BODY || type == LOWER_BODY; }

AvatarContainer::AvatarContainer(bool closeUp)
    : Figure(closeUp), _tempProto(std::make_unique<AvatarProto>()) {}
AvatarContainer::~AvatarContainer() = default;

// Only looks and adds nothing: a channel that is absent gives the shared empty message, whose type
// need not be the one asked for.
const AvatarChannelProto& AvatarContainer::GetProtoChannel(Channel type) const {
    for (const AvatarChannelProto& channel : _tempProto->channels())
        if (channel.type() == type) return channel;
    return AvatarChannelProto::default_instance();
}

// Adds the channel when it is absent, so a setter can write to it even if the message came without
// it.
AvatarChannelProto& AvatarContainer::ProtoChannel(Channel type) {
    for (AvatarChannelProto& channel : *_tempProto->mutable_channels())
        if (channel.type() == type) return channel;
    AvatarChannelProto& added = *_tempProto->add_channels();
    added.set_type(type);
    return added;
}

void AvatarContainer::InitCustomizations(const AvatarProto& avatar, Faction::FactionColor faction,
                                         bool randomIdle) {
    *_tempProto =
        AvatarLook::ProtoConversion(avatar, _avatarSettings->SkinColors, _avatarSettings->HairColors);
    // What is not chosen goes with the colours, so that the same look comes out again.
    std::seed_seq colors{int(_tempProto->skin_color() * 1e6f), int(_tempProto->hair_color() * 1e6f),
                         int(_tempProto->eye_color() * 1e6f)};
    // Equal colours seed equal sequences; a skin colour of 0.5 goes in as 500000. The colours are
    // read after the conversion, since that may change them.
    std::mt19937 lots(colors);
    for (const AvatarChannelType type : kChannels) {
        AvatarChannelProto& channel = ProtoChannel(type);
        const ClothingProto* item = nullptr;
        if (channel.clothing_id().empty()) {
            std::vector<const ClothingProto*> free;
            for (const auto& clothing : _gmt->Clothing())
                if (clothing->channel_type() == type && clothing->store_item_id().empty())
                    free.push_back(clothing.get());
            // A draw is spent only on a channel that has no id and has free items. If hair is
            // chosen and head is not, the head gets the first number. The remainder picks by place
            // in the catalogue, so the result also depends on the catalogue's order and length.
            if (!free.empty()) item = free[lots() % free.size()];
        } else {
            for (const auto& clothing : _gmt->Clothing())
                if (!item && clothing->id() == channel.clothing_id()) item = clothing.get();
            // An unknown id falls back to the first free item of that channel; without one, item
            // stays null.
            if (!item && (item = FirstItem(type, true)))
                Log::Warning("Could not find " + channel.clothing_id() + ", assigning " + item->id());
        }
        if (item)
            SetChannelItem(*item, faction);
        else
            Wear(SlotOf(type), "");
        // Weights follow the clothes because SetBlendShape needs the mesh of the part. They are
        // read from a copy because it writes into this same channel.
        const AvatarChannelProto weights = channel;
        SetBlendShape(type, 0, int(weights.blend_value1()));
        SetBlendShape(type, 1, int(weights.blend_value2()));
        SetBlendShape(type, 2, int(weights.blend_value3()));
    }
    // Colours come after the loop because SetHairColor reads _premium, which SetChannelItem sets
    // there.
    SetAllSkinColor(_tempProto->skin_color());
    SetHairColor(_tempProto->hair_color());
    SetEyeColor(_tempProto->eye_color());
    _initialized = true;
    if (randomIdle) CharacterAnimator().Play("Council Idle", 0, OrvRandom::Range(0.f, 1.f));
}

const ClothingProto* AvatarContainer::FirstItem(Channel type, bool onlyFree) const {
    for (const auto& clothing : _gmt->Clothing())
        if (clothing->channel_type() == type && (!onlyFree || clothing->store_item_id().empty()))
            return clothing.get();
    return nullptr;
}

// Counts only items of the same channel. With hair A, head B and hair C in the catalogue, C has
// index 1.
int AvatarContainer::GetItemIndex(const ClothingProto& clothing) const {
    int index = 0;
    for (const auto& item : _gmt->Clothing()) {
        if (item->channel_type() != clothing.channel_type()) continue;
        if (item->id() == clothing.id()) return index;
        ++index;
    }
    return -1;
}

void AvatarContainer::SetChannelItem(const ClothingProto& clothing, Faction::FactionColor faction) {
    const AvatarChannelType type = clothing.channel_type();
    if (type < HAIR || type > LOWER_BODY) return;
    const ClothingProto* worn = &clothing;
    if (!_clothes->Contains(clothing.id())) {
        // The substitute may be one for sale, and if the channel has no items at all the requested
        // one stays.
        worn = FirstItem(type, false) ?: &clothing;
        Log::Error("Clothing item " + clothing.id() + " not found. Assigning " + worn->id());
        faction = Faction::UNSET_FACTION;
        // That one may be missing as well: then nothing covers the body.
    }
    // Has to precede the colour calls below, which read it. It follows the item really worn, not
    // the one asked for.
    _premium[SlotOf(type)] = !worn->store_item_id().empty();
    Wear(SlotOf(type), worn->id());
    ProtoChannel(type).set_clothing_id(worn->id());
    SetFactionColor(type, faction);
    if (type == HAIR) SetHairColor(_tempProto->hair_color());
}

void AvatarContainer::SetFactionColor(Channel type, Faction::FactionColor faction) {
    // Hair and head are left out because their cloth colour belongs to SetHairColor.
    if (IsBody(type))
        SetCloth(SlotOf(type), _premium[SlotOf(type)] ? kWhite : _avatarSettings->FindFactionColor(faction));
}

void AvatarContainer::SetBlendShape(Channel type, int index, int value) {
    if (!IsBody(type)) return;
    // The message has three weights, so an index of -1 means the first and 7 the third.
    const size_t shape = size_t(std::clamp(index, 0, 2));
    PosedRenderer& part = Part(SlotOf(type));
    if (!part.mesh)
        return Log::Error("SetBlendShape Missing Shared Mesh: blendShape=" + std::to_string(index) +
                          ", value=" + std::to_string(value));
    // A shape that the mesh lacks is not recorded either, so the message keeps its former weight.
    if (part.weights.size() <= shape) return;
    part.weights[shape] = float(value);
    AvatarChannelProto& channel = ProtoChannel(type);
    // The field is unsigned: -5 is recorded as 0, though the renderer gets -5.
    const auto weight = uint32_t(std::max(value, 0));
    if (shape == 0) channel.set_blend_value1(weight);
    if (shape == 1) channel.set_blend_value2(weight);
    if (shape == 2) channel.set_blend_value3(weight);
}

// Weights lose their fraction on the way, so 33.7 is applied as 33. Shapes beyond the end of a
// list keep their weight.
void AvatarContainer::SetBodyShape(const Orvex::BodyShape& shape) {
    for (size_t i = 0; i < shape.upperBodyBlendShapes.size(); ++i)
        SetBlendShape(UPPER_BODY, int(i), int(shape.upperBodyBlendShapes[i]));
    for (size_t i = 0; i < shape.lowerBodyBlendShapes.size(); ++i)
        SetBlendShape(LOWER_BODY, int(i), int(shape.lowerBodyBlendShapes[i]));
}

void AvatarContainer::SetHairColor(float position) {
    const Color color = _avatarSettings->HairColors.Evaluate(position);
    // An item with a store id gets white here, but the head below takes the chosen colour in
    // either case.
    SetCloth(Tailor::Hair, _premium[Tailor::Hair] ? kWhite : color);
    SetCloth(Tailor::Head, color);  // brows and beard
    _tempProto->set_hair_color(position);
}

void AvatarContainer::SetEyeColor(float position) {
    SetEyes(_avatarSettings->EyeColors.Evaluate(position));
    _tempProto->set_eye_color(position);
}

void AvatarContainer::SetAllSkinColor(float position) {
    for (const Tailor::Slot slot : {Tailor::Head, Tailor::Upper, Tailor::Lower})
        SetSkin(slot, _avatarSettings->SkinColors.Evaluate(position));
    _tempProto->set_skin_color(position);
}

}  // namespace Orvex
