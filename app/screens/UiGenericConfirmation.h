#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// Asks the player something, one question at a time.
struct GenericConfirmationSignal {
    std::string TitleText = {}, DescriptionText = {};
    std::string PrimaryButtonText = {};  // "Ok" when empty
    std::function<void()> OnPrimaryClick = {};
    bool HasSecondaryButton = false;
    std::string SecondaryButtonText = {};  // "Cancel" when empty
    std::function<void()> OnSecondaryClick = {};
    Ref<const Owner> Asker = {};  // whose end takes the question back
};

// The dialog for these questions.
class UiGenericConfirmation : public Component {
public:
    void OnJoin() override;
    void OnCreate() override;
    void OnUpdate() override;

    float transitionDistance = 120;
    float transitionInDuration = 0.25f, transitionOutDuration = 0.2f;
    Ease transitionInEase = Ease::OutCubic, transitionOutEase = Ease::OutQuad;

private:
    void OnConfirmationSignal(const GenericConfirmationSignal& signal);
    void Answer(std::function<void()> GenericConfirmationSignal::*callback);
    void Close();

    Slot<Element> _contentTransform{this, "contentTransform"};
    Slot<Label> _title{this, "title"}, _description{this, "description"};
    Slot<Button> _secondaryButton{this, "secondaryButton"}, _primaryButton{this, "primaryButton"};

    Ref<CanvasGroup> _group;
    Tween _fade, _slide;
    std::optional<GenericConfirmationSignal> _activeSignal;
    bool _hasAsker = false;
};

}  // namespace Orvex
