#pragma once
// Ciphers, digests and the texts that carry them. Which key serves for what is the game's business.
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/data/Bytes.h"
#include "engine/data/Errors.h"
#include "engine/data/Files.h"

namespace Engine {

// AES with 256 bits, CBC, padded by PKCS#7: a key of 32 bytes, a vector of 16. A wrong key is a CryptoError.
Bytes AesEncrypt(std::span<const std::byte> plain, std::span<const std::byte> key, std::span<const std::byte> vector);
Bytes AesDecrypt(std::span<const std::byte> sealed, std::span<const std::byte> key, std::span<const std::byte> vector);

Bytes HmacSha256(std::span<const std::byte> message, std::span<const std::byte> key);
Bytes Sha256(std::span<const std::byte> bytes);
Bytes Sha256OfFile(const Path& file);
// For names only: it keeps no secret and proves nothing.
Bytes Sha1(std::span<const std::byte> bytes);

Bytes RandomBytes(std::size_t count);
// Takes as long whether they differ early, late or not at all.
bool SameBytes(std::span<const std::byte> a, std::span<const std::byte> b);
// Overwrites a secret before its memory is given back; no compiler leaves this out.
void Wipe(std::span<std::byte> secret);

// What is no such text raises a FormatError.
std::string Base64(std::span<const std::byte> bytes);
Bytes FromBase64(std::string_view text);
// May stand in a URL, without padding. A text of one letter too many, as a cut link has it, gives nothing.
std::string Base64Url(std::span<const std::byte> bytes);
std::optional<Bytes> FromBase64Url(std::string_view text);
// Lower-case; both cases are read.
std::string Hex(std::span<const std::byte> bytes);
Bytes FromHex(std::string_view text);

}  // namespace Engine
