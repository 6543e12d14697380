#include "platform/draw/Pictures.h"
#include "platform/core/Files.h"
#include "platform/core/Log.h"
#include "platform/draw/Image.h"
#include "platform/draw/Style.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Engine.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace platform;

namespace {

class PicturesTest : public testing::Test {
protected:
    PicturesTest() {
        std::filesystem::create_directories(folder);
        Assets::Get().SetFolder(folder);
    }
    ~PicturesTest() override { std::filesystem::remove_all(folder); }
    void Write(const char* name, std::string_view text) { std::ofstream(folder / name) << text; }

    Engine engine;
    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("pictures-{}", getpid());
};

TEST_F(PicturesTest, BrokenPicturesAreLoggedAndReplacedByABox) {
    Write("Torn.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='4' height='4'>\n<rect</svg>");
    Write("Odd.png", "this is no picture");
    Write("Shelf.xml", "<Node>\n<Image sprite='Torn'/>\n<Image sprite='Odd'/>\n<Image sprite='Gone'/>\n</Node>");
    const LogRecorder log;
    const Node* shelf = Assets::Get().Create("Shelf");
    ASSERT_TRUE(shelf);
    for (int i = 0; i < 3; ++i) {
        const Sprite& shown = shelf->Child(i).Get<Image>()->sprite;
        ASSERT_TRUE(shown) << i;
        EXPECT_EQ(shown.texture->At(1)->At(3, 3).ToHex(), "A5AEBD");
    }
    EXPECT_THAT(log.Lines(), testing::ElementsAre(testing::ContainsRegex("Shelf.xml:2: .*Torn.svg"),
                                                  testing::ContainsRegex("Shelf.xml:3: .*Odd.png"),
                                                  testing::HasSubstr("Shelf.xml:4: picture Gone not found")));
}

TEST_F(PicturesTest, StylesKeepValidAttributesAndLogTheOthers) {
    Write("style.xml",
          "<style>\n<texts>\n<small size='20' weight='fat'/>\n"
          "<pale like='small' colour='#BBB' on='#FFF'/>\n<dark like='pale' colour='#222'/>\n</texts></style>");
    const LogRecorder log;
    const Style style(folder / "style.xml");
    EXPECT_EQ(style.Text("small")->size, 20);
    EXPECT_THAT(log.Lines(), testing::ElementsAre(testing::HasSubstr("style.xml:3: <small> has an invalid value"),
                                                  testing::HasSubstr("style.xml:4: <pale> has too little contrast")));
}

TEST(StyleTest, StyleFileOfTheGameHasNoErrors) {
    const LogRecorder log;
    const Style style(AssetsFolder() / "style.xml");
    EXPECT_THAT(log.Lines(), testing::IsEmpty());
}

} // namespace
