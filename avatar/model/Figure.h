#pragma once

#include "avatar/model/Body.h"
#include "avatar/model/ClothingMappings.h"
#include "engine/core/Component.h"
#include "engine/motion/Animator.h"
#include "engine/render/PosedRenderer.h"

namespace Orvex {

// Somebody: wears what the tailor makes, is shaped by numbers and moved by the animator of its node. It looks
// along +z.
class Figure : public Component {
public:
    using Slot = Tailor::Slot;

    // Those that fill a picture need finer meshes than those on the map.
    explicit Figure(bool closeUp = false, const Body::Skeleton& skeleton = Body::kPerson)
        : _closeUp(closeUp), _skeleton(skeleton) {}

    Animator& CharacterAnimator() const { return *_animator; }
    std::optional<glm::vec3> lookAt;  // in the world
    bool talks = false;

    void Wear(Slot slot, const std::string& id);
    PosedRenderer& Part(Slot slot) const { return *_parts[slot]; }
    void SetCloth(Slot slot, const Color& color) { Part(slot).OwnMaterial(0).Set("_Color", color); }
    void SetSkin(Slot slot, const Color& color) { Part(slot).OwnMaterial(1).Set("_Color", color); }
    void SetEyes(const Color& color) { _eyes->OwnMaterial().Set("_Color", color); }

    // Poses it now. It does so by itself while a camera sees it.
    void Step(float seconds);

    void OnJoin() override;
    void OnStart() override;
    void OnDisable() override;
    void OnLateUpdate() override;

protected:
    Inject<ClothingMappings> _clothes;

private:
    // The animator's state, or steps as long as the way that the figure has come.
    Dials Move(float seconds);
    void Live(Dials& dials, float seconds);
    void Stand(const Dials& dials);

    Inject<ClipLibrary> _clips;
    const bool _closeUp;
    const Body::Skeleton& _skeleton;

    const Motions* _motions = nullptr;
    Ref<Animator> _animator;
    std::shared_ptr<Pose> _pose = std::make_shared<Pose>();
    std::array<Ref<PosedRenderer>, 4> _parts;
    Ref<PosedRenderer> _eyes;
    std::array<std::string, 4> _worn;

    std::string _state;
    Dials _from{}, _now{};
    std::optional<glm::vec3> _place;
    float _fade = 1, _life = 0, _blink = 2, _speed = 0, _steps = 0;
};

}  // namespace Orvex
