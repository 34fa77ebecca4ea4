#pragma once

#include "engine/core/Container.h"
#include "telemetry/marketing/ClientLibraries.h"

namespace Orvex::StandIns {

namespace Marketing = Corvane::Platform::Marketing;

// What the libraries for marketing, attribution and notifications were told, a line for each call.
class ClientLibraries {
public:
    ClientLibraries();
    ~ClientLibraries();

    // For the game's scope; this outlives it.
    void Install(Container& scope);

    std::vector<std::string> calls;

    // By which messages find this phone now.
    std::string PushToken() const;
    // The player taps a message that lies on the phone.
    void TapMessage(const std::map<std::string, std::string>& data);

private:
    class Pellora;
    class Attribution;
    class Push;
    class PhoneLog;

    void Note(std::string call);

    const std::unique_ptr<Pellora> _pellora;
    const std::unique_ptr<Attribution> _attribution;
    const std::unique_ptr<Push> _push;
    const std::unique_ptr<PhoneLog> _log;
};

}  // namespace Orvex::StandIns
