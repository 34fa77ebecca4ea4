#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "protocol/Forward.h"

namespace Orvex {

class PlayerApi;
class SettlementModel;

// The server has told who they are, or that nobody is.
struct CouncilLoaded {};

// Who leads the open settlement: the mayor, then the rest of the council. Empty until CouncilLoaded.
class SettlementCouncil : public Service {
public:
    SettlementCouncil();
    ~SettlementCouncil() override;

    const std::vector<Core::ClientPlayerProto>& Players() const { return _players; }
    void OnCreate() override;

private:
    void Update();
    Task<> Load(std::vector<std::string> ids);

    Inject<SettlementModel> _model;
    Inject<PlayerApi> _playerApi;
    std::vector<std::string> _ids;
    std::vector<Core::ClientPlayerProto> _players;
};

}  // namespace Orvex
