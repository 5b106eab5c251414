/*
 * Pins down the binary format of the scheme classes and checks that what is written can be read
 * back. Expected bytes are given as hex text: Written runs a writer and prints its bytes, and
 * Bytes turns such text back into input for a reader. A record describes its fields once in
 * OnSerialize, which serves both directions, so the order of its calls is the format. Other tests
 * cover the limits: truncated data, excessive lengths, and numbers outside their range.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <limits>
#include <map>

#include "match/net/scheme/SchemeProtocol.h"

using namespace SchemeSerialization;

namespace {
std::string Hex(std::string_view bytes) {
    std::string text;
    // Without the cast, bytes from 80 up would be printed as negative numbers where char is
    // signed.
    for (char byte : bytes) text += fmt::format("{:02X} ", uint8_t(byte));
    if (!text.empty()) text.pop_back();
    return text;
}

template <class Write>
std::string Written(Write write) {
    SchemeWriter writer;
    write(writer);
    return Hex(writer.Bytes());
}

std::string Bytes(std::string_view hex) {
    std::string bytes;
    // Moves on by three characters, two digits and a space, so the text needs exactly one space
    // between bytes.
    for (size_t i = 0; i < hex.size(); i += 3) bytes += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

/// Uses every type of field that is packed into bits.
class Artifact : public Scheme::ISerializable {
public:
    int64_t compressed[4] = {-20, 200, -20000, 20000};
    uint64_t compressedUnsigned[2] = {2000000, 200000000};
    bool flags[16] = {false, true, false, false, true,  true, false, false,
                      false, true, true,  true,  false, true, false, true};
    std::vector<std::unique_ptr<Artifact>> children;
    uint8_t small = 12;
    float lossy = 987.5f;

    // The flags are spread between the other fields on purpose, so that single bits must find
    // their way back to a byte opened earlier. Reordering these calls changes the expected bytes.
    void OnSerialize(Scheme& scheme) override {
        auto flag = std::begin(flags);
        auto setFlags = [&](int count) {
            while (count-- > 0) scheme.Set(*flag++);
        };
        for (auto& value : compressed) {
            scheme.SetCompressed(value);
            setFlags(1);
        }
        setFlags(4);
        for (auto& value : compressedUnsigned) {
            scheme.SetCompressed(value);
            setFlags(1);
        }
        scheme.Set(children, [](Scheme& scheme, auto& child) { scheme.SetNullable(child); });
        setFlags(4);
        scheme.SetBits(small, 5);
        setFlags(2);
        scheme.SetLossy(lossy, -1000, 1000, 25);
    }
};
class Unknown : public Artifact {};

// The last argument is the number of null children the record starts with.
std::unique_ptr<Artifact> MakeArtifact(float lossy, uint8_t small, int absent = 0) {
    auto artifact = std::make_unique<Artifact>();
    artifact->lossy = lossy;
    artifact->small = small;
    artifact->children.resize(size_t(absent));
    return artifact;
}

void ExpectEqual(const Artifact& a, const Artifact& b) {
    EXPECT_TRUE(std::ranges::equal(a.compressed, b.compressed));
    EXPECT_TRUE(std::ranges::equal(a.compressedUnsigned, b.compressedUnsigned));
    EXPECT_TRUE(std::ranges::equal(a.flags, b.flags));
    EXPECT_EQ(a.small, b.small);
    // A lossy value doesn't come back exactly, so it can't be compared like the other fields.
    EXPECT_NEAR(a.lossy, b.lossy, 0.5);
    // Must stop here on a mismatch, as the loop indexes both lists by the size of the first.
    ASSERT_EQ(a.children.size(), b.children.size());
    for (size_t i = 0; i < a.children.size(); ++i) {
        ASSERT_EQ(!a.children[i], !b.children[i]);
        if (a.children[i]) ExpectEqual(*a.children[i], *b.children[i]);
    }
}
}  // namespace

// -20 is stored as 40, which is 28 in hex. The first flag then opens the byte 32, which collects
// eight flags although 200, -20000 and 20000 are written behind it. The 5 bits of small are split:
// two end the byte 2E and three begin the byte 33. The lossy field has 25 bits: three whole bytes,
// CA CC FC, and one bit that goes into 33.
TEST(SchemeTest, WritesRecordsInTheExpectedFormat) {
    Artifact artifact;
    EXPECT_EQ(Written([&](auto& writer) { writer.Write(artifact); }),
              "28 32 91 03 C0 B8 02 C1 B8 02 80 89 7A 2E 80 84 AF 5F 00 33 CA CC FC");
}

TEST(SchemeTest, ReadsATreeOfRecordsBackFromAPackage) {
    SchemeProtocol protocol;
    protocol._<Artifact>();
    auto root = MakeArtifact(87, 3);
    root->children.push_back(MakeArtifact(-873, 9));
    root->children.push_back(nullptr);
    root->children.push_back(MakeArtifact(-412, 15));
    // Covers a negative zero and a null child next to a real one, one level further down.
    root->children.push_back(MakeArtifact(-0.0f, 12, 1));
    root->children.back()->children.push_back(MakeArtifact(211, 23));

    auto back = protocol.Deserialize(protocol.Serialize(root.get()));
    ExpectEqual(*root, dynamic_cast<Artifact&>(*back));

    EXPECT_EQ(protocol.Deserialize(protocol.Serialize(nullptr)), nullptr);
    EXPECT_THROW(protocol.Deserialize("\x02"), SchemeError);
    // The record's own type must be registered. That its base class Artifact is registered doesn't
    // help.
    EXPECT_THROW(protocol.Serialize(std::make_unique<Unknown>().get()), SchemeError);
    EXPECT_THROW(protocol._<Unknown>(), std::logic_error);
}

// A byte holds seven bits, lowest first, and its top bit says that more follow: 300 is 2 * 128 +
// 44, so 44 with the top bit gives AC, then 02. Signed values are mapped first: n becomes 2n + 1
// if it isn't negative and -2n otherwise, so 300 becomes 601 and -300 becomes 600.
TEST(SchemeTest, CompressesIntegers) {
    const std::pair<uint64_t, const char*> unsignedOnes[] = {
        {0, "00"},
        {1, "01"},
        {127, "7F"},
        {128, "80 01"},
        {300, "AC 02"},
        {16000, "80 7D"},
        {2000000, "80 89 7A"},
        {200000000, "80 84 AF 5F"},
        {UINT64_MAX, "FF FF FF FF FF FF FF FF FF 01"},
    };
    for (auto [value, hex] : unsignedOnes) {
        EXPECT_EQ(Written([&](auto& writer) { writer.WriteCompressedUnsigned(value); }), hex);
        EXPECT_EQ(SchemeReader(Bytes(hex)).ReadCompressedUnsigned(), value);
    }
    const std::pair<int64_t, const char*> signedOnes[] = {
        {0, "01"},     {1, "03"},      {-1, "02"},     {2, "05"},       {-2, "04"},
        {64, "81 01"}, {-64, "80 01"}, {300, "D9 04"}, {-300, "D8 04"},
    };
    for (auto [value, hex] : signedOnes) {
        EXPECT_EQ(Written([&](auto& writer) { writer.WriteCompressedSigned(value); }), hex);
        EXPECT_EQ(SchemeReader(Bytes(hex)).ReadCompressedSigned(), value);
    }
    // INT64_MIN itself is left out, since its mapped value would be 2^64, one more than fits.
    for (int64_t value : {INT64_MAX, INT64_MIN + 1}) {
        SchemeWriter writer;
        writer.WriteCompressedSigned(value);
        EXPECT_EQ(SchemeReader(writer.Bytes()).ReadCompressedSigned(), value);
    }
    // Ten bytes are enough for 64 bits, so a number that still continues after them is refused.
    EXPECT_THROW(SchemeReader(std::string(11, '\x80')).ReadCompressedUnsigned(), SchemeError);
}

// The first bit opens a byte, and later bits fill it even if whole values were written in between.
// That is why both flags end up in the 03 in front of the integer. A ninth bit opens a new byte.
TEST(SchemeTest, PacksBitsIntoSharedBytes) {
    EXPECT_EQ(Written([](auto& writer) {
                  writer.Write(true);
                  writer.Write(int32_t(7));
                  writer.Write(true);
              }),
              "03 07 00 00 00");
    EXPECT_EQ(Written([](auto& writer) {
                  for (int i = 0; i < 9; ++i) writer.Write(i % 2 == 0);
              }),
              "55 01");
    const std::tuple<uint64_t, int, const char*> fields[] = {{0b10110, 5, "16"},
                                                             {0x234, 12, "34 02"},
                                                             {0xABCDE, 20, "DE BC 0A"},
                                                             {UINT64_MAX, 64, "FF FF FF FF FF FF FF FF"}};
    for (auto [value, bits, hex] : fields) {
        EXPECT_EQ(Written([&](auto& writer) { writer.WriteBits(value, bits); }), hex);
        EXPECT_EQ(SchemeReader(Bytes(hex)).ReadNBits(bits), value);
    }
}

// With 16 bits the range is mapped to 0 to 65534, an even number, so that the middle, 0, is hit
// exactly at 32767 (FF 7F). 180 would be 49150.5 and is cut to 49150 (FE BF), which reads back as
// 179.99451. Values outside the range are clamped, and NaN becomes the minimum.
TEST(SchemeTest, CompressesFloatsWithALimitedError) {
    constexpr float NaN = std::numeric_limits<float>::quiet_NaN();
    constexpr float Infinity = std::numeric_limits<float>::infinity();
    const std::tuple<float, const char*, float> codes[] = {
        {-360, "00 00", -360},  {0, "FF 7F", 0},          {360, "FE FF", 360},  {180, "FE BF", 179.99451f},
        {-1e9f, "00 00", -360}, {Infinity, "FE FF", 360}, {NaN, "00 00", -360},
    };
    for (auto [value, hex, back] : codes) {
        EXPECT_EQ(Written([&](auto& writer) { writer.WriteLossy(value, -360, 360, 16); }), hex);
        EXPECT_EQ(SchemeReader(Bytes(hex)).ReadLossyFloat(-360, 360, 16), back);
    }
    // The code 65535 is not produced for any value above. The reader doesn't clamp it, so the
    // result lies slightly over the maximum.
    EXPECT_GT(SchemeReader(Bytes("FF FF")).ReadLossyFloat(-360, 360, 16), 360);
    for (int bits : {1, 2, 26, 30, 31}) {  // Near the upper limit, rounding must not overflow the field.
        SchemeWriter writer;
        writer.WriteLossy(0.99999999f, 0, 1, bits);
        EXPECT_EQ(SchemeReader(writer.Bytes()).ReadLossyFloat(0, 1, bits), 1) << bits;
    }
}

TEST(SchemeTest, RotationsKeepTheirDirection) {
    using namespace Engine;
    for (Vector3 angles : {Vector3{0, 0, 0}, {30, 200, -45}, {-89, 10, 170}, {90, 30, 0}, {-1e-6f, 359.999f, 5}}) {
        SchemeWriter writer;
        Quaternion rotation = Quaternion::Euler(angles);
        writer.Write(rotation);
        ASSERT_EQ(writer.Bytes().size(), 12u);
        // Twelve bytes have no room for four floats, so the components may differ slightly. What
        // must survive is the direction, hence the comparison by angle.
        EXPECT_LT(Angle(SchemeReader(writer.Bytes()).ReadQuaternion(), rotation), 0.1f);
    }
}

TEST(SchemeTest, WritesAndReadsCollectionsAndTexts) {
    struct Record {
        std::string text;
        std::vector<int16_t> list;
        std::map<std::string, float> dictionary;
        std::string bytes;
        std::optional<double> absent, present;
        void OnSerialize(Scheme& scheme) {
            scheme.SetAll(text, list, dictionary);
            scheme.SetBytes(bytes);
            scheme.SetNullable(absent);
            scheme.SetNullable(present);
        }
    };
    const Record record{"größer", {-1, 2}, {{"a", 0.5f}}, std::string("\0\xFF", 2), {}, 2.5};
    SchemeWriter writer;
    writer.Write(record);
    // Holds other values in each field, so that reading must replace old contents, clear the first
    // optional and fill the second.
    auto back = Record{"old", {9}, {{"b", 1.0f}}, "old", 1, {}};
    SchemeReader(writer.Bytes()).ReadInto(back);
    EXPECT_EQ(std::tie(back.text, back.list, back.dictionary, back.bytes, back.absent, back.present),
              std::tie(record.text, record.list, record.dictionary, record.bytes, record.absent, record.present));

    // Reading truncated data fails, except for the byte array at its end, whose missing bytes are filled up.
    for (size_t length = 0; length < writer.Bytes().size(); ++length) {
        SchemeReader reader(writer.Bytes().substr(0, length));
        // Two optionals follow the byte array, so even a cut inside the array runs out of data at
        // the latest there.
        EXPECT_THROW(reader.ReadInto(back), EndOfData) << length;
    }
    // FF is not valid UTF-8. Writing it is refused, while reading puts the replacement character
    // in its place.
    EXPECT_THROW(writer.Write("\xFF"), std::invalid_argument);
    EXPECT_EQ(SchemeReader("\x02\xFFz").ReadString(), "\uFFFDz");
    // These bytes are a length of 4294967295, which must be refused before memory is requested for
    // it.
    EXPECT_THROW(SchemeReader("\xFF\xFF\xFF\xFF\x0F").ReadString(), SchemeError);
}

TEST(SchemeTest, LimitsLengths) {
    SchemeWriter writer;
    writer.WriteBytes(std::string(16000, 'x'));
    EXPECT_EQ(SchemeReader(writer.Bytes()).ReadByteArray().size(), 16000u);
    writer.Clear();
    // The writer accepts 16001 bytes; the limit of 16000 is enforced by the reader, for byte
    // arrays and lists alike.
    writer.WriteBytes(std::string(16001, 'x'));
    EXPECT_THROW(SchemeReader(writer.Bytes()).ReadByteArray(), SchemeError);
    std::vector<int> list;
    EXPECT_THROW(SchemeReader(writer.Bytes()).ReadListInto(list), SchemeError);

    SchemeReader cut("\x03z");
    // Missing bytes become zeros and no exception is thrown, so a caller who needs the whole array
    // has to ask Incomplete.
    EXPECT_EQ(cut.ReadByteArray(), std::string("z\0\0", 3));
    EXPECT_TRUE(cut.Incomplete());
}
