/*
 * Draws avatars into textures, for pictures or as sprites of a shared sheet. Requests wait in two
 * queues; OnUpdate takes them one by one, and TakePicture first looks for a texture of the same
 * look in ProfileTextures. If there is none, it dresses a model, lets the camera draw for one
 * frame and keeps the result. _updateLocked holds back the queues meanwhile, as the jobs share one
 * camera, its targets and the models.
 */
#include "avatar/ProfileTextureGenerator.h"

#include "app/widgets/DynamicSpriteSheet.h"
#include "avatar/AvatarContainer.h"
#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/ui/Graphic.h"
#include "protocol/inventory/OrvexInventory.pb.h"

namespace Orvex {

using Inventory::AvatarProto;

// Defined here because unique_ptr needs the whole DynamicSpriteSheet, which the header only
// declares.
ProfileTextures::ProfileTextures() = default;
ProfileTextures::~ProfileTextures() = default;

DynamicSpriteSheet& ProfileTextures::Sheet() {
    if (!_dynamicSpriteSheet) _dynamicSpriteSheet = std::make_unique<DynamicSpriteSheet>(2048, 512);
    return *_dynamicSpriteSheet;
}

std::shared_ptr<Texture> ProfileTextures::Find(const std::string& look) {
    const auto found = std::ranges::find(_kept, look, &decltype(_kept)::value_type::first);
    if (found == _kept.end()) return nullptr;
    // Moves the found entry to the front and those before it back by one: a, b, c becomes c, a, b
    // when c is asked for. So the last entry is the one unused for longest.
    std::rotate(_kept.begin(), found, found + 1);
    return _kept.front().second;
}

void ProfileTextures::Keep(std::string look, std::shared_ptr<Texture> texture) {
    constexpr size_t kMost = 32;
    // Doesn't look for the same key, so Find comes first. A 33rd entry pushes out the last;
    // whoever shares that texture still has it.
    _kept.emplace_front(std::move(look), std::move(texture));
    if (_kept.size() > kMost) _kept.pop_back();
}

ProfileTextureGenerator::~ProfileTextureGenerator() = default;

void ProfileTextureGenerator::OnCreate() {
    _rig = _studio->AddStage("ProfileTextureGenerator");
    _camera = _rig->Create<Camera>();
    _camera->SetEnabled(false);
    _camera->orthographic = true;
    _camera->clear = Camera::Clear::Color;
    _camera->background = kClear;
    _camera->shadows = false;
    _camera->Host().SetLocalRotation(FromEuler({4, 180, 0}));
    _renderTexture = Texture::CreateTarget({512, 512}, 4);
    _fullRenderTexture = Texture::CreateTarget({768, 1024}, 4);
}

void ProfileTextureGenerator::OnDestroy() {
    if (_rig) _rig->Destroy();
}

int ProfileTextureGenerator::Add(std::deque<Profile>& queue, Profile job) {
    // A picture used again for another person drops its older request in this queue, so only the
    // newest is drawn. Requests with a callback have no picture and stay.
    if (job.ProfileImage)
        std::erase_if(queue, [&](const Profile& other) { return other.ProfileImage == job.ProfileImage; });
    job.JobId = ++_nextJobId;
    queue.push_back(std::move(job));
    return _nextJobId;
}

// Null for the avatar of a message that has none.
static std::shared_ptr<const AvatarProto> Given(const AvatarProto& avatar) {
    // Compares addresses, so an avatar that is set but empty is still drawn. The copy outlives the
    // caller's message, as the job runs later.
    return &avatar == &AvatarProto::default_instance() ? nullptr : std::make_shared<AvatarProto>(avatar);
}

int ProfileTextureGenerator::SetProfileImage(Picture& image, const AvatarProto& avatar,
                                             Faction::FactionColor faction) {
    return Add(_small, {.ProfileImage = image, .ProfileAvatar = Given(avatar), .Faction = faction});
}
int ProfileTextureGenerator::SetProfileImageLarge(Picture& image, const AvatarProto& avatar,
                                                  Faction::FactionColor faction) {
    return Add(_large, {.ProfileImage = image,
                        .ProfileAvatar = Given(avatar),
                        .Faction = faction,
                        .framing = Framing::Whole});
}
int ProfileTextureGenerator::SetClothingImage(Picture& image, const AvatarProto& avatar,
                                              Faction::FactionColor faction,
                                              Inventory::AvatarChannelType channel) {
    const Framing framing = channel == Inventory::UPPER_BODY   ? Framing::Torso
                            : channel == Inventory::LOWER_BODY ? Framing::Legs
                                                               : Framing::Head;
    return Add(
        _small,
        {.ProfileImage = image, .ProfileAvatar = Given(avatar), .Faction = faction, .framing = framing});
}
int ProfileTextureGenerator::TakeProfileSprite(const AvatarProto& avatar, Faction::FactionColor faction,
                                               OnComplete onComplete) {
    return Add(_small,
               {.ProfileAvatar = Given(avatar), .Faction = faction, .onComplete = std::move(onComplete)});
}
void ProfileTextureGenerator::ReturnProfileSprite(const std::optional<Sprite>& sprite) {
    if (sprite) _textures->Sheet().ReturnSprite(*sprite);
}

void ProfileTextureGenerator::OnUpdate() {
    // Small ones go first. Looks already kept don't set the lock, so several can be served in one
    // frame; the first that must be drawn ends the loop until its texture is read.
    for (std::deque<Profile>* queue : {&_small, &_large})
        while (!queue->empty() && !_updateLocked) {
            Profile job = std::move(queue->front());
            queue->pop_front();
            TakePicture(std::move(job));
        }
}

AvatarContainer& ProfileTextureGenerator::Model(int32_t gender) {
    Ref<AvatarContainer>& model = _genderAvatarContainerCache[gender];
    if (!model) model = _rig->Create<AvatarContainer>(true);
    return *model;
}

Task<> ProfileTextureGenerator::TakePicture(Profile job) {
    if (job.ProfileImage && !job.ProfileAvatar) job.ProfileImage->SetOverride(nullptr);
    // Without a picture or a callback a job ends here, except for Shoulders, which are drawn and
    // kept for whoever asks next.
    const bool wanted = job.ProfileImage || job.onComplete;
    if (!job.ProfileAvatar || (job.framing != Framing::Shoulders && !wanted)) co_return;
    // Faction and framing belong to the key, or a head could be served where the whole figure was
    // asked for.
    const std::string look =
        job.ProfileAvatar->SerializeAsString() + char('0' + job.Faction) + char(job.framing);
    std::shared_ptr<Texture> texture = _textures->Find(look);
    if (!texture) {
        _updateLocked = true;
        AvatarContainer& model = Model(job.ProfileAvatar->gender());
        model.Host().SetActive(true);
        if (job.framing == Framing::Shoulders) model.CharacterAnimator().SetTrigger("Portrait");
        Log::Guard("Portrait", [&] { model.InitCustomizations(*job.ProfileAvatar, job.Faction); });
        model.Step(0);
        // Half of what is in view, and the eye's height.
        static constexpr struct {
            float size, height;
        } kPlaces[] = {{2.35f, 7.3f}, {4.9f, 5.4f}, {1.75f, 8.1f}, {1.6f, 5.0f}, {2.1f, 3.2f}};
        // kPlaces follows the order of Framing: Whole is 1 and gets 4.9 and 5.4, so 9.8 units of
        // height are in view. A new framing needs its own entry.
        const auto& place = kPlaces[size_t(job.framing)];
        _camera->target = job.framing == Framing::Whole ? _fullRenderTexture : _renderTexture;
        _camera->orthographicSize = place.size;
        _camera->Host().SetLocalPosition({0, place.height, 20});
        _camera->SetEnabled(true);
        co_await EndOfFrame();
        _camera->SetEnabled(false);
        // The models share one stage, and one left active would stand in the next picture.
        model.Host().SetActive(false);
        // The next job draws over the target, so its content goes to a texture of its own.
        texture = std::make_shared<Texture>(_camera->target->Read());
        _textures->Keep(look, texture);
        _updateLocked = false;
    }
    if (job.ProfileImage) job.ProfileImage->SetTexture(texture);
    if (job.onComplete) job.onComplete(job.JobId, _textures->Sheet().GetSprite(*texture));
}

}  // namespace Orvex
