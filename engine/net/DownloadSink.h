#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "engine/data/Files.h"

namespace Engine {

// Takes a body as it arrives, on the thread of the transfers.
class DownloadSink {
public:
  virtual ~DownloadSink() = default;
  virtual void OnStart(std::uint64_t /*length*/) {}            // 0: not known
  virtual bool OnChunk(std::span<const std::byte> chunk) = 0;  // false stops the transfer
  virtual void OnEnd() {}                                      // all has come
};

// Into a file that is there only when all of it is.
class FileSink : public DownloadSink {
public:
  explicit FileSink(Path file) : file(std::move(file)) {}
  const Path& File() const { return file; }
  // Why the file could not be written; to be asked after the transfer.
  const std::string& Problem() const { return problem; }

  void OnStart(std::uint64_t length) override;
  bool OnChunk(std::span<const std::byte> chunk) override;
  void OnEnd() override;

private:
  template <class Work>
  bool Try(Work work);

  Path file;
  std::optional<GrowingFile> growing;
  std::string problem;
};

}  // namespace Engine
