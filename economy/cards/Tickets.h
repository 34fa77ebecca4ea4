#pragma once

#include <string>

namespace Orvex {

// How long day tickets are still good, without whole days.
std::string TimeOfDayTickets();

}  // namespace Orvex
