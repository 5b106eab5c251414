#pragma once

#include <any>
#include <concepts>
#include <optional>
#include <string>
#include <utility>

#include "engine/base/Json.h"
#include "protocol/Message.h"

namespace Quenza {

enum class SerializationFormat { Json, Protobuf };

/// What a request, a reply or a push carries: a message, a described record, or nothing. Messages travel in the form that
/// the connection asks for, records as JSON, nothing as null.
class Body {
public:
    Body() = default;
    Body(std::nullptr_t) {}
    template <class T>
    requires(std::derived_from<T, Protocol::Message> || Engine::Described<T>) Body(T object)
        : value(std::move(object)), write(WriteObject<T>), isMessage(std::derived_from<T, Protocol::Message>) {}
    /// As it came from the other side.
    Body(std::string bytes, SerializationFormat format) : received{std::move(bytes)}, format(format) {}

    /// Makes it hold a T. False when what came is none; null is a T without content.
    template <class T>
    bool Read() {
        if (std::any_cast<T>(&value)) return true;
        if (!received) return false;
        T object{};
        if (!ReadObject(object)) return false;
        *this = Body(std::move(object));
        return true;
    }
    /// What it holds since it was made with one, or read.
    template <class T>
    const T& Get() const {
        return std::any_cast<const T&>(value);
    }

    /// The format for a connection whose messages have this one.
    SerializationFormat FormatFor(SerializationFormat messages) const {
        return isMessage ? messages : SerializationFormat::Json;
    }
    std::string Encode(SerializationFormat messages) const;

private:
    template <class T>
    static std::string WriteObject(const std::any& value, SerializationFormat format) {
        const T& object = *std::any_cast<T>(&value);
        if constexpr (std::derived_from<T, Protocol::Message>) {
            return format == SerializationFormat::Json ? Protocol::ToJson(object) : Protocol::Encode(object);
        } else {
            return Engine::ToJsonText(object);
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

    std::any value;
    std::string (*write)(const std::any& value, SerializationFormat format) = nullptr;
    bool isMessage = false;
    std::optional<std::string> received;
    SerializationFormat format = SerializationFormat::Json;
};

}  // namespace Quenza
