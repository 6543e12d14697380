#include "content/ManifestManager.h"

#include "app/Environment.h"
#include "app/net/HttpRequestManager.h"
#include "app/ServiceLocator.h"
#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "content/EntityTemplateManager.h"
#include "content/KnownETs.h"
#include "content/PackedContent.h"
#include "content/SolidFile.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/net/HttpClient.h"
#include "platform/net/TestServer.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

namespace client {

using platform::TestServer;

TEST(ManifestVersionTest, IsThatOfTheHighestSupportedAppVersion) {
    const struct {
        std::map<std::string, std::string> versions;
        const char *app, *expected;
    } cases[] = {
        {{{"1.0.0", "1.0.005"}, {"1.3.0", "1.3.002"}}, "1.4.0", "1.3.002"},
        {{{"1.0.0", "1.0.005"}, {"1.3.0", "1.3.002"}}, "1.2.0", "1.0.005"},
        {{{"1.0.0", "1.0.005"}, {"1.3.0", "1.3.002"}}, "0.9.0", "7.0.000"},
        {{{"1.0.0", "5.0.000"}, {"2.0.0", "6.0.000"}}, "2.1.0", "6.0.000"},
        {{{"9.0.0", "3.0.000"}, {"10.0.0", "2.0.000"}}, "10.0.0", "2.0.000"},
        {{}, "1.0.0", "7.0.000"},
    };
    for (const auto& c : cases) {
        game::ApplicationConfiguration configuration;
        configuration.set_default_manifest_version("7.0.0");
        configuration.mutable_manifest_version_map()->insert(c.versions.begin(), c.versions.end());
        EXPECT_EQ(ToVersionString(DeriveRequiredVersion(configuration, *game::ParseApplicationVersion(c.app))),
                  c.expected);
    }
}

/// Runs a local content server and a device without any content.
class ManifestManagerTest : public testing::Test {
protected:
    ManifestManagerTest() {
        platform::Devices::Use({.profile = folder.Path()});
        // Waits longer for responses, since the computer may be busy.
        platform::HttpClient::Get().SetFrameWait(std::chrono::milliseconds(100));
        ServiceLocator::Requests = std::make_shared<HttpRequestManager>();
        Environment::Current = std::make_shared<Environment>();
        server.Serve([this](const TestServer::Request& request) {
            if (isSlow) std::this_thread::sleep_for(std::chrono::milliseconds(200));
            const auto file = files.find(request.target.substr(0, request.target.find('?')));
            return file == files.end() ? TestServer::Reply{.status = 404} : TestServer::Reply{.body = file->second};
        });
        Publish("1.4.002", "1.2.017", "tea");
    }
    ~ManifestManagerTest() override {
        platform::MainLoop::Get().CancelAllWaits();
        platform::HttpClient::Get().SetFrameWait({});
        Environment::Current.reset();
        platform::Devices::Use({});
    }

    void Publish(const std::string& manifestVersion, const std::string& version, const std::string& name) {
        game::AssetManifest manifest;
        manifest.set_version(manifestVersion);
        (*manifest.mutable_contents())["/Data/GameData.bin"].set_version(version);
        if (!schema.empty()) (*manifest.mutable_contents())["Data/Schema"].set_version(schema);
        files["/Manifests/prod/manifest-android-" + manifestVersion + ".bytes"] = manifest.SerializeAsString();
        game::EntityTemplateIndex index;
        (*index.mutable_entity_id_to_name())[7] = name;
        index.mutable_built_on()->set_seconds(builtOn);
        SolidFileBuilder builder;
        builder.AttachGlobalMeta(index.SerializeAsString());
        game::EntityTemplate record;
        record.set_entity_template_id(7);
        builder.AddEntry({7, record.SerializeAsString(), {}, {}});
        files["/Assets/prod/android/GameData-" + version + "-android.bin"] = builder.Build();
        auto& configuration = Environment::Current->Configuration.emplace();
        configuration.set_cdn_url(server.Url().substr(7, server.Url().size() - 8));
        configuration.mutable_android()->set_default_manifest_version(manifestVersion);
    }
    /// Runs both start-up steps that load content. Returns the number of requests to the server, or none if a step
    /// failed.
    std::optional<int> Start() {
        const auto before = server.Requests().size();
        ServiceLocator::Manifest = std::make_shared<ManifestManager>();
        templates = std::make_shared<EntityTemplateManager>();
        const bool started = TestServer::Await(ServiceLocator::Manifest->Init(*Environment::Current->Configuration,
                                                                              game::ApplicationVersion())) &&
                             TestServer::Await(templates->Init(folder.Path()));
        return started ? std::optional<int>(server.Requests().size() - before) : std::nullopt;
    }

    const TempFolder folder;
    std::map<std::string, std::string> files;
    static game::AssetManifest PackedManifest() {
        game::AssetManifest manifest;
        EXPECT_TRUE(manifest.ParseFromString(*ReadAllText(PackedContentFolder() / "ContentManifest.proto.bin")));
        return manifest;
    }

    std::int64_t builtOn = 10'000'000'000; // later than the build time of the packed content
    std::string schema;                    // empty, as in the manifests of older services
    std::atomic<bool> isSlow = false;
    TestServer server;
    std::shared_ptr<EntityTemplateManager> templates;
};

TEST_F(ManifestManagerTest, DownloadsOnlyNewVersions) {
    EXPECT_EQ(Start(), 2);
    EXPECT_EQ(templates->GetEntityTemplateName(7), "tea");
    EXPECT_EQ(templates->DataVersionString(), "1.2.017");
    EXPECT_EQ(ServiceLocator::Manifest->LoadedVersionString(), "1.4.002");
    EXPECT_EQ(ReadAllText(folder / "GameDataVersion.txt"), "1.2.017");
    EXPECT_EQ(Start(), 0);

    Publish("1.4.003", "1.2.017", "tea");
    EXPECT_EQ(Start(), 1) << "only the manifest is downloaded, since its content is the same";
    Publish("1.4.004", "1.3.000", "biscuit");
    EXPECT_EQ(Start(), 2);
    EXPECT_EQ(templates->GetEntityTemplateName(7), "biscuit");
}

TEST_F(ManifestManagerTest, DownloadsDamagedFilesAgain) {
    EXPECT_EQ(Start(), 2);
    const struct {
        const char *file, *contents;
        int requests;
    } cases[] = {{"ContentManifest.proto.bin", "scribbles", 1},
                 {"GameDataVersion.txt", "scribbles", 1},
                 {"GameData.zip", "", 1},
                 {"GameData.zip", "scribbles", 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.file);
        ASSERT_TRUE(WriteAllText(folder / c.file, c.contents));
        EXPECT_EQ(Start(), c.requests);
        EXPECT_EQ(templates->GetEntityTemplateName(7), "tea");
    }
    files.clear();
    ASSERT_TRUE(WriteAllText(folder / "GameData.zip", "scribbles"));
    ASSERT_TRUE(Start());
    EXPECT_TRUE(templates->GetEntityTemplateById(game::KnownETs::GlobalTuningEtid))
        << "the packed content replaces the damaged file";
}

TEST_F(ManifestManagerTest, ADamagedRecordIsReplacedAtTheNextStart) {
    EXPECT_EQ(Start(), 2);
    std::string container = *ReadAllText(folder / "GameData.zip");
    container.back() = '?';
    ASSERT_TRUE(WriteAllText(folder / "GameData.zip", container));
    EXPECT_EQ(Start(), 0);
    EXPECT_THROW((void)templates->GetEntityTemplateById(7), std::runtime_error);
    EXPECT_EQ(Start(), 1);
    EXPECT_TRUE(templates->GetEntityTemplateById(7));
}

TEST_F(ManifestManagerTest, FailedDownloadsReplaceNoValidContent) {
    const auto publishedFiles = std::exchange(files, {});
    ASSERT_TRUE(Start());
    EXPECT_TRUE(templates->GetEntityTemplateById(game::KnownETs::GlobalTuningEtid)) << "the packed content is used";
    files = publishedFiles;
    ASSERT_TRUE(Start());
    EXPECT_EQ(templates->GetEntityTemplateName(7), "tea");

    Publish("1.4.003", "1.3.000", "biscuit");
    const auto allFiles = files;
    const std::string manifest = "/Manifests/prod/manifest-android-1.4.003.bytes",
                      content = "/Assets/prod/android/GameData-1.3.000-android.bin";
    const struct {
        const char* name;
        std::function<void()> damage;
    } cases[] = {{"no manifest", [&] { files.erase(manifest); }},
                 {"a truncated manifest", [&] { files[manifest].resize(9); }},
                 {"no content", [&] { files.erase(content); }},
                 {"truncated content", [&] { files[content].resize(9); }},
                 {"a damaged record", [&] { files[content].back() = '?'; }}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        files = allFiles;
        c.damage();
        ASSERT_TRUE(Start());
        EXPECT_EQ(templates->GetEntityTemplateName(7), "tea");
    }
    files = allFiles;
    ASSERT_TRUE(Start());
    EXPECT_EQ(templates->GetEntityTemplateName(7), "biscuit");
}

TEST_F(ManifestManagerTest, ASlowDownloadIsUsedAtTheNextStart) {
    ASSERT_TRUE(Start());
    Publish("1.4.003", "1.3.000", "biscuit");
    ServiceLocator::Requests->SetAcceptsRequests(false);
    isSlow = true;
    platform::HttpClient::Get().SetFrameWait({});
    const auto startAndWait = [this] {
        ASSERT_TRUE(Start());
        while (platform::HttpClient::Get().IsBusy()) TestServer::Await(platform::Wait(std::chrono::milliseconds(50)));
    };
    ASSERT_TRUE(Start());
    EXPECT_EQ(templates->GetEntityTemplateName(7), "tea") << "the start does not wait for the download";
    startAndWait(); // waits until the manifest is downloaded
    startAndWait(); // waits until the files that the manifest lists are downloaded
    EXPECT_EQ(Start(), 0);
    EXPECT_EQ(templates->GetEntityTemplateName(7), "biscuit");
}

TEST_F(ManifestManagerTest, PackedContentNeedsNoDownload) {
    const std::string packedVersion = PackedManifest().version();
    // An empty version means that the service publishes no content.
    for (const std::string& published : {packedVersion, std::string()}) {
        Environment::Current->Configuration->mutable_android()->set_default_manifest_version(published);
        EXPECT_EQ(Start(), 0);
        EXPECT_TRUE(templates->GetEntityTemplateById(game::KnownETs::GlobalTuningEtid));
        EXPECT_EQ(ServiceLocator::Manifest->LoadedVersionString(), packedVersion);
    }
}

TEST_F(ManifestManagerTest, RecordsWithAnotherSchemaAreNotUsed) {
    ASSERT_TRUE(Start());
    schema = "what a later program knows";
    Publish("1.5.000", "1.5.000", "biscuit");
    EXPECT_EQ(Start(), 1) << "only the manifest is downloaded";
    EXPECT_TRUE(templates->GetEntityTemplateById(game::KnownETs::GlobalTuningEtid)) << "the packed content is used";
    schema = PackedManifest().contents().at("Data/Schema").version();
    Publish("1.5.001", "1.5.001", "biscuit");
    EXPECT_EQ(Start(), 2);
    EXPECT_EQ(templates->GetEntityTemplateName(7), "biscuit");
}

TEST_F(ManifestManagerTest, NewerPackedContentReplacesOlderDownloads) {
    builtOn = 1;
    Publish("1.9.000", "1.9.000", "tea"); // older than the packed content
    ASSERT_TRUE(Start());
    files.clear(); // the content server no longer has any files
    Environment::Current->Configuration->mutable_android()->set_default_manifest_version("1.9.001");
    ASSERT_TRUE(Start());
    EXPECT_TRUE(templates->GetEntityTemplateById(game::KnownETs::GlobalTuningEtid));
    EXPECT_EQ(ServiceLocator::Manifest->LoadedVersionString(), PackedManifest().version());
}

TEST_F(ManifestManagerTest, DevelopersCanLoadContentFromSources) {
    const TempFolder sources;
    ASSERT_TRUE(WriteAllText(sources / "ids.tsv", "e_mine\t5\n"));
    ASSERT_TRUE(WriteAllText(sources / "mine.json", R"({"entityTemplateId": "e_mine", "components": {}})"));
    ASSERT_TRUE(
        WriteAllText(folder / "settings.json", fmt::format(R"({{"ContentSources": "{}"}})", sources.Path().string())));
    ASSERT_TRUE(Environment::Load());
    templates = std::make_shared<EntityTemplateManager>();
    EXPECT_TRUE(TestServer::Await(templates->Init(folder.Path())));
    EXPECT_EQ(templates->GetEntityTemplateName(5), "e_mine");
    EXPECT_EQ(templates->DataVersionString(), "Local");

    ASSERT_TRUE(WriteAllText(sources / "mine.json", "{"));
    std::filesystem::remove(sources / ".CachedContentLib");
    EXPECT_FALSE(TestServer::Await(templates->Init(folder.Path())));
}

} // namespace client
