#pragma once

#include <concepts>
#include <memory>
#include <optional>
#include <string>
#include <typeinfo>
#include <utility>

#include "engine/base/Json.h"
#include "protocol/Message.h"

namespace Quenza {

enum class SerializationFormat { Json, Protobuf };

/// Content of a request, reply or push: a protobuf message, a record (an object with a Describe function), or nothing.
/// Messages are sent in the connection's format, records as JSON, and nothing as JSON null. Copies share the object.
class Body {
public:
    Body() = default;
    Body(std::nullptr_t) {}
    template <class T>
        requires(std::derived_from<T, Protocol::Message> || Engine::Described<T>)
    Body(T object)
        : object(std::make_shared<const T>(std::move(object))),
          type(&typeid(T)),
          write(WriteObject<T>),
          isMessage(std::derived_from<T, Protocol::Message>) {}
    /// Creates a body from received bytes. `records` is the naming style for the members of JSON records.
    Body(std::string bytes, SerializationFormat format, Engine::JsonNaming records = Engine::JsonNaming::AsWritten)
        : received{std::move(bytes)}, format(format), records(records) {}

    /// Converts the body to T, so that Get can be used. Returns false if the content is something else. An empty body
    /// becomes a default-constructed T.
    template <class T>
    bool Read() {
        if (type) return *type == typeid(T);
        T read{};
        if (received && !ReadObject(read)) return false;
        *this = Body(std::move(read));
        return true;
    }
    /// Returns the object that the body was created with or that Read converted it to. Throws std::bad_cast if it has
    /// another type.
    template <class T>
    const T& Get() const {
        if (!type || *type != typeid(T)) throw std::bad_cast();
        return *static_cast<const T*>(object.get());
    }

    /// Returns the format in which this body is sent. `messages` is the connection's format for protobuf messages.
    SerializationFormat FormatFor(SerializationFormat messages) const {
        return isMessage ? messages : SerializationFormat::Json;
    }
    std::string Encode(SerializationFormat messages, Engine::JsonNaming records = Engine::JsonNaming::AsWritten) const;

private:
    template <class T>
    static std::string WriteObject(const void* object, SerializationFormat format,
                                   [[maybe_unused]] Engine::JsonNaming records) {
        const T& value = *static_cast<const T*>(object);
        if constexpr (std::derived_from<T, Protocol::Message>) {
            return format == SerializationFormat::Json ? Protocol::ToJson(value) : Protocol::Encode(value);
        } else {
            return Engine::ToJsonText(value, {.naming = records});
        }
    }
    template <class T>
    bool ReadObject(T& object) const {
        if (IsNull()) return true;
        if constexpr (std::derived_from<T, Protocol::Message>) {
            return ReadMessage(object);
        } else {
            return ReadRecord(&object, Engine::TypeOf<T>());
        }
    }
    bool IsNull() const { return format == SerializationFormat::Json && *received == "null"; }
    bool ReadMessage(Protocol::Message& message) const;
    bool ReadRecord(void* record, const Engine::ValueType& type) const;

    std::shared_ptr<const void> object;
    const std::type_info* type = nullptr;
    std::string (*write)(const void* object, SerializationFormat format, Engine::JsonNaming records) = nullptr;
    bool isMessage = false;
    std::optional<std::string> received;
    SerializationFormat format = SerializationFormat::Json;
    Engine::JsonNaming records = Engine::JsonNaming::AsWritten;
};

}  // namespace Quenza
