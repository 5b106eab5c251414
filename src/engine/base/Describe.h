#pragma once

#include <typeinfo>

namespace Engine {

class Fields;
class Object;
struct ValueType;

/// Type information of a field that refers to a scene object. Loaders use it to set the reference without knowing the
/// field's C++ type.
struct ReferenceType {
    const std::type_info& target;
    /// Sets the field to an entity or component, or clears it if object is null. Returns false if the object has the
    /// wrong type.
    bool (*assign)(void* field, Object* object);
    Object* (*get)(const void* field);
};

template <class T>
const ValueType& TypeOf();

/// Visits the named fields of an object. A type lists its fields once, in
///     void Describe(Engine::Fields& fields) { fields("amount", amount)("itemId", itemId); }
/// JSON, content files and the inspector all use that list. The names are also the names of the JSON members.
class Fields {
public:
    virtual ~Fields() = default;

    template <class T>
    Fields& operator()(const char* name, T& value) {
        Visit(name, &value, TypeOf<T>());
        return *this;
    }
    /// Adds a field whose JSON representation differs from the default for its type. Form needs static functions
    /// Read(const Json&, T&, JsonReader&) and Write(const T&, const JsonWriter&).
    template <class Form, class T>
    Fields& As(const char* name, T& value);

protected:
    virtual void Visit(const char* name, void* value, const ValueType& type) = 0;
};

/// True for types with a Describe function, as shown at Fields.
template <class T>
concept Described = requires(T& value, Fields& fields) { value.Describe(fields); };

}  // namespace Engine

#include "engine/base/Json.h"
