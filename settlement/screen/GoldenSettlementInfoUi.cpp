/*
 * Shows a rendered picture of the hometown and goes back when the close button is tapped; kRow
 * ties the screen to kHometownInfo.
 */
#include "app/screens/Screen.h"
#include "settlement/SettlementSignals.h"
#include "settlement/map/GoldenSettlementPoiPreviewer.h"

namespace Orvex {

// What a hometown is for.
class GoldenSettlementInfoUi : public Screen {
public:
    void OnCreate() override {
        OnTap(_closeButton, &GoldenSettlementInfoUi::GoBack);
        // The previewer may have no picture to give, and then the element keeps what it has.
        if (auto picture = _previewer->Render()) _picture->SetTexture(std::move(picture));
    }

private:
    Slot<Picture> _picture{this, "townPicture"};
    Slot<Button> _closeButton{this, "closeButton"};
    Inject<GoldenSettlementPoiPreviewer> _previewer;
};

static const ShownBy<GoldenSettlementInfoUi> kRow{kHometownInfo,
                                                  {.behind = Behind::Screen, .music = std::nullopt}};

}  // namespace Orvex
