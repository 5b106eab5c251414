/*
 * Sends a record together with a number for its type, so the reader can create the right object
 * before filling it. Writing finds the record's runtime type in the list, and reading uses the
 * number to pick that entry's make function. Both close the list to further registration, as does
 * SupportedTypes, because the numbers are positions in it.
 */
#include "match/net/scheme/SchemeProtocol.h"

#include <algorithm>

namespace SchemeSerialization {

SchemeProtocol& SchemeProtocol::Register(Type type) {
    if (used) throw std::logic_error("[SchemeProtocol] Cannot change protocol after usage!");
    types.push_back(type);
    return *this;
}

std::vector<std::type_index> SchemeProtocol::SupportedTypes() {
    used = true;
    std::vector<std::type_index> ids;
    for (const Type& type : types) ids.push_back(type.id);
    return ids;
}

std::string SchemeProtocol::Serialize(const Scheme::ISerializable* record) {
    SchemeWriter writer;
    writer.WritePackage(*this, record);
    return writer.ToBinary();
}

std::unique_ptr<Scheme::ISerializable> SchemeProtocol::Deserialize(std::string_view bytes) {
    return SchemeReader(bytes).ReadPackage(*this);
}

void SchemeWriter::WritePackage(SchemeProtocol& protocol, const ISerializable* record) {
    if (!record) return WriteCompressedUnsigned(0);
    protocol.used = true;
    auto type = std::ranges::find(protocol.types, std::type_index(typeid(*record)), &SchemeProtocol::Type::id);
    if (type == protocol.types.end()) throw SchemeError("[SchemeWriter] Type is not supported for protocol!");
    // Zero already means null, so the numbers start at 1: the type at index 2 is written as 3.
    WriteCompressedUnsigned(uint64_t(type - protocol.types.begin()) + 1);
    Write(*record);
}

std::unique_ptr<Scheme::ISerializable> SchemeReader::ReadPackage(SchemeProtocol& protocol) {
    uint64_t number = ReadCompressedUnsigned();
    if (number == 0) return nullptr;
    // The number comes from the input, so it must be checked before it serves as an index. With
    // three types, 1 to 3 pass.
    if (number > protocol.types.size()) {
        throw SchemeError("[SchemeReader] Corrupted data? Protocol option is unknown!");
    }
    protocol.used = true;
    auto record = protocol.types[number - 1].make();
    ReadInto(*record);
    return record;
}

void Scheme::SetPackage(SchemeProtocol& protocol, std::unique_ptr<ISerializable>& record) {
    writer ? writer->WritePackage(protocol, record.get()) : void(record = reader->ReadPackage(protocol));
}

}  // namespace SchemeSerialization
