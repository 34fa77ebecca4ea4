/*
 * Turns a list of approved paths and a protobuf message into named values.
 * LoadPropertyPathsFromXml splits each entry into a message name and a path, and ParseProperties
 * walks a message by reflection along such a path, calling itself for nested messages. The names
 * it compares and returns are made from the JSON names with a capital first letter, so entries in
 * the list must be spelled that way: current_level is "CurrentLevel".
 */
#include "telemetry/marketing/PropertyPaths.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>
#include <google/protobuf/text_format.h>

#include <pugixml.hpp>

#include "engine/text/Culture.h"
#include "runtime/text/FirstChar.h"

namespace Corvane::Platform::Marketing {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

namespace {

PropertyPath Split(std::string_view text) {
    PropertyPath parts;
    // The condition includes the end of the text, so the result has at least one part: "" gives
    // one empty part and "A_" gives "A" and "". Callers rely on this when they use front().
    for (size_t start = 0; start <= text.size();) {
        const size_t end = std::min(text.find('_', start), text.size());
        parts.emplace_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

template <class Narrow>
PropertyValue Number(auto value) {
    // 5 as a 64-bit number becomes an int32_t, while 5000000000 keeps its type. This matters for
    // user attributes, where PelloraWrapper leaves out 64-bit values.
    if (std::in_range<Narrow>(value)) return Narrow(value);
    return value;
}

PropertyValue ValueOf(const Message& message, const FieldDescriptor& field) {
    const auto& fields = *message.GetReflection();
    // A list becomes a single text, such as "[ 1, 2 ]", because PropertyValue has no type for
    // lists. This has to come before the switch, whose getters are for single fields only.
    if (field.is_repeated()) {
        std::string text;
        for (int i = 0; i < fields.FieldSize(message, &field); ++i) {
            std::string entry;
            google::protobuf::TextFormat::PrintFieldValueToString(message, &field, i, &entry);
            text += (i ? ", " : "") + entry;
        }
        return "[ " + text + " ]";
    }
    switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_BOOL:
            return fields.GetBool(message, &field);
        case FieldDescriptor::CPPTYPE_INT32:
            return fields.GetInt32(message, &field);
        case FieldDescriptor::CPPTYPE_INT64:
            return Number<int32_t>(fields.GetInt64(message, &field));
        case FieldDescriptor::CPPTYPE_UINT32:
            // Widened first, since PropertyValue has no unsigned 32-bit type: 3000000000 is too
            // large for int32_t and stays a uint64_t.
            return Number<int32_t>(uint64_t(fields.GetUInt32(message, &field)));
        case FieldDescriptor::CPPTYPE_UINT64:
            return Number<int32_t>(fields.GetUInt64(message, &field));
        case FieldDescriptor::CPPTYPE_FLOAT:
            return double(fields.GetFloat(message, &field));
        case FieldDescriptor::CPPTYPE_DOUBLE:
            return fields.GetDouble(message, &field);
        case FieldDescriptor::CPPTYPE_ENUM:
            return fields.GetEnum(message, &field)->name();
        // Strings and bytes end up here. Single messages don't, as ParseProperties goes into them
        // itself.
        default:
            return fields.GetString(message, &field);
    }
}

}  // namespace

PropertyPaths LoadPropertyPathsFromXml(const std::filesystem::path& file, const char* xmlNodeName) {
    pugi::xml_document document;
    if (const auto result = document.load_file(file.c_str()); !result)
        throw std::runtime_error(file.string() + ": " + result.description());
    PropertyPaths paths;
    for (const auto& node : document.select_nodes(xmlNodeName)) {
        PropertyPath path = Split(node.node().text().get());
        // An element without text, or one that starts with "_", names no message.
        if (path.front().empty()) continue;
        // Copied before the first part is erased from the path.
        // "LevelUpTelemetryProto_CurrentLevel" leaves the path "CurrentLevel" under
        // "LevelUpTelemetryProto"; a message name alone leaves an empty path, which approves the
        // whole message.
        const std::string name = path.front();
        path.erase(path.begin());
        paths[name].push_back(std::move(path));
    }
    return paths;
}

std::vector<std::pair<std::string, PropertyValue>> ParseProperties(const Message& message,
                                                                   std::span<const std::string> path) {
    std::vector<std::pair<std::string, PropertyValue>> properties;
    const auto& type = *message.GetDescriptor();
    // An empty path stays empty on the way down, which is how everything below its end comes to
    // match.
    const auto below = path.empty() ? path : path.subspan(1);
    const auto isOnPath = [&](const std::string& name) { return path.empty() || path[0] == name; };
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor& field = *type.field(i);
        const std::string name = Orvex::Utils::FirstCharToUpper(field.json_name());
        if (!isOnPath(name)) continue;
        if (field.cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE || field.is_repeated()) {
            properties.emplace_back(name, ValueOf(message, field));
        } else if (message.GetReflection()->HasField(message, &field)) {
            for (auto& [key, value] :
                 ParseProperties(message.GetReflection()->GetMessage(message, &field), below))
                properties.emplace_back(name + "_" + key, std::move(value));
        }
    }
    // Each oneof also tells which of its fields is set: a oneof reward_type gives "RewardTypeCase"
    // with the field's name, or "None". Counting only the real ones leaves out those that protobuf
    // makes up for optional fields.
    for (int i = 0; i < type.real_oneof_decl_count(); ++i) {
        const auto& choice = *type.oneof_decl(i);
        std::string name;
        for (const std::string& word : Split(choice.name())) name += Orvex::Utils::FirstCharToUpper(word);
        name += "Case";
        const auto* chosen = message.GetReflection()->GetOneofFieldDescriptor(message, &choice);
        if (isOnPath(name))
            properties.emplace_back(name,
                                    chosen ? Orvex::Utils::FirstCharToUpper(chosen->json_name()) : "None");
    }
    return properties;
}

// Enums arrive here as their names, so a value numbered 0 is not dropped for being zero.
bool IsDefault(const PropertyValue& value) {
    return std::visit(
        [](const auto& known) {
            using T = std::remove_cvref_t<decltype(known)>;
            // Lower case makes "False" count as a default too.
            if constexpr (std::is_same_v<T, std::string>)
                return known.empty() || known == "0" || ToLower(known) == "false";
            else
                return !std::is_same_v<T, double> && !known;
        },
        value);
}

}  // namespace Corvane::Platform::Marketing
