/*
 * Reads, writes, moves, lists and deletes files, with Fail turning the system's error codes into
 * exceptions that name the path. New content goes through GrowingFile, which fills a hidden file
 * beside the target and renames it over the target in Finish, so the old file stays whole until
 * the new one is. WriteFile and copies between file systems both rely on this. The user's folders
 * are shared state and have to be set through Folders before they are asked for.
 */
#include "engine/data/Files.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <climits>
#include <system_error>

#include "engine/core/Single.h"
#include "engine/data/Crypto.h"

namespace Engine {
namespace {

struct UserFolders {
  Path data;
  Path cache;
};
UserFolders& Used() { return Single<UserFolders>(); }

[[noreturn]] void Fail(const Path& file, int code) {
  const std::string reason = std::generic_category().message(code);
  // ENOTDIR means that a part of the path is a file, so nothing can exist below it; that counts as
  // missing too.
  if (code == ENOENT || code == ENOTDIR) throw FileNotFound(file.native(), reason);
  throw FileError(file.native(), reason);
}

void Check(const Path& file, const std::error_code& error) {
  if (error) Fail(file, error.value());
}

// Owns one open handle. Copying is forbidden, because two owners would close the same number
// twice.
class OpenFile {
public:
  // O_CLOEXEC keeps the handle from leaking into programs that this process starts.
  OpenFile(const Path& path, int flags, mode_t mode = 0) : path(path), handle(open(path.c_str(), flags | O_CLOEXEC, mode)) {
    if (handle < 0) Fail(path, errno);
  }
  // A destructor must not throw, so an error of close is lost here. Whoever has written should
  // call Close first.
  ~OpenFile() {
    if (handle >= 0) close(handle);
  }
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;

  struct stat Facts() const {
    struct stat facts {};
    if (fstat(handle, &facts) < 0) Fail(path, errno);
    return facts;
  }
  // How much came; 0 at the end.
  std::size_t Read(std::span<std::byte> place) const {
    ssize_t count;
    // A signal may interrupt the call before anything was read; that is no error, so it is
    // repeated.
    do count = read(handle, place.data(), place.size());
    while (count < 0 && errno == EINTR);
    if (count < 0) Fail(path, errno);
    return static_cast<std::size_t>(count);
  }
  void Write(std::span<const std::byte> content) const {
    // The system may take less than it was given: of 100 bytes it takes 60, and the next round
    // offers the other 40. After an interruption the same bytes are offered again.
    while (!content.empty()) {
      const ssize_t count = write(handle, content.data(), content.size());
      if (count < 0 && errno != EINTR) Fail(path, errno);
      if (count > 0) content = content.subspan(static_cast<std::size_t>(count));
    }
  }
  void Sync() const {
    if (fsync(handle) < 0) Fail(path, errno);
  }
  // What root writes into a user's folder stays that user's.
  void GiveToOwnerOf(const Path& folder) const {
    struct stat facts {};
    // Applies only when running as root in a folder that belongs to someone else. If the owner
    // cannot be changed, the file is still written.
    if (geteuid() == 0 && stat(folder.c_str(), &facts) == 0 && facts.st_uid != 0) std::ignore = fchown(handle, facts.st_uid, facts.st_gid);
  }
  // Some disks report only here that they are full.
  void Close() {
    // The handle is forgotten before the result is looked at, so the destructor does not close the
    // number again after a failure, when it may already belong to another file.
    if (close(std::exchange(handle, -1)) < 0) Fail(path, errno);
  }

private:
  Path path;
  int handle;
};

// A bare name such as "a.txt" has no parent, and an empty path could be neither made nor opened.
Path FolderOf(const Path& file) { return file.has_parent_path() ? file.parent_path() : Path("."); }

void MakeFolderOf(const Path& file) {
  std::error_code error;
  std::filesystem::create_directories(FolderOf(file), error);
  Check(FolderOf(file), error);
}

void CopyReplacing(const Path& from, const Path& to) {
  // 0077 covers the rights of group and others: a source with 0644 gives a copy for everybody, one
  // with 0600 a copy for its owner only.
  GrowingFile copy(to, OpenFile(from, O_RDONLY).Facts().st_mode & 0077 ? Readers::Everybody : Readers::OwnerOnly);
  ReadInChunks(from, [&](std::span<const std::byte> chunk) { copy.Write(chunk); });
  copy.Finish();
}

// Where the desktop keeps such files: the variable's folder, or the usual one below the user's home.
Path UserFolder(const char* variable, const char* usual) {
  // A relative path in the variable is ignored, since it would change its meaning with the working
  // directory.
  if (const char* set = std::getenv(variable); set && *set == '/') return set;
  const char* home = std::getenv("HOME");
  if (!home || *home != '/') throw FileError("HOME", "the user has no home folder");
  return Path(home) / usual;
}

}  // namespace

Path Folders::Data() {
  if (Used().data.empty()) throw std::logic_error("Folders were asked for before anybody said which to use.");
  return Used().data;
}

Path Folders::Cache() {
  if (Used().cache.empty()) throw std::logic_error("Folders were asked for before anybody said which to use.");
  return Used().cache;
}

// Application "game" with profile "test" uses "game-test" below both folders, so profiles do not
// share files.
void Folders::UseApplication(std::string_view application, std::string_view profile) {
  std::string name(application);
  if (!profile.empty()) name.append("-").append(profile);
  Use(Below(UserFolder("XDG_DATA_HOME", ".local/share"), name), Below(UserFolder("XDG_CACHE_HOME", ".cache"), name));
}

void Folders::Use(Path data, Path cache) { Used() = {std::move(data), std::move(cache)}; }

// Looks at every segment between slashes: "a/../b" is refused at its second one. Empty segments
// pass, so "/a" is allowed and still ends up below the folder it is joined to.
std::string_view CheckName(std::string_view name) {
  if (name.find('\0') != std::string_view::npos) throw FormatError(std::string(name), "a name with a NUL in it");
  // Whole, so that no segment and no path is longer than the system takes.
  if (name.size() > NAME_MAX) throw FormatError(std::string(name), "a name that is too long");
  for (std::size_t start = 0; start <= name.size();) {
    const std::size_t end = std::min(name.find('/', start), name.size());
    const std::string_view segment = name.substr(start, end - start);
    if (segment == "." || segment == "..") throw FormatError(std::string(name), "a name that leads elsewhere");
    start = end + 1;
  }
  return name;
}

// Joined as text: std::filesystem forgets the folder when the name begins with "/".
Path Below(const Path& folder, std::string_view name) { return folder.native() + '/' + std::string(CheckName(name)); }

Bytes ReadFile(const Path& path) {
  const OpenFile file(path, O_RDONLY);
  // One byte more than announced, so that the end shows, also that of a file that grows meanwhile.
  Bytes content(static_cast<std::size_t>(file.Facts().st_size) + 1);
  std::size_t size = 0;
  while (true) {
    // The buffer must never be full when reading: a read into no space returns 0, which would pass
    // for the end of the file. A file of 10 bytes gets 11, so the second read finds the end
    // without growing.
    if (size == content.size()) content.resize(size + size / 2 + 1);
    const std::size_t count = file.Read(std::span(content).subspan(size));
    if (count == 0) break;
    size += count;
  }
  content.resize(size);
  return content;
}

// The same buffer serves every chunk, so the callback must copy what it wants to keep. An
// exception from it ends the reading and closes the file.
void ReadInChunks(const Path& path, const std::function<void(std::span<const std::byte>)>& use) {
  const OpenFile file(path, O_RDONLY);
  Bytes buffer(1 << 16);
  while (const std::size_t count = file.Read(buffer)) use(std::span(buffer).first(count));
}

std::string ReadText(const Path& file) {
  const Bytes content = ReadFile(file);
  std::string_view text = AsText(content);
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  return std::string(text);
}

// A new file beside its target. It takes the target's place once it is whole, and vanishes when something fails before.
struct GrowingFile::Replacement {
  // Being in the target's own folder keeps the later rename within one file system. O_EXCL makes
  // an existing file of that name an error instead of overwriting it.
  Replacement(const Path& target, mode_t mode)
      : target(target), place(FolderOf(target) / (".new-" + RandomName())), file(place, O_WRONLY | O_CREAT | O_EXCL, mode) {
    file.GiveToOwnerOf(FolderOf(target));
  }
  ~Replacement() {
    // Runs before the handle is closed, which is allowed: an open file can lose its name.
    if (!isDone) unlink(place.c_str());
  }
  Replacement(const Replacement&) = delete;
  Replacement& operator=(const Replacement&) = delete;

  // The order counts: members are initialised as declared, and the file is opened at the place set
  // just before it.
  Path target;
  Path place;
  OpenFile file;
  bool isDone = false;
};

GrowingFile::GrowingFile(const Path& file, Readers readers) {
  MakeFolderOf(file);
  // The system still takes the process's umask off these rights, so 0666 usually ends as 0644.
  replacement = std::make_unique<Replacement>(file, readers == Readers::OwnerOnly ? 0600 : 0666);
}

// Defaulted here because Replacement is complete only in this file. An object that was moved from
// holds no replacement and must not be written to or finished.
GrowingFile::GrowingFile(GrowingFile&&) noexcept = default;
GrowingFile::~GrowingFile() = default;

void GrowingFile::Write(std::span<const std::byte> content) { replacement->file.Write(content); }

// Sync comes before the rename, or a power cut could leave the target's name on content that never
// reached the disk. Close comes before it too, so that a late write error leaves the old target
// untouched. Nothing can be written afterwards.
void GrowingFile::Finish(Survives survives) {
  if (survives == Survives::PowerCut) replacement->file.Sync();
  replacement->file.Close();
  if (rename(replacement->place.c_str(), replacement->target.c_str()) < 0) Fail(replacement->target, errno);
  // The temporary name is gone now, so the destructor has nothing to remove.
  replacement->isDone = true;
  if (survives == Survives::Process) return;
  // The file is in place; that it also survives a power cut is worth a try, not an error.
  const int folder = open(FolderOf(replacement->target).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (folder < 0) return;
  fsync(folder);
  close(folder);
}

void WriteFile(const Path& file, std::span<const std::byte> content, Readers readers) {
  GrowingFile growing(file, readers);
  growing.Write(content);
  growing.Finish();
}

void WriteFile(const Path& file, std::string_view content, Readers readers) { WriteFile(file, AsBytes(content), readers); }

void MoveReplacing(const Path& from, const Path& to) {
  MakeFolderOf(to);
  if (rename(from.c_str(), to.c_str()) == 0) return;
  // EXDEV means that the two paths lie on different file systems, where only a copy helps. The
  // target's folder was just made, so a missing path is blamed on the source.
  if (errno != EXDEV) Fail(errno == ENOENT ? from : to, errno);
  CopyReplacing(from, to);
  // The source goes only after the copy is whole; if deleting it fails, both files exist and the
  // error is raised.
  DeleteIfThere(from);
}

bool DeleteIfThere(const Path& file) {
  std::error_code error;
  const bool wasThere = std::filesystem::remove(file, error);
  Check(file, error);
  return wasThere;
}

// A folder that does not exist counts as deleted and raises nothing.
void DeleteTree(const Path& folder) {
  std::error_code error;
  std::filesystem::remove_all(folder, error);
  Check(folder, error);
}

namespace {

// The iterator type decides whether subfolders are searched. Names that begin with a dot are left
// out, which also hides the unfinished files of GrowingFile.
template <class Entries, class Condition>
std::vector<Path> FilesAmong(const Path& folder, Condition isWanted) {
  std::vector<Path> files;
  std::error_code error;
  for (Entries entry(folder, error), end; !error && entry != end; entry.increment(error))
    if (entry->path().filename().native()[0] != '.' && isWanted(entry->path()) && entry->is_regular_file(error))
      files.push_back(entry->path());
  // A missing folder gives an empty list; other errors are raised.
  if (error && error != std::errc::no_such_file_or_directory) Fail(folder, error.value());
  // Directories are listed in no fixed order, so sorting makes the result repeatable.
  std::sort(files.begin(), files.end());
  return files;
}

}  // namespace

std::vector<Path> FilesIn(const Path& folder) {
  return FilesAmong<std::filesystem::directory_iterator>(folder, [](const Path&) { return true; });
}

// The extension is compared with its dot, as in ".yaml"; an empty one accepts every file.
std::vector<Path> FilesBelow(const Path& folder, std::string_view extension) {
  return FilesAmong<std::filesystem::recursive_directory_iterator>(
      folder, [extension](const Path& file) { return extension.empty() || file.extension().native() == extension; });
}

// Eight random bytes give 16 hexadecimal digits, none of which needs escaping in a file name.
std::string RandomName() { return Hex(RandomBytes(8)); }

// Raises the soft limit to the hard one, which needs no special rights. A failure is ignored and
// leaves the old limit in force.
void AllowManyFiles() {
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

}  // namespace Engine
