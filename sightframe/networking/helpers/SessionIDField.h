#pragma once

#include "engine/device/StoredSettings.h"
#include "engine/ui/TextField.h"
#include "sightframe/networking/MultipeerNetworking.h"

namespace Sightframe {

// For the name of a session. It remembers the last one that there was, and offers one after that.
class SessionIDField : public TextField {
public:
    static constexpr const char* DEFAULT_ID = "ABC";
    // The default when the player has written nothing.
    std::string GetSessionID();

    void OnStart() override;

private:
    static constexpr const char* kKey = "sessionID";
    void Remember();

    Inject<MultipeerNetworking> _hub;
    Inject<StoredSettings> _settings;
    Ref<IMultipeerNetworking> _networking;
};

// Says which session to join.
class IMultipeerSessionIDProvider {
public:
    virtual ~IMultipeerSessionIDProvider() = default;
    virtual Bytes SessionIdentifier() = 0;
};

// What stands in the field, with the name of the scene: each scene has its own sessions.
class MultipeerTextFieldSessionIDProvider : public Component, public IMultipeerSessionIDProvider {
public:
    Ref<SessionIDField> InputField;
    Bytes SessionIdentifier() override;
};

// Joins the latest session with what a provider on its node, or below, says.
class MultipeerJoinHelper : public Component {
public:
    Ref<Node> SearchObj;  // where to look for it instead
    void Join();

    void OnCreate() override;

private:
    Inject<MultipeerNetworking> _hub;
    Ref<IMultipeerNetworking> _networking;
};

}  // namespace Sightframe
