#include "game/ClickableButtons.h"
#include "game/FeatureList.h"
#include "game/GameTest.h"
#include "platform/core/Files.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceBridge.h"
#include "platform/draw/Image.h"
#include "platform/draw/Painter.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"
#include "platform/widgets/Button.h"
#include "ui/BaseDialog.h"
#include "ui/DialogScreen.h"
#include "ui/localization/TestLanguage.h"
#include "ui/Sample.h"
#include "ui/TextsThatDoNotFit.h"
#include "ui/TextsUnderButtons.h"
#include "ui/widgets/CarouselScroller.h"

#include <gtest/gtest.h>

#include <regex>

namespace client {

namespace {

bool ScrollsOrSlides(const platform::Node& node) {
    return node.GetUpwards<platform::ClipArea>() || node.GetUpwards<CarouselScroller>();
}

/// Returns the buttons that extend beyond the screen. Ignores buttons in scrolling lists and carousels.
std::string ButtonsOutOfReach(const platform::Node& root) {
    std::string found;
    const platform::Engine& engine = platform::Engine::Get();
    for (const platform::Button* button : root.GetAllBelow<platform::Button>()) {
        const platform::Node& node = *button->node;
        if (!node.IsActiveInTree() || !button->IsInteractable() || ScrollsOrSlides(node)) continue;
        for (const platform::Vec2 corner : node.WorldCorners()) {
            const platform::Vec2 position = engine.WorldToScreen(corner), screen = engine.ScreenSize();
            if (position.x > -1 && position.y > -1 && position.x < screen.x + 1 && position.y < screen.y + 1) continue;
            found += fmt::format("{} reaches {:.0f},{:.0f}\n", node.Path(), position.x, position.y);
            break;
        }
    }
    return found;
}

/// Returns the enabled buttons that look disabled, because their colour is a light or dark bluish grey.
std::string ButtonsThatLookDisabled(const platform::Node& root) {
    std::string found;
    for (const platform::Button* button : root.GetAllBelow<platform::Button>()) {
        const auto* image = button->node->Get<platform::Image>();
        if (!button->IsInteractable() || !button->disabledSprite || !image || !image->sprite) continue;
        const auto picture = image->sprite.texture->At(1);
        const platform::Colour face = picture->At(picture->Width() / 2, picture->Height() / 2) * image->GetColour();
        if (face.b > face.g && face.g > face.r) found += fmt::format("{} #{}\n", button->node->Path(), face.ToHex());
    }
    return found;
}

/// Returns the screen positions of the buttons, by node path. Leaves out buttons in scrolling lists and carousels,
/// since scrolling moves them.
std::multimap<std::string, platform::Vec2> ButtonPositions() {
    std::multimap<std::string, platform::Vec2> positions;
    for (const platform::Node* root : platform::Engine::Get().Roots())
        for (const platform::Button* button : root->GetAllBelow<platform::Button>()) {
            if (!button->node->IsActiveInTree() || ScrollsOrSlides(*button->node)) continue;
            positions.emplace(button->node->Path(),
                              platform::Engine::Get().WorldToScreen(button->node->WorldPosition()));
        }
    return positions;
}

constexpr platform::Vec2 phone{1242, 2688}, shortPhone{1242, 2208}, tablet{2048, 2732};

} // namespace

/// Checks every layout that features have registered, before any code fills it with data.
class EveryScreenTest : public testing::TestWithParam<const char*> {
protected:
    EveryScreenTest() { RegisterFeatures(); }
    TestLanguage language{GetParam()};
    platform::Engine engine;
};

TEST_P(EveryScreenTest, OpensWithoutErrors) {
    for (const platform::Vec2 shape : {phone, tablet}) {
        engine.SetScreenSize(shape);
        for (const std::string& path : platform::Assets::Get().Layouts()) {
            SCOPED_TRACE(fmt::format("{} on {}x{}", path, shape.x, shape.y));
            const platform::LogRecorder log;
            platform::Node& canvas = platform::Node::Create("canvas");
            canvas.Add<platform::Canvas>();
            platform::Node* screen = platform::Assets::Get().Create(path, &canvas);
            if (screen && screen->Get<BaseDialog>()) screen->SetParent(&AddDialogScreen("dialogs", canvas));
            engine.Step();
            engine.Step();
            EXPECT_EQ(TextsThatDoNotFit(canvas), "");
            EXPECT_EQ(ButtonsThatLookDisabled(canvas), "");
            for (const std::string& line : log.Lines())
                if (line.starts_with("error")) ADD_FAILURE() << line;
            DestroyNow(canvas);
        }
    }
}

TEST_P(EveryScreenTest, ACopyLooksTheSame) {
    const auto drawn = [] {
        platform::DrawList list;
        platform::Painter().PaintScene(list, 621);
        return list;
    };
    for (const std::string& path : platform::Assets::Get().Layouts()) {
        platform::Node& canvas = platform::Node::Create("canvas");
        canvas.Add<platform::Canvas>();
        platform::Node& original = *platform::Assets::Get().Create(path, &canvas);
        engine.RunUntilIdle(platform::Seconds(5));
        const platform::DrawList before = drawn();
        CopyLook(original, &canvas);
        DestroyNow(original);
        engine.Step(platform::Seconds(0));
        EXPECT_TRUE(before == drawn()) << path;
        DestroyNow(canvas);
    }
}
INSTANTIATE_TEST_SUITE_P(Languages, EveryScreenTest, testing::Values("en-US", "ru"));

/// Opens every sample in the running game, and checks it with the screen sizes of several devices.
class EverySampleTest : public GameTest, public testing::WithParamInterface<const Sample*> {
protected:
    /// Returns the open dialog, or the current page if there is none.
    static platform::Ref<platform::Node> FrontWindow() {
        if (const auto* dialog = ServiceLocator::UI->FindDialog<BaseDialog>()) return dialog->node;
        const BaseScene* scene = ServiceLocator::UI->ActiveScene();
        const ScreenView* page = scene ? scene->GetActiveScreenView() : nullptr;
        return page ? page->node : platform::Ref<platform::Node>();
    }
    platform::Node* FindExitButton(const platform::Node& window) const {
        for (const char* name : {"ConfirmDialog/GreenButton", "ConfirmDialog/RedButton",
                                 // Buttons below a finished match.
                                 "lobby", "lobbyButton", "leaveButton", "homeButton",
                                 // In this dialog, the back arrow only turns the page.
                                 "TeamsTutorialDialog/ForwardButton"})
            if (platform::Node* exitButton = driver.Find(name); exitButton && exitButton->IsWithin(window))
                return exitButton;
        const auto cross = platform::Sprite::Parse("Art/Icons/Close"),
                   arrow = platform::Sprite::Parse("Art/Icons/Back");
        const auto leadsOut = [&](const platform::Image* image) {
            return image->sprite == *cross || image->sprite == *arrow;
        };
        platform::Node *highest = nullptr, *last = nullptr;
        for (const auto& [button, middle] : FindClickableButtons()) {
            platform::Node& node = *button->node;
            if (!node.IsWithin(window) || node.Name() == "help") continue;
            last = &node;
            if (std::ranges::any_of(node.GetAllBelow<platform::Image>(), leadsOut) &&
                (!highest || node.WorldPosition().y > highest->WorldPosition().y))
                highest = &node;
        }
        return highest ? highest : last;
    }
    /// Checks that a player can close the open window by tapping buttons.
    void ExpectExit() {
        const platform::Ref<platform::Node> window = FrontWindow();
        if (!window || window->Find("homeTab")) return; // the home screen cannot be closed
        const auto isOpen = [&] { return window && window->IsActiveInTree(); };
        std::string taps;
        for (int tap = 0; tap < 6 && isOpen(); ++tap) {
            // Some windows need several taps, for instance to confirm leaving.
            if (const platform::Ref<platform::Node> exitButton = FindExitButton(*FrontWindow())) {
                const std::string name = exitButton->Name();
                taps += fmt::format(" {}/{}", FrontWindow()->Name(), name);
                // Gives the button a unique name, so that the driver taps the right one.
                exitButton->SetName("exit button");
                driver.Tap("exit button");
                if (exitButton) exitButton->SetName(name);
            }
            if (isOpen()) engine->RunUntilIdle(platform::Seconds(1));
        }
        EXPECT_FALSE(isOpen()) << "still open after" << taps;
    }
};

TEST_P(EverySampleTest, HasNoErrorsAndCanBeClosed) {
    platform::Devices::Get().bridge.Script("DeviceHost.Facts",
                                           {.answer = {{"locale", "ru_RU"}}}); // Russian has the longest texts
    engine = std::make_unique<platform::Engine>();
    StartGame(*engine);
    OpenSample(*engine, *GetParam());
    const platform::LogRecorder log;
    RunUntilIdle();
    EXPECT_TRUE(IsSampleOpen());
    for (const platform::Vec2 shape : {phone, shortPhone, tablet}) {
        SCOPED_TRACE(fmt::format("{}x{}", shape.x, shape.y));
        engine->SetScreenSize(shape);
        for (int frame = 0; frame < 4; ++frame) engine->Step(); // a layout needs a few frames to adapt to a new size
        for (const platform::Node* root : engine->Roots()) {
            EXPECT_EQ(TextsThatDoNotFit(*root), "");
            EXPECT_EQ(ButtonsOutOfReach(*root), "");
            EXPECT_EQ(ButtonsThatLookDisabled(*root), "");
            EXPECT_EQ(TextsUnderButtons(*root), "");
        }
    }
    for (const std::string& line : log.Lines())
        if (line.starts_with("error")) ADD_FAILURE() << line;
    const std::set<std::string> samplesWithoutExit{
        "accounts/Profile", // can only be closed once the player has chosen a name
        "match/Survivor"};  // can only be closed at the end of the round
    if (!samplesWithoutExit.contains(GetParam()->name)) ExpectExit();
}
/// Tests that after a resize, the buttons have the same positions as in a window that was opened with this size.
class ResizedWindowTest : public EverySampleTest {};

TEST_P(ResizedWindowTest, MovesAllButtons) {
    Start();
    const auto open = [&](platform::Vec2 shape) {
        engine->SetScreenSize(shape);
        OpenSample(*engine, *GetParam());
        RunUntilIdle();
    };
    open(tablet);
    const auto expected = ButtonPositions();
    open(phone);
    engine->SetScreenSize(tablet);
    for (int frame = 0; frame < 4; ++frame) engine->Step();
    const auto positions = ButtonPositions();
    for (const auto& [path, position] : positions)
        if (positions.count(path) == 1 && expected.count(path) == 1)
            EXPECT_LT((position - expected.find(path)->second).Length(), 6) << path;
}

std::string NameOfSample(const testing::TestParamInfo<const Sample*>& info) {
    std::string name = info.param->name;
    std::ranges::replace_if(name, [](char c) { return !std::isalnum(static_cast<unsigned char>(c)); }, '_');
    return name;
}
INSTANTIATE_TEST_SUITE_P(Samples, EverySampleTest, testing::ValuesIn(Samples::All()), &NameOfSample);
INSTANTIATE_TEST_SUITE_P(Samples, ResizedWindowTest, testing::ValuesIn(Samples::All()), &NameOfSample);

/// Tests the larger ad format in a match. The ad must not cover the board or the button that continues.
class LargeAdTest : public GameTest, public testing::WithParamInterface<std::pair<const char*, const char*>> {};

TEST_P(LargeAdTest, CoversNeitherTheBoardNorTheWayOn) {
    const auto [sample, continueButton] = GetParam();
    Start();
    engine->SetScreenSize(phone);
    OpenSample(*engine, *Samples::Find(sample).front());
    RunUntilIdle();
    const platform::Node& ad = *driver.Find("rectangle");
    for (const char* name : {"GameboardCard", "TurnReasonsLine", continueButton})
        EXPECT_GE(ad.BoundsOf(*driver.Find(name)).y, ad.LocalRect().Top()) << name;
}
INSTANTIATE_TEST_SUITE_P(Matches, LargeAdTest,
                         testing::Values(std::pair("match/Start-rectangle", "StartGameBtn"),
                                         std::pair("match/Waiting-rectangle", "NotYourTurnOverlay/panel")));

/// Checks in all layouts that close buttons call a function that closes something, never the function of a buy button.
TEST(CloseButtonTest, OnlyCloses) {
    const std::regex closeButtonPattern("<CloseButton[^>]* tap=.(\\w+)"),
        closingFunctionPattern(".*(Close|Back|Escape|Dismiss|Underlay).*");
    int count = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(platform::AssetsFolder() / "UI")) {
        if (file.path().extension() != ".xml") continue;
        const std::string layout = platform::ReadFile(file.path()).value_or("");
        for (std::sregex_iterator found(layout.begin(), layout.end(), closeButtonPattern), end; found != end;
             ++found, ++count)
            EXPECT_TRUE(std::regex_match((*found)[1].str(), closingFunctionPattern))
                << file.path() << ": " << (*found)[1];
    }
    EXPECT_GT(count, 100);
}

/// Checks the tables in the layout guide. Each row names a component and its fields: "| `Image` | `sprite`, … |".
TEST(LayoutGuideTest, NamesOnlyWhatComponentsHave) {
    platform::Engine engine;
    RegisterFeatures();
    const std::string guide = platform::ReadFile(platform::AssetsFolder() / "LAYOUTS.md").value();
    const std::regex row(R"(\n\| `(\w+)` \|([^\n]*))"), name("`(\\w+)`");
    const std::sregex_iterator end;
    int rows = 0;
    for (std::sregex_iterator at(guide.begin(), guide.end(), row); at != end; ++at, ++rows) {
        const std::string component = (*at)[1], fields = (*at)[2];
        const auto* type = platform::FindComponentType(component);
        ASSERT_TRUE(type) << component;
        for (std::sregex_iterator field(fields.begin(), fields.end(), name); field != end; ++field)
            EXPECT_TRUE(type->GetDescription().FindField((*field)[1].str())) << component << " has no " << (*field)[1];
    }
    EXPECT_GT(rows, 10);
}

} // namespace client
