#pragma once

#include <deque>
#include <map>

#include "avatar/AvatarStudio.h"
#include "avatar/UniversalAvatarSettings.h"
#include "engine/paint/Sprite.h"
#include "protocol/Forward.h"

namespace Engine {
class Camera;
class Picture;
}  // namespace Engine

namespace Orvex {

class AvatarContainer;
class DynamicSpriteSheet;

// The portraits that were drawn last, for whoever wants to see those people again.
class ProfileTextures : public Service {
public:
    ProfileTextures();
    ~ProfileTextures() override;

    std::shared_ptr<Texture> Find(const std::string& look);
    void Keep(std::string look, std::shared_ptr<Texture> texture);
    DynamicSpriteSheet& Sheet();  // made for the first who asks

private:
    std::deque<std::pair<std::string, std::shared_ptr<Texture>>> _kept;  // the latest first
    std::unique_ptr<DynamicSpriteSheet> _dynamicSpriteSheet;
};

// Takes portraits of people for lists and profiles, one a frame. Each request has a number, from 1 on. What
// a picture was to show before is forgotten; without an avatar it shows nobody.
class ProfileTextureGenerator : public Component {
public:
    ~ProfileTextureGenerator() override;

    // Head and shoulders.
    int SetProfileImage(Picture& image, const Inventory::AvatarProto& avatar, Faction::FactionColor faction);
    // From head to foot.
    int SetProfileImageLarge(Picture& image, const Inventory::AvatarProto& avatar,
                             Faction::FactionColor faction);
    // What somebody wears there.
    int SetClothingImage(Picture& image, const Inventory::AvatarProto& avatar, Faction::FactionColor faction,
                         Inventory::AvatarChannelType channel);

    // For long lists: a cell of a sheet that all share, to be given back. There are 16; without a free one
    // the callback gets none.
    using OnComplete = std::function<void(int jobId, std::optional<Sprite> sprite)>;
    int TakeProfileSprite(const Inventory::AvatarProto& avatar, Faction::FactionColor faction,
                          OnComplete onComplete);
    void ReturnProfileSprite(const std::optional<Sprite>& sprite);

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    enum class Framing : char { Shoulders, Whole, Head, Torso, Legs };
    struct Profile {
        int JobId;
        Ref<Picture> ProfileImage;
        std::shared_ptr<const Inventory::AvatarProto> ProfileAvatar;
        Faction::FactionColor Faction;
        OnComplete onComplete;
        Framing framing = Framing::Shoulders;
    };

    int Add(std::deque<Profile>& queue, Profile job);
    Task<> TakePicture(Profile job);
    AvatarContainer& Model(int32_t gender);

    Inject<AvatarStudio> _studio;
    Inject<ProfileTextures> _textures;
    std::deque<Profile> _small, _large;
    Ref<Node> _rig;
    Ref<Camera> _camera;
    std::shared_ptr<Texture> _renderTexture, _fullRenderTexture;
    std::map<int32_t, Ref<AvatarContainer>> _genderAvatarContainerCache;
    int _nextJobId = 0;
    bool _updateLocked = false;
};

}  // namespace Orvex
