#include "ui/UIUtils.h"
#include "platform/draw/Markup.h"

#include "app/GameState.h"
#include "app/util/TempFolder.h"
#include "content/TestTemplates.h"
#include "platform/draw/Text.h"
#include "platform/scene/Assets.h"
#include "platform/widgets/Slider.h"
#include "platform/widgets/WidgetTest.h"
#include "state/LivePlayer.h"
#include "ui/EnumUtils.h"
#include "ui/PlayerIcons.h"
#include "ui/SafeSetExtensions.h"
#include "ui/TextureUtils.h"
#include "ui/UntrustedText.h"

namespace client {

using platform::Colour;
using platform::Image;
using platform::Node;
using platform::Ref;
using platform::Task;
using platform::Text;

class UIUtilsTest : public platform::WidgetTest {
protected:
    UIUtilsTest() {
        for (const char* picture : {"coin", "coinPile", "tile", "shell"})
            std::ofstream(pictures / (std::string(picture) + ".svg"))
                << "<svg xmlns='http://www.w3.org/2000/svg' width='40' height='20'/>";
        platform::Assets::Get().SetFolder(pictures.Path());
        GameState::Player = std::make_shared<game::LivePlayer>(content);
    }

    void WriteAvatars() {
        for (const std::string path : {"AvatarIcons/Avatar_Anon", "AvatarIcons/Avatar_Cat", "AvatarIcons/Avatar_Custom",
                                       "AvatarIcons/Avatar_Fox", "UI/TeamEmblems/Star"}) {
            const auto file = pictures / (path + ".xml");
            std::filesystem::create_directories(file.parent_path());
            std::ofstream(file) << fmt::format("<Image node=\"{}\"/>", file.stem().string());
        }
    }
    /// Returns the picture that the slot's first child shows. If the slot has no children, returns the picture of the
    /// slot itself.
    static std::string ShownPicture(Node& slot) {
        const auto nameOf = [](const Image* image) {
            for (const char* picture : {"coin", "coinPile", "tile", "shell"})
                if (image && image->IsEnabled() && image->sprite == *platform::Sprite::Parse(picture))
                    return std::string(picture);
            return std::string("nothing");
        };
        return nameOf(slot.ChildCount() ? slot.Child(0).Get<Image>() : slot.Get<Image>());
    }

    TempFolder pictures;
    std::shared_ptr<TestTemplates> content = std::make_shared<TestTemplates>();
};

TEST_F(UIUtilsTest, SetsIconAndHeroIcon) {
    const std::string asset = R"("asset": {"icon": {"path": "coin"}, "heroIcon": {"path": "coinPile"}})";
    content->Add(1, "e_coin", "{" + asset + "}");
    content->Add(2, "e_frame", "{" + asset + R"(, "cosmetic": {"tileIcon": {"path": "tile"}}})", {game::Cosmetic});
    content->Add(3, "e_shell", R"({"asset": {"icon": {"path": "shell"}}})", {game::Collectible});
    content->Add(4, "e_lost", R"({"asset": {"icon": {"path": "noSuchPicture"}}})");

    struct {
        int etid;
        const char *icon, *heroIcon;
        bool isChild;
    } const cases[] = {{1, "coin", "coinPile", true},
                       {2, "tile", "coinPile", true},
                       {3, "shell", "shell", false},
                       {4, "nothing", "nothing", false},
                       {99, "nothing", "nothing", false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.etid);
        Node& slot = Node::Create("slot", &screen);
        const Ref<Image> image = slot.Add<Image>();
        EXPECT_EQ(SetIcon(image, c.etid) != nullptr, c.isChild);
        engine.Step();
        EXPECT_EQ(ShownPicture(slot), c.icon);
        SetHeroIcon(image, c.etid);
        engine.Step();
        EXPECT_EQ(ShownPicture(slot), c.heroIcon);
    }
    EXPECT_FALSE(SetIcon(Ref<Image>(), 1)) << "a missing slot must be skipped";

    Node& cell = Node::Create("cell", &screen); // a list cell is reused for other records
    cell.Add<Image>();
    for (const auto& [etid, icon] : {std::pair(1, "coin"), {3, "shell"}, {2, "tile"}}) {
        SetIcon(cell, etid);
        engine.Step();
        EXPECT_EQ(ShownPicture(cell), icon);
    }
    Node& bare = Node::Create("bare", &screen);
    SetIcon(bare, 3);
    EXPECT_EQ(ShownPicture(bare), "shell") << "a node without an image gets the icon as a child";
}

TEST_F(UIUtilsTest, UnknownAvatarOrEmblemIsAnonymous) {
    WriteAvatars();
    EXPECT_EQ(LoadCannedAvatarIcon("Fox", screen)->Name(), "Avatar_Fox");
    EXPECT_EQ(screen.Child(0).Size(), screen.Size());
    EXPECT_EQ(LoadCannedAvatarIcon("Dodo", screen)->Name(), "Avatar_Anon");
    EXPECT_EQ(LoadEmblem("Star", screen)->Name(), "Star");
    EXPECT_EQ(LoadEmblem("", screen)->Name(), "Avatar_Anon");
    EXPECT_EQ(LoadEmblem("../../AvatarIcons/Avatar_Fox", screen)->Name(), "Avatar_Anon")
        << "the path must not leave the folder";
}

TEST_F(UIUtilsTest, CleansAndEscapesUntrustedText) {
    const struct {
        const char *name, *text, *clean;
    } cases[] = {{"a name", " Zoë O'Hara ", "Zoë O'Hara"},
                 {"line breaks", "one\ntwo", "one two"},
                 {"direction marks", "abc\u202Edef\u2066", "abcdef"},
                 {"an emoji of several code points", "👩‍🚀", "👩‍🚀"},
                 {"too long", "12345678901234567890", "1234567890"},
                 {"an emoji that would be cut in half", "123456789🙂", "123456789"},
                 {"control characters", "a\x01\x02z", "az"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(CleanUntrustedText(c.text, 10), c.clean);
    }
    const std::string typed = "<b>Max</b> <3", escaped = EscapeUntrustedText(typed);
    EXPECT_EQ(platform::Markup::Parse(escaped, 40).text, typed);
    EXPECT_EQ(platform::Markup::Parse(EscapeUntrustedText(escaped), 40).text, typed)
        << "escaping the text twice must not change it";
    EXPECT_TRUE(platform::Markup::Parse(escaped, 40).spans.empty());
}

TEST_F(UIUtilsTest, ShowsChosenPictureIfAllowed) {
    struct Pictures : PictureService {
        std::vector<std::string> AvailableProfileImages() const override { return {"Cat", "Fox"}; }
        Task<std::string> GetCustomProfilePictureUrl(std::int64_t playerId) override {
            co_await platform::NextFrame();
            co_return "https://pictures.example/" + std::to_string(playerId);
        }
        Task<LoadResult> LoadProfileImage(std::string url, std::string imageKey, std::string imageId) override {
            requestedPicture = url + " " + imageKey + " " + imageId;
            co_await platform::NextFrame();
            co_return LoadResult{std::make_shared<platform::Texture>(4, 4, platform::white), imageKey};
        }
        bool MayShow(const std::string& url) const override { return url != "https://b.example"; }
        std::string requestedPicture;
    };
    const auto service = std::make_shared<Pictures>();
    PictureService::Current = service;
    WriteAvatars();
    GameState::Player->record.add_profile_pictures_reported(8);

    const struct {
        const char* name;
        PlayerPicture player;
        const char *icon, *requestedPicture;
    } cases[] = {
        {"a built-in avatar", {.PlayerId = 6, .AvatarUrl = "Avatar: Fox"}, "Avatar_Fox", ""},
        {"a URL", {.PlayerId = 6, .AvatarUrl = "https://a.example"}, "Avatar_Custom", "https://a.example  "},
        {"uploaded",
         {.PlayerId = 6,
          .AvatarUrl = "profile_picture",
          .CanUseUploadedProfilePicture = true,
          .ProfilePictureTimestamp = 99},
         "Avatar_Custom",
         "https://pictures.example/6 profile_image_6 99"},
        {"a URL that must not be requested", {.PlayerId = 6, .AvatarUrl = "https://b.example"}, "Avatar_Cat", ""},
        {"uploaded, but not allowed", {.PlayerId = 7, .AvatarUrl = "profile_picture"}, "Avatar_Fox", ""},
        {"a picture that the player has reported", {.PlayerId = 8, .AvatarUrl = "https://a.example"}, "Avatar_Cat", ""},
        {"no picture", {.PlayerId = 7}, "Avatar_Fox", ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        service->requestedPicture.clear();
        const auto icon = LoadPlayerProfileIcon(c.player, screen);
        for (int frame = 0; frame < 2; ++frame) engine.Step();
        ASSERT_TRUE(icon.IsReady() && icon.Result());
        EXPECT_EQ(icon.Result()->Name(), c.icon);
        EXPECT_EQ(service->requestedPicture, c.requestedPicture);
        EXPECT_EQ(bool(icon.Result()->Get<Image>()->sprite), *c.requestedPicture != 0)
            << "only downloaded pictures set a sprite";
    }
    for (const bool hasAddress : {false, true}) {
        Node& page = Node::Create("page", &screen);
        const auto late = LoadPlayerProfileIcon(cases[2].player, page);
        if (hasAddress) engine.Step();
        platform::DestroyNow(page);
        engine.Step();
        EXPECT_FALSE(late.Result()) << "there is no icon if the page was closed during the download";
    }
    PictureService::Current = nullptr;
    for (const char* address : {"profile_picture", "https://a.example"}) {
        const auto icon =
            LoadPlayerProfileIcon({.PlayerId = 7, .AvatarUrl = address, .CanUseUploadedProfilePicture = true}, screen);
        engine.Step();
        EXPECT_EQ(icon.Result()->Name(), "Avatar_Anon") << address << " without a picture service";
    }
}

TEST_F(UIUtilsTest, SafeSettersSkipMissingWidgets) {
    const std::vector<Ref<Text>> labels{screen.Add<Text>(), nullptr, Node::Create("other", &screen).Add<Text>()};
    SafeSetText(labels, "tea");
    EXPECT_EQ(labels[0]->GetText() + labels[2]->GetText(), "teatea");

    SafeSetActive(labels[2], false);
    EXPECT_FALSE(labels[2]->node->IsActive());
    EXPECT_TRUE(labels[2]->IsEnabled());
    const Ref<Node> gone = labels[2]->node;
    platform::DestroyNow(gone);
    SafeSetActive(gone, true);
    SafeSetText(labels, "coffee");
    EXPECT_EQ(labels[0]->GetText(), "coffee");

    game::ProtoColor orange;
    orange.set_r(255);
    orange.set_g(128);
    orange.set_a(255);
    SafeSetColor(labels, orange);
    EXPECT_EQ(labels[0]->GetColour(), (Colour{1, 128 / 255.f, 0, 1}));

    const Ref<platform::Slider> slider = screen.Add<platform::Slider>();
    SafeSetValue(slider, 1.5f);
    EXPECT_EQ(slider->Value(), 1);
}

TEST_F(UIUtilsTest, DetectsWhetherNodeReceivesTouches) {
    Node& button = AddBox("button", screen, {100, 100, 200, 200});
    EXPECT_FALSE(IsSceneObjectOnTop(button)) << "the button does not catch touches yet";
    button.Add<Image>().catchesTouches = true;
    EXPECT_TRUE(IsSceneObjectOnTop(button));
    Node& blur = AddBox("blur", screen, {0, 0, 500, 500});
    blur.Add<platform::BlurPanel>().catchesTouches = true;
    EXPECT_TRUE(IsSceneObjectOnTop(button));
    AddBox("cover", screen, {0, 0, 500, 500}).Add<Image>().catchesTouches = true;
    EXPECT_FALSE(IsSceneObjectOnTop(button));
}

TEST_F(UIUtilsTest, ScalesTexturesWithAspectRatio) {
    Node& frame = AddBox("frame", screen, {0, 0, 100, 100});
    auto& image = Node::Create("photo", &frame).Add<platform::TextureImage>();
    image.texture = std::make_shared<platform::Texture>(40, 20, Colour::FromBytes(255, 0, 0));
    EXPECT_EQ(SizeToParent(image), (platform::Vec2{100, 50}));
    EXPECT_EQ(SizeToParent(image, .5f), (platform::Vec2{50, 25}));
    frame.SetSize({200, 60});
    image.node->SetAngle(90);
    EXPECT_EQ(SizeToParent(image), (platform::Vec2{60, 30}));

    EXPECT_EQ(CutToCircle(*image.texture)->Size(), (platform::Vec2{20, 20}))
        << "the circle is cut from the middle of the photo";

    platform::Texture square(3, 3, platform::white);
    for (const auto mode : {ImageFilterMode::Nearest, ImageFilterMode::Bilinear, ImageFilterMode::Average}) {
        const auto half = ResizeTexture(square, mode, .5f);
        EXPECT_EQ(half->Size(), (platform::Vec2{2, 2}));
        EXPECT_EQ(half->Pixels()->At(1, 1), platform::white);
    }
}

TEST_F(UIUtilsTest, ShiftsEnumsFormatsCluesAndFindsAncestors) {
    enum class Season { Spring, Summer, Winter = 5 };
    EXPECT_EQ(ShiftEnum(Season::Spring, -1), Season::Winter);
    EXPECT_EQ(ShiftEnum(Season::Winter, 1), Season::Spring);
    EXPECT_EQ(ShiftEnum(game::DateType_Local, 3), game::DateType_Utc);
    EXPECT_EQ(PrepareHint("tea#pot"), "TEA\u00ADPOT");
    EXPECT_EQ(PrepareHint("___ feeling"), "—— FEELING");

    Node& inner = Node::Create("inner", &Node::Create("middle", &screen));
    EXPECT_EQ(GetPenultimateRootSceneObject(inner).Name(), "middle");
    EXPECT_EQ(&GetPenultimateRootSceneObject(screen), &screen);
}

} // namespace client
