#pragma once

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

/// Reads messages whose type is only known at run time. A field's name() is the name of its accessors. Its json_name()
/// is its name in JSON.
namespace Protocol {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

/// Returns true if the schema declares the field as a map. Such a field is a list of messages with the fields key (1)
/// and value (2). The library's own is_map() always returns false for our messages.
bool IsMap(const FieldDescriptor& field);

/// Returns the number of values in a list or map. For other fields, returns 1 if the value is set, and 0 if it is the
/// default.
int CountValues(const Message& message, const FieldDescriptor& field);

/// Calls visit with one of the field's values: a number, bool, const std::string& or const Message&. Enumerations are
/// passed as numbers. The index is only used for lists and maps.
template <class Visit>
decltype(auto) VisitValue(const Message& message, const FieldDescriptor& field, int index, Visit&& visit) {
    const google::protobuf::Reflection& read = *message.GetReflection();
    const bool many = field.is_repeated();
    std::string scratch;
    switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32:
            return visit(many ? read.GetRepeatedInt32(message, &field, index) : read.GetInt32(message, &field));
        case FieldDescriptor::CPPTYPE_INT64:
            return visit(many ? read.GetRepeatedInt64(message, &field, index) : read.GetInt64(message, &field));
        case FieldDescriptor::CPPTYPE_UINT32:
            return visit(many ? read.GetRepeatedUInt32(message, &field, index) : read.GetUInt32(message, &field));
        case FieldDescriptor::CPPTYPE_UINT64:
            return visit(many ? read.GetRepeatedUInt64(message, &field, index) : read.GetUInt64(message, &field));
        case FieldDescriptor::CPPTYPE_FLOAT:
            return visit(many ? read.GetRepeatedFloat(message, &field, index) : read.GetFloat(message, &field));
        case FieldDescriptor::CPPTYPE_DOUBLE:
            return visit(many ? read.GetRepeatedDouble(message, &field, index) : read.GetDouble(message, &field));
        case FieldDescriptor::CPPTYPE_BOOL:
            return visit(many ? read.GetRepeatedBool(message, &field, index) : read.GetBool(message, &field));
        case FieldDescriptor::CPPTYPE_ENUM:
            return visit(many ? read.GetRepeatedEnumValue(message, &field, index) : read.GetEnumValue(message, &field));
        case FieldDescriptor::CPPTYPE_STRING:
            return visit(many ? read.GetRepeatedStringReference(message, &field, index, &scratch)
                              : read.GetStringReference(message, &field, &scratch));
        case FieldDescriptor::CPPTYPE_MESSAGE:
            break;
    }
    return visit(many ? read.GetRepeatedMessage(message, &field, index) : read.GetMessage(message, &field));
}

}  // namespace Protocol
