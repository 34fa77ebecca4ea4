#pragma once

#include "app/screens/ScreenHistoryManager.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

class HelpDeskManager;
class SafetyApi;

// Of the notices that the whole game shows.
enum class WarningType {
    LoadingScreen,
    GameLaunch,
    TooFast,
    CheatNotice,
    CheatAcknowledgement,
    AccessSuspended,
    AccessAcknowledgement,
    AccessDenied,
    AugmentedReality,
    FriendInvite,
    Weather,
    FacebookFriends,
    GameLaunchDanger,
    GameLaunchTresspass,
    GameLaunchDriving,
    DailyGoldLimit,
    Pacewell,
    PacewellPermissions,
    PacewellConfirmed,
    InternetConnection,
    LocationServices,
    GpsSpoof
};

// A notice over everything that the player has to accept.
//   _warnings->Create(WarningType::Weather).OkSelected.Add(*this, &Quest::GoOn);
class WarningUi : public Component {
public:
    class Factory;

    explicit WarningUi(WarningType type) : Type(type) {}

    const WarningType Type;
    HandlerList<> OkSelected;

    virtual void OnOk();
    void HideOk() { _okButton->Hide(); }
    // How the server calls it; unset for those that it does not count.
    Safety::WarningType GetServerWarningType() const;

    void OnJoin() override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    void Accept();
    void LearnMorePressed();

    Slot<Picture> _warningIcon{this, "warningIcon"};
    Slot<Label> _warningTitle{this, "warningTitle"}, _warningText{this, "warningText"};
    Slot<Button> _okButton{this, "okButton"}, _learnMoreButton{this, "learnMoreButton"};
    Inject<ScreenHistoryManager> _screenHistory;
    Inject<SafetyApi> _safetyApi{Need::Optional};
    Inject<HelpDeskManager> _helpDesk{Need::Optional};
};

class WarningUi::Factory : public Service {
public:
    WarningUi& Create(WarningType type);
    // Null when none of that kind shows.
    WarningUi* Find(WarningType type) const;

private:
    Inject<Node> _scene;
};

}  // namespace Orvex
