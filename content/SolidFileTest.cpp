#include "content/SolidFile.h"

#include "app/util/TempFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace std::string_literals;

namespace client {

struct SolidFileTest : testing::Test {
    TempFolder folder;
    std::filesystem::path path = folder / "test.bin";

    std::expected<SolidFile, std::string> Open(std::string_view bytes) {
        std::filesystem::remove(path); // deleting the file first is much faster than overwriting it
        std::ofstream(path) << bytes;
        return SolidFile::Open(path);
    }
};

TEST_F(SolidFileTest, KeepsItsFormat) {
    SolidFileBuilder builder;
    EXPECT_EQ(builder.Build(), "\1\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0"s);

    builder.AddEntry({7, "\x08\x07", {"Resource"}, ""});
    SolidBuildReport report;
    const std::string bytes = builder.Build(&report);
    EXPECT_EQ(bytes, "\1\0\0\0"
                     "\0\0\0\0"
                     "\1\0\0\0"
                     "\x08\0\0\0Resource\1\0\0\0"
                     "\1\0\0\0"
                     "\7\0\0\0\0\0\0\0\0\0\0\0\2\0\0\0\1\0\0\0\1\0\0\0\0\0\0\0"
                     "\x08\x07"s);
    EXPECT_EQ(report.metaLength, 60);

    auto file = Open(bytes);
    ASSERT_TRUE(file) << file.error();
    EXPECT_EQ(file->Get(7)->contents, "\x08\x07");
    EXPECT_EQ(file->Get(7)->tags, std::vector{"Resource"s});
    EXPECT_FALSE(file->Get(8));
    EXPECT_EQ(file->GetByTag("Resource").size(), 1);
    EXPECT_TRUE(file->GetByTag("Feature").empty());
    EXPECT_THAT(file->Describe(), testing::HasSubstr("Unique Tags 1\nIndex offset 60"));
}

TEST_F(SolidFileTest, AReplacedEntryKeepsItsPlace) {
    SolidFileBuilder builder;
    builder.AttachGlobalMeta("index");
    builder.AddEntry({1, "one", {"A"}, "m"});
    builder.AddEntry({2, "two", {"A", "B"}, ""});
    builder.SetEntry({1, "uno, due", {"A"}, ""});
    EXPECT_THROW(builder.AddEntry({2, "", {}, ""}), std::logic_error);
    EXPECT_THROW(builder.AddFile(folder / "none", 3), std::runtime_error);

    auto file = Open(builder.Build());
    ASSERT_TRUE(file) << file.error();
    EXPECT_EQ(file->GlobalMeta(), "index");
    const auto tagged = file->GetByTag("A");
    ASSERT_EQ(tagged.size(), 2);
    EXPECT_EQ(tagged[0].contents, "uno, due");
    EXPECT_EQ(tagged[0].metaData, "");
    EXPECT_EQ(tagged[1].contents, "two");
}

// A damaged file may lead to an error, a missing entry or wrong bytes, but never to a crash or a huge memory
// allocation.
TEST_F(SolidFileTest, SurvivesCutsAndFlippedBits) {
    SolidFileBuilder builder;
    builder.AttachGlobalMeta("the index");
    for (int id = 1; id <= 12; ++id)
        builder.AddEntry({id, std::string(id * 3, 'x'), {"T" + std::to_string(id % 4)}, "m"});
    const std::string validFile = builder.Build();

    std::mt19937 random(1);
    for (int round = 0; round < 2000; ++round) {
        std::string bytes = validFile;
        if (round % 2) bytes.resize(random() % bytes.size());
        for (int flips = round % 3; flips > 0 && !bytes.empty(); --flips)
            bytes[random() % bytes.size()] ^= char(1 << random() % 8);
        auto file = Open(bytes);
        if (!file) continue;
        if (round % 6 == 3) EXPECT_FALSE(file->IsComplete());
        for (int id = 1; id <= 12; ++id) try {
                if (const auto entry = file->Get(id)) EXPECT_LE(entry->contents.size(), validFile.size());
            } catch (const std::runtime_error&) {
            } // thrown if an entry refers to an unknown tag
        file->Describe();
    }
}

} // namespace client
