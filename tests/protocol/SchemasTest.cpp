/*
 * Checks that the messages declared at the top level of the .proto files under src survive
 * encoding and decoding in both binary and JSON form. AllSchemas finds the files on disk and looks
 * up their generated descriptors, and Fill sets fields through reflection, so a new schema is
 * covered without a new test. Each type is tried twice, once empty and once filled. Paths are
 * relative, so the test has to run from the directory that contains src.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "protocol/Message.h"
#include "protocol/Reflection.h"

namespace {

using google::protobuf::Descriptor;
using google::protobuf::DescriptorPool;
using google::protobuf::FileDescriptor;
using google::protobuf::Message;
using google::protobuf::MessageFactory;
using Protocol::FieldDescriptor;

std::vector<const FileDescriptor*> AllSchemas() {
    std::vector<const FileDescriptor*> schemas;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
        const bool isHidden = entry.path().filename().string().starts_with('.');  // perhaps a link that Emacs made
        if (isHidden || entry.path().extension() != ".proto") continue;
        // The pool knows a schema by the path it was compiled under, here relative to src.
        const std::string name = std::filesystem::relative(entry.path(), "src");
        // A schema that isn't linked in gives null, which is reported but still stored, so callers
        // must check for it.
        schemas.push_back(DescriptorPool::generated_pool()->FindFileByName(name));
        EXPECT_TRUE(schemas.back()) << name;
    }
    return schemas;
}

/// Gives every field a value that isn't its default. Numbers differ between fields.
void Fill(Message& message) {
    const auto& type = *message.GetDescriptor();
    // Leaves types such as Timestamp present but empty. Filled by field number, a Timestamp would
    // get -2 nanoseconds, which is out of range and has no valid JSON form.
    if (type.file()->package() == "google.protobuf") return;
    const auto& write = *message.GetReflection();
    for (int f = 0; f < type.field_count(); ++f) {
        const FieldDescriptor* field = type.field(f);
        const bool many = field->is_repeated();
        // The sign makes integers take the long binary form, and the field number shows when two
        // fields are swapped: field 3 gets -3.
        const int number = -field->number();
        switch (field->cpp_type()) {
            case FieldDescriptor::CPPTYPE_MESSAGE:
                // A repeated field gets one element. The recursion ends because no type contains
                // itself; a schema that did would overflow the stack here.
                Fill(many ? *write.AddMessage(&message, field) : *write.MutableMessage(&message, field));
                break;
            case FieldDescriptor::CPPTYPE_STRING:
                // Fields of bytes arrive here too, and JSON writes those as base64.
                many ? write.AddString(&message, field, "text") : write.SetString(&message, field, "text");
                break;
            case FieldDescriptor::CPPTYPE_INT32:
                many ? write.AddInt32(&message, field, number) : write.SetInt32(&message, field, number);
                break;
            case FieldDescriptor::CPPTYPE_INT64:
                many ? write.AddInt64(&message, field, number) : write.SetInt64(&message, field, number);
                break;
            case FieldDescriptor::CPPTYPE_UINT32:
                many ? write.AddUInt32(&message, field, 7) : write.SetUInt32(&message, field, 7);
                break;
            case FieldDescriptor::CPPTYPE_FLOAT:
                // 0.1 has no exact binary form, so a loss of digits in JSON would show.
                many ? write.AddFloat(&message, field, 0.1f) : write.SetFloat(&message, field, 0.1f);
                break;
            case FieldDescriptor::CPPTYPE_DOUBLE:
                many ? write.AddDouble(&message, field, 0.1) : write.SetDouble(&message, field, 0.1);
                break;
            case FieldDescriptor::CPPTYPE_BOOL:
                many ? write.AddBool(&message, field, true) : write.SetBool(&message, field, true);
                break;
            case FieldDescriptor::CPPTYPE_ENUM:
                many ? write.AddEnumValue(&message, field, 1) : write.SetEnumValue(&message, field, 1);
                break;
            case FieldDescriptor::CPPTYPE_UINT64:
                // Leaves this call of Fill at once, so the fields after this one stay unset, while
                // the caller carries on.
                FAIL() << field->full_name() << " has a type that no peer uses";
        }
    }
}

TEST(Schemas, EveryMessageSurvivesBothFormats) {
    for (const FileDescriptor* schema : AllSchemas()) {
        for (int m = 0; schema && m < schema->message_type_count(); ++m) {
            const Descriptor* type = schema->message_type(m);
            SCOPED_TRACE(type->full_name());
            // The factory owns this prototype, so it is only read; New() makes the instances that
            // the test owns and changes.
            const Message& empty = *MessageFactory::generated_factory()->GetPrototype(type);
            const std::unique_ptr<Message> full(empty.New());
            Fill(*full);
            for (const Message* message : {&empty, static_cast<const Message*>(full.get())}) {
                // Each format is read into a new message, so nothing left from the other can hide
                // a lost field.
                const std::unique_ptr<Message> fromBytes(empty.New());
                EXPECT_TRUE(Protocol::Decode(Protocol::Encode(*message), *fromBytes));
                EXPECT_TRUE(Protocol::Equal(*fromBytes, *message));
                const std::unique_ptr<Message> fromJson(empty.New());
                EXPECT_TRUE(Protocol::FromJson(Protocol::ToJson(*message), *fromJson));
                EXPECT_TRUE(Protocol::Equal(*fromJson, *message)) << Protocol::ToText(*fromJson);
            }
        }
    }
}

}  // namespace
