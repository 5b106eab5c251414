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

/// The binary format of all messages of a match. It contains no tags, names or record lengths. A record lists its
/// fields once, in OnSerialize, and that list is used for writing and reading.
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

/// Thrown if received bytes are invalid or a value can't be written.
class SchemeError : public std::runtime_error {
    using runtime_error::runtime_error;
};
/// Thrown if the bytes end in the middle of a value.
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
concept Record = requires(T& record, Scheme& scheme) { record.OnSerialize(scheme); };
template <class T>
concept Dictionary = requires {
    typename T::key_type;
    typename T::mapped_type;
};

/// Passed to a record's OnSerialize. A SchemeWriter writes the listed fields, a SchemeReader assigns them.
class Scheme {
public:
    /// Base of records that are sent together with their type, see SetPackage. Other records need only an OnSerialize
    /// function.
    class ISerializable {
    public:
        virtual ~ISerializable() = default;
        virtual void OnSerialize(Scheme& scheme) = 0;
    };

    /// Default limit for the number of elements that a reader accepts in a collection.
    static constexpr uint32_t DefaultMaxLength = 16000;

    Scheme(const Scheme&) = delete;
    Scheme& operator=(const Scheme&) = delete;
    bool IsWriting() const { return writer != nullptr; }
    bool IsReading() const { return reader != nullptr; }

    /// Writes or reads a value: numbers in full width, booleans as one bit, rotations as three angles.
    template <Plain T>
    void Set(T& value);
    /// Writes or reads the value as a number of type Wire. For enumerations.
    template <Number Wire, class T>
    void SetAs(T& value);

    /// Writes or reads a record. The reader replaces it with a new one, so fields that aren't listed get their
    /// defaults.
    template <Record T>
    void Set(T& record);
    template <Record T>
    void Set(std::unique_ptr<T>& record);
    /// Calls Set for each field, in this order.
    template <class... Fields>
    void SetAll(Fields&... fields) {
        (Set(fields), ...);
    }
    /// Like Set, but the reader fills the existing record. Throws if the pointer is null.
    template <Record T>
    void SetInto(T& record);
    template <Record T>
    void SetInto(std::unique_ptr<T>& record);
    /// Writes or reads a value that may be absent. An absent value takes one bit.
    template <Record T>
    void SetNullable(std::unique_ptr<T>& record);
    template <class T>
    void SetNullable(std::optional<T>& value);
    /// Writes or reads a record of any type that is registered in the protocol. The record may be null.
    void SetPackage(SchemeProtocol& protocol, std::unique_ptr<ISerializable>& record);

    // Collections. Element and Entry are functions that write or read one item: (Scheme&, T&) or (Scheme&, Key&,
    // Value&).
    /// Writes or reads items with Set. Used if no other function is given.
    struct Plainly {
        void operator()(Scheme& scheme, auto& element) const { scheme.Set(element); }
        void operator()(Scheme& scheme, auto& key, auto& value) const { scheme.SetAll(key, value); }
    };
    template <class T, std::invocable<Scheme&, T&> Element = Plainly>
    void Set(std::vector<T>& list, Element element = {}, uint32_t maxLength = DefaultMaxLength);
    template <Dictionary Map, class Entry = Plainly>
    void Set(Map& dictionary, Entry entry = {}, uint32_t maxLength = DefaultMaxLength);
    /// Writes or reads the elements without their count, which both sides must know.
    template <class T, std::invocable<Scheme&, T&> Element = Plainly>
    void SetFixedSize(std::span<T> array, Element element = {});
    void SetFixedSize(std::span<char> bytes);
    void SetBytes(std::string& bytes, uint32_t maxLength = DefaultMaxLength);

    /// Writes or reads an integer, in fewer bytes the closer it is to zero. Signed and unsigned types are encoded
    /// differently.
    template <std::integral T>
    void SetCompressed(T& value);
    /// Writes or reads only the lowest bits of the value. bits is 1 to 64.
    template <std::unsigned_integral T>
    void SetBits(T& value, int bits);
    /// Writes or reads a number, rounded to one of about 2^bits steps between min and max. bits is 1 to 31.
    void SetLossy(float& value, float min, float max, int bits);

    /// Calls write or read. For values that are written in a different way than they are read.
    template <std::invocable<SchemeWriter&> Write, std::invocable<SchemeReader&> Read>
    void Set(Write write, Read read);

    static float ToRangeRatio(float value, float min, float max);
    static float FromRangeRatio(float ratio, float min, float max) { return (max - min) * ratio + min; }
    /// Returns the integer that SetLossy writes for max. min is written as 0.
    static constexpr uint32_t LossySteps(int bits) {
        return bits == 1 ? 1 : bits == 31 ? (1u << 31) - 3 : (1u << bits) - 2;
    }

protected:
    explicit Scheme(SchemeWriter& self) : writer(&self) {}
    explicit Scheme(SchemeReader& self) : reader(&self) {}
    ~Scheme() = default;

private:
    // This object as its derived type. One of the two is always null.
    SchemeWriter* const writer = nullptr;
    SchemeReader* const reader = nullptr;
};

/// Encodes integers in groups of seven bits, lowest group first.
struct VlqEncoding {
    static constexpr uint8_t Bit8 = 128;
    static constexpr int MaxBytes = 10;

    /// Not the usual zigzag encoding: 0, 1, 2 become 1, 3, 5, and -1, -2 become 2, 4. The lowest int64_t becomes 0,
    /// which is read as 0.
    static constexpr uint64_t ToZigzag(int64_t value) {
        return value >= 0 ? uint64_t(value) * 2 + 1 : (0 - uint64_t(value)) * 2;
    }
    static constexpr int64_t FromZigzag(uint64_t code) {
        return code & 1 ? int64_t(code >> 1) : int64_t(0 - (code >> 1));
    }
};

/// Writes values into a buffer, whose memory can be reused for the next message.
class SchemeWriter final : public Scheme {
public:
    SchemeWriter() : Scheme(*this) {}

    /// Returns everything written so far. Valid until the next write.
    std::string_view Bytes() const { return {buffer.data(), size}; }
    std::string ToBinary() const { return std::string(Bytes()); }
    /// Starts a new message in the same memory.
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
    /// Throws std::invalid_argument if the text isn't valid UTF-8.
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
        const_cast<T&>(record).OnSerialize(*this);  // writing doesn't change the record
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
    /// Writes 16 bits for each component. Read them with ReadLossyFloat.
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

    std::string buffer;  // only the first size bytes belong to the message
    size_t size = 0;
    size_t flagsPosition = 0;
    int flagsBit = 8;
};

/// Reads values from bytes that the caller keeps alive. Never reads past their end: it throws EndOfData instead.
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
    /// Replaces invalid UTF-8 by replacement characters.
    std::string ReadString();
    /// Returns the text's bytes without checking them. They point into the reader's input.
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
    /// If a key occurs several times, the last value is kept.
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
    /// If the input ends too early, fills the rest of the array with zeros, and Incomplete returns true from then on.
    std::string ReadByteArray(uint32_t maxLength = DefaultMaxLength);
    void ReadByteArrayInto(std::string& array, uint32_t maxLength = DefaultMaxLength);
    void ReadFixedByteArray(std::span<char> array);
    std::unique_ptr<ISerializable> ReadPackage(SchemeProtocol& protocol);

    /// True if the input ended in the middle of a byte array.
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

// Definitions of Scheme's functions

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
