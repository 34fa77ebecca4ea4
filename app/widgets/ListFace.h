#pragma once

#include "app/startup/LoadingGraphic.h"

namespace Orvex {

// Stands where a list would be that has nothing to show: `Slot<ListFace> _face{this, "face"};`
class ListFace : public Component {
public:
    // The list is there.
    void Hide() { Host().SetActive(false); }
    void ShowLoading();
    // What will be here and, perhaps, the way to it.
    void ShowEmpty(std::string_view icon, const std::string& heading, const std::string& text,
                   const std::string& action = "", std::function<void()> then = nullptr);
    // Nothing is lost, and the player can try again.
    void ShowFailed(std::function<void()> retry,
                    const std::string& text = "Nothing is lost. Please try again.");

    void OnCreate() override;

private:
    void Show(bool isLoading);

    Slot<LoadingDots> _dots{this, "dots"};
    Slot<Picture> _picture{this, "picture"};
    Slot<Label> _heading{this, "heading"}, _text{this, "text"};
    Slot<Button> _actionButton{this, "actionButton"};
    std::function<void()> _then;
};

}  // namespace Orvex
