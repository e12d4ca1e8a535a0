#pragma once

namespace Engine {

// A flag that says "this is being done" is up as long as this lives. So a routine takes it down also when it fails or is dropped.
class RaisedFlag {
public:
  explicit RaisedFlag(bool& flag) : flag(flag) { flag = true; }
  ~RaisedFlag() { flag = false; }
  RaisedFlag(const RaisedFlag&) = delete;

private:
  bool& flag;
};

}  // namespace Engine
