#include "app/net/ImageCache.h"
#include "app/net/HttpRequestManager.h"
#include "app/ServiceLocator.h"
#include "app/util/TempFolder.h"
#include "platform/devices/Devices.h"
#include "platform/net/TestServer.h"

#include <gtest/gtest.h>

namespace client {

using platform::Bitmap;
using platform::TestServer;

class ImageCacheTest : public testing::Test {
protected:
    ImageCacheTest() {
        platform::Devices::Use({folder.Path()});
        ServiceLocator::Requests = std::make_shared<HttpRequestManager>();
        Bitmap picture(3, 2);
        picture.Edit()[4] = 0xff123456;
        server.Answer({{.body = picture.ToPng()}});
    }
    ~ImageCacheTest() override {
        WaitUntilCached();
        ServiceLocator::Requests.reset();
        platform::MainLoop::Get().CancelAllWaits();
    }

    /// Returns the pixel that marks the test picture, or 0 if the picture could not be loaded.
    std::uint32_t Load(const std::string& url) {
        const auto image = TestServer::Await(images->LoadImage(url));
        return image ? image->Pixels()->Pixels()[4] : 0;
    }
    std::filesystem::path CachedFile(const std::string& suffix) const {
        for (const auto& entry : std::filesystem::directory_iterator(folder.Path()))
            if (entry.path().string().ends_with("_18.bytes" + suffix)) return entry.path();
        return {};
    }
    /// Waits for the background thread that writes images to the cache.
    static void WaitUntilCached() {
        while (platform::MainLoop::Get().HasBackgroundWork()) platform::MainLoop::Get().RunReady();
    }

    TempFolder folder;
    TestServer server;
    const std::shared_ptr<ImageCache> images = std::make_shared<ImageCache>();
};

TEST_F(ImageCacheTest, CachesPicturesAndReloadsDamagedOnes) {
    const std::string url = server.Url("/news.png");
    EXPECT_EQ(Load(url), 0xff123456);
    WaitUntilCached();
    EXPECT_EQ(Load(url), 0xff123456);
    EXPECT_EQ(server.Requests().size(), 1u);

    const struct {
        const char* file;
        const char* contents;
    } damages[] = {{"", "cut"}, {".meta", "3,2"}, {".meta", "-3,-2,1"}, {".meta", "99999,99999,1"}, {".meta", "3,2,7"}};
    size_t requests = 1;
    for (const auto& [file, contents] : damages) {
        SCOPED_TRACE(contents);
        std::ofstream(CachedFile(file)) << contents;
        EXPECT_EQ(Load(url), 0xff123456);
        EXPECT_EQ(server.Requests().size(), ++requests);
        WaitUntilCached();
    }
}

TEST_F(ImageCacheTest, InvalidPicturesAreNeitherShownNorCached) {
    server.Answer({{.body = "<html>"}, {.status = 404}});
    EXPECT_EQ(Load(server.Url()), 0u);
    EXPECT_EQ(Load(server.Url()), 0u);
    EXPECT_TRUE(CachedFile("").empty());
    for (const char* address : {"http://pictures.example/a.png", "file:///etc/passwd", ""})
        EXPECT_EQ(Load(address), 0u);
}

} // namespace client
