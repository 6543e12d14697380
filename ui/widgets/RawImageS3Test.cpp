#include "ui/widgets/RawImageS3.h"

#include "app/Environment.h"
#include "app/util/GameFile.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/net/TestServer.h"
#include "ui/widgets/GameWidgetTest.h"

namespace client {

using platform::TestServer;

class RawImageS3Test : public GameWidgetTest {
protected:
    RawImageS3Test() {
        platform::Devices::Use({.profile = profileFolder.Path()});
        EXPECT_TRUE(WriteAllText(profileFolder / "settings.json",
                                 fmt::format(R"({{"StaticContentUrl": "{}"}})", server.Url(""))));
        EXPECT_TRUE(Environment::Load());
    }
    ~RawImageS3Test() override {
        Environment::Current = nullptr;
        platform::Devices::Use({});
    }
    /// Whether a newly created widget shows the picture.
    bool ShowsPicture() {
        auto& image = Build<RawImageS3>(R"(<TextureImage with="RawImageS3" fileName="map.svg" s3Folder="Maps"/>)");
        TestServer::Await(image.SetImage());
        return image.node->Get<platform::TextureImage>()->texture != nullptr;
    }

    const TempFolder profileFolder;
    TestServer server;
    const std::string picture = R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>)";
};

TEST_F(RawImageS3Test, FetchesAPictureOnce) {
    const platform::LogRecorder log;
    server.Answer({{.status = 404}, {.body = "no picture"}, {.body = picture}});
    EXPECT_FALSE(ShowsPicture());
    EXPECT_FALSE(ExistsWithLength(profileFolder / "Remote" / "map.svg"));
    EXPECT_FALSE(ShowsPicture()) << "a file that is not a picture must not be kept";
    EXPECT_TRUE(ShowsPicture());
    EXPECT_TRUE(ShowsPicture());
    ASSERT_EQ(server.Requests().size(), 3u);
    EXPECT_EQ(server.Requests()[0].target, "/quibblets/Assets/prod/all/Maps/map.svg");
    EXPECT_EQ(log.Count("Failed to download image"), 1);
    EXPECT_EQ(log.Count("Failed to load image from device"), 1);
}

} // namespace client
