#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/util/LocalText.h"
#include "app/util/TempFolder.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "ui/Loc.h"
#include "ui/localization/LocalizationManager.h"

#include <gtest/gtest.h>

namespace client {

namespace {

game::LocalizationSet MakeSet(const std::string& locale, const std::map<std::string, std::string>& general) {
    game::LocalizationSet set;
    set.set_locale(locale);
    (*set.mutable_sheets())["General"].mutable_phrases()->insert(general.begin(), general.end());
    return set;
}

} // namespace

TEST(TextLookupTest, FillsInValuesOneAfterTheOther) {
    const game::LocalizationSet set = MakeSet("en-US", {{"shop_title", "Buy now"},
                                                        {"greeting", "{name}, {other}! {name}?"},
                                                        {"nested", "{a}"},
                                                        {"markup", "<strong>%APP_NAME%</strong><br>{ {a }{}"}});
    const struct {
        const char* key;
        Loc::Substitutions values;
        const char* text;
    } cases[] = {{"Shop Title", {}, "Buy now"},
                 {"greeting", {{"name", "Ann"}}, "Ann, {other}! Ann?"},
                 {"nested", {{"a", "x{b}"}, {"b", "y"}}, "xy"},
                 {"nested", {{"b", "y"}, {"a", "x{b}"}}, "x{b}"},
                 {"markup", {{"a", "1"}, {"", "2"}}, "<color=#FF2E65>Quibblets</color>\n{ {a }2"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        const FoundText found = Localize(set, {.sheet = game::General, .key = c.key, .values = c.values});
        EXPECT_TRUE(found.wasTranslated);
        EXPECT_EQ(found.text, c.text);
    }
}

TEST(PackedTextsTest, ReadsTheLinesOfASheet) {
    const platform::LogRecorder log;
    const auto sheet = ParseBakedSheet("  Shop Title = Buy now  \r\n\na=b=c\nempty=\nno delimiter\na=again\n", "Shop");
    const std::map<std::string, std::string> read(sheet.phrases().begin(), sheet.phrases().end());
    EXPECT_EQ(read, (std::map<std::string, std::string>{{"shop_title", " Buy now"}, {"a", "b=c"}, {"empty", ""}}));
    EXPECT_EQ(log.Count("Couldn't find = delim in localization sheet Shop line was no delimiter"), 1);
    EXPECT_EQ(log.Count("Duplicate localization key detected a"), 1);
}

/// A phone with a folder for downloaded texts.
class LocalizationTest : public testing::Test {
protected:
    LocalizationTest() {
        platform::Devices::Use({});
        ServiceLocator::Preferences = std::make_shared<PlayerPreferencesManager>();
        ServiceLocator::LocalizationManager = manager;
    }
    ~LocalizationTest() override {
        SetLocalTextSource({});
        ServiceLocator::LocalizationManager = nullptr;
        ServiceLocator::Preferences = nullptr;
        platform::Devices::Use({});
    }
    void StoreTable(const game::LocalizationSet& set) {
        std::ofstream(folder / ("LocData-" + set.locale() + ".bin")) << set.SerializeAsString();
    }
    void Start() { ASSERT_TRUE(manager->EarlyInit(folder.Path()).Result()); }

    TempFolder folder;
    std::shared_ptr<LocalizationManager> manager = std::make_shared<LocalizationManager>();
};

TEST_F(LocalizationTest, AMissingTextReadsAsItsKeyInTheTableOfTheLanguage) {
    StoreTable(MakeSet("de", {{"play", "Los"}}));
    ServiceLocator::Preferences->SetLocale("de");
    Start();
    const platform::LogRecorder log;
    EXPECT_EQ(Loc::alize(game::General, "play"), "Los");
    EXPECT_EQ(LocalText("play"), "Los");
    EXPECT_TRUE(Loc::HasKey(game::General, "play"));
    EXPECT_FALSE(Loc::HasKey(game::General, "Resource Amount"));
    EXPECT_TRUE(log.Lines().empty());
    EXPECT_EQ(Loc::alize(game::General, "Resource Amount"), "General:Resource Amount");
    EXPECT_EQ(Loc::alize(game::Shop, "x"), "Shop:x");
    EXPECT_GE(log.Count("Failed to localize"), 2);
}

TEST_F(LocalizationTest, BeforeAnythingIsDownloadedTheLoadingScreenSpeaksEnglish) {
    std::ofstream(folder / "LocData-de.bin") << "broken";
    ServiceLocator::Preferences->SetLocale("de");
    Start();
    EXPECT_EQ(Loc::alize(game::System, "panic_restart"), "Restart");
    EXPECT_EQ(Loc::alize(game::General, "resource_amount"), "General:resource_amount");
}

} // namespace client
