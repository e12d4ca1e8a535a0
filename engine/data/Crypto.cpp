/*
 * Puts OpenSSL's ciphers, digests, random numbers and encodings behind functions that take spans
 * and report failure by exceptions. Both directions of AES share RunAes, digests of bytes in
 * memory share Digest, and Check turns a failed library call into a CryptoError. Library contexts
 * belong to unique_ptrs, so a throw halfway still frees them. The URL form of Base64 only
 * translates letters and padding around the plain form.
 */
#include "engine/data/Crypto.h"

#include <openssl/crypto.h>
#include <openssl/err.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

namespace Engine {
namespace {

const unsigned char* In(std::span<const std::byte> bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }
unsigned char* Out(std::span<std::byte> bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

// Expects the library's convention: above 0 is success, while 0 and negative numbers are failures.
void Check(int result, const char* what) {
  if (result > 0) return;
  // Left in the library's list, the error would be blamed on this thread's next connection.
  ERR_clear_error();
  throw CryptoError("", what);
}

// The function to call is part of the type, so the unique_ptr needs no deleter passed in and
// stores no pointer to one.
template <auto Free>
struct Freeing {
  template <class T>
  void operator()(T* object) const {
    Free(object);
  }
};
using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, Freeing<EVP_CIPHER_CTX_free>>;
using DigestContext = std::unique_ptr<EVP_MD_CTX, Freeing<EVP_MD_CTX_free>>;

Bytes RunAes(std::span<const std::byte> input, std::span<const std::byte> key, std::span<const std::byte> vector, bool isEncrypting) {
  // The library gets bare pointers and would read 32 and 16 bytes whatever the spans hold.
  if (key.size() != 32 || vector.size() != 16) throw CryptoError("", "the key or its vector has a wrong length");
  // The library counts in int, and the output may be one block longer than the input.
  if (input.size() > INT_MAX - 16) throw CryptoError("", "too much to encrypt at once");
  const CipherContext context(EVP_CIPHER_CTX_new());
  Check(EVP_CipherInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, In(key), In(vector), isEncrypting), "the cipher does not start");
  // Padding adds 1 to 16 bytes. For 20 bytes of plain text there is room for 36; the update writes
  // 16, the final step 16 more, and 32 remain after the resize.
  Bytes output(input.size() + 16);
  int size = 0, rest = 0;
  Check(EVP_CipherUpdate(context.get(), Out(output), &size, In(input), static_cast<int>(input.size())), "the cipher stopped");
  // When decrypting, the padding is checked only in this step, so nothing may be handed out before
  // it. A sealed length that is no multiple of 16 fails here too.
  Check(EVP_CipherFinal_ex(context.get(), Out(output) + size, &rest), "the key is wrong, or the data is damaged");
  output.resize(static_cast<std::size_t>(size + rest));
  return output;
}

Bytes Digest(const EVP_MD* kind, std::span<const std::byte> bytes) {
  // The size follows from the kind: 32 bytes for SHA-256, 20 for SHA-1.
  Bytes digest(static_cast<std::size_t>(EVP_MD_get_size(kind)));
  Check(EVP_Digest(bytes.data(), bytes.size(), Out(digest), nullptr, kind, nullptr), "the digest failed");
  return digest;
}

}  // namespace

Bytes AesEncrypt(std::span<const std::byte> plain, std::span<const std::byte> key, std::span<const std::byte> vector) {
  return RunAes(plain, key, vector, true);
}

Bytes AesDecrypt(std::span<const std::byte> sealed, std::span<const std::byte> key, std::span<const std::byte> vector) {
  return RunAes(sealed, key, vector, false);
}

Bytes HmacSha256(std::span<const std::byte> message, std::span<const std::byte> key) {
  Bytes digest(32);
  // An empty key still has to be somewhere.
  const void* start = key.empty() ? "" : static_cast<const void*>(key.data());
  // HMAC returns a pointer, null on failure, which is turned into the number that Check expects.
  Check(HMAC(EVP_sha256(), start, static_cast<int>(key.size()), In(message), message.size(), Out(digest), nullptr) ? 1 : 0,
        "the digest failed");
  return digest;
}

Bytes Sha256(std::span<const std::byte> bytes) { return Digest(EVP_sha256(), bytes); }

// Feeds the digest piece by piece, so memory use does not grow with the file. The result equals
// Sha256 of the whole content.
Bytes Sha256OfFile(const Path& file) {
  const DigestContext context(EVP_MD_CTX_new());
  Check(EVP_DigestInit_ex(context.get(), EVP_sha256(), nullptr), "the digest failed");
  ReadInChunks(file, [&](std::span<const std::byte> chunk) {
    Check(EVP_DigestUpdate(context.get(), chunk.data(), chunk.size()), "the digest failed");
  });
  Bytes digest(32);
  Check(EVP_DigestFinal_ex(context.get(), Out(digest), nullptr), "the digest failed");
  return digest;
}

Bytes Sha1(std::span<const std::byte> bytes) { return Digest(EVP_sha1(), bytes); }

// Raises an error when the generator fails, so a caller never gets the zeros the buffer starts
// with.
Bytes RandomBytes(std::size_t count) {
  Bytes bytes(count);
  Check(RAND_bytes(Out(bytes), static_cast<int>(count)), "the system gives no random numbers");
  return bytes;
}

bool SameBytes(std::span<const std::byte> a, std::span<const std::byte> b) {
  // The lengths have to match first, because the comparison reads a.size() bytes from both.
  return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

void Wipe(std::span<std::byte> secret) { OPENSSL_cleanse(secret.data(), secret.size()); }

// Each started group of three bytes becomes four letters: 4 bytes give (4 + 2) / 3 * 4 = 8
// letters, and one place more for the NUL that is dropped at the end.
std::string Base64(std::span<const std::byte> bytes) {
  // The library writes a NUL behind the text.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), In(bytes), static_cast<int>(bytes.size()));
  text.pop_back();
  return text;
}

// "TWE=" has one padding sign, so the 3 decoded bytes are cut to the 2 that were encoded.
Bytes FromBase64(std::string_view text) {
  const std::size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  const std::string_view letters = text.substr(0, text.size() - padding);
  // The library would also take blanks, and a padding in the middle.
  const auto isLetter = [](char letter) { return std::isalnum(static_cast<unsigned char>(letter)) || letter == '+' || letter == '/'; };
  Bytes bytes(text.size() / 4 * 3);
  if (text.size() % 4 != 0 || !std::all_of(letters.begin(), letters.end(), isLetter) ||
      EVP_DecodeBlock(Out(bytes), In(AsBytes(text)), static_cast<int>(text.size())) < 0)
    throw FormatError("", "this is no Base64");
  // The library decodes padding signs as zero bits and counts the resulting bytes, so they are cut
  // off here.
  bytes.resize(bytes.size() - padding);
  return bytes;
}

std::string Base64Url(std::span<const std::byte> bytes) {
  std::string text = Base64(bytes);
  // Without padding, find gives npos and min keeps the whole text.
  text.resize(std::min(text.find('='), text.size()));
  std::replace(text.begin(), text.end(), '+', '-');
  std::replace(text.begin(), text.end(), '/', '_');
  return text;
}

std::optional<Bytes> FromBase64Url(std::string_view text) {
  // One letter carries six bits, less than a byte, so no encoding leaves a single letter over.
  // Other malformed texts raise the FormatError of FromBase64.
  if (text.size() % 4 == 1) return std::nullopt;
  std::string padded(text);
  std::replace(padded.begin(), padded.end(), '-', '+');
  std::replace(padded.begin(), padded.end(), '_', '/');
  // Fills up to the next multiple of four: 6 letters get two signs, 7 get one, 8 none.
  padded.resize((text.size() + 3) / 4 * 4, '=');
  return FromBase64(padded);
}

std::string Hex(std::span<const std::byte> bytes) {
  std::string text;
  for (const std::byte byte : bytes) {
    text += "0123456789abcdef"[std::to_integer<int>(byte >> 4)];
    text += "0123456789abcdef"[std::to_integer<int>(byte & std::byte{15})];
  }
  return text;
}

// The first digit of a pair is the high half: "2F" gives 2 << 4 | 15 = 47. An odd length is
// refused before any pair is read.
Bytes FromHex(std::string_view text) {
  Bytes bytes(text.size() / 2);
  const auto digit = [](char letter) {
    const int value = OPENSSL_hexchar2int(static_cast<unsigned char>(letter));
    if (value < 0) throw FormatError("", "this is no hexadecimal text");
    return value;
  };
  if (text.size() % 2 != 0) throw FormatError("", "this is no hexadecimal text");
  for (std::size_t index = 0; index < bytes.size(); ++index)
    bytes[index] = static_cast<std::byte>(digit(text[2 * index]) << 4 | digit(text[2 * index + 1]));
  return bytes;
}

}  // namespace Engine
