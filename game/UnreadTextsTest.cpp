// Finds texts that never appear while a simulated player plays for several days.
#include "app/util/Trial.h"
#include "game/MonkeyTester.h"
#include "platform/core/Files.h"
#include "platform/core/TestFolders.h"
#include "ui/localization/LocalizationManager.h"

namespace client {
namespace {

using TextKey = std::pair<game::LocalizationSheet, std::string>;

/// A text manager that records which texts the game requests.
class TextRecorder : public ILocalizationManager {
public:
    TextRecorder(std::shared_ptr<ILocalizationManager> texts, std::set<TextKey>& requestedTexts)
        : texts(std::move(texts)), requestedTexts(requestedTexts) {}

    platform::Task<bool> EarlyInit(std::filesystem::path folder) override { return texts->EarlyInit(folder); }
    platform::Task<bool> Init() override { return texts->Init(); }
    bool IsFullyLoaded() const override { return texts->IsFullyLoaded(); }
    std::string Localize(const TextRequest& request, std::optional<std::string_view> otherwise) const override {
        requestedTexts.emplace(request.sheet, FormatKey(request.key));
        return texts->Localize(request, otherwise);
    }
    std::vector<std::pair<std::string, std::string>>
    LocalizeForAllLanguages(const TextRequest& request, std::optional<std::string_view> otherwise) const override {
        return texts->LocalizeForAllLanguages(request, otherwise);
    }
    bool HasKey(game::LocalizationSheet sheet, std::string_view key) const override {
        return texts->HasKey(sheet, key);
    }
    std::vector<std::string> GetSupportedLocales() const override { return texts->GetSupportedLocales(); }
    const game::LocalizationSet* GetActiveLocSet() const override { return texts->GetActiveLocSet(); }

private:
    std::shared_ptr<ILocalizationManager> texts;
    std::set<TextKey>& requestedTexts;
};

/// A simulated player who records every text that the game requests.
class TextRecordingPlayer : public MonkeyTester {
public:
    explicit TextRecordingPlayer(int seed) : MonkeyTester(seed) { OnActionDone(); }
    std::set<TextKey> requestedTexts;

private:
    /// Wraps the text manager again after each start, because each start creates a new one.
    void OnActionDone() override {
        auto& texts = ServiceLocator::LocalizationManager;
        const std::shared_ptr<ILocalizationManager> current = texts;
        if (current && !std::dynamic_pointer_cast<TextRecorder>(current))
            texts = std::make_shared<TextRecorder>(current, requestedTexts);
    }
};

/// Prints the texts that were never requested, grouped by the file that uses them.
void PrintUnrequestedTexts(const std::set<TextKey>& requestedTexts) {
    namespace fs = std::filesystem;
    std::map<std::string, std::string> unread; // for each text, the file that uses it
    for (const auto& [name, sheet] : EditorLocalizationManager().AllStrings().sheets()) {
        game::LocalizationSheet sheetId{};
        (void)game::LocalizationSheet_Parse(name, &sheetId);
        for (const auto& [key, text] : sheet.phrases())
            if (!requestedTexts.contains({sheetId, key}))
                unread.emplace(key, "(unused, or with a key built at run time)");
    }
    const fs::path sources = platform::SourceFolder();
    for (auto entry = fs::recursive_directory_iterator(sources); entry != fs::end(entry); ++entry) {
        const std::string name = entry->path().lexically_relative(sources);
        if (entry->is_directory() && (name == "build" || name.starts_with('.') || name == "devtools"))
            entry.disable_recursion_pending();
        const std::string extension = entry->path().extension(), stem = entry->path().stem();
        const bool isForPlayers = !stem.ends_with("Test") && !stem.ends_with("Samples") && !stem.ends_with("DevTools");
        if (!isForPlayers || (extension != ".cpp" && extension != ".xml" && extension != ".json")) continue;
        const std::string text = platform::ReadFile(entry->path()).value_or("");
        for (std::size_t begin = 0, end; (end = text.find('"', begin)) != text.npos; begin = end + 1) {
            const std::string literal = text.substr(begin, end - begin);
            if (const auto found = unread.find(literal.substr(literal.rfind('/') + 1)); found != unread.end())
                found->second = name;
        }
    }
    std::map<std::string, std::vector<std::string>> byFile;
    for (const auto& [key, file] : unread) byFile[file].push_back(key);
    for (const auto& [file, keys] : byFile) fmt::print("{}: {}\n", file, fmt::join(keys, " "));
    std::fflush(stdout); // the log goes to stderr, so this keeps the order
}

const Trial unreadTexts("unread_texts", 1, 800, [](int seed, int rounds) {
    TextRecordingPlayer player(seed);
    for (int i = 1; i <= rounds; ++i) {
        player.Visit(10);
        if (i % 40 == 0) player.ComeBackTomorrow();
    }
    if (rounds > 5) PrintUnrequestedTexts(player.requestedTexts);
    return fmt::format("{} visits", rounds);
});

} // namespace
} // namespace client
