#pragma once

#include <functional>
#include <string>

#include "engine/text/DateTime.h"

namespace Orvex::Week {

// Scores and terms of office end on Saturdays at 02:00 UTC.
Engine::Ticks TimeToEnd(Engine::DateTime now);

struct Parts {
    explicit Parts(Engine::Ticks span);  // nothing is left of a time that has passed
    int days, hours, minutes, seconds;
};

// The largest unit and the one below: "2d : 0h".
std::string ShortText(Engine::Ticks span);
// "2d 0h 31m"
std::string TermText(Engine::Ticks span);
// "2 days, 1 hour"; what is zero behind the comma is left out. Each part is a text of its own for the one who
// translates: "{0} days".
std::string LongText(Engine::Ticks span, const std::function<std::string(std::string)>& translate);

}  // namespace Orvex::Week
