/*
 * Checks reading, writing, moving and listing files, and the folders of an application. The
 * fixture gives a path whose parent folders WriteFile has to make. FullDisk lets writes fail
 * halfway, so that the tests can see that the old content survives. It changes limits of the whole
 * process, so it is kept in the smallest block possible.
 */
#include "engine/data/Files.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include <csignal>

#include "tests/support/TemporaryFolders.h"

namespace Engine {
namespace {

class FilesTest : public testing::Test {
protected:
  // Members are made in the order they stand, so the temporary folders come before the path that
  // asks for Folders::Data().
  TemporaryFolders folders;
  Path file = Folders::Data() / "a/b/file.txt";
};

// From here on no file may grow beyond this size: a disk that is full.
class FullDisk {
public:
  explicit FullDisk(rlim_t size) {
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit is lowered. The hard one stays, or the destructor could not raise the
    // limit again without special rights.
    setrlimit(RLIMIT_FSIZE, std::array{rlimit{size, before.rlim_max}}.data());
  }
  ~FullDisk() {
    // The limit goes first and the signal's handler second, so that no write meets the limit with
    // the default handler in place.
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
  }

private:
  rlimit before{};
  // By default SIGXFSZ ends the process; ignored, it lets the write fail with an error instead.
  // This initializer runs before the constructor's body, so the signal is ignored before the limit
  // is set.
  void (*handler)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

TEST_F(FilesTest, NamesFromDataCannotLeaveTheirFolder) {
  // The length 3 is given because a plain literal would end at its zero byte.
  for (const std::string_view name :
       std::initializer_list<std::string_view>{"..", "../x", "a/../../x", "a/.", "./a", "/..", std::string_view("a\0b", 3)})
    EXPECT_THROW(Below("/folder", name), FormatError) << name;
  // Dots inside a name are harmless, and a leading slash does not replace the folder, as it would
  // with the path's own operator /.
  EXPECT_EQ(Below("/folder", "/images/a..b.png"), "/folder//images/a..b.png");
  EXPECT_EQ(Below("/folder", "...").filename(), "...");
}

TEST_F(FilesTest, ReadingTellsMissingFilesFromOtherTrouble) {
  EXPECT_THROW(ReadFile(file), FileNotFound);
  WriteFile(file, "\xEF\xBB\xBFtext");
  EXPECT_EQ(ReadText(file), "text");
  // ReadText drops the three bytes of the byte order mark; ReadFile returns them too: 3 + 4 = 7.
  EXPECT_EQ(ReadFile(file).size(), 7u);
  EXPECT_THROW(ReadFile(file / "below a file"), FileNotFound);
  try {
    ReadFile(file.parent_path());
    FAIL() << "A folder was read.";
  } catch (const FileNotFound&) { FAIL() << "A folder is there."; } catch (const FileError& error) {
    EXPECT_EQ(error.Where(), file.parent_path());
  }
}

TEST_F(FilesTest, AStoppedWriteLeavesTheOldContentAndNoRemains) {
  WriteFile(file, "old");
  const std::string big(100'000, 'x');
  {
    const FullDisk disk(50'000);
    // The write breaks off at 50,000 of 100,000 bytes.
    EXPECT_THROW(WriteFile(file, big), FileError);
  }
  EXPECT_EQ(ReadText(file), "old");
  // One entry in the folder means that no half-written file stays beside the old one.
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(file.parent_path()), {}), 1);
  WriteFile(file, big, Readers::OwnerOnly);
  EXPECT_EQ(ReadText(file), big);
  EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0600));
}

TEST_F(FilesTest, MovesReplaceAlsoAcrossFileSystems) {
  struct stat here {
  }, there{};
  const Path other = Path("/dev/shm") / RandomName();
  WriteFile(file, "old");
  // A rename cannot cross file systems, so the move has to copy. With both paths on one device
  // that way would not be tested.
  if (stat("/dev/shm", &there) < 0 || stat(file.c_str(), &here) < 0 || here.st_dev == there.st_dev) GTEST_SKIP() << "One file system only.";

  WriteFile(other, std::string(3'000'000, 'n'), Readers::OwnerOnly);
  {
    const FullDisk disk(1'500'000);
    // The copy stops at half of the 3,000,000 bytes, and the target must still be whole.
    EXPECT_THROW(MoveReplacing(other, file), FileError);
  }
  EXPECT_EQ(ReadText(file), "old");
  MoveReplacing(other, file);
  EXPECT_EQ(ReadFile(file).size(), 3'000'000u);
  EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0600));
  EXPECT_FALSE(DeleteIfThere(other));
  EXPECT_THROW(MoveReplacing(other, file), FileNotFound);
}

TEST_F(FilesTest, AFolderListsItsFilesByName) {
  const Path folder = Folders::Cache() / "list";
  EXPECT_TRUE(FilesIn(folder).empty());
  for (const char* name : {"b", "a", "inner/c"}) WriteFile(folder / name, "");
  // The files were written as b, a: the order comes from sorting. The folder "inner" is not
  // listed, and only FilesBelow goes into it.
  EXPECT_EQ(FilesIn(folder), (std::vector<Path>{folder / "a", folder / "b"}));
  EXPECT_EQ(FilesBelow(folder), (std::vector<Path>{folder / "a", folder / "b", folder / "inner/c"}));
  WriteFile(folder / "inner/d.yaml", "");
  EXPECT_EQ(FilesBelow(folder, ".yaml"), (std::vector<Path>{folder / "inner/d.yaml"}));
  DeleteTree(folder);
  EXPECT_TRUE(FilesIn(folder).empty());
}

TEST_F(FilesTest, ProfilesHaveFoldersOfTheirOwn) {
  Folders::UseApplication("game");
  const Path first = Folders::Data();
  Folders::UseApplication("game", "second");
  EXPECT_NE(Folders::Data(), first);
  EXPECT_TRUE(Folders::Cache().is_absolute());
  // A profile's name is held to the same rule as other names and cannot lead out of its folder.
  EXPECT_THROW(Folders::UseApplication("game", "/../other"), FormatError);
}

}  // namespace
}  // namespace Engine
