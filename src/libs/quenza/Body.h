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

/// What a request, a reply or a push carries: a message, a described record, or nothing. Messages travel in the form
/// that the connection asks for, records as JSON, nothing as null. Copies share the object.
class Body {
public:
    Body() = default;
    Body(std::nullptr_t) {}
    template <class T>
    requires(std::derived_from<T, Protocol::Message> || Engine::Described<T>) Body(T object)
        : object(std::make_shared<const T>(std::move(object))),
          type(&typeid(T)),
          write(WriteObject<T>),
          isMessage(std::derived_from<T, Protocol::Message>) {}
    /// As it came from the other side; records names the members of JSON records.
    Body(std::string bytes, SerializationFormat format, Engine::JsonNaming records = Engine::JsonNaming::AsWritten)
        : received{std::move(bytes)}, format(format), records(records) {}

    /// Makes it hold a T. False when it carries something else; nothing is a T without content.
    template <class T>
    bool Read() {
        if (type) return *type == typeid(T);
        T read{};
        if (received && !ReadObject(read)) return false;
        *this = Body(std::move(read));
        return true;
    }
    /// What it was made with, or read as. Throws std::bad_cast for another type.
    template <class T>
    const T& Get() const {
        if (!type || *type != typeid(T)) throw std::bad_cast();
        return *static_cast<const T*>(object.get());
    }

    /// The format for a connection whose messages have this one.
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
