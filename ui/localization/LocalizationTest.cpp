#include "app/Environment.h"
#include "app/GameState.h"
#include "app/net/HttpRequestManager.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/LocalText.h"
#include "app/util/TempFolder.h"
#include "content/KnownETs.h"
#include "content/ManifestManager.h"
#include "content/TestTemplates.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/draw/Markup.h"
#include "platform/draw/TextLayout.h"
#include "platform/net/TestServer.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/localization/LocalizationManager.h"
#include "ui/localization/TextPacker.h"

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

TEST(TextLookupTest, SubstitutesValuesInOrder) {
    const game::LocalizationSet set = MakeSet("en-US", {{"shop_title", "Buy now"},
                                                        {"greeting", "{name}, {other}! {name}?"},
                                                        {"nested", "{a}"},
                                                        {"markup", "<strong>%APP_NAME%</strong><br>{ {a }{}"}});
    const struct {
        const char* key;
        std::vector<std::pair<std::string_view, std::string>> values;
        std::string text;
    } cases[] = {{"Shop Title", {}, "Buy now"},
                 {"greeting", {{"name", "Ann"}}, "Ann, {other}! Ann?"},
                 {"nested", {{"a", "x{b}"}, {"b", "y"}}, "xy"},
                 {"nested", {{"b", "y"}, {"a", "x{b}"}}, "x{b}"},
                 {"nested", {{"a", "{a}"}}, "{a}"}, // a player's name may contain a placeholder
                 // A player's name may contain markup.
                 {"nested", {{"a", platform::Markup::Escape("<br>")}}, platform::Markup::Escape("<br>")},
                 {"markup", {{"a", "1"}, {"", "2"}}, "<color=#FF2E65>Quibblets</color>\n{ {a }2"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        const FoundText found = Localize(set, {.sheet = game::General, .key = c.key, .values = c.values});
        EXPECT_TRUE(found.wasTranslated);
        EXPECT_EQ(found.text, c.text);
    }
}

TEST(TextLookupTest, SelectsPluralForms) {
    const struct {
        const char *locale, *text;
        std::vector<std::pair<const char*, const char*>> cases;
    } languages[] = {
        {"en-US", "{n} {n:day|days}", {{"0", "0 days"}, {"1", "1 day"}, {"2", "2 days"}, {"1,001", "1,001 days"}}},
        {"ru",
         "{n} {n:день|дня|дней}",
         {{"0", "0 дней"},
          {"1", "1 день"},
          {"3", "3 дня"},
          {"11", "11 дней"},
          {"1 022", "1 022 дня"},
          {"31", "31 день"}}},
        {"ru", "{n:один|много}", {{"1", "один"}, {"2", "много"}, {"5", "много"}}}};
    for (const auto& [locale, text, cases] : languages) {
        const game::LocalizationSet set = MakeSet(locale, {{"key", text}});
        for (const auto& [number, expected] : cases) {
            const std::pair<std::string_view, std::string> value("n", number);
            EXPECT_EQ(Localize(set, {.sheet = game::General, .key = "key", .values = {&value, 1}}).text, expected);
        }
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

TEST(TextPackerTest, UntranslatedTextsStayEnglish) {
    const TempFolder folder;
    const auto write = [&](const char* file, std::string_view contents) {
        std::filesystem::create_directories((folder / file).parent_path());
        std::ofstream(folder / file) << contents;
    };
    write("Texts/Shop.tsv", "buy\tBuy now\nsell\tSell\n");
    write("Texts/de/Shop.tsv", "buy\tKaufen\r\n");
    ASSERT_TRUE(PackTexts(folder / "Texts", folder / "out"));
    game::LocalizationSet german;
    std::ifstream table(folder / "out/CompiledLocalization/Localization-de.bin");
    ASSERT_TRUE(german.ParseFromIstream(&table));
    EXPECT_EQ(german.sheets().at("Shop").phrases().at("buy"), "Kaufen");
    EXPECT_EQ(german.sheets().at("Shop").phrases().at("sell"), "Sell");

    write("Texts/de/Shop.tsv", "buy\tKaufen\nbuy Kaufen\n");
    const auto invalidResult = PackTexts(folder / "Texts", folder / "out");
    ASSERT_FALSE(invalidResult);
    EXPECT_TRUE(invalidResult.error().contains("Shop.tsv:2: ")) << invalidResult.error();

    std::filesystem::remove_all(folder / "Texts/de");
    ASSERT_TRUE(PackTexts(folder / "Texts", folder / "out"));
    EXPECT_FALSE(std::filesystem::exists(folder / "out/CompiledLocalization/Localization-de.bin"));
}

/// Tests the text manager with a folder for downloaded texts.
class LocalizationTest : public testing::Test {
protected:
    LocalizationTest() {
        platform::Devices::Use({});
        ServiceLocator::Preferences = std::make_shared<PlayerPreferencesManager>();
        ServiceLocator::LocalizationManager = manager;
        ServiceLocator::Time = std::make_shared<TimeManager>();
    }
    ~LocalizationTest() override {
        SetLocalTextSource({});
        platform::SetTextLanguage("en-US");
        platform::Devices::Use({});
    }
    void StoreTable(const game::LocalizationSet& set) {
        std::ofstream(folder / ("LocData-" + set.locale() + ".bin")) << set.SerializeAsString();
    }
    void Start() { ASSERT_TRUE(manager->EarlyInit(folder.Path()).Result()); }

    TempFolder folder;
    std::shared_ptr<LocalizationManager> manager = std::make_shared<LocalizationManager>();
};

TEST_F(LocalizationTest, MissingTextReturnsSheetAndKey) {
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

TEST_F(LocalizationTest, LoadingScreenUsesEnglishBeforeDownload) {
    const std::pair<std::string, const char*> tables[] = {{"en-US", ""}, {"de", "broken"}};
    for (const auto& [locale, contents] : tables) {
        std::ofstream(folder / ("LocData-" + locale + ".bin")) << contents;
        ServiceLocator::Preferences->SetLocale(locale);
        Start();
        EXPECT_EQ(Loc::alize(game::System, "panic_restart"), "Restart") << locale;
        EXPECT_EQ(Loc::alize(game::General, "resource_amount"), "General:resource_amount") << locale;
    }
}

TEST(LocTest, NamesContentAndDifficulties) {
    game::LocalizationBlob greeting;
    greeting.mutable_key()->set_key("level_label");
    auto& level = *(*greeting.mutable_substitutions())["levelNum"].mutable_blob()->mutable_key();
    level.set_sheet(game::Embedded);
    level.set_key("mini");
    EXPECT_EQ(Loc::alize(greeting), "Level Small");
    (*greeting.mutable_substitutions())["levelNum"].set_literal("");
    EXPECT_EQ(Loc::alize(greeting), "Level ");
    (*greeting.mutable_substitutions())["levelNum"].set_literal("<b>");
    EXPECT_EQ(platform::Markup::Parse(Loc::alize(greeting), 40).text, "Level <b>")
        << "markup in a player's name must be escaped";
    EXPECT_EQ(Loc::Difficulty("Medium"), "Medium");
    EXPECT_EQ(Loc::Difficulty("Impossible"), "");

    auto templates = std::make_shared<TestTemplates>();
    const auto& coin = templates->Add(7, "e_resource_coin", R"({"resource": {}})");
    GameState::Player = std::make_shared<game::LivePlayer>(templates);
    EXPECT_EQ(Loc::Resource(coin, 1), "Coin");
    EXPECT_EQ(Loc::Resource(coin, 1, true), "1 Coin");
    EXPECT_EQ(Loc::Resource(coin, 1250), "1,250 Coins");
    EXPECT_EQ(Loc::GetDesc(coin), "Buys almost everything.");
    GameState::Player = nullptr;
}

TEST(LocTest, LimitsLengthOfReceivedTexts) {
    game::LocalizationBlob text;
    for (int level = 0; level < 30; ++level) {
        game::LocalizationBlob outer;
        outer.mutable_key()->set_sheet(game::Shop);
        outer.mutable_key()->set_key("subscribe_accept"); // this text contains the website twice
        *(*outer.mutable_substitutions())["website"].mutable_blob() = std::move(text);
        text = std::move(outer);
    }
    EXPECT_LT(Loc::alize(text).size(), 3000u);
    (*text.mutable_substitutions())["website"].set_literal("{price}{price}");
    EXPECT_FALSE(Loc::alize(text).contains("{price}{price}")) << "a value must not contain placeholders";
}

TEST_F(LocalizationTest, InvalidTableFallsBackToPackedTexts) {
    platform::Devices::Use({.profile = folder.Path()});
    game::AssetManifest published;
    published.set_version("9.9.009");
    (*published.mutable_contents())["CompiledLocalization/Localization-en-US.bin"].set_version("1.0.001");
    std::ofstream(ManifestManager::ManifestDataPath()) << published.SerializeAsString();
    std::ofstream(folder / "LocDataVersion-en-US.txt") << "1.0.001";
    std::ofstream(folder / "LocData-en-US.bin") << "broken";
    game::GlobalConfiguration configuration;
    configuration.mutable_android()->set_default_manifest_version("9.9.9");
    ServiceLocator::Manifest = std::make_shared<ManifestManager>();
    ASSERT_TRUE(ServiceLocator::Manifest->Init(configuration, {}).Result());

    Start();
    EXPECT_TRUE(manager->Init().Result());
    EXPECT_EQ(Loc::alize(game::Embedded, "buttontext_cancel"), "Cancel");
    EXPECT_FALSE(std::filesystem::exists(folder / "LocDataVersion-en-US.txt"))
        << "the next start must download the table again";
}

TEST_F(LocalizationTest, DownloadsNewTableOnce) {
    platform::TestServer server;
    const std::string address = "/Assets/prod/android/Localization/CompiledLocalization/Localization-en-US-";
    server.Serve([&](const platform::TestServer::Request& request) {
        const bool isFound = request.target.starts_with(address + "7.0.001-android.bin");
        const std::string table = MakeSet("en-US", {{"play", "Off we go"}}).SerializeAsString();
        return isFound ? platform::TestServer::Reply{.body = table} : platform::TestServer::Reply{.status = 404};
    });
    platform::Devices::Use({.profile = folder.Path()});
    ServiceLocator::Requests = std::make_shared<HttpRequestManager>();
    Environment::Current = std::make_shared<Environment>();
    auto& configuration = Environment::Current->Configuration.emplace();
    configuration.set_cdn_url(server.Url().substr(7, server.Url().size() - 8));
    const auto countRequestsAtStart = [&](const char* version) {
        game::AssetManifest published;
        published.set_version("9.9.009");
        (*published.mutable_contents())["CompiledLocalization/Localization-en-US.bin"].set_version(version);
        std::ofstream(ManifestManager::ManifestDataPath()) << published.SerializeAsString();
        configuration.mutable_android()->set_default_manifest_version("9.9.9");
        ServiceLocator::Manifest = std::make_shared<ManifestManager>();
        EXPECT_TRUE(ServiceLocator::Manifest->Init(configuration, {}).Result());
        Start();
        const auto before = server.Requests().size();
        EXPECT_TRUE(platform::TestServer::Await(manager->Init()));
        return server.Requests().size() - before;
    };
    EXPECT_EQ(countRequestsAtStart("7.0.001"), 1);
    EXPECT_EQ(Loc::alize("play"), "Off we go");
    EXPECT_EQ(Loc::alize(game::Embedded, "buttontext_cancel"), "Cancel") << "this text comes from the bundled table";
    EXPECT_EQ(countRequestsAtStart("7.0.001"), 0);
    EXPECT_GE(countRequestsAtStart("7.0.002"), 1) << "the server does not have this version";
    EXPECT_EQ(Loc::alize("play"), "Off we go");
    ServiceLocator::Requests = nullptr;
    Environment::Current = nullptr;
}

TEST_F(LocalizationTest, FirstLoadingScreenUsesDeviceLanguage) {
    platform::Devices::Use({.profile = folder.Path()});
    platform::Devices::Get().bridge.Script("DeviceHost.Facts", {.answer = {{"locale", "ru_RU"}}});
    Start();
    EXPECT_EQ(Loc::alize(game::System, "loading_title_main"), "Загрузка");
    EXPECT_EQ(manager->GetLocale(), "en-US") << "the saved language must not change yet, since it may not be offered";
}

TEST_F(LocalizationTest, ChoosesSupportedLanguage) {
    platform::Devices::Use({.profile = folder.Path()});
    game::GlobalConfiguration configuration;
    ServiceLocator::Manifest = std::make_shared<ManifestManager>();
    ASSERT_TRUE(ServiceLocator::Manifest->Init(configuration, {}).Result());

    auto templates = std::make_shared<TestTemplates>();
    templates->Add(KnownETs::FeatureLocalization, "e_feature_localization", R"({"feature": {}})");
    auto& tuning = templates->Add(KnownETs::GlobalTuningEtid, "e_global_tuning", R"({"globalTuning": {}})");
    GameState::Player = std::make_shared<game::LivePlayer>(templates);

    const struct {
        const char *device, *stored, *tuning, *locale, *text;
    } cases[] = {
        {"ru_RU", "", "", "ru", "Отмена"},        {"nl_NL", "", "", "en-US", "Cancel"},
        {"en_GB", "ru", "", "ru", "Отмена"},      {"en_GB", "xx", "", "en-US", "Cancel"},
        {"ru_RU", "ru", "ru", "en-US", "Cancel"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(fmt::format("a device set to {}, {} chosen before, {} not offered", c.device, c.stored, c.tuning));
        platform::Devices::Use({.profile = folder.Path()});
        platform::Devices::Get().bridge.Script("DeviceHost.Facts", {.answer = {{"locale", c.device}}});
        ServiceLocator::Preferences->SetLocale(c.stored);
        auto& locales = *tuning.mutable_components()->mutable_global_tuning()->mutable_locale_tuning();
        locales.Clear();
        if (*c.tuning) {
            locales.Add()->set_locale(c.tuning);
            auto& requirement = *locales[0].add_requirements();
            requirement.set_requirement_type(game::FlagRequirement);
            requirement.set_check_amount(1);
        }
        ASSERT_TRUE(manager->EarlyInit(folder.Path()).Result());
        ASSERT_TRUE(manager->Init().Result());
        EXPECT_EQ(manager->GetLocale(), c.locale);
        EXPECT_EQ(Loc::alize(game::Embedded, "buttontext_cancel"), c.text);
    }
    EXPECT_EQ(manager->GetActiveLocSet()->locale(), "en-US");
}

} // namespace client
