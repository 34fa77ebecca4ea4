#pragma once

#include "app/screens/Dialog.h"
#include "app/widgets/Carousel.h"

namespace Orvex {

// What is told in front of the player before it is asked. Texts are keys.
struct OnboardingPage {
    std::string picture, title, text, note;
    std::string yes = "onboarding_next", no = "";  // of its buttons; the last page has both
    std::string setting = "";                      // a switch, on at first
    std::string link = "";                         // to learn more
    bool hasSample = false;                        // shows an invitation
};

// A page for the carousel.
class OnboardingPageView : public Component {
public:
    void Show(const OnboardingPage& page);

    Slot<Toggle> setting{this, "setting"};
    Slot<Button> learnMoreButton{this, "learnMoreButton"};

private:
    Slot<Picture> _emblem{this, "emblem"};
    Slot<Label> _title{this, "title"}, _text{this, "text"}, _note{this, "note"};
    Slot<Element> _sample{this, "sample"};
};

// Leads through pages with a question on the last. The back key leads to the page before, and from the first
// one nowhere.
class OnboardingPages : public Dialog {
public:
    struct Answer {
        bool isYes = false;
        bool isSettingOn = true;
    };
    Task<Answer> Run(std::vector<OnboardingPage> pages);

private:
    void ShowPlace();

    Slot<Carousel> _carousel{this, "carousel"};
    Slot<Row> _dots{this, "dots"};
    Slot<Button> _backButton{this, "backButton"}, _yesButton{this, "yesButton"}, _noButton{this, "noButton"};
    std::vector<OnboardingPage> _pages;
};

}  // namespace Orvex
