/*
 * Makes a random Ed25519 key, gives out its public half and signs with it. Only the raw secret is
 * kept; each call builds an OpenSSL key from it and frees that again, and the destructor wipes the
 * secret.
 */
#include "engine/data/Signing.h"

#include <openssl/evp.h>

#include "engine/data/Crypto.h"

namespace Engine {
namespace {

constexpr std::size_t keySize = 32, signatureSize = 64;

void Check(bool hasWorked) {
  if (!hasWorked) throw CryptoError("", "a signing key cannot be used");
}

auto KeyOf(const Bytes& secret) {
  std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
      EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, reinterpret_cast<const unsigned char*>(secret.data()), secret.size()),
      &EVP_PKEY_free);
  Check(key != nullptr);
  return key;
}

}  // namespace

// Ed25519 takes any 32 bytes as a private key, so random ones need no further test.
SigningKey::SigningKey() : secret(RandomBytes(keySize)) {}
SigningKey::~SigningKey() { Wipe(secret); }

Bytes SigningKey::PublicHalf() const {
  Bytes half(keySize);
  std::size_t size = half.size();
  // The temporary key lives until the end of this whole expression, so the raw pointer stays valid
  // during the call.
  Check(EVP_PKEY_get_raw_public_key(KeyOf(secret).get(), reinterpret_cast<unsigned char*>(half.data()), &size) == 1);
  return half;
}

Bytes SigningKey::Sign(std::span<const std::byte> message) const {
  const auto key = KeyOf(secret);
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
  Bytes signature(signatureSize);
  std::size_t size = signature.size();
  // No digest is named because Ed25519 does its own hashing, and OpenSSL signs with it only in one
  // step, not piece by piece.
  Check(context && EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
        EVP_DigestSign(context.get(), reinterpret_cast<unsigned char*>(signature.data()), &size,
                       reinterpret_cast<const unsigned char*>(message.data()), message.size()) == 1);
  return signature;
}

}  // namespace Engine
