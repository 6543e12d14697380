#include "app/AssetManager.h"
#include "app/util/TempFolder.h"
#include "platform/core/Log.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace client {

TEST(AssetManagerTest, LogsWhyAnAssetCannotBeLoaded) {
    platform::Engine engine;
    TempFolder folder;
    platform::Assets::Get().SetFolder(folder.Path());
    std::ofstream(folder.Path() / "Shelf.xml") << "<Node/>";
    std::ofstream(folder.Path() / "Apple.svg") << R"(<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"/>)";
    AssetManager assets;

    platform::Node* shelf = assets.CreateAsset("Shelf", {}, true);
    ASSERT_TRUE(shelf);
    EXPECT_TRUE(shelf->IsActiveInTree());
    EXPECT_NE(assets.LoadAsset("Shelf"), shelf) << "CreateAsset returns a copy, not the cached original";
    EXPECT_TRUE(assets.LoadPicture("Apple"));

    const platform::LogRecorder log;
    EXPECT_FALSE(assets.CreateAsset("Shelf", " "));
    EXPECT_EQ(log.Count("Bundled assets not supported yet for path Shelf bundle "), 1);
    EXPECT_FALSE(assets.LoadAsset("Pear"));
    EXPECT_EQ(log.Count("Failed to load asset at path Pear"), 1);
    EXPECT_FALSE(assets.LoadPicture("Shelf"));
    EXPECT_EQ(log.Count("Failed cast asset at path Shelf"), 1) << "already loaded as a layout, not as a picture";
}

} // namespace client
