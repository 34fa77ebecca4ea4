#include "app/screens/Screen.h"
#include "progression/profile/AchievementsTabUI.h"

namespace Orvex {

// The achievements on a screen of their own, for as long as the profile has none.
class AchievementsScreen : public Screen {
    void OnCreate() override {
        OnTap(_backButton, &AchievementsScreen::GoBack);
        _page->ShowPlain();
    }
    void OnOpen() override { _page->Introduce(); }

    Slot<Button> _backButton{this, "backButton"};
    Slot<AchievementsTabUI> _page{this, "page"};
};
static const ShownBy<AchievementsScreen> kRow{kAchievements};

}  // namespace Orvex
