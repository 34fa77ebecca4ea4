/*
 * Lets sliders change the body of the figure given to Open. Open copies the figure's values to the
 * sliders and slides the panel in; each move then goes straight to the figure and runs Changed for
 * the owner.
 */
#include "avatar/creation/BodyShapePanel.h"

#include "protocol/inventory/OrvexInventory.pb.h"

namespace Orvex {

using namespace Inventory;

void BodyShapePanel::OnCreate() {
    SlideInPanel::OnCreate();
    _doneButton->Clicked.Add(*this, [this] { Slide(false); });
    const auto shapes = [this](Slot<Slider>& slider, AvatarChannelType channel, int index) {
        slider->SetRange(0, 100);
        slider->Changed.Add(*this, [this, channel, index](float value) {
            // There is nothing to shape before the first Open.
            if (!_avatar) return;
            _avatar->SetBlendShape(channel, index, int(value));
            Changed.Run();
        });
    };
    // The index counts from 0, so 0 to 2 go with blend_value1 to blend_value3, which Open reads in
    // the same order.
    shapes(_shoulders, UPPER_BODY, 0);
    shapes(_belly, UPPER_BODY, 1);
    shapes(_arms, UPPER_BODY, 2);
    shapes(_hips, LOWER_BODY, 0);
    shapes(_legs, LOWER_BODY, 1);
}

void BodyShapePanel::Open(AvatarContainer& avatar) {
    _avatar = avatar;
    const AvatarChannelProto &upper = avatar.GetProtoChannel(UPPER_BODY),
                             &lower = avatar.GetProtoChannel(LOWER_BODY);
    // Set without notifying, or opening the panel would count as a change.
    _shoulders->SetValueWithoutNotify(float(upper.blend_value1()));
    _belly->SetValueWithoutNotify(float(upper.blend_value2()));
    _arms->SetValueWithoutNotify(float(upper.blend_value3()));
    _hips->SetValueWithoutNotify(float(lower.blend_value1()));
    _legs->SetValueWithoutNotify(float(lower.blend_value2()));
    Slide(true);
}

}  // namespace Orvex
