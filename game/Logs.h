#pragma once

namespace Orvex {

// Brings what the platform's packages log, each in its own way, into the one log.
void ConnectLogs();

}  // namespace Orvex
