#pragma once

#include "engine/core/Node.h"

namespace Engine {
class Http;
}

namespace Orvex {

class BoardKit;

// A photo of the place on the floor of the dice tray, for players who know it from the street.
class PlacePicture : public Component {
public:
    void LoadImage(std::string url);

private:
    Task<> Load(std::string url);

    Inject<BoardKit> _kit;
    Inject<Http> _http;
};

}  // namespace Orvex
