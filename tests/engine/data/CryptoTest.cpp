/*
 * Checks AES, digests, HMAC, texts that carry bytes, and the handling of secrets, mostly against
 * known answers. FromHex makes the inputs and Hex turns results into text that can be compared, so
 * a mistake in either shows up in nearly every test here. The AES tests share one constant key and
 * vector; a test that needs a wrong key copies it first.
 */
#include "engine/data/Crypto.h"

#include <gtest/gtest.h>

#include "tests/support/TemporaryFolders.h"

namespace Engine {
namespace {

// The published examples: SP 800-38A for AES, FIPS 180 and RFC 4231 for digests, RFC 4648 for texts.
const Bytes key = FromHex("603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4");
// One AES block of 16 bytes. The key has 32 bytes, so the AES examples are the 256-bit ones.
// FromHex runs here while the program starts, where an exception would end it before a test could
// report anything.
const Bytes vector = FromHex("000102030405060708090a0b0c0d0e0f");

TEST(Crypto, AesAgreesWithTheStandard) {
  const Bytes plain = FromHex("6bc1bee22e409f96e93d7e117393172aae2d8a571e03ac9c9eb76fac45af8e51");
  const Bytes sealed = AesEncrypt(plain, key, vector);
  // Padding adds a whole block when the plain text already fills its blocks: 32 + 16 = 48. The
  // published example has no padding, so only the first 32 bytes are compared with it.
  ASSERT_EQ(sealed.size(), 48u);
  EXPECT_EQ(Hex(std::span(sealed).first(32)), "f58c4c04d6e5f1ba779eabfb5f7bfbd69cfc4e967edb808d679f777bc6702c7d");
  EXPECT_EQ(AesDecrypt(sealed, key, vector), plain);
  EXPECT_EQ(AesDecrypt(AesEncrypt({}, key, vector), key, vector), Bytes());
}

TEST(Crypto, WhatCannotBeDecryptedIsAnError) {
  const Bytes sealed = AesEncrypt(AsBytes("sixteen letters."), key, vector);
  Bytes wrongKey = key;
  // One flipped bit is enough to spoil the padding that decryption checks. Key, vector and text
  // are fixed, so the outcome is the same in every run.
  wrongKey[0] ^= std::byte{1};
  EXPECT_THROW(AesDecrypt(sealed, wrongKey, vector), CryptoError);
  // The sealed text has 32 bytes; 31 is no multiple of the block size.
  EXPECT_THROW(AesDecrypt(std::span(sealed).first(31), key, vector), CryptoError);
  EXPECT_THROW(AesDecrypt({}, key, vector), CryptoError);
  EXPECT_THROW(AesDecrypt(sealed, std::span(key).first(16), vector), CryptoError);
}

TEST(Crypto, DigestsAgreeWithTheStandard) {
  EXPECT_EQ(Hex(Sha256(AsBytes("abc"))), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  EXPECT_EQ(Hex(Sha256({})), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
  EXPECT_EQ(Hex(Sha1(AsBytes("abc"))), "a9993e364706816aba3e25717850c26c9cd0d89d");
  EXPECT_EQ(Hex(HmacSha256(AsBytes("what do ya want for nothing?"), AsBytes("Jefe"))),
            "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
  // A key of 131 bytes exceeds the 64-byte block of SHA-256, so HMAC has to hash it first.
  EXPECT_EQ(Hex(HmacSha256(AsBytes("Test Using Larger Than Block-Size Key - Hash Key First"), Bytes(131, std::byte{0xAA}))),
            "60e431591ee0b67f0d8a26aacbf5b77f8e0bc6213728c5140546040f0ee37f54");
  EXPECT_EQ(Hex(HmacSha256({}, {})), "b613679a0814d9ec772f95d778c35fc5ff1697c493715653c6c712144292c5ad");

  const TemporaryFolders folders;
  const std::string big(1'000'000, 'a');
  WriteFile(Folders::Cache() / "big", big);
  EXPECT_EQ(Hex(Sha256OfFile(Folders::Cache() / "big")), "cdc76e5c9914fb9281a1c7e284d73e67f1809a48a497200e046d39ccc7112cd0");
  EXPECT_THROW(Sha256OfFile(Folders::Cache() / "none"), FileNotFound);
}

TEST(Crypto, TextsCarryAnyBytes) {
  const std::pair<const char*, const char*> cases[] = {{"", ""},        {"f", "Zg=="},          {"fo", "Zm8="},
                                                       {"foo", "Zm9v"}, {"foobar", "Zm9vYmFy"}, {"\xFB\xFF\xFE", "+//+"}};
  for (const auto& [plain, text] : cases) {
    EXPECT_EQ(Base64(AsBytes(plain)), text);
    EXPECT_EQ(AsText(FromBase64(text)), plain);
    EXPECT_EQ(AsText(*FromBase64Url(Base64Url(AsBytes(plain)))), plain);
  }
  // Six bits make a letter: the fourth byte, fb, gives '-' and then 'w' for its last two bits. No
  // '=' is added.
  EXPECT_EQ(Base64Url(FromHex("fbfffefb")), "-__--w");
  // A single letter left over holds six bits, too few for a byte. That gives nullopt, while a
  // foreign letter or wrong padding throws.
  EXPECT_EQ(FromBase64Url("Zm9vY"), std::nullopt);
  for (const char* text : {"Zg", "Zg=", "Z===", "Zg==Zg==", "Z g=", " Zg=", "Zm9\n", "Zm9-", "===="})
    EXPECT_THROW(FromBase64(text), FormatError) << text;
  for (const char* text : {"Zm9v====", "Z*8"}) EXPECT_THROW(FromBase64Url(text), FormatError) << text;
  EXPECT_EQ(Hex(FromHex("00fFA9")), "00ffa9");
  for (const char* text : {"0", "0g", "0x00", " 0"}) EXPECT_THROW(FromHex(text), FormatError) << text;
}

TEST(Crypto, SecretsAreDrawnComparedAndWiped) {
  Bytes secret = RandomBytes(32);
  EXPECT_FALSE(SameBytes(secret, RandomBytes(32)));
  EXPECT_FALSE(SameBytes(secret, std::span(secret).first(31)));
  EXPECT_TRUE(SameBytes(secret, Bytes(secret)));
  Wipe(secret);
  // Wiping sets the bytes to zero but keeps the length of 32.
  EXPECT_EQ(secret, Bytes(32));
}

}  // namespace
}  // namespace Engine
