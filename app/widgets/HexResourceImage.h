#pragma once

#include "engine/ui/Graphic.h"
#include "protocol/Forward.h"

namespace Orvex::UI {

// The five resources and research; empty for all else.
class HexResourceImage : public Picture {
public:
    void SetResourceType(Resource::ResourceType resourceType);

    Ref<Picture> MainSprite;  // shows the same, such as one in the world
};

}  // namespace Orvex::UI
