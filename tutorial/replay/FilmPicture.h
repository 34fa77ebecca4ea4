#pragma once

#include "engine/ui/Widgets.h"
#include "engine/video/VideoPlayer.h"
#include "runtime/assets/ContentBundles.h"

namespace Orvex {

// Shows a short film again and again.
class FilmPicture : public Component {
public:
    // One of content/films; none for an empty name.
    Task<> Play(std::string name);

private:
    Slot<VideoPlayer> _video{this, "video"};
    Slot<Picture> _picture{this, "picture"};
    ContentFile _film;
};

}  // namespace Orvex
