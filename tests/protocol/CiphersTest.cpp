/*
 * Checks the encryption of messages, players' keys and tables, the signing of requests and the
 * check of files by digest. Fixed keys make the results repeatable, so they can be compared with
 * texts made elsewhere; the round trips show that both directions agree. The key comes from a pad
 * together with a number, and both sides must use the same two.
 */
#include "protocol/Ciphers.h"

#include <gtest/gtest.h>

#include "protocol/TableFile.h"
#include "protocol/records/Account.h"
#include "protocol/tables/Account.h"
#include "tests/support/FixedKeys.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Protocol {
namespace {

using Engine::AsBytes;
using Engine::AsText;
using Engine::Bytes;
using Engine::Hex;

// The texts in hexadecimal digits were made by another program from the same keys.
class Ciphers : public testing::Test {
protected:
  // Declared before the pad, so that the fixed keys are in place when the application's pad is
  // asked for.
  FixedKeys keys;
  const SecureSessionPad& pad = ApplicationPad();
};

TEST_F(Ciphers, TakeTheKeyThatTheNumberChooses) {
  // The numbers include negative ones and both ends of the range, because INT32_MIN has no
  // positive counterpart in 32 bits.
  const std::pair<std::int32_t, const char*> cases[] = {
      {0, "5886f5dc94ce75588ca89cacf534d71d"},         {1, "d11faadb0fb2c4eba7c2fec6d68682de"},
      {-1, "895be5770718b4e93df483d92a7bc505"},        {1'500'000'000, "353faa5bbf18b7f7d24aca039b5e0da3"},
      {INT32_MIN, "de0217c8056af6f1a51ff3a3b238582b"}, {INT32_MIN + 1, "7cc1577e037f2070fd7817b098bef011"},
      {INT32_MAX, "50b56ed00a786da8f19c2d3aca30529f"},
  };
  for (const auto& [epoch, sealed] : cases) {
    EXPECT_EQ(Hex(Encrypt(AsBytes("hello"), pad, epoch)), sealed) << epoch;
    EXPECT_EQ(AsText(Decrypt(Engine::FromHex(sealed), pad, epoch)), "hello") << epoch;
  }
  // The text was sealed with the number 0, so 1 chooses another key and the decryption throws.
  EXPECT_THROW(Decrypt(Engine::FromHex(cases[0].second), pad, 1), Engine::CryptoError);
  // Reading as text drops the zeros at the end but keeps the one inside: 5 bytes become 3. The
  // lengths are given because a plain literal would end at its first zero.
  EXPECT_EQ(DecryptText(Encrypt(AsBytes({"a\0b\0\0", 5}), pad, 3), pad, 3), std::string("a\0b", 3));
}

TEST_F(Ciphers, APlayersKeyTravelsUnderTheApplicationsKey) {
  Bytes received(256);
  for (std::size_t index = 0; index < received.size(); ++index) received[index] = static_cast<std::byte>(index);
  const Bytes file = PackUserKey(received);
  EXPECT_EQ(Hex(Engine::Sha256(file)), "b5b81b2456efaee9f7e58fac38e194c972329e179f67d79acbabc249ac8457ea");
  EXPECT_EQ(Hex(Encrypt({}, UnpackUserKey(file), 5)), "ab15bf8d1818c47f4791d11a892a4c78");

  // The key file had to be packed before this, as the pad overwrites the received bytes with
  // zeros.
  SecureSessionPad(std::span<std::byte, 256>(received));
  EXPECT_EQ(received, Bytes(256)) << "a pad wipes what it was made from";
  // Shorter keys are accepted, so this must not throw; 257 bytes are one too many.
  UnpackUserKey(PackUserKey(Bytes(200)));
  EXPECT_THROW(UnpackUserKey(PackUserKey(Bytes(257))), Engine::FormatError);
}

TEST_F(Ciphers, SignTheFieldsOfARequestWithItsTime) {
  const std::string signature = Sign({{"token", "x"}, {"quest_id", "5"}}, 1'500'000'000, pad);
  EXPECT_EQ(signature, "8e8X/zEqwEtxXBZvcP/0CMsKZnK6VGUQKmZHtIg84Bs=");
  // The order of the fields does not matter, but one second or one changed value gives another
  // signature.
  EXPECT_EQ(Sign({{"quest_id", "5"}, {"token", "x"}}, 1'500'000'000, pad), signature);
  EXPECT_NE(Sign({{"quest_id", "5"}, {"token", "x"}}, 1'500'000'001, pad), signature);
  EXPECT_NE(Sign({{"quest_id", "6"}, {"token", "x"}}, 1'500'000'000, pad), signature);
  // The name now is refused as a field of the caller's own.
  EXPECT_THROW(Sign({{"now", "1"}}, 1, pad), Engine::FormatError);
}

TEST_F(Ciphers, ATableIsAFileUnderTheKeyOfItsSet) {
  // Two rows of the columns "id" and "value".
  const Bytes flat = Engine::FromHex("9a03a26964a46e616d65a576616c756501a1610a02c014");
  const Bytes master = SealTable(flat, DataSet::Master);
  EXPECT_EQ(Hex(master), "da614ca51e080597f07c2e551b1324f4b2cbc444fa41c46acc09da5a653d57c8");
  // The same rows give another file for each data set.
  EXPECT_EQ(Hex(SealTable(flat, DataSet::Player)), "416caba641a27eefc1e1eab119743d8b6d201041295b34b639faede21eed406a");
  const auto limits = UnpackTable<GlobalLimit>(master);
  ASSERT_EQ(limits.size(), 2u);
  EXPECT_EQ(limits[0].Name, "a");
  EXPECT_EQ(limits[1].Value, 20);
  // A table is not read as rows of another type, even when its key is right.
  EXPECT_THROW(UnpackTable<User>(master), Engine::DataError);

  User user;
  // Needs more than 32 bits, so a shortened account number would show.
  user.AccountId = 1ull << 40;
  user.Rank = 3;
  const auto users = UnpackTable<User>(PackTable(std::vector{user}));
  ASSERT_EQ(users.size(), 1u);
  EXPECT_EQ(users[0].AccountId, 1ull << 40);
  EXPECT_TRUE(UnpackTable<User>(PackTable(std::vector<User>())).empty());
}

TEST_F(Ciphers, TableFilesHaveHiddenNamesAndADigest) {
  EXPECT_EQ(ObfuscatedName("abc"), "A9-99-3E-36-47-06-81-6A-BA-3E-25-71-78-50-C2-6C-9C-D0-D8-9D");

  // Must stand before the data folder is asked for, so that the file is written to a temporary
  // place.
  const Engine::TemporaryFolders folders;
  const Engine::Path file = Engine::Folders::Data() / "table";
  Bytes digest = Engine::Sha256(AsBytes("rows"));
  EXPECT_FALSE(IsFileCorrect(file, digest)) << "there is none yet";
  Engine::WriteFile(file, "rows");
  EXPECT_TRUE(IsFileCorrect(file, digest));
  // A digest that is right but one byte short is refused, as is one with a single bit changed.
  EXPECT_FALSE(IsFileCorrect(file, std::span(digest).first(31)));
  digest.back() ^= std::byte{1};
  EXPECT_FALSE(IsFileCorrect(file, digest));
}

}  // namespace
}  // namespace Radez::QV::Protocol
