#pragma once

#include "app/screens/Screen.h"
#include "rpc/UntilAnswered.h"
#include "world/objects/MapEntity.h"
#include "world/objects/panels/PoiBannerUi.h"

namespace Orvex {

// The sheet of a place on the map, with its banner, what something costs, and a line that tells what went
// wrong.
//   void OnCreate() override { PoiPanel::OnCreate(); OnTap(_useButton, &TotemInteractionUi::Use); }
//   Task<> Use() {
//       const bool isSent = co_await Ask([this] { return _totems->PlaceTotem(_poiId); });
//       if (isSent) Leave();
//   }
//   void Refresh() override { ShowCost(...); }
class PoiPanel : public ScreenFor<MapEntity> {
public:
    void OnCreate() override;
    void OnBackKey() override { Leave(); }

protected:
    // Everything that depends on the range and on what the player has. Called whenever one of them may have
    // changed, but not while something is asked or the panel leaves.
    virtual void Refresh() {}
    void Update();

    // Nothing can be pressed until the answer is there. For what the server lets the totem do again without
    // paying: as long as no answer comes, it is asked anew. A refusal is told; true after a good one, with
    // which the panel stays busy until it leaves.
    template <class Send>
    Task<bool> Ask(Send send) {
        SetBusy(true);
        const auto reply = co_await UntilAnswered(*this, std::move(send));
        if (reply.Success()) co_return true;
        ShowFailure(reply.ResultName());
        co_return false;
    }
    void ShowFailure(std::string_view result);
    void SetBusy(bool busy);
    bool IsBusy() const { return _isBusy; }
    void ShowStatus(std::string key);
    // In totem tokens; those who have less are told by the guide, in that text.
    void ShowCost(int tokens, bool hasEnough, const char* tooFew);
    // Fills and shows the banner.
    void ShowPlace(const Rpc::StaticMapEntity& place);
    void Leave();

    float _restSeconds = 0.3f;                    // without a tap after it has left
    Slot<CanvasGroup> _actions{this, "actions"};  // what can be pressed
    Slot<Button> _closeButton{this, "closeButton"};

private:
    Slot<PoiBannerUi> _banner{this, "banner"};
    Slot<Label> _status{this, "status"}, _cost{this, "cost"}, _hint{this, "hint"};
    Slot<Element> _busy{this, "busy"};
    Tween _statusFade;
    bool _isBusy = false, _isLeaving = false;
};

}  // namespace Orvex
