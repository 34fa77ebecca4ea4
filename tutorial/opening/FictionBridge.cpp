/*
 * Plays a short flight to the player's place. OnCreate builds a stage of stars, globe, house and
 * avatar, whose camera renders into the picture, and OnOpen starts Play, which runs the timetable.
 * Moves that aren't awaited go on during the waits after them, so the times in Play overlap. At
 * the end the clouds cover everything and FictionBridgeEnded is fired; closing the screen is left
 * to whoever hears it.
 */
#include "tutorial/opening/FictionBridge.h"

#include <glm/gtc/matrix_transform.hpp>
#include <random>

#include "app/widgets/ModelShapes.h"
#include "avatar/AvatarContainer.h"
#include "avatar/AvatarStudio.h"
#include "engine/core/Euler.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shapes.h"
#include "engine/render/Texture.h"
#include "engine/ui/Tweens.h"
#include "engine/ui/Ui.h"
#include "runtime/math/MathExt.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/PlayerApi.h"
#include "world/mapview/Globe.h"
#include "world/scene/Map.h"

namespace Orvex {

static const ShownBy<FictionBridge> kRow{kFictionBridge, {.isBusy = true}};

// The camera ends 20 / 2 + 1.5 = 11.5 from the centre of the globe, just above its ground.
static constexpr float kWidth = 20, kFar = 70, kGround = kWidth / 2 + 1.5f;

// Behind the globe, on a sphere around it.
static Mesh Stars() {
    constexpr int kStars = 260;
    constexpr float kAway = 90;
    std::minstd_rand random(7);  // always the same sky
    const auto any = [&random](float min, float max) {
        return min + (max - min) * float(random()) / float(std::minstd_rand::max());
    };
    Mesh stars;
    for (int i = 0; i < kStars; ++i) {
        // An even height and an even angle spread the stars evenly over the sphere. Half a turn is
        // enough, since the sine keeps z at zero or above, away from the camera at z -70. Height
        // 0.6 at a quarter turn gives flat 0.8 and the point (0, 54, 72), which is 90 from the
        // centre.
        const float height = any(-1, 1), angle = any(0, glm::pi<float>()),
                    flat = std::sqrt(1 - height * height);
        const glm::vec3 at = kAway * glm::vec3(flat * std::cos(angle), height, flat * std::sin(angle));
        const float size = any(0.25f, 0.8f), light = any(0.35f, 1);
        stars.Add(Shapes::Quad({size, size}).Paint(Color(light, light, light * 0.92f, 1)),
                  glm::rotate(glm::translate(glm::mat4(1), at), any(0, 3), {0, 0, 1}));
    }
    return stars;
}

void FictionBridge::OnCreate() {
    _stage = _studio->AddStage("FictionBridge");
    _stage->SetLocalRotation(FromEuler({0, 180, 0}));  // into the light
    auto& camera = _stage->Create<Camera>();
    _camera = camera;
    camera.fieldOfView = 40;
    camera.clear = Camera::Clear::Color;
    camera.background = Rgb(0x14283F);
    camera.shadows = false;
    camera.target = Texture::CreateTarget(Ui::In(Scope()).ScreenSize(), 2);
    camera.Host().SetLocalPosition({0, 0, -kFar});
    _picture->SetTexture(camera.target);

    const auto show = [](Node& node, std::shared_ptr<Mesh> mesh, bool shines = false) {
        auto& renderer = node.Add<MeshRenderer>();
        renderer.mesh = std::move(mesh);
        renderer.SetMaterial(shines ? Material::Unlit(kWhite) : Material::Lit(kWhite));
        renderer.castsShadow = false;
    };
    // Built once and shared by later openings of this screen.
    static const auto kStars = std::make_shared<Mesh>(Stars());
    show(_stage->AddChild("Stars"), kStars, true);
    Node& globe = _stage->AddChild("Earth");
    globe.SetLocalScale(glm::vec3(kWidth));
    show(globe, Globe());
    _home = _stage->AddChild("Home");
    // It stands on the ground, which is towards the camera here.
    _home->SetLocalRotation(MathExt::RotationBetween(MathExt::kUp, {0, 0, -1}));
    // Next to nothing, until Play lets it grow to 0.15.
    _home->SetLocalScale(glm::vec3(0.01f));
    show(*_home, std::make_shared<Mesh>(ModelShapes::House(0xBF3B3B)));
    _diver = _stage->AddChild("Avatar");
    _diver->Add<AvatarContainer>(true).InitCustomizations(_inventoryManager->Avatar(),
                                                          _playerApi->PlayerFaction());
    // Waits unseen for Dive.
    _diver->SetActive(false);
    auto& earth = globe.Add<Earth>();
    _earth = earth;
    earth.sun = camera.Host();
    earth.marker2 = _home;
    earth.LatOffset = earth.LngOffset = 0;
    earth.runOnUpdate = true;

    _clouds->SetAlpha(0);
    _line->SetAlpha(0);
    _skipButton->Hide();
    OnTap(_skipButton, [this] {
        // Hidden first, so that a skip can't be asked for twice.
        _skipButton->Hide();
        _skip->ForceBeginSkipping();
    });
}

void FictionBridge::OnOpen(const Film& film) {
    _skipButton->Show(film.canSkip);
    _film = Play(film);
}

void FictionBridge::OnDestroy() {
    _skip->InterruptSkipping();
    if (_stage) _stage->Destroy();
}

Tween FictionBridge::Turn(float latitude, float longitude, float seconds) {
    // Both angles travel in one tween, from wherever the globe is now, and so arrive together.
    return Animate(*this, glm::vec2(_earth->latitude, _earth->longitude), glm::vec2(latitude, longitude),
                   seconds, [this](glm::vec2 at) { _earth->latitude = at.x, _earth->longitude = at.y; })
        .SetEase(Ease::InOutSine);
}
Tween FictionBridge::Approach(float distance, float seconds) {
    // Approaches overlap in Play. For newcomers the first takes 9 seconds, but the next one starts
    // after about 8.3, and both would move the camera at once.
    KillTweensOf(&_camera->Host());
    return MoveLocal(_camera->Host(), {0, 0, -distance}, seconds).SetEase(Ease::InOutSine);
}

// The player's own figure, down to their place.
void FictionBridge::Dive(float seconds) {
    // The figure starts five units ahead of the camera, wherever that is by now. From -27 it would
    // start at -22 and come down at -20 / 2 - 0.4 = -10.4, shrinking on its way.
    const float eye = _camera->Host().LocalPosition().z;
    _diver->SetActive(true);
    _diver->SetLocalPosition({0, -0.6f, eye + 5});
    _diver->SetLocalRotation(FromEuler({50, 0, 0}));
    _diver->SetLocalScale(glm::vec3(0.25f));
    _diver->Get<AvatarContainer>()->CharacterAnimator().Play("Drop");
    MoveLocal(*_diver, {0, 0, -kWidth / 2 - 0.4f}, seconds).SetEase(Ease::InOutSine);
    Scale(*_diver, glm::vec3(0.02f), seconds).SetEase(Ease::InOutSine);
}

Task<> FictionBridge::Tell(const char* line, float seconds) {
    _line->SetTextKey(line);
    // Not awaited, so fading in is part of `seconds`, while fading out comes on top: 3.4 makes 3.8
    // in all.
    Fade(*_line, 1, 0.5f);
    co_await Seconds(seconds);
    co_await Fade(*_line, 0, 0.4f);
}

// The film is taken by value, because this goes on after OnOpen has returned and its reference may
// be gone.
Task<> FictionBridge::Play(Film film) {
    auto& sound = Scope().Get<SoundManager>();
    const auto latitude = float(_map->LatestPlayerLatLng().Latitude);
    const auto longitude = float(_map->LatestPlayerLatLng().Longitude);
    _earth->latitude = 10;
    // Not wrapped at 180 degrees. For a player at -120 the first film starts at -270 and turns
    // steadily forward; from the equal angle 90 the tween would run backwards.
    _earth->longitude = longitude - (film.isFirst ? 150.f : 60.f);
    if (film.isFirst) {
        Approach(46, 9);
        Turn(15, longitude - 40, 6);
        co_await Seconds(0.5);
        co_await Tell("This is your world. You have walked it all your life.", 3.4f);
        co_await Tell("Wolves, Bears and Eagles build it anew, each season, tile by tile.", 3.6f);
    }
    // Turn doesn't kill an earlier one. The one above takes 6 seconds and is over by now, as the
    // words alone last 3.8 + 4.
    Turn(latitude, longitude, 2.5f);
    Approach(30, 2);
    co_await Seconds(2);
    Scale(*_home, glm::vec3(0.15f), 0.5f).SetEase(Ease::OutBack);
    sound.PlaySfx("sfx_intro_tutorial_wendra_land");
    Approach(27, 3.4f);
    if (film.isFirst)
        co_await Tell("And right here, somebody has been missing. You!", 2.6f);
    else
        co_await Seconds(0.6);
    sound.PlaySfx("wm_poi_whoosh_in");
    Dive(1.5f);
    co_await Seconds(0.5);
    // Takes the place of the ease set in Approach, so the fall gets faster up to its end.
    Approach(kGround, 1.6f).SetEase(Ease::InCubic);
    // 0.9 and the 0.7 of the clouds make 1.6, so they close just as the camera arrives.
    co_await Seconds(0.9);
    co_await Fade(*_clouds, 1, 0.7f);
    // Only now that the clouds hide it, or the picture would vanish in plain sight.
    _picture->Hide();
    _fadeSeconds = 0.9f;  // the clouds part over what comes
    Fire(FictionBridgeEnded{});
}

}  // namespace Orvex
