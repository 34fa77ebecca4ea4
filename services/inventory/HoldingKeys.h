#pragma once

#include <string>

namespace google::protobuf {
class Descriptor;
class FieldDescriptor;
class Message;
}  // namespace google::protobuf

// How the records of an inventory are told apart, read off the schema: by their uid or else their first
// field. Client and server keep their books alike.
namespace Orvex::HoldingKeys {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// Which field of an inventory item holds records of that type. Throws for what players cannot hold.
const FieldDescriptor& ItemField(const google::protobuf::Descriptor& type);
// Which field of an inventory key names one of them.
const FieldDescriptor& KeyField(const FieldDescriptor& item);
// Where such a record has its id; null when players hold only one of its kind.
const FieldDescriptor* IdField(const FieldDescriptor& item);

// The id of a record, as text; empty without such a field.
std::string IdOf(const Message& record, const FieldDescriptor* idField);
// The same of a key.
std::string ReadId(const Message& key, const FieldDescriptor& field);

}  // namespace Orvex::HoldingKeys
