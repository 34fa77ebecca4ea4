#pragma once

#include <string>

#include "engine/core/Names.h"
#include "protocol/Forward.h"

namespace Engine {
class Gradient;
}
namespace Orvex {
struct BodyShape;
}

// What a figure looks like, as messages have it. Today's have four channels; older ones have at most three,
// and their colours count from 1.
namespace Orvex::AvatarLook {

// Somebody with colours at random; the clothes are chosen when they are put on.
Inventory::AvatarProto NewAvatarProto();
// A copy in today's format to work with. Older colours become the nearest ones of today.
Inventory::AvatarProto ProtoConversion(const Inventory::AvatarProto& avatar, const Gradient& skinColors,
                                       const Gradient& hairColors);
// With the weights of that build.
Inventory::AvatarProto WithBodyShape(Inventory::AvatarProto avatar, const BodyShape& shape);
// An older one with colours and models that count from 0.
Inventory::AvatarProto ConvertToClientModel(const Inventory::AvatarProto& avatar);

std::string HeadIDConversion(int32_t gender, uint32_t ethnicity);
std::string MaleHairIDConversion(int32_t hairStyle);
std::string FemaleHairIDConversion(int32_t hairStyle);
// Where on the present gradient the colour is nearest to the older one's.
float ColorConversion(float position, const Gradient& older, const Gradient& present, int samples = 10);

}  // namespace Orvex::AvatarLook
