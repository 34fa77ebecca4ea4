#pragma once

#include "protocol/telemetry/OrvexClientTelemetry.pb.h"

// For the .cpp of whoever records: the game's events by their own names.
namespace Orvex {
using namespace Ledgerline::Proto;
}
