#pragma once

#include "app/screens/Screen.h"
#include "runtime/math/Earth.h"

namespace Engine {
class Camera;
}

namespace Orvex {

class AvatarStudio;
class CommonSkipButton;
class InventoryManager;
class Map;
class PlayerApi;

// The film with which the game opens: the world, whose it is, and where the player stands in it. Those who
// have seen it only fly to their place.
struct Film {
    bool isFirst = false, canSkip = false;
};
inline constexpr ScreenId<Film> kFictionBridge{"FictionBridge"};
struct FictionBridgeEnded {};

class FictionBridge : public ScreenFor<Film> {
public:
    void OnCreate() override;
    void OnOpen(const Film& film) override;
    void OnReturn() override {}
    void OnBackKey() override {}
    void OnDestroy() override;

private:
    Task<> Play(Film film);
    Task<> Tell(const char* line, float seconds);
    Tween Turn(float latitude, float longitude, float seconds);
    Tween Approach(float distance, float seconds);
    void Dive(float seconds);

    Slot<Picture> _picture{this, "picture"};
    Slot<Panel> _clouds{this, "clouds"};
    Slot<Label> _line{this, "line"};
    Slot<Button> _skipButton{this, "skipButton"};
    Inject<AvatarStudio> _studio;
    Inject<InventoryManager> _inventoryManager;
    Inject<Map> _map;
    Inject<PlayerApi> _playerApi;
    Inject<CommonSkipButton> _skip;
    Ref<Node> _stage, _home, _diver;
    Ref<Camera> _camera;
    Ref<Earth> _earth;
    Task<> _film;
};

}  // namespace Orvex
