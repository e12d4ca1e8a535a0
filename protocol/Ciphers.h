#pragma once
// How what is secret travels and rests, and how a request proves who sent it.
#include <string>
#include <utility>
#include <vector>

#include "engine/data/Crypto.h"
#include "protocol/Keys.h"

namespace Radez::QV::Protocol {

// The number chooses the key in the pad. A wrong one, or a damaged message, is a CryptoError.
Engine::Bytes Encrypt(std::span<const std::byte> plain, const SecureSessionPad& pad, std::int32_t epoch);
Engine::Bytes Decrypt(std::span<const std::byte> sealed, const SecureSessionPad& pad, std::int32_t epoch);
// NULs at the end of a text are lost.
std::string DecryptText(std::span<const std::byte> sealed, const SecureSessionPad& pad, std::int32_t epoch);

// The player's own pad as the server sends it and the device keeps it.
Engine::Bytes PackUserKey(std::span<const std::byte> maskedPad);
SecureSessionPad UnpackUserKey(std::span<const std::byte> sealed);

using FormFields = std::vector<std::pair<std::string, std::string>>;
// The signature over a request's fields and its time, whatever the order of the fields.
std::string Sign(FormFields fields, std::int64_t now, const SecureSessionPad& pad);
// Two requests of one second may have equal fields, and so one signature. This binds it to a single one of them: to its path, and to the
// key that all its tries share.
std::string SignCall(std::string_view signature, std::string_view path, std::string_view callKey, std::int64_t now,
                     const SecureSessionPad& pad);

}  // namespace Radez::QV::Protocol
