#include "settlement/Install.h"

#include "settlement/board/SettlementModel.h"

namespace Orvex {

void InstallSettlement(Container& scene) { scene.Single<SettlementModel>(); }

}  // namespace Orvex
