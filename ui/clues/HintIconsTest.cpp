#include "ui/clues/HintIcons.h"

#include "app/Environment.h"
#include "app/net/HttpRequestManager.h"
#include "app/net/ImageCache.h"
#include "app/ServiceLocator.h"
#include "app/util/GameFile.h"
#include "platform/devices/Devices.h"
#include "platform/net/TestServer.h"
#include "ui/widgets/GameWidgetTest.h"

namespace client {

using platform::TestServer;

class HintIconsTest : public GameWidgetTest {
protected:
    HintIconsTest() {
        platform::Devices::Use({.profile = profileFolder.Path()});
        EXPECT_TRUE(WriteAllText(profileFolder / "settings.json",
                                 fmt::format(R"({{"StaticContentUrl": "{}"}})", server.Url(""))));
        EXPECT_TRUE(Environment::Load());
        ServiceLocator::Requests = std::make_shared<HttpRequestManager>();
        ServiceLocator::ImageCache = std::make_shared<ImageCache>();
        HintIcons::Current = icons;
    }
    ~HintIconsTest() override {
        while (platform::MainLoop::Get().HasBackgroundWork()) platform::MainLoop::Get().RunReady();
        Environment::Current = nullptr;
        platform::Devices::Use({});
    }
    HintIcons::Image Get(const std::string& icon) { return TestServer::Await(icons->GetIconAsync(icon, "fr-FR")); }

    const TempFolder profileFolder;
    TestServer server;
    const std::string picture = platform::Bitmap(2, 2).ToPng();
    const std::shared_ptr<HintIcons> icons = std::make_shared<HintIcons>();
};

TEST_F(HintIconsTest, SharesRequestsAndKeepsShownPictures) {
    server.Answer({{.status = 404}, {.body = picture}});
    const auto failed = icons->GetIconAsync("pomme", "fr-FR"), sharedRequest = icons->GetIconAsync("pomme", "fr-FR");
    EXPECT_FALSE(TestServer::Await(failed));
    engine.Step();
    EXPECT_TRUE(sharedRequest.IsReady()) << "a failed download must also end the second request";
    const auto first = icons->GetIconAsync("pomme", "fr-FR"), second = icons->GetIconAsync("pomme", "fr-FR");
    const auto shown = TestServer::Await(first);
    ASSERT_TRUE(shown);
    EXPECT_EQ(TestServer::Await(second), shown);
    ASSERT_EQ(server.Requests().size(), 2u);
    EXPECT_EQ(server.Requests()[1].target, "/quibblets/Assets/prod/all/Icons/fr-FR/pomme.png");

    for (int i = 0; i < 30; ++i) {
        server.Answer({{.body = picture}});
        EXPECT_TRUE(Get(std::to_string(i)));
    }
    EXPECT_EQ(icons->TryGetCachedIcon("pomme", "fr-FR"), shown);
    EXPECT_FALSE(icons->TryGetCachedIcon("0", "fr-FR")) << "icons that are not shown are removed from the cache";
    EXPECT_TRUE(icons->TryGetCachedIcon("29", "fr-FR"));
}

TEST_F(HintIconsTest, LoadingPicturesOfBoardTimesOut) {
    google::protobuf::RepeatedPtrField<game::QuibbletHint> clues;
    clues.Add()->set_icon("prune");
    const auto loaded = icons->LoadHintIcons(clues, "fr-FR");
    EXPECT_FALSE(loaded.IsReady());
    engine.Step(std::chrono::seconds(3));
    EXPECT_TRUE(loaded.IsReady());
}

TEST_F(HintIconsTest, RetriesUntilPictureIsLoaded) {
    server.Answer({{.status = 500}, {.body = picture}});
    auto& clue = Build<QuibbletsHintIcon>(R"(<QuibbletsHintIcon with="Image"/>)");
    bool isLoaded = false;
    clue.loaded.Add(clue, [&] { isLoaded = true; });
    clue.SetIcon("poire", "fr-FR");
    EXPECT_FALSE(clue.HasPicture());
    for (int i = 0; i < 2000 && !isLoaded; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        engine.Step();
    }
    EXPECT_TRUE(clue.HasPicture()) << "a failed download must be retried";
}

} // namespace client
