#pragma once
// The game's own failures. They travel as errors of streams, and whoever catches one shows the player what happened. Being of this family
// keeps an error out of the crash reports.
#include <exception>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Radez::QV::Exceptions {

class QVException : public std::runtime_error {
public:
  explicit QVException(const std::string& message, std::exception_ptr inner = {}) : runtime_error(message), inner(std::move(inner)) {}
  ~QVException() override = 0;
  const std::exception_ptr& Inner() const { return inner; }  // what led to it, if anything

  // Whether a line of the log was written for an error of this family: "SceneException: ...".
  static bool IsQVExceptionLog(std::string_view line);

private:
  std::exception_ptr inner;
};

// The flow from scene to scene, from screen to screen and into the rooms of the arena.
class QVError : public QVException {
public:
  using QVException::QVException;
  ~QVError() override = 0;
};
class SceneException : public QVError {
public:
  using QVError::QVError;
};
class ScreenException : public QVError {
public:
  using QVError::QVError;
};
class ArenaException : public QVError {
public:
  using QVError::QVError;
};

class PopupException : public QVException {
public:
  explicit PopupException(const std::string& message) : QVException(message) {}
};
class MovieException : public QVException {
public:
  explicit MovieException(const std::string& message) : QVException(message) {}
};
class ReturnToTitleException : public QVException {
public:
  using QVException::QVException;
};
class ReturnToHomeException : public QVException {
public:
  using QVException::QVException;
};

}  // namespace Radez::QV::Exceptions
