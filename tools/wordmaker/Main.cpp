// Proposes words to guess. Run it by hand, read every new answer, strike what nobody should meet, run it again:
//   wordmaker data/words/en-US [/usr/share/dict/scowl /usr/share/wordnet]
// Answers keep their line, since days are counted by line; new ones are added at the end in random order. Words in
// `struck.txt` are never proposed. The sources are the Debian packages scowl, wordnet-base and wordnet-sense-index.

namespace {

namespace fs = std::filesystem;
using Words = std::set<std::string>;

constexpr size_t wordLength = 5;

std::vector<std::string> ReadLines(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("cannot read " + path.string());
    std::vector<std::string> lines;
    for (std::string line; std::getline(file, line);) lines.push_back(std::move(line));
    return lines;
}

std::vector<std::string> ReadIfThere(const fs::path& path) {
    return fs::exists(path) ? ReadLines(path) : std::vector<std::string>{};
}

void WriteLines(const fs::path& path, const auto& words) {
    std::ofstream file(path, std::ios::binary);
    for (const auto& word : words) file << word << '\n';
    if (!file.flush()) throw std::runtime_error("cannot write " + path.string());
}

bool HasRightForm(std::string_view word) {
    return word.size() == wordLength && std::ranges::all_of(word, [](char c) { return c >= 'a' && c <= 'z'; });
}

/// Words that are at least as common as the size says: 10 for the commonest, 95 for nearly all there are.
Words CommonWords(const fs::path& scowl, std::initializer_list<std::string_view> spellings, int size) {
    Words words;
    for (const auto& file : fs::directory_iterator(scowl)) {
        const auto name = file.path().stem().string();
        if (std::ranges::find(spellings, name) == spellings.end()) continue;
        if (std::stoi(file.path().extension().string().substr(1)) > size) continue;
        for (const auto& line : ReadLines(file.path()))
            if (HasRightForm(line)) words.insert(line);
    }
    return words;
}

struct BasicForms {
    Words all, counted; // those in the dictionary; those that its authors met in texts
};

BasicForms ReadBasicForms(const fs::path& wordnet) {
    BasicForms forms;
    for (const auto& line : ReadLines(wordnet / "index.sense")) { // word%sense offset number uses
        const auto word = line.substr(0, line.find('%'));
        if (!HasRightForm(word)) continue;
        forms.all.insert(word);
        if (!line.ends_with(" 0")) forms.counted.insert(word);
    }
    return forms;
}

/// Keeps what is there, less what was struck, and adds the new words in random order.
std::vector<std::string> Extend(std::vector<std::string> answers, Words proposed, const Words& struck) {
    std::erase_if(answers, [&](const auto& word) { return struck.contains(word); });
    for (const auto& word : answers) proposed.erase(word);
    std::vector<std::string> added;
    std::ranges::set_difference(proposed, struck, std::back_inserter(added));
    std::ranges::shuffle(added, std::mt19937(unsigned(answers.size()) + 1));
    std::ranges::move(added, std::back_inserter(answers));
    return answers;
}

void Propose(const fs::path& folder, const fs::path& scowl, const fs::path& wordnet) {
    const auto struckLines = ReadIfThere(folder / "struck.txt");
    const Words struck(struckLines.begin(), struckLines.end());
    const auto forms = ReadBasicForms(wordnet);

    Words easy, hard;
    std::ranges::set_intersection(CommonWords(scowl, {"english-words", "american-words"}, 35), forms.counted,
                                  std::inserter(easy, easy.end()));
    std::ranges::set_intersection(CommonWords(scowl, {"english-words", "american-words"}, 50), forms.all,
                                  std::inserter(hard, hard.end()));
    for (const auto& word : easy) hard.erase(word);

    auto accepted = CommonWords(scowl, {"english-words", "american-words", "british-words"}, 70);
    const auto writeAnswers = [&](const char* name, const Words& proposed) {
        const auto answers = Extend(ReadIfThere(folder / name), proposed, struck);
        accepted.insert(answers.begin(), answers.end());
        WriteLines(folder / name, answers);
        fmt::print("{}: {}\n", name, answers.size());
    };
    writeAnswers("easy.txt", easy);
    writeAnswers("hard.txt", hard);
    WriteLines(folder / "all_words.txt", accepted);
    fmt::print("all_words.txt: {}\n", accepted.size());
}

} // namespace

int main(int count, char** arguments) try {
    if (count != 2 && count != 4) {
        fmt::print(stderr, "wordmaker WORDS [SCOWL WORDNET]\n");
        return 2;
    }
    Propose(arguments[1], count == 4 ? arguments[2] : "/usr/share/dict/scowl",
            count == 4 ? arguments[3] : "/usr/share/wordnet");
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "wordmaker: {}\n", error.what());
    return 1;
}
