/*
 * Builds the text that goes to the log when something fails, and JSON of messages with private
 * fields taken out. DiscreetJson works on a clone: ClearPrivate walks it recursively and asks
 * IsPrivate about each field that is set. ReportCrash joins failure, details and the user id
 * stored earlier by SetCrashUserId into one line.
 */
#include "rpc/CrashReporter.h"

#include <google/protobuf/message.h>

#include "engine/core/Log.h"
#include "runtime/messages/Message.h"

namespace Orvex {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

static bool IsPrivate(const FieldDescriptor& field) {
    static const std::set<std::string, std::less<>> kPrivate{
        "lat",    "lon",    "lng",      "latitude", "longitude",   "latlng",    "address",  "cell",
        "cells",  "cellid", "s2",       "polygon",  "polygons",    "polylines", "geometry", "email",
        "emails", "phone",  "password", "token",    "credentials", "user_info"};
    const std::string& name = field.name();
    // Bytes are messages inside the message: they may hold anything.
    if (field.type() == FieldDescriptor::TYPE_BYTES || kPrivate.contains(name)) return true;
    // Tests each part between underscores as a whole word: player_lat is private through lat, but
    // latency is not. Names that hold an underscore themselves, such as user_info, match only in
    // the whole-name test above.
    for (size_t start = 0; start < name.size();) {
        const size_t end = std::min(name.find('_', start), name.size());
        if (kPrivate.contains(std::string_view(name).substr(start, end - start))) return true;
        // After the last part, end is the name's size, so start passes it and the loop stops.
        start = end + 1;
    }
    return false;
}

static void ClearPrivate(Message& message) {
    const auto& reflection = *message.GetReflection();
    // The list is complete before anything is cleared, so ClearField cannot disturb the loop.
    // Unset fields are not in it.
    std::vector<const FieldDescriptor*> fields;
    reflection.ListFields(message, &fields);
    for (const FieldDescriptor* field : fields) {
        if (IsPrivate(*field)) {
            // Clearing a private message field drops all that is beneath it, so there is no need
            // to descend.
            reflection.ClearField(&message, field);
        } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
            if (!field->is_repeated()) ClearPrivate(*reflection.MutableMessage(&message, field));
            for (int i = 0; field->is_repeated() && i < reflection.FieldSize(message, field); ++i)
                ClearPrivate(*reflection.MutableRepeatedMessage(&message, field, i));
        }
    }
}

std::string DiscreetJson(const Message& message) {
    const auto told = CloneMessage(message);
    ClearPrivate(*told);
    return MessageJson(*told);
}

// A static inside a function exists from its first use on, whichever source file asks first.
static std::string& CrashUserId() {
    static std::string userId;
    return userId;
}
void SetCrashUserId(std::string userId) { CrashUserId() = std::move(userId); }

void ReportCrash(std::string_view failure,
                 std::initializer_list<std::pair<std::string_view, std::string>> details) {
    std::string report(failure);
    // Each += returns the report itself, so the chain appends in order. Failure Timeout with
    // Method 5, an empty Note and user u1 becomes "Timeout; Method 5; User u1".
    for (const auto& [key, value] : details)
        if (!value.empty()) (((report += "; ") += key) += " ") += value;
    if (!CrashUserId().empty()) report += "; User " + CrashUserId();
    Engine::Log::Error(report);
}

}  // namespace Orvex
