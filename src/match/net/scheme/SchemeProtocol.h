#pragma once

#include <typeindex>
#include <vector>

#include "match/net/scheme/Scheme.h"

namespace SchemeSerialization {

/// A list of record types that can be sent without the reader knowing which one comes next. Types are identified by
/// their position, so both sides must register the same types in the same order:
///     SchemeProtocol protocol;
///     protocol._<Greeting>()._<Farewell>();
class SchemeProtocol {
public:
    /// Adds a type. Throws if the protocol has already been used.
    template <std::derived_from<Scheme::ISerializable> T>
    SchemeProtocol& _() {
        return Register({typeid(T), []() -> std::unique_ptr<Scheme::ISerializable> { return std::make_unique<T>(); }});
    }

    std::vector<std::type_index> SupportedTypes();
    std::string Serialize(const Scheme::ISerializable* record);
    std::unique_ptr<Scheme::ISerializable> Deserialize(std::string_view bytes);

private:
    friend class SchemeReader;
    friend class SchemeWriter;
    struct Type {
        std::type_index id;
        std::unique_ptr<Scheme::ISerializable> (*make)();
    };
    SchemeProtocol& Register(Type type);

    std::vector<Type> types;
    bool used = false;
};

}  // namespace SchemeSerialization
