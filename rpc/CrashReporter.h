#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

namespace google::protobuf {
class Message;
}

namespace Orvex {

// Reports a failure with its details to the developers. On this machine it becomes an error line in the
// log.
void ReportCrash(std::string_view failure,
                 std::initializer_list<std::pair<std::string_view, std::string>> details);

// By which players who tell us of a failure find it there.
void SetCrashUserId(std::string userId);

// A message as JSON, without what is nobody's business: where players are, how to reach them, what proves who
// they are.
std::string DiscreetJson(const google::protobuf::Message& message);

}  // namespace Orvex
