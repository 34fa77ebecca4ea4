#pragma once

#include "app/widgets/UrlImageLoader.h"
#include "protocol/Forward.h"

namespace Orvex {

// What a place is called, of which kind it is, what is told of it, and its photo.
class PoiDescriptionUi : public Component {
public:
    void UpdatePoiInfo(const Rpc::StaticMapEntity& place);
    // Leaves out what is told of it.
    void SetShort() { _isShort = true; }
    // The key of what it is called on the whole: a village, a resource center.
    static std::string_view KindOf(const Rpc::StaticMapEntity& place);
    // Without anything that stands in angle brackets.
    static std::string Filter(std::string_view description);

private:
    bool _isShort = false;
    Slot<UI::UrlImageLoader> _photo{this, "photo"};
    Slot<Label> _name{this, "name"}, _type{this, "type"}, _description{this, "description"};
};

}  // namespace Orvex
