#include "app/util/CryptUtil.h"
#include "app/util/GameFile.h"
#include "app/util/Guid.h"
#include "app/util/HashUtils.h"
#include "app/util/TempFolder.h"

#include <gtest/gtest.h>

#include <sys/wait.h>
#include <unistd.h>

namespace client {

namespace {
constexpr const char* passPhrase = "0123456789abcdef0123456789abcdef";
constexpr const char* salt = "thirteen char";
} // namespace

TEST(HashUtilsTest, GiveTheStandardDigests) {
    EXPECT_EQ(CreateMD5("abc"), "900150983CD24FB0D6963F7D28E17F72");
    EXPECT_EQ(SHA256("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(SHA1("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
}

TEST(HashUtilsTest, MD5CountsACharacterOutsideAsciiAsAQuestionMark) {
    EXPECT_EQ(CreateMD5("caf\u00e9"), CreateMD5("caf?"));
    EXPECT_NE(CreateMD5OfBytes("caf\u00e9"), CreateMD5OfBytes("caf?"));
}

TEST(GuidTest, DiffersAfterAFork) {
    const TempFolder folder;
    const std::string first = NewGuid();
    const pid_t child = fork();
    if (child == 0) _exit(!WriteAllText(folder.Path() / "its", NewGuid()));
    waitpid(child, nullptr, 0);
    const auto its = ReadAllText(folder.Path() / "its");
    ASSERT_TRUE(its && its->size() == first.size());
    EXPECT_NE(NewGuid(), *its);
}

TEST(CryptUtilTest, DecryptsWhatItHasEncrypted) {
    const CryptUtil crypt(passPhrase, salt);
    const struct {
        std::string text;
        size_t size;
    } cases[] = {{"", 0},
                 {"a", 16},
                 {"eight ch", 32},
                 {"caf\u00e9 \U0001F600", 16},
                 {"\u65e5\u672c", 16},
                 {std::string(100'000, 'x'), 200'016}};
    for (const auto& c : cases) {
        const std::string bytes = crypt.Encrypt(c.text);
        EXPECT_EQ(bytes.size(), c.size);
        EXPECT_EQ(CryptUtil(passPhrase, salt).Decrypt(bytes), c.text);
    }
}

TEST(CryptUtilTest, SavesOfEarlierBuildsStayReadable) {
    const std::string bytes = "\x1d\x19\xe4\x85\x59\xe5\xd1\x36\x08\xad\x20\x01\x0b\x2c\x59\x5f";
    EXPECT_EQ(CryptUtil(passPhrase, salt).Decrypt(bytes), "caf\u00e9 \U0001F600");
}

TEST(CryptUtilTest, RejectsDamagedTruncatedAndForeignSaves) {
    const CryptUtil crypt(passPhrase, salt);
    const std::string bytes = crypt.Encrypt("a player with many coins");
    EXPECT_FALSE(crypt.Decrypt(bytes.substr(0, bytes.size() - 1)));
    EXPECT_FALSE(crypt.Decrypt(bytes.substr(0, 16)));
    EXPECT_FALSE(CryptUtil("fedcba9876543210fedcba9876543210", salt).Decrypt(bytes));
}

} // namespace client
