#pragma once
// The user's folders, and the few operations on files that std::filesystem does not have. They raise FileError, and FileNotFound for
// what is not there.
#include <filesystem>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Bytes.h"
#include "engine/data/Errors.h"

namespace Engine {

using Path = std::filesystem::path;

// Where the player's files are kept: "data" is what he would miss, "cache" what can be fetched again.
namespace Folders {
Path Data();
Path Cache();
// The user's own folders for an application. A profile gives a second player on the same machine.
void UseApplication(std::string_view application, std::string_view profile = {});
void Use(Path data, Path cache);
}  // namespace Folders

// Every name that came from data passes here before it becomes part of a path or a URL. Refuses NUL, the segments "." and "..", and more
// than 255 bytes.
std::string_view CheckName(std::string_view name);
// The file of such a name in a folder. A name may begin with "/" and still stays below the folder.
Path Below(const Path& folder, std::string_view name);

Bytes ReadFile(const Path& file);
// For files that should not be in memory as a whole.
void ReadInChunks(const Path& file, const std::function<void(std::span<const std::byte>)>& use);
// UTF-8, without a byte-order mark.
std::string ReadText(const Path& file);

enum class Readers { Everybody, OwnerOnly };
// Makes the folders. Replaces the file whole: whatever stops it, the old content or the new one is there.
void WriteFile(const Path& file, std::span<const std::byte> content, Readers readers = Readers::Everybody);
void WriteFile(const Path& file, std::string_view content, Readers readers = Readers::Everybody);
// The same for what comes piece by piece: the file takes its place with Finish. What can be fetched again need not survive a power cut,
// and is finished much sooner.
class GrowingFile {
public:
  explicit GrowingFile(const Path& file, Readers readers = Readers::Everybody);
  GrowingFile(GrowingFile&&) noexcept;
  ~GrowingFile();
  void Write(std::span<const std::byte> content);
  enum class Survives { PowerCut, Process };
  void Finish(Survives survives = Survives::PowerCut);

private:
  struct Replacement;
  std::unique_ptr<Replacement> replacement;
};
// Also from one file system to another; like WriteFile, it never leaves half a file.
void MoveReplacing(const Path& from, const Path& to);

bool DeleteIfThere(const Path& file);
void DeleteTree(const Path& folder);
// The files of a folder by name, without subfolders and hidden files. A folder that is not there has none.
std::vector<Path> FilesIn(const Path& folder);
// Those of its subfolders too, which end like ".yaml".
std::vector<Path> FilesBelow(const Path& folder, std::string_view extension = {});
// For a temporary file: 16 digits and letters.
std::string RandomName();
// The system lets a process have few files and connections open at first; afterwards it has as many as it may.
void AllowManyFiles();

}  // namespace Engine
