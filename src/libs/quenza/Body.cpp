/*
 * Encodes a body through the function stored for its type, and decodes received bytes into a
 * message or record.
 */
#include "libs/quenza/Body.h"

namespace Quenza {

std::string Body::Encode(SerializationFormat messages, Engine::JsonNaming records) const {
    // `write` is set only along with an object, so received bytes encode as "null" until Read has
    // converted them.
    return write ? write(object.get(), FormatFor(messages), records) : "null";
}

bool Body::ReadMessage(Protocol::Message& message) const {
    if (format == SerializationFormat::Protobuf) return Protocol::Decode(*received, message);
    return Protocol::FromJson(*received, message, Protocol::UnknownMembers::Ignore);
}

bool Body::ReadRecord(void* record, const Engine::ValueType& type) const {
    if (format != SerializationFormat::Json) return false;
    try {
        Engine::JsonReader({.naming = records}).Read(Engine::ParseJson(*received), record, type);
        return true;
    } catch (const Engine::JsonError&) {
        return false;
    }
}

}  // namespace Quenza
