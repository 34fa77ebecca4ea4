/*
 * Translates avatar messages between the older format and the one with four channels.
 * ProtoConversion decides which case applies: it copies a message of today, makes a random look
 * when no gender is given, and otherwise builds the channels from gender, hair style and
 * ethnicity. The functions keep no state and return new messages, so the caller's message stays as
 * it was.
 */
#include "avatar/AvatarLook.h"

#include "avatar/UniversalAvatarSettings.h"
#include "engine/core/Log.h"
#include "engine/data/Curve.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/math/Random.h"
#include "services/inventory/NewLook.h"

namespace Orvex::AvatarLook {

using namespace Inventory;

// Indexed by hair style minus 1. Styles 2 and 3 share an item, and the repeated entry keeps the
// later styles at their numbers.
constexpr const char* kMaleHair[] = {"ClothingItem_HairShort", "ClothingItem_HairLongBun",
                                     "ClothingItem_HairLongBun", "ClothingItem_HairShortBun",
                                     "ClothingItem_HairMedCurly"};
constexpr const char* kFemaleHair[] = {"ClothingItem_HairBob", "ClothingItem_HairLowBun",
                                       "ClothingItem_HairBulb"};

// Style 1 gives the first entry. For the three female styles, 0 and 4 are both out of range and
// give the first one too, with a warning.
static std::string HairOf(std::span<const char* const> styles, int32_t hairStyle) {
    if (hairStyle >= 1 && hairStyle <= int32_t(styles.size())) return styles[size_t(hairStyle) - 1];
    Log::Warning("Hair ID Conversion returning default hair.");
    return styles[0];
}
std::string MaleHairIDConversion(int32_t hairStyle) { return HairOf(kMaleHair, hairStyle); }
std::string FemaleHairIDConversion(int32_t hairStyle) { return HairOf(kFemaleHair, hairStyle); }

// Genders below 2 choose between A and C, others between B and D. Ethnicities 0 and 1 share a
// head, and everything from 2 on takes the other.
std::string HeadIDConversion(int32_t gender, uint32_t ethnicity) {
    if (gender < 2) return ethnicity > 1 ? "ClothingItem_HeadC" : "ClothingItem_HeadA";
    return ethnicity > 1 ? "ClothingItem_HeadD" : "ClothingItem_HeadB";
}

// Tries evenly spaced places and keeps the one with the smallest mean difference of red, green and
// blue, in thousandths; alpha is ignored. Ten samples are 0, 0.1 and so on to 0.9, so 1 itself is
// not tried. On an even gradient from black to white, 0.52 becomes 0.5, which is 20 away, while
// 0.6 is 80 away. On a tie the earlier place wins.
float ColorConversion(float position, const Gradient& older, const Gradient& present, int samples) {
    auto thousandths = [](const glm::vec4& color, int i) { return int(std::nearbyint(color[i] * 1000)); };
    const glm::vec4 wanted = older.Evaluate(position);
    float best = 1000, nearest = 0;
    for (int sample = 0; sample < samples; ++sample) {
        const float at = 1 / float(samples) * float(sample);
        const glm::vec4 color = present.Evaluate(at);
        int difference = 0;
        for (int i = 0; i < 3; ++i) difference += std::abs(thousandths(wanted, i) - thousandths(color, i));
        if (float(difference) / 3 < best) best = float(difference) / 3, nearest = at;
    }
    return nearest;
}

AvatarProto NewAvatarProto() {
    Log::Warning("creating new avatar proto");
    return NewLook([] { return OrvRandom::Range(0.f, 1.f); });
}

// Drops the obsolete colours and the body shape of each channel, so neither way through
// ProtoConversion hands them on.
static AvatarProto Copy(const AvatarProto& avatar) {
    AvatarProto copy = avatar;
    copy.clear_obsolete_hair_color();
    copy.clear_obsolete_skin_color();
    copy.clear_obsolete_eye_color();
    for (AvatarChannelProto& channel : *copy.mutable_channels()) channel.clear_body_shape();
    return copy;
}

AvatarProto ProtoConversion(const AvatarProto& avatar, const Gradient& skinColors,
                            const Gradient& hairColors) {
    // The channel count is tested before the gender, so a message with four channels is kept even
    // if it has no gender.
    if (avatar.channels_size() > 3) return Copy(avatar);
    if (avatar.gender() < 1) return NewAvatarProto();

    AvatarProto converted = Copy(avatar);
    // The older channels go because all four are built anew below; other fields survive from the
    // copy.
    converted.clear_channels();
    const bool female = avatar.gender() > 1;
    const auto add = [&](AvatarChannelType type, std::string clothingId) {
        AvatarChannelProto& channel = *converted.add_channels();
        channel.set_type(type);
        channel.set_clothing_id(std::move(clothingId));
    };
    add(HAIR,
        female ? FemaleHairIDConversion(avatar.hair_style()) : MaleHairIDConversion(avatar.hair_style()));
    add(HEAD, HeadIDConversion(avatar.gender(), avatar.ethnicity()));
    add(UPPER_BODY, female ? "ClothingItem_UpperB" : "ClothingItem_UpperA");
    add(LOWER_BODY, female ? "ClothingItem_LowerB" : "ClothingItem_LowerA");
    // The palette is still the one that older figures had; they only lose what lies between its samples.
    converted.set_skin_color(ColorConversion(avatar.skin_color() - 1, skinColors, skinColors));
    converted.set_hair_color(ColorConversion(avatar.hair_color() - 1, hairColors, hairColors));
    // The eye colour is only shifted, so 1.37 becomes 0.37, while skin and hair also move to one
    // of ten samples.
    converted.set_eye_color(avatar.eye_color() - 1);
    return converted;
}

// 0 means not set and stays 0, but a 1 becomes 0 as well. A caller who must tell the two apart has
// to look at the original message.
AvatarProto ConvertToClientModel(const AvatarProto& avatar) {
    AvatarProto model = avatar;
    if (model.hair_color() > 0) model.set_hair_color(model.hair_color() - 1);
    if (model.eye_color() > 0) model.set_eye_color(model.eye_color() - 1);
    if (model.skin_color() > 0) model.set_skin_color(model.skin_color() - 1);
    if (model.hair_style() > 0) model.set_hair_style(model.hair_style() - 1);
    if (model.ethnicity()) model.set_ethnicity(model.ethnicity() - 1);
    return model;
}

AvatarProto WithBodyShape(AvatarProto avatar, const Orvex::BodyShape& shape) {
    const auto set = [](AvatarChannelProto& channel, const std::vector<float>& weights) {
        // Missing and negative weights become 0 and fractions are cut off: {62.9, -3} is stored as
        // 62, 0, 0.
        const auto weight = [&](size_t i) {
            return i < weights.size() ? uint32_t(std::max(weights[i], 0.f)) : 0;
        };
        channel.set_blend_value1(weight(0));
        channel.set_blend_value2(weight(1));
        channel.set_blend_value3(weight(2));
    };
    // Changes only channels that are already there; a message without body channels comes back
    // unchanged.
    for (AvatarChannelProto& channel : *avatar.mutable_channels()) {
        if (channel.type() == UPPER_BODY) set(channel, shape.upperBodyBlendShapes);
        if (channel.type() == LOWER_BODY) set(channel, shape.lowerBodyBlendShapes);
    }
    return avatar;
}

}  // namespace Orvex::AvatarLook
