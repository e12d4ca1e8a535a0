#pragma once
#include <span>

#include "engine/data/Bytes.h"

namespace Engine {

// A fresh Ed25519 key. Its secret half never leaves this object.
class SigningKey {
public:
  SigningKey();
  ~SigningKey();
  SigningKey(const SigningKey&) = delete;
  SigningKey& operator=(const SigningKey&) = delete;

  Bytes PublicHalf() const;
  Bytes Sign(std::span<const std::byte> message) const;

private:
  Bytes secret;
};

}  // namespace Engine
