#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"

#include <gtest/gtest.h>

namespace client {

class GameFileTest : public testing::Test {
protected:
    TempFolder folder;
    const std::filesystem::path save = folder / "save";

    std::set<std::string> Names() const {
        std::set<std::string> names;
        for (const auto& file : GatherFiles(folder.Path(), true))
            names.insert(file.lexically_relative(folder.Path()).string());
        return names;
    }
};

TEST_F(GameFileTest, AFailedWriteKeepsTheOldFile) {
    ASSERT_TRUE(WriteAllText(save, "old"));
    const auto full = WriteAllText(save, "new", WriteBehaviour::OutOfDiskSpace);
    ASSERT_FALSE(full);
    EXPECT_TRUE(IsHDFull(full.error()));
    // A folder in place of the temporary file makes the write fail.
    std::filesystem::create_directory(folder / "save.new");
    const auto refused = WriteAllText(save, "new");
    ASSERT_FALSE(refused);
    EXPECT_FALSE(IsHDFull(refused.error()));
    EXPECT_EQ(ReadAllText(save), "old");
    EXPECT_FALSE(WriteAllText(folder / "save.new", "new")) << "a folder cannot be replaced by a file";
}

TEST_F(GameFileTest, AFullDiskIsReportedAndLeavesTheOldFile) {
    // WriteAllText writes to the temporary file "save.new" first. Here, that is a link to /dev/full, which always
    // reports a full disk.
    ASSERT_TRUE(WriteAllText(save, "old"));
    std::filesystem::create_symlink("/dev/full", folder / "save.new");
    const auto full = WriteAllText(save, "new");
    ASSERT_FALSE(full);
    EXPECT_TRUE(IsHDFull(full.error())) << full.error();
    EXPECT_EQ(ReadAllText(save), "old");
    EXPECT_EQ(Names(), (std::set<std::string>{"save"}));
}

TEST_F(GameFileTest, ReplacesAndMeasuresFiles) {
    EXPECT_EQ(FileLength(save), 0u);
    EXPECT_FALSE(ReadAllText(save));
    ASSERT_TRUE(WriteAllText(save, "a longer text"));
    ASSERT_TRUE(WriteAllText(save, std::string_view("a\0b", 3)));
    EXPECT_EQ(FileLength(save), 3u);
    ASSERT_TRUE(WriteAllText(folder / "probe", "probe"));
    ASSERT_TRUE(MoveFile(folder / "probe", save));
    EXPECT_EQ(ReadAllText(save), "probe");
    EXPECT_EQ(Names(), (std::set<std::string>{"save"}));
    ASSERT_TRUE(WriteAllText(save, "ignored", WriteBehaviour::Empty));
    EXPECT_FALSE(ExistsWithLength(save));
}

TEST_F(GameFileTest, ClosesFilesAndKeepsPrivateOnesPrivate) {
    const auto countOpen = [] { return std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {}); };
    const auto before = countOpen();
    ASSERT_TRUE(WriteAllText(folder / "save.new", "left over by a crash"));
    ASSERT_TRUE(WritePrivateText(save, "secret"));
    EXPECT_EQ(std::filesystem::status(save).permissions(), std::filesystem::perms(0600));
    // Enough reads to tell leaked file descriptors from those of other threads.
    constexpr int times = 50;
    for (int i = 0; i < times; ++i) {
        EXPECT_EQ(ReadAllText(save), "secret");
        EXPECT_FALSE(ReadAllText(folder.Path()));
    }
    EXPECT_LT(countOpen(), before + times / 2) << "reading files leaks no file descriptors";
}

TEST_F(GameFileTest, PathInsideRejectsNamesThatLeadOutOfTheFolder) {
    for (const char* name : {"", ".", "..", "../save", "a/../../save", "/etc/passwd", "a/", "a/.."})
        EXPECT_EQ(PathInside("/saves", name), std::nullopt) << name;
    EXPECT_EQ(PathInside("/saves", std::string_view("a\0b", 3)), std::nullopt);
    EXPECT_EQ(PathInside("/saves", "a/../match..1.json"), "/saves/match..1.json");
}

TEST_F(GameFileTest, GathersAWholeTree) {
    std::filesystem::create_directory(folder / "a");
    for (const char* name : {"a/b.txt", "z.txt", "z.txt.meta"}) ASSERT_TRUE(WriteAllText(folder / name, "x"));
    EXPECT_EQ(GatherFiles(folder.Path(), false), (std::vector{folder / "z.txt", folder / "a/b.txt"}));
    EXPECT_EQ(GatherFiles(folder.Path(), true).size(), 3u);
}

TEST(IsHDFullTest, RecognisesTheErrorTextOfWriteAllText) {
    EXPECT_TRUE(IsHDFull("disk full. Path /x"));
    EXPECT_FALSE(IsHDFull("No space left on device"));
}

} // namespace client
