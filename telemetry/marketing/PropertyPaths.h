#pragma once

#include <filesystem>
#include <span>
#include <vector>

#include "engine/data/InsertionMap.h"
#include "telemetry/marketing/ClientLibraries.h"

namespace google::protobuf {
class Message;
}

namespace Corvane::Platform::Marketing {

// Which properties of a message somebody may know: those on these paths, by the message's name. A path names
// a property for each level; below its end every property counts.
using PropertyPath = std::vector<std::string>;
using PropertyPaths = InsertionMap<std::string, std::vector<PropertyPath>>;

// From the elements of an XML file, such as "/ApprovedList/PelloraApprovedEvent". An element says
// "LevelUpTelemetryProto_CurrentLevel". Raises a failure when the file is no XML.
PropertyPaths LoadPropertyPathsFromXml(const std::filesystem::path& file, const char* xmlNodeName);

// In the order of their declaration. The key of a nested property is "Outer_Inner".
std::vector<std::pair<std::string, PropertyValue>> ParseProperties(const google::protobuf::Message& message,
                                                                   std::span<const std::string> path);

// What says nothing: "", "0", "false", 0 and false. A fraction always counts.
bool IsDefault(const PropertyValue& value);

}  // namespace Corvane::Platform::Marketing
