#include "app/util/Trial.h"
#include "modes/wordgraph/DawgBuilder.h"
#include "modes/wordgraph/DawgFiles.h"

#include <gmock/gmock.h>

namespace client {

using testing::ElementsAre;

namespace {

Dawg<bool> MakeGraph(std::initializer_list<const char*> words) {
    DawgBuilder<bool> builder;
    for (const char* word : words) builder.Insert(word, true);
    return builder.BuildDawg();
}

std::vector<std::string> WordsWithPrefix(const Dawg<bool>& graph, std::string_view prefix) {
    std::vector<std::string> words;
    for (const auto& [word, payload] : graph.MatchPrefix(prefix)) words.push_back(word);
    return words;
}

/// Converts a text such as "00 2*00 61" to bytes. The numbers are hexadecimal, and "2*00" stands for two zero bytes.
std::string ParseBytes(std::string_view text) {
    std::string bytes;
    for (const auto part : std::views::split(text, ' ')) {
        const std::string token(std::string_view(part.begin(), part.end()));
        const std::size_t star = token.find('*');
        const int count = star == token.npos ? 1 : std::stoi(token.substr(0, star));
        bytes.append(count, char(std::stoi(token.substr(star == token.npos ? 0 : star + 1), nullptr, 16)));
    }
    return bytes;
}

/// A file in the oldest format. It contains the number of nodes, the number of the root, and the letter of each node.
/// Then, for each node, it contains the children and whether a word ends at this node.
const std::string oldFile = ParseBytes("03 3*00 02 3*00 62 61 2d 2*00 01 2*00 01 02 00 4*00 01 3*00 00");

} // namespace

TEST(WordGraphTest, FindsWordsAndPrefixes) {
    const auto graph = Dawg<bool>::Load(SaveAsYaleDawg(MakeGraph({"cats", "cat", "dog", "été"}))).value();
    const struct {
        const char* word;
        bool isWord;
        int commonPrefixLength;
    } cases[] = {{"cat", true, 3}, {"cats", true, 4}, {"ca", false, 2}, {"catz", false, 3},
                 {"", false, 0},   {"été", true, 3},  {"ét", false, 2}, {"x", false, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.word);
        EXPECT_EQ(graph[c.word], c.isWord);
        EXPECT_EQ(graph.GetLongestCommonPrefixLength(c.word), c.commonPrefixLength);
    }
    EXPECT_THAT(WordsWithPrefix(graph, ""), ElementsAre("cat", "cats", "dog", "été"));
    EXPECT_THAT(WordsWithPrefix(graph, "cat"), ElementsAre("cat", "cats"));
    EXPECT_THAT(WordsWithPrefix(graph, "dot"), ElementsAre());
    const auto prefixes = graph.GetPrefixes("catsup");
    ASSERT_EQ(prefixes.size(), 2u);
    EXPECT_EQ(prefixes[1].first, "cats");
    const std::u16string sets[] = {u"cb", u"a", u"t"};
    EXPECT_EQ(graph.MatchTree(sets).size(), 1u);
}

TEST(WordGraphTest, WordsShareSuffixNodes) {
    const auto graph = MakeGraph({"tap", "top", "sap", "sop"});
    EXPECT_EQ(graph.GetNodeCount(), 4);
    EXPECT_THAT(WordsWithPrefix(graph, ""), ElementsAre("tap", "top", "sap", "sop")) << "the words keep their order";
}

TEST(WordGraphTest, FileFormatsAreStable) {
    const auto graph = MakeGraph({"a", "b"});
    const std::string yale =
        ParseBytes("4*00 02 3*00 02 3*00 01 3*00 01 3*00 01 02 3*00 61 62 02 3*00 00 02 00 4*00 01 4*00");
    const std::string matrix =
        ParseBytes("4*00 01 3*00 02 3*00 01 3*00 01 3*00 01 02 3*00 61 62 4*00 01 3*00 02 00 4*00 01 4*00");
    EXPECT_EQ(SaveAsYaleDawg(graph), yale);
    EXPECT_EQ(SaveAsMatrixDawg(graph), matrix);
    for (const auto& file : {yale, matrix}) {
        EXPECT_THAT(WordsWithPrefix(Dawg<bool>::Load(file).value(), ""), ElementsAre("a", "b"));
        EXPECT_FALSE(Dawg<bool>::Load(file.substr(0, file.size() - 6))) << "a truncated file is rejected";
    }
    EXPECT_EQ(SaveAsYaleDawg(MakeGraph({})), ParseBytes("4*00 02 3*00 01 3*00 4*00 4*00 4*00 4*00 00"));
    EXPECT_THAT(WordsWithPrefix(Dawg<bool>::Load(oldFile).value(), ""), ElementsAre("b", "a"))
        << "in the order of the file";
}

TEST(WordGraphTest, LargeAlphabetsTakeMoreBytes) {
    for (const int size : {31, 32, 33, 255, 256, 257, 3000}) {
        SCOPED_TRACE(size);
        DawgBuilder<int> builder;
        std::string word;
        for (int i = 0; i < size; ++i) {
            word = "";
            AppendLetter(word, char16_t(0x100 + i));
            builder.Insert(word, i + 1);
        }
        for (const auto& file : {SaveAsYaleDawg(builder.BuildDawg()), SaveAsMatrixDawg(builder.BuildDawg())}) {
            const auto graph = Dawg<int>::Load(file);
            ASSERT_TRUE(graph) << graph.error();
            EXPECT_EQ((*graph)[word], size);
            EXPECT_EQ((*graph)["Ā"], 1);
        }
    }
}

TEST(WordGraphTest, AWordMayHaveSeveralPayloads) {
    MultiDawgBuilder<std::string> builder;
    builder.Insert("tea", {"green", "black", "white"});
    builder.Insert("sea", {"blue"});
    builder.Insert("bee", {});
    const std::string file = SaveMultiDawg(builder.BuildDawg());
    EXPECT_TRUE(file.starts_with("MDWG"));
    const auto graph = LoadMultiDawg<std::string>(file).value();
    EXPECT_THAT(graph["tea"], ElementsAre("green", "black", "white"));
    EXPECT_THAT(graph["sea"], ElementsAre("blue"));
    EXPECT_THAT(graph["bee"], ElementsAre());
    EXPECT_EQ(LoadMultiDawg<int>("tea").error(), "Invalid signature.");
}

TEST(WordGraphTest, NewerVersionsAreRefused) {
    EXPECT_EQ(Dawg<bool>::Load(ParseBytes("4*00 03 3*00")).error(),
              "This file was produced by a more recent version of Nodalith.");
}

/// Loading a damaged file must either succeed or return an error. It must not crash or allocate too much memory.
const Trial damagedWordGraphs("damaged_word_graphs", 5'000, 100'000, [](int seed, int rounds) {
    MultiDawgBuilder<bool> multiBuilder;
    multiBuilder.Insert("tea", {true, false});
    const auto graph = MakeGraph({"cats", "cat", "dog", "dogs", "coat"});
    const std::string files[] = {SaveAsYaleDawg(graph), SaveAsMatrixDawg(graph), oldFile,
                                 SaveMultiDawg(multiBuilder.BuildDawg())};
    std::mt19937 random(static_cast<unsigned>(seed));
    int refused = 0;
    for (int i = 0; i < rounds; ++i) {
        std::string file = files[i % 4];
        for (int change = 0; change < 1 + i % 3; ++change) file[random() % file.size()] = char(random());
        if (i % 5 == 0) file.resize(random() % file.size());
        const auto loaded = Dawg<bool>::Load(file);
        refused += !loaded;
        if (loaded) WordsWithPrefix(*loaded, "");
        if (const auto multi = LoadMultiDawg<bool>(file)) multi->MatchPrefix("").begin();
    }
    EXPECT_GT(refused, rounds / 4);
    return fmt::format("{} of {} files refused", refused, rounds);
});

} // namespace client
