/*
 * Writes a body into a growing file, piece by piece. The first exception is kept as the problem
 * and lets go of the file; after that each step does nothing and answers false.
 */
#include "engine/net/DownloadSink.h"

namespace Engine {

template <class Work>
bool FileSink::Try(Work work) {
  if (!problem.empty()) return false;
  try {
    work();
    return true;
  } catch (const std::exception& error) {
    problem = error.what();
    growing.reset();
    return false;
  }
}

void FileSink::OnStart(std::uint64_t) {
  Try([this] { growing.emplace(file); });
}

bool FileSink::OnChunk(std::span<const std::byte> chunk) {
  return Try([&] { growing->Write(chunk); });
}

void FileSink::OnEnd() {
  Try([this] { growing->Finish(GrowingFile::Survives::Process); });
}

}  // namespace Engine
