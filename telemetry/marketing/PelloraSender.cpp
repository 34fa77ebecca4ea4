/*
 * Passes on to PelloraWrapper those parts of an event that the approved list names. OnCreate loads
 * the list into two maps by message name, one for event properties and one for user attributes,
 * and SendApproved looks up each event in both. The settings handler keeps the wrapper's user in
 * step with the downloaded settings.
 */
#include "telemetry/marketing/PelloraSender.h"

#include <google/protobuf/message.h>

#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "protocol/telemetry/ClientTelemetrySettings.pb.h"
#include "telemetry/Channels.h"
#include "telemetry/ClientTelemetrySettings.h"
#include "telemetry/marketing/PelloraWrapper.h"

namespace Corvane::Platform::Marketing {

using Analytics::Telemetry::ClientTelemetryClientSettingsProto;

void PelloraSender::OnCreate() {
    _settings->ClientTelemetrySettingsUpdated.Add(*this, &PelloraSender::OnSettingsUpdated);
    // When copying or reading throws, the maps not yet assigned stay empty, and an empty map
    // approves nothing.
    Engine::Log::Guard("Setting up Pellora approved events.", [this] {
        const auto list = _files->Data() / kApprovedList;
        Files::Copy(_files->Shipped() / kApprovedList, list);
        _approvedEvents = LoadPropertyPathsFromXml(list, "/ApprovedList/PelloraApprovedEvent");
        _approvedAttributes = LoadPropertyPathsFromXml(list, "/ApprovedList/PelloraApprovedAttribute");
    });
}

void PelloraSender::OnSettingsUpdated(const ClientTelemetryClientSettingsProto& old,
                                      const ClientTelemetryClientSettingsProto& settings) {
    const std::string& id = settings.player_external_pellora_id();
    // Opting out comes before the id, so a new id that arrives together with it logs nobody in.
    if (_settings->PlayerOptedOut())
        _wrapper->GameLogout();
    else if (id != old.player_external_pellora_id() && !id.empty())
        _wrapper->ChangeUser(id, true);
}

void PelloraSender::SendApproved(const google::protobuf::Message& event) {
    if (!_wrapper->SdkCallEnabled() || _settings->Current()->disable_pellora_sending()) return;
    const std::string& name = event.GetDescriptor()->name();
    const auto forEach = [&](const PropertyPaths& approved, auto&& tell) {
        const auto paths = approved.find(name);
        // A message that isn't on the list sends nothing.
        if (paths == approved.end()) return;
        for (const PropertyPath& path : paths->second)
            for (const auto& [key, value] : ParseProperties(event, path))
                if (!IsDefault(value)) tell(key, value);
    };
    Properties properties;
    // All approved paths are gathered into one event, where a key found by two paths appears once.
    forEach(_approvedEvents, [&](const auto& key, const auto& value) { properties[key] = value; });
    if (!properties.empty()) _wrapper->LogCustomEvent(name, properties);
    // Attributes belong to the user and not to an event, so the message name goes in front:
    // CurrentLevel of LevelUpTelemetryProto becomes "LevelUpTelemetryProto_CurrentLevel".
    forEach(_approvedAttributes, [&](const auto& key, const auto& value) {
        _wrapper->SetCustomUserAttribute(name + "_" + key, value);
    });
}

}  // namespace Corvane::Platform::Marketing
