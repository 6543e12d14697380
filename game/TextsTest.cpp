#include "content/TestTemplates.h"
#include "platform/core/Files.h"
#include "platform/core/TestFolders.h"
#include "ui/localization/LocalizationManager.h"

#include <gtest/gtest.h>

namespace client {

namespace {

namespace fs = std::filesystem;

std::vector<fs::path> FindFiles(const fs::path& folder, std::string_view extension) {
    std::vector<fs::path> files;
    for (auto entry = fs::recursive_directory_iterator(folder); entry != fs::end(entry); ++entry) {
        const std::string name = entry->path().filename();
        if (entry->is_directory() && (name == "build" || name.starts_with('.')))
            entry.disable_recursion_pending();
        else if (name.ends_with(extension) && !name.ends_with("Test.cpp"))
            files.push_back(entry->path());
    }
    return files;
}

/// Returns all string literals except parts of a concatenation, such as "expiry_" + name.
std::vector<std::string> WholeLiterals(std::string_view code) {
    std::vector<std::string> literals;
    for (auto begin = code.find('"'); begin != code.npos;) {
        const auto end = code.find('"', begin + 1);
        if (end == code.npos) break;
        const auto before = code.find_last_not_of(" \n", begin ? begin - 1 : 0);
        const auto after = code.find_first_not_of(" \n", end + 1);
        const bool isPart = (before != code.npos && code[before] == '+') || (after != code.npos && code[after] == '+');
        if (!isPart) literals.emplace_back(code.substr(begin + 1, end - begin - 1));
        begin = code.find('"', end + 1);
    }
    return literals;
}

/// Returns the arguments of a call, which begin after the bracket at `openBracket`.
std::string_view ArgumentsAt(std::string_view code, std::size_t openBracket) {
    int depth = 0;
    for (auto i = openBracket; i < code.size(); ++i) {
        depth += code[i] == '(' ? 1 : code[i] == ')' ? -1 : 0;
        if (depth == 0 || code[i] == '{' || code[i] == ';') return code.substr(openBracket + 1, i - openBracket - 1);
    }
    return {};
}

/// Returns the sheet (table of texts) from which a call with these arguments reads; none if the code does not name the
/// sheet.
std::optional<game::LocalizationSheet> SheetOf(std::string_view arguments) {
    const auto first = arguments.substr(0, arguments.find(','));
    const auto colons = first.rfind("::");
    game::LocalizationSheet sheet = game::General;
    const std::string name(colons == first.npos ? first : first.substr(colons + 2));
    if (first.contains('"') || game::LocalizationSheet_Parse(name, &sheet)) return sheet;
    return std::nullopt;
}

} // namespace

class TextsTest : public testing::Test {
protected:
    void ExpectText(game::LocalizationSheet sheet, std::string_view key, std::string_view where) {
        ++checkedTexts;
        EXPECT_TRUE(texts->HasKey(sheet, key))
            << where << " needs a text " << key << " in " << game::LocalizationSheet_Name(sheet) << ".tsv";
    }
    void ExpectTextsOf(const google::protobuf::Message& message, const std::string& where) {
        const auto& reflection = *message.GetReflection();
        std::vector<const google::protobuf::FieldDescriptor*> fields;
        reflection.ListFields(message, &fields);
        if (const auto* key = dynamic_cast<const game::LocalizationKey*>(&message))
            return key->key().empty() ? void() : ExpectText(key->sheet(), key->key(), where);
        for (const auto* field : fields) {
            if (field->cpp_type() != field->CPPTYPE_MESSAGE) continue;
            if (!field->is_repeated())
                ExpectTextsOf(reflection.GetMessage(message, field), where);
            else
                for (int i = 0; i < reflection.FieldSize(message, field); ++i)
                    ExpectTextsOf(reflection.GetRepeatedMessage(message, field, i), where);
        }
    }

    std::shared_ptr<EditorLocalizationManager> texts = std::make_shared<EditorLocalizationManager>();
    int checkedTexts = 0;
};

TEST_F(TextsTest, CodeFindsItsTexts) {
    for (const fs::path& file : FindFiles(platform::SourceFolder(), ".cpp")) {
        const std::string code = platform::ReadFile(file).value();
        for (const std::string_view call : {"Loc::alize(", "Loc::HasKey(", "LocalText("}) {
            for (auto callStart = code.find(call); callStart != code.npos; callStart = code.find(call, callStart + 1)) {
                const auto arguments = ArgumentsAt(code, callStart + call.size() - 1);
                if (const auto sheet = SheetOf(arguments))
                    for (const std::string& key : WholeLiterals(arguments)) ExpectText(*sheet, key, file.string());
            }
        }
    }
    EXPECT_GT(checkedTexts, 10);
}

TEST_F(TextsTest, LayoutsFindTheirTexts) {
    for (const fs::path& file : FindFiles(platform::AssetsFolder(), ".xml")) {
        for (const std::string& value : WholeLiterals(platform::ReadFile(file).value())) {
            const auto slash = value.find('/');
            game::LocalizationSheet sheet;
            if (slash != value.npos && game::LocalizationSheet_Parse(value.substr(0, slash), &sheet))
                ExpectText(sheet, value.substr(slash + 1), file.string());
        }
    }
}

TEST_F(TextsTest, ContentFindsItsTexts) {
    const auto templates = PackedTemplates();
    for (const auto& [etid, name] : templates->Index()->entity_id_to_name()) {
        const auto* record = templates->GetEntityTemplateById(etid);
        if (!record) continue;
        ExpectTextsOf(*record, name);
        if (!record->components().has_resource() || std::ranges::count(record->tags(), game::Abstract)) continue;
        for (const char* ending : {"", "_plural"}) ExpectText(game::Resources, name + ending, name);
    }
    EXPECT_GT(checkedTexts, 10);
}

/// Tests that every text is translated. A missing translation would appear in English.
TEST_F(TextsTest, TranslationsAreComplete) {
    const auto keysOf = [](const fs::path& file) {
        std::set<std::string> keys;
        std::istringstream lines(platform::ReadFile(file).value_or(""));
        for (std::string line; std::getline(lines, line);) keys.insert(line.substr(0, line.find('\t')));
        return keys;
    };
    const fs::path english = platform::AssetsFolder() / "Texts";
    for (const auto& entry : fs::directory_iterator(english)) {
        if (!entry.is_directory()) continue;
        for (const fs::path& sheet : FindFiles(english, ".tsv")) {
            if (sheet.parent_path() != english) continue;
            const fs::path translated = entry.path() / sheet.filename();
            const auto expected = keysOf(sheet), present = keysOf(translated);
            std::vector<std::string> missing;
            std::ranges::set_difference(expected, present, std::back_inserter(missing));
            EXPECT_TRUE(missing.empty()) << translated << " lacks " << fmt::format("{}", fmt::join(missing, ", "));
        }
    }
}

/// Tests that each translation contains the same placeholders as the English text, such as {score}. If one were
/// missing, its value would not be shown. For plural forms such as {days:day|days}, compares only the name before the
/// colon.
TEST_F(TextsTest, TranslationsFillInTheSameValues) {
    const auto placeholdersOf = [](const std::string& text) {
        std::set<std::string> placeholders;
        for (auto open = text.find('{'); open != text.npos; open = text.find('{', open + 1))
            placeholders.insert(text.substr(open, text.find_first_of(":}", open) - open));
        return placeholders;
    };
    for (const auto& entry : fs::directory_iterator(PackedContentFolder() / "CompiledLocalization")) {
        game::LocalizationSet set;
        ASSERT_TRUE(set.ParseFromString(platform::ReadFile(entry.path()).value())) << entry.path();
        for (const auto& [sheet, english] : texts->AllStrings().sheets())
            for (const auto& [key, text] : english.phrases())
                EXPECT_EQ(placeholdersOf(set.sheets().at(sheet).phrases().at(key)), placeholdersOf(text))
                    << set.locale() << " " << key;
    }
}

} // namespace client
