/*
 * Compares encodings, digests and encryption with known results and checks that malformed data
 * gives an empty optional, whereas a key of the wrong length throws.
 */
#include "engine/base/Crypto.h"

#include <gtest/gtest.h>

#include "engine/base/Uuid.h"

using namespace Engine;

TEST(Crypto, WritesAndReadsBase64) {
    // The length of 3 keeps the zero byte, which would otherwise end the text: FF FE 00 splits
    // into 63, 63, 56 and 0, written as //4A.
    const std::pair<std::string_view, const char*> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {{"\xFF\xFE\0", 3}, "//4A"}};
    for (auto& [bytes, text] : cases) {
        EXPECT_EQ(Base64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes);
    }
    EXPECT_EQ(FromBase64(" Zm\r\n9v "), "foo");
    // The URL form has _ in place of / and needs no padding.
    EXPECT_EQ(FromBase64Url("__4"), "\xFF\xFE");
    for (auto text : {"Zg", "Zg=", "Z===", "Zg==Zm9v", "Z=g=", "Zm9*", "===="}) EXPECT_FALSE(FromBase64(text)) << text;
}

TEST(Crypto, CalculatesKnownDigests) {
    EXPECT_EQ(Hex(Sha1("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(Hex(Sha256(""), HexCase::Upper), "E3B0C44298FC1C149AFBF4C8996FB92427AE41E4649B934CA495991B7852B855");
}

TEST(Crypto, EncryptsWithAes) {
    // A published test vector of the cipher.
    std::string key = *FromBase64("YD3rEBXKcb4rc67whX13gR81LAc7YQjXLZgQowkU3/Q=");
    std::string vector = *FromBase64("AAECAwQFBgcICQoLDA0ODw==");
    std::string plain = *FromBase64("a8G+4i5An5bpPX4Rc5MXKg==");
    std::string secret = EncryptAes(plain, key, vector);
    EXPECT_EQ(secret.size(), 32u) << "the padding adds a whole block";
    // The second block holds nothing but padding, so just the first is compared.
    EXPECT_EQ(Hex(secret.substr(0, 16)), "f553c79a34da3cb5493954418e8de90d");
    EXPECT_EQ(DecryptAes(secret, key, vector), plain);

    // 20 bytes are no multiple of the block size of 16.
    EXPECT_FALSE(DecryptAes(secret.substr(0, 20), key, vector));
    EXPECT_FALSE(DecryptAes("", key, vector));
    EXPECT_THROW(EncryptAes(plain, "short", vector), std::invalid_argument);
}

TEST(Uuid, CreatesValidAndUniqueIds) {
    std::string one = NewUuid();
    EXPECT_TRUE(IsUuid(one)) << one;
    EXPECT_EQ(one[14], '4');
    EXPECT_NE(one, NewUuid());
    // The number must come before the parts that vary between calls, or ids would not sort by it.
    EXPECT_LT(NewUuid(0x100), NewUuid(0x101));
    EXPECT_TRUE(IsUuid(NewUuid(1'709'251'200'000)));
    EXPECT_TRUE(IsUuid("3F2B8C1E-90d4-4a57-b6e2-0c1d5e7f8a9b"));
    // The third has a digit in place of the first hyphen, and the last ends in g, which is no
    // hexadecimal digit.
    for (auto text : {"", "{3f2b8c1e-90d4-4a57-b6e2-0c1d5e7f8a9}", "3f2b8c1e090d4-4a57-b6e2-0c1d5e7f8a9b",
                      "3f2b8c1e-90d4-4a57-b6e2-0c1d5e7f8a9g"}) {
        EXPECT_FALSE(IsUuid(text)) << text;
    }
}
