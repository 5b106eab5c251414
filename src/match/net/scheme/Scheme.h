#pragma once

#include <bit>
#include <concepts>
#include <cstring>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

/// The binary format of everything that matches send. It has no tags, names or lengths of records: a record lists its
/// fields once, in OnSerialize, and that list writes and reads them.
///
///     struct JetRadarJamArgs {
///         bool active = false;
///         void OnSerialize(Scheme& scheme) { scheme.Set(active); }
///     };
namespace SchemeSerialization {

class Scheme;
class SchemeProtocol;
class SchemeReader;
class SchemeWriter;

/// The bytes make no sense, or a value can't be written.
class SchemeError : public std::runtime_error {
    using runtime_error::runtime_error;
};
/// The bytes end where a value should be.
class EndOfData : public SchemeError {
public:
    EndOfData() : SchemeError("[SchemeReader] Unexpected end of data!") {}
};

template <class T>
concept Number = (std::integral<T> && !std::same_as<T, bool>) || std::same_as<T, float> || std::same_as<T, double>;
template <class T, class... Types>
concept OneOf = (std::same_as<T, Types> || ...);
template <class T>
concept Plain = Number<T> || OneOf<T, bool, std::string, Engine::Vector2, Engine::Vector3, Engine::Quaternion>;
template <class T>
concept Record = requires(T& record, Scheme& scheme) {
    record.OnSerialize(scheme);
};
template <class T>
concept Dictionary = requires {
    typename T::key_type;
    typename T::mapped_type;
};

/// What a record's OnSerialize is handed: a SchemeWriter takes the fields' values, a SchemeReader replaces them.
class Scheme {
public:
    /// Base of records that travel in packages, where the reader has to find out their type. Others only need the
    /// operation.
    class ISerializable {
    public:
        virtual ~ISerializable() = default;
        virtual void OnSerialize(Scheme& scheme) = 0;
    };

    /// Longest collection that a reader accepts by default.
    static constexpr uint32_t DefaultMaxLength = 16000;

    Scheme(const Scheme&) = delete;
    Scheme& operator=(const Scheme&) = delete;
    bool IsWriting() const { return writer != nullptr; }
    bool IsReading() const { return reader != nullptr; }

    /// Numbers in their full width, booleans as one bit, texts, vectors, and rotations as three angles.
    template <Plain T>
    void Set(T& value);
    /// As a number type of the wire, for enumerations.
    template <Number Wire, class T>
    void SetAs(T& value);

    /// The reader starts from a new record.
    template <Record T>
    void Set(T& record);
    template <Record T>
    void Set(std::unique_ptr<T>& record);
    /// The reader fills the record that is there.
    template <Record T>
    void SetInto(T& record);
    template <Record T>
    void SetInto(std::unique_ptr<T>& record);
    /// One bit when it is absent.
    template <Record T>
    void SetNullable(std::unique_ptr<T>& record);
    template <class T>
    void SetNullable(std::optional<T>& value);
    /// A record of one of the protocol's types, or none.
    void SetPackage(SchemeProtocol& protocol, std::unique_ptr<ISerializable>& record);

    // Collections. The operation serializes one element or entry: (Scheme&, T&) or (Scheme&, Key&, Value&).
    struct Plainly {
        void operator()(Scheme& scheme, auto& element) const { scheme.Set(element); }
        void operator()(Scheme& scheme, auto& key, auto& value) const {
            scheme.Set(key);
            scheme.Set(value);
        }
    };
    template <class T, std::invocable<Scheme&, T&> Element = Plainly>
    void Set(std::vector<T>& list, Element element = {}, uint32_t maxLength = DefaultMaxLength);
    template <Dictionary Map, class Entry = Plainly>
    void Set(Map& dictionary, Entry entry = {}, uint32_t maxLength = DefaultMaxLength);
    /// Without a count: both sides know the size.
    template <class T, std::invocable<Scheme&, T&> Element = Plainly>
    void SetFixedSize(std::span<T> array, Element element = {});
    void SetFixedSize(std::span<char> bytes);
    void SetBytes(std::string& bytes, uint32_t maxLength = DefaultMaxLength);

    /// In few bytes when the value is near zero. Signed and unsigned types differ on the wire.
    template <std::integral T>
    void SetCompressed(T& value);
    /// The lowest bits, 1 to 64.
    template <std::unsigned_integral T>
    void SetBits(T& value, int bits);
    /// Rounded to one of about 2^bits steps between min and max; 1 to 31 bits.
    void SetLossy(float& value, float min, float max, int bits);

    /// For values whose two directions differ.
    template <std::invocable<SchemeWriter&> Write, std::invocable<SchemeReader&> Read>
    void Set(Write write, Read read);

    static float ToRangeRatio(float value, float min, float max);
    static float FromRangeRatio(float ratio, float min, float max) { return (max - min) * ratio + min; }
    /// The highest code of a lossy float with so many bits.
    static constexpr uint32_t LossySteps(int bits) {
        return bits == 1 ? 1 : bits == 31 ? (1u << 31) - 3 : (1u << bits) - 2;
    }

protected:
    explicit Scheme(SchemeWriter& self) : writer(&self) {}
    explicit Scheme(SchemeReader& self) : reader(&self) {}
    ~Scheme() = default;

private:
    // This object, as what it is
    SchemeWriter* const writer = nullptr;
    SchemeReader* const reader = nullptr;
};

/// Integers in groups of seven bits, the lowest first.
struct VlqEncoding {
    static constexpr uint8_t Bit8 = 128;
    static constexpr int MaxBytes = 10;

    /// Not the usual zigzag: 0, 1, 2 become 1, 3, 5 and -1, -2 become 2, 4. The lowest number of all becomes 0.
    static constexpr uint64_t ToZigzag(int64_t value) {
        return value >= 0 ? uint64_t(value) * 2 + 1 : (0 - uint64_t(value)) * 2;
    }
    static constexpr int64_t FromZigzag(uint64_t code) {
        return code & 1 ? int64_t(code >> 1) : int64_t(0 - (code >> 1));
    }
};

/// Appends values to a buffer, which it can use again for the next message.
class SchemeWriter final : public Scheme {
public:
    SchemeWriter() : Scheme(*this) {}

    /// Everything written so far; lasts until the next write.
    std::string_view Bytes() const { return {buffer.data(), size}; }
    std::string ToBinary() const { return std::string(Bytes()); }
    /// Begins another message in the same memory.
    void Clear() {
        size = 0;
        flagsBit = 8;
    }

    template <Number T>
    void Write(T value) {
        static_assert(std::endian::native == std::endian::little);
        std::memcpy(Extend(sizeof(T)), &value, sizeof(T));
    }
    void Write(std::same_as<bool> auto value) {
        if (flagsBit > 7) {
            flagsPosition = size;
            *Extend(1) = 0;
            flagsBit = 0;
        }
        buffer[flagsPosition] = char(uint8_t(buffer[flagsPosition]) | uint8_t(value) << flagsBit++);
    }
    /// Text has to be valid UTF-8.
    void Write(std::string_view text);
    void Write(Engine::Vector2 value) {
        Write(value.x);
        Write(value.y);
    }
    void Write(Engine::Vector3 value) {
        Write(value.x);
        Write(value.y);
        Write(value.z);
    }
    void Write(Engine::Quaternion rotation) { Write(Angles(rotation)); }
    template <Record T>
    void Write(const T& record) {
        const_cast<T&>(record).OnSerialize(*this);  // a writer changes nothing
    }
    template <class T, class Element = Plainly>
    void Write(const std::vector<T>& list, Element element = {}) {
        WriteCompressedUnsigned(list.size());
        for (const T& one : list) element(*this, const_cast<T&>(one));
    }
    template <Dictionary Map, class Entry = Plainly>
    void Write(const Map& dictionary, Entry entry = {}) {
        WriteCompressedUnsigned(dictionary.size());
        for (auto& [key, value] : dictionary) {
            entry(*this, const_cast<typename Map::key_type&>(key), const_cast<typename Map::mapped_type&>(value));
        }
    }
    template <class T, class Element = Plainly>
    void WriteFixedSize(std::span<T> array, Element element = {}) {
        for (T& one : array) element(*this, one);
    }
    void WriteFixedSize(std::string_view bytes) { std::memcpy(Extend(bytes.size()), bytes.data(), bytes.size()); }
    void WriteBytes(std::string_view bytes) {
        WriteCompressedUnsigned(bytes.size());
        WriteFixedSize(bytes);
    }
    template <class T>
    void WriteNullable(const T* value) {
        Write(value != nullptr);
        if (value) Write(*value);
    }
    void WriteCompressedSigned(int64_t value) { WriteCompressedUnsigned(VlqEncoding::ToZigzag(value)); }
    void WriteCompressedUnsigned(uint64_t value) {
        for (; value >= VlqEncoding::Bit8; value >>= 7) Write(uint8_t(value | VlqEncoding::Bit8));
        Write(uint8_t(value));
    }
    void WriteBits(uint64_t value, int bits);
    void WriteLossy(float value, float min, float max, int bits);
    /// 16 bits for each part. To be read with ReadLossyFloat.
    void WriteLossy(Engine::Vector2 value, Engine::Vector2 min, Engine::Vector2 max);
    void WriteLossy(Engine::Vector3 value, Engine::Vector3 min, Engine::Vector3 max);
    void WriteLossy(Engine::Quaternion rotation);
    void WritePackage(SchemeProtocol& protocol, const ISerializable* record);

private:
    static Engine::Vector3 Angles(Engine::Quaternion rotation);
    char* Extend(size_t count) {
        if (buffer.size() - size < count) Enlarge(count);
        char* place = buffer.data() + size;
        size += count;
        return place;
    }
    void Enlarge(size_t count);

    std::string buffer;  // the message is its first part
    size_t size = 0;
    size_t flagsPosition = 0;
    int flagsBit = 8;
};

/// Takes values from bytes that somebody else keeps. Whatever they are, it reads nothing beyond them: it throws.
class SchemeReader final : public Scheme {
public:
    explicit SchemeReader(std::string_view bytes) : Scheme(*this), bytes(bytes) {}

    int8_t ReadSByte() { return Read<int8_t>(); }
    int16_t ReadShort() { return Read<int16_t>(); }
    int32_t ReadInt() { return Read<int32_t>(); }
    int64_t ReadLong() { return Read<int64_t>(); }
    uint8_t ReadByte() { return Read<uint8_t>(); }
    uint16_t ReadUShort() { return Read<uint16_t>(); }
    uint32_t ReadUInt() { return Read<uint32_t>(); }
    uint64_t ReadULong() { return Read<uint64_t>(); }
    float ReadFloat() { return Read<float>(); }
    double ReadDouble() { return Read<double>(); }
    bool ReadBool() {
        if (flagsBit > 7) {
            flags = ReadByte();
            flagsBit = 0;
        }
        return flags >> flagsBit++ & 1;
    }
    /// Bytes that are no UTF-8 become replacement characters.
    std::string ReadString();
    /// The text's own bytes, as they came.
    std::string_view ReadRawString();
    Engine::Vector2 ReadVector2() { return {ReadFloat(), ReadFloat()}; }
    Engine::Vector3 ReadVector3() { return {ReadFloat(), ReadFloat(), ReadFloat()}; }
    Engine::Quaternion ReadQuaternion() { return Engine::Quaternion::Euler(ReadVector3()); }

    int64_t ReadCompressedSigned() { return VlqEncoding::FromZigzag(ReadCompressedUnsigned()); }
    uint64_t ReadCompressedUnsigned() { return ReadCompressed(VlqEncoding::MaxBytes); }
    uint64_t ReadNBits(int bits);
    float ReadLossyFloat(float min, float max, int bits);

    template <Number T>
    T Read() {
        T value;
        std::memcpy(&value, Take(sizeof(T)).data(), sizeof(T));
        return value;
    }
    template <Record T>
    T Read() {
        T record{};
        record.OnSerialize(*this);
        return record;
    }
    template <Record T>
    void ReadInto(T& record) {
        record.OnSerialize(*this);
    }
    template <class T, class Element = Plainly>
    void ReadListInto(std::vector<T>& list, Element element = {}, uint32_t maxLength = DefaultMaxLength) {
        uint32_t count = ReadCount(maxLength);
        list.clear();
        while (count-- > 0) element(*this, list.emplace_back());
    }
    /// Of entries with the same key, the last one counts.
    template <Dictionary Map, class Entry = Plainly>
    void ReadDictionaryInto(Map& dictionary, Entry entry = {}, uint32_t maxLength = DefaultMaxLength) {
        uint32_t count = ReadCount(maxLength);
        dictionary.clear();
        while (count-- > 0) {
            typename Map::key_type key{};
            typename Map::mapped_type value{};
            entry(*this, key, value);
            dictionary[std::move(key)] = std::move(value);
        }
    }
    /// Bytes that are missing at the end are zero, and Incomplete tells so.
    std::string ReadByteArray(uint32_t maxLength = DefaultMaxLength);
    void ReadByteArrayInto(std::string& array, uint32_t maxLength = DefaultMaxLength);
    void ReadFixedByteArray(std::span<char> array);
    std::unique_ptr<ISerializable> ReadPackage(SchemeProtocol& protocol);

    /// Whether an array of bytes was longer than what was left.
    bool Incomplete() const { return incomplete; }
    size_t Remaining() const { return bytes.size(); }

private:
    std::string_view Take(size_t count) {
        if (bytes.size() < count) throw EndOfData();
        std::string_view taken = bytes.substr(0, count);
        bytes.remove_prefix(count);
        return taken;
    }
    uint32_t ReadCount(uint32_t maxLength);
    uint64_t ReadCompressed(int maxBytes);

    std::string_view bytes;  // not read yet
    uint8_t flags = 0;
    int flagsBit = 8;
    bool incomplete = false;
};

// Both directions

template <Plain T>
void Scheme::Set(T& value) {
    if (writer) return writer->Write(value);
    if constexpr (std::same_as<T, bool>) {
        value = reader->ReadBool();
    } else if constexpr (std::same_as<T, std::string>) {
        value = reader->ReadString();
    } else if constexpr (std::same_as<T, Engine::Vector2>) {
        value = reader->ReadVector2();
    } else if constexpr (std::same_as<T, Engine::Vector3>) {
        value = reader->ReadVector3();
    } else if constexpr (std::same_as<T, Engine::Quaternion>) {
        value = reader->ReadQuaternion();
    } else {
        value = reader->template Read<T>();
    }
}

template <Number Wire, class T>
void Scheme::SetAs(T& value) {
    Wire wire = writer ? Wire(value) : Wire();
    Set(wire);
    if (reader) value = T(wire);
}

template <Record T>
void Scheme::Set(T& record) {
    if (reader) record = T{};
    record.OnSerialize(*this);
}

template <Record T>
void Scheme::Set(std::unique_ptr<T>& record) {
    if (reader) record = std::make_unique<T>();
    SetInto(record);
}

template <Record T>
void Scheme::SetInto(T& record) {
    record.OnSerialize(*this);
}

template <Record T>
void Scheme::SetInto(std::unique_ptr<T>& record) {
    if (!record) {
        throw SchemeError(writer ? "[SchemeWriter] Value cannot be null!" : "[SchemeReader] Value cannot be null!");
    }
    record->OnSerialize(*this);
}

template <Record T>
void Scheme::SetNullable(std::unique_ptr<T>& record) {
    bool present = record != nullptr;
    Set(present);
    if (present) {
        Set(record);
    } else {
        record.reset();
    }
}

template <class T>
void Scheme::SetNullable(std::optional<T>& value) {
    bool present = value.has_value();
    Set(present);
    if (!present) return value.reset();
    if (reader) value.emplace();
    Set(*value);
}

template <class T, std::invocable<Scheme&, T&> Element>
void Scheme::Set(std::vector<T>& list, Element element, uint32_t maxLength) {
    writer ? writer->Write(list, element) : reader->ReadListInto(list, element, maxLength);
}

template <Dictionary Map, class Entry>
void Scheme::Set(Map& dictionary, Entry entry, uint32_t maxLength) {
    writer ? writer->Write(dictionary, entry) : reader->ReadDictionaryInto(dictionary, entry, maxLength);
}

template <class T, std::invocable<Scheme&, T&> Element>
void Scheme::SetFixedSize(std::span<T> array, Element element) {
    for (T& one : array) element(*this, one);
}

inline void Scheme::SetFixedSize(std::span<char> bytes) {
    writer ? writer->WriteFixedSize(std::string_view(bytes.data(), bytes.size())) : reader->ReadFixedByteArray(bytes);
}

inline void Scheme::SetBytes(std::string& bytes, uint32_t maxLength) {
    writer ? writer->WriteBytes(bytes) : reader->ReadByteArrayInto(bytes, maxLength);
}

template <std::integral T>
void Scheme::SetCompressed(T& value) {
    if constexpr (std::signed_integral<T>) {
        writer ? writer->WriteCompressedSigned(value) : void(value = T(reader->ReadCompressedSigned()));
    } else {
        writer ? writer->WriteCompressedUnsigned(value) : void(value = T(reader->ReadCompressedUnsigned()));
    }
}

template <std::unsigned_integral T>
void Scheme::SetBits(T& value, int bits) {
    writer ? writer->WriteBits(value, bits) : void(value = T(reader->ReadNBits(bits)));
}

inline void Scheme::SetLossy(float& value, float min, float max, int bits) {
    writer ? writer->WriteLossy(value, min, max, bits) : void(value = reader->ReadLossyFloat(min, max, bits));
}

template <std::invocable<SchemeWriter&> Write, std::invocable<SchemeReader&> Read>
void Scheme::Set(Write write, Read read) {
    writer ? write(*writer) : read(*reader);
}

}  // namespace SchemeSerialization
