#pragma once

#include <typeinfo>

namespace Engine {

class Fields;
class Object;
struct ValueType;

/// What is known of a field that refers to a scene object: enough to fill it from outside.
struct ReferenceType {
    const std::type_info& target;
    /// Points the field at an entity or component, or at nothing. False when it has another type.
    bool (*assign)(void* field, Object* object);
    Object* (*get)(const void* field);
};

template <class T>
const ValueType& TypeOf();

/// Visits the named fields of an object. A type lists them once, in
///     void Describe(Engine::Fields& fields) { fields("amount", amount)("itemId", itemId); }
/// and JSON, content files, default layouts and the inspector all work from that list. The names are the JSON members'
/// names.
class Fields {
public:
    virtual ~Fields() = default;

    template <class T>
    Fields& operator()(const char* name, T& value) {
        Visit(name, &value, TypeOf<T>());
        return *this;
    }
    /// With a JSON form of its own: Form has static Read(const Json&, T&, JsonReader&) and Write(const T&,
    /// JsonWriter&).
    template <class Form, class T>
    Fields& As(const char* name, T& value);

protected:
    virtual void Visit(const char* name, void* value, const ValueType& type) = 0;
};

template <class T>
concept Described = requires(T& value, Fields& fields) {
    value.Describe(fields);
};

}  // namespace Engine

#include "engine/base/Json.h"
