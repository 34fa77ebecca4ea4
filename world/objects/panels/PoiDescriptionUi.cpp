#include "world/objects/panels/PoiDescriptionUi.h"

#include "engine/core/Log.h"
#include "protocol/world/Mapobjectentity.pb.h"

namespace Orvex {

std::string_view PoiDescriptionUi::KindOf(const Rpc::StaticMapEntity& place) {
    constexpr std::string_view kSettlement = "Settlement";
    // By the level of the town hall.
    static constexpr std::string_view kLevels[] = {
        kSettlement, kSettlement, "Village", "Town", "City", "Metropolis",
    };
    if (place.has_resource_center_info()) return "Resource center";
    // The cast turns a negative level into a huge number, so one comparison covers both ends:
    // level 3 gives "Town", while 6 and -1 both give "Settlement".
    const auto level = size_t(place.settlement_info().town_hall().level());
    return level < std::size(kLevels) ? kLevels[level] : kSettlement;
}

std::string PoiDescriptionUi::Filter(std::string_view description) {
    std::string text;
    while (!description.empty()) {
        // For "a<b>c" the first round keeps "a" and drops "<b>", the second keeps "c". Without a
        // closing bracket the rest is kept whole, even a lone "<".
        const size_t open = description.find('<'), close = description.find('>', open);
        text += description.substr(0, close == description.npos ? close : open);
        description.remove_prefix(close == description.npos ? description.size() : close + 1);
    }
    return text;
}

void PoiDescriptionUi::UpdatePoiInfo(const Rpc::StaticMapEntity& place) {
    _type->SetTextKey(std::string(KindOf(place)));
    // Some places bear the name of their kind, as a key.
    const bool isNamed = place.title().find_first_not_of(" \t\n") != std::string::npos;
    // A title equal to the kind is set as a text key, not as plain text, so that it is looked up
    // like the type line.
    if (isNamed && place.title() != KindOf(place))
        _name->SetText(place.title());
    else
        _name->SetTextKey(std::string(KindOf(place)));
    const std::string text = Filter(place.description());
    _description->SetText(text);
    _description->Show(!text.empty() && !_isShort);
    const std::string& photo = place.image_url();
    if (!_photo->ShowImage(photo) && !photo.empty())
        Log::Warning("PoiDescriptionUI SetupPOIImages - not a url: " + photo);
}

}  // namespace Orvex
