/*
 * Provides the name under which devices meet and joins a session with it. The field starts from
 * the stored name and stores its own on connecting; the provider adds the active scene's name and
 * makes bytes of both, which the join helper hands to the session that was initialized last.
 */
#include "sightframe/networking/helpers/SessionIDField.h"

#include <unicode/unistr.h>

#include "runtime/scenes/SceneManager.h"

namespace Sightframe {

void SessionIDField::OnStart() {
    // A stored ABC is offered as ABC1, and once that has connected, the next start offers ABC11.
    if (const std::string last = _settings->GetString(kKey); !last.empty()) SetValue(last + "1");
    _hub->DidInitialize.Add(*this, [this](IMultipeerNetworking& session) {
        // The first session is followed until it disconnects; others that begin meanwhile are
        // ignored.
        if (_networking) return;
        _networking = session;
        session.DidConnect.Add(*this, &SessionIDField::Remember);
        session.WillDisconnect.Add(*this, [this] { _networking = nullptr; });
    });
}
void SessionIDField::Remember() {
    if (!_networking) return;
    _settings->SetString(kKey, GetSessionID());
    _settings->Save();
}
std::string SessionIDField::GetSessionID() {
    if (Value().empty()) SetValue(DEFAULT_ID);
    return Value();
}

Bytes MultipeerTextFieldSessionIDProvider::SessionIdentifier() {
    const Node* scene = Scope().Get<Orvex::SceneManager>().Active();
    const auto name = icu::UnicodeString::fromUTF8(InputField->GetSessionID() + (scene ? scene->Name() : ""));
    Bytes bytes;
    for (int i = 0; i < name.length(); ++i) {
        // Each UTF-16 unit goes low byte first, so A becomes 65, 0.
        bytes.push_back(static_cast<uint8_t>(name[i]));
        bytes.push_back(static_cast<uint8_t>(name[i] >> 8));
    }
    return bytes;
}

void MultipeerJoinHelper::OnCreate() {
    _hub->DidInitialize.Add(*this, [this](IMultipeerNetworking& session) { _networking = session; });
}
void MultipeerJoinHelper::Join() {
    const Node& where = SearchObj ? *SearchObj : Host();
    auto* provider = where.GetInChildren<IMultipeerSessionIDProvider>();
    if (provider && _networking) _networking->Join(provider->SessionIdentifier());
}

}  // namespace Sightframe
