#include "app/screens/Screen.h"

namespace Orvex {

// What a hometown is for.
class GoldenSettlementInfoUi : public Screen {
public:
    void OnCreate() override { OnTap(_closeButton, &GoldenSettlementInfoUi::GoBack); }

private:
    Slot<Button> _closeButton{this, "closeButton"};
};

static const ShownBy<GoldenSettlementInfoUi> kInfo{"GoldenSettlementInfo", ScreenEntry::Visible};

}  // namespace Orvex
