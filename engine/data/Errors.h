#pragma once
// What goes wrong with data from outside: files, answers, links. Each error says where.
#include <stdexcept>
#include <string>

namespace Engine {

class DataError : public std::runtime_error {
public:
  DataError(std::string where, const std::string& what)
      : std::runtime_error(where.empty() ? what : where + ": " + what), where(std::move(where)) {}
  // A file, a field ("heroes[2].level"), a name; empty when there is nothing to point at.
  const std::string& Where() const { return where; }

private:
  std::string where;
};

// The data is not what it should be.
class FormatError : public DataError {
  using DataError::DataError;
};

// The disk refused.
class FileError : public DataError {
  using DataError::DataError;
};
class FileNotFound : public FileError {
  using FileError::FileError;
};

// A wrong key, or a message that was cut or changed.
class CryptoError : public DataError {
  using DataError::DataError;
};

// Nothing of that name: a scene, an asset, a type.
class NotFoundError : public DataError {
  using DataError::DataError;
};

}  // namespace Engine
