#include "ui/UI.h"

#include "game/GameTest.h"
#include "platform/draw/Window.h"
#include "platform/input/Input.h"
#include "platform/scene/Assets.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/UIManager.h"

#include <gtest/gtest.h>

namespace client {

using platform::Task;
using namespace std::chrono_literals;

namespace {

struct TestScene : BaseScene {
    static inline std::string events;
    Task<void> Setup(std::shared_ptr<BaseSceneArguments> arguments) override {
        events += "setup ";
        return BaseScene::Setup(std::move(arguments));
    }
    Task<void> OnDisplayed() override {
        events += "displayed ";
        if (std::exchange(loadsAnotherScene, false)) WrapErrors(ServiceLocator::UI->LoadScene("Test"));
        co_return;
    }
    static inline bool loadsAnotherScene = false;
    Task<void> CleanUp() override {
        events += "cleanup ";
        co_return;
    }
    void OnEscapePressed() override { events += "escape "; }
};

struct PlainDialog : AnswerDialog<bool> {
    static void Describe(platform::Description& d) { AnswerDialog::Describe(d); }
    void Show() override { isFilled = true; }
    bool isFilled = false;
};

} // namespace

class UITest : public RunningGameTest {
protected:
    UITest() {
        platform::Assets::Get().Expect<TestScene>("SceneElements/Test/Test");
        platform::Assets::Get().Expect<PlainDialog>("UI/Dialogs/PlainDialog");
    }

    bool IsCovered() const {
        const auto roots = engine->Roots();
        return std::ranges::any_of(roots, [](const auto* root) { return root->Find("TransitionCover"); });
    }

    std::shared_ptr<UIManager> ui = ServiceLocator::UI;
};

TEST_F(UITest, DialogsStackAndAnswerOnce) {
    const auto first = AlertDialog::Display("One", "below");
    const auto second = ConfirmDialog::Display(ConfirmDisposition::Neutral, "Two", "above");
    engine->Step();
    auto* alert = ui->FindDialog<AlertDialog>();
    ASSERT_TRUE(alert);
    EXPECT_EQ(alert->BaseParameters().DialogLayer, 0);
    EXPECT_EQ(ui->FindDialog<ConfirmDialog>()->BaseParameters().DialogLayer, 1);

    ui->OnEscapePressed();
    engine->Step();
    ASSERT_TRUE(second.IsReady());
    EXPECT_FALSE(second.Result());
    EXPECT_FALSE(first.IsReady());
    EXPECT_FALSE(ui->IsDialogOpen<ConfirmDialog>());
    ui->CloseAllDialogs();
    engine->Step();
    EXPECT_TRUE(first.IsReady());
    EXPECT_FALSE(ui->IsDialogOpen());

    WrapErrors(AlertDialog::Display("Three", "above everything", {}, true));
    WrapErrors(ConfirmDialog::Display(ConfirmDisposition::Neutral, "Four", "where that one leads"));
    EXPECT_TRUE(ui->FindDialog<ConfirmDialog>()->node->IsWithin(*ui->Canvases().SystemCanvas))
        << "the dialog must open above the system dialog";
}

TEST_F(UITest, EnterKeyConfirmsExceptWarningsAndOffers) {
    const struct {
        ConfirmDisposition disposition;
        bool staysOpen, answer;
    } cases[] = {{ConfirmDisposition::Positive, false, true},
                 {ConfirmDisposition::Neutral, false, true},
                 {ConfirmDisposition::Warning, true, false}};
    for (const auto& each : cases) {
        const auto below = AlertDialog::Display("One", "below");
        const auto answer = ConfirmDialog::Display(each.disposition, "Leave?", "");
        engine->Step();
        platform::Input::Get().PressKey(platform::Key::Backspace);
        engine->Step();
        EXPECT_TRUE(ui->IsDialogOpen<ConfirmDialog>()) << "other keys must not answer the dialog";
        platform::Input::Get().PressKey(platform::Key::Enter);
        engine->Step();
        EXPECT_EQ(ui->IsDialogOpen<ConfirmDialog>(), each.staysOpen);
        EXPECT_FALSE(below.IsReady()) << "one key press must close only one dialog";
        if (answer.IsReady()) EXPECT_EQ(answer.Result(), each.answer);
        ui->CloseAllDialogs();
        engine->RunUntilIdle();
    }
    auto offer = std::make_shared<AnswerDialogParams<bool>>();
    offer->AssetName = "UI/Dialogs/PlainDialog";
    ShowDialog(offer);
    bool isBought = false;
    platform::Node& buy =
        *platform::Assets::Get().Create("UI/Looks/GreenButton", ui->FindDialog<PlainDialog>()->node.Get());
    buy.Get<platform::Button>()->tapped.Add(buy, [&] { isBought = true; });
    platform::Input::Get().PressKey(platform::Key::Enter);
    engine->Step();
    EXPECT_FALSE(isBought) << "the Enter key must not buy an offer";
}

TEST_F(UITest, ClosedDialogFadesOutAsPicture) {
    const auto isSnapshotShown = [&] { return ui->Canvases().DialogCanvas->Find("NodeSnapshot") != nullptr; };
    const auto shown = AlertDialog::Display("Tea", "is ready");
    engine->RunUntilIdle();
    platform::TakePicture(200); // the closing animation requires that a frame was drawn before
    ui->OnEscapePressed();
    engine->Step();
    EXPECT_TRUE(isSnapshotShown());
    EXPECT_FALSE(driver.IsShown("AlertDialog"));
    engine->RunUntilIdle();
    EXPECT_FALSE(isSnapshotShown());
}

TEST_F(UITest, CallsShownAndClosedCallbacksOnce) {
    std::string events;
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Dialogs/PlainDialog";
    parameters->OnShown = [&] {
        events += "shown ";
        throw std::runtime_error("a caller's mistake");
    };
    parameters->OnClosed.push_back([] { throw std::runtime_error("a caller's mistake"); });
    parameters->OnClosed.push_back([&] { events += "closed "; });
    ShowDialog(parameters);
    auto* dialog = ui->FindDialog<PlainDialog>();
    EXPECT_TRUE(dialog->isFilled);
    dialog->Close();
    dialog->Close();
    engine->Step();
    EXPECT_EQ(events, "shown closed ");
    EXPECT_FALSE(ui->IsDialogOpen());
    EXPECT_TRUE(parameters->promise.IsResolved());
}

TEST_F(UITest, QueuesDialogForOccupiedLayer) {
    const auto ask = [](const char* asset) {
        auto parameters = std::make_shared<AnswerDialogParams<bool>>();
        parameters->AssetName = asset;
        parameters->DialogLayer = 0;
        return ShowForAnswer(parameters);
    };
    const auto shown = AlertDialog::Display("One", "shown");
    const auto missing = ask("UI/Dialogs/NoSuchDialog");
    const auto waiting = ask("UI/Dialogs/PlainDialog");
    EXPECT_FALSE(missing.IsReady());
    EXPECT_TRUE(ui->IsDialogQueued<AnswerDialogParams<bool>>());
    ui->CloseAllDialogs();
    engine->Step();
    EXPECT_TRUE(missing.IsReady()) << "the caller must not wait for a dialog without a layout";
    EXPECT_FALSE(waiting.IsReady()) << "the next dialog opens and waits for an answer";
    EXPECT_TRUE(ui->IsDialogOpen<PlainDialog>());
    ui->CloseAllDialogs();
    engine->Step();
    EXPECT_FALSE(ui->IsDialogOpen());
}

TEST_F(UITest, DestroyedDialogReturnsDefaultAnswer) {
    const auto shown = AlertDialog::Display("One", "shown");
    platform::DestroyNow(ui->FindDialog<AlertDialog>()->node);
    engine->Step();
    ASSERT_TRUE(shown.IsReady());
    EXPECT_FALSE(shown.Result());
}

TEST_F(UITest, RestartResolvesAllDialogs) {
    const auto shown = AlertDialog::Display("One", "shown");
    auto second = std::make_shared<AnswerDialogParams<bool>>();
    second->DialogLayer = 0;
    const auto waiting = ShowForAnswer(std::move(second));
    ui = nullptr;
    engine->Restart();
    RunUntilIdle();
    EXPECT_TRUE(shown.IsReady());
    EXPECT_TRUE(waiting.IsReady());
}

TEST_F(UITest, DialogCanBeAnsweredDuringSceneChange) {
    WrapErrors(ui->LoadScene("Test"));
    WrapErrors(ui->LoadScene("Test"));
    engine->Step(600ms);
    const auto answer = AlertDialog::Display("No tea", "The scene waits for you.");
    engine->Step();
    driver.Tap("ButtonText");
    EXPECT_TRUE(IsCovered());
    EXPECT_TRUE(answer.Result());
}

TEST_F(UITest, RestartRemovesTransitionCover) {
    WrapErrors(ui->LoadScene("Test"));
    WrapErrors(ui->LoadScene("Test"));
    engine->Step(200ms);
    EXPECT_TRUE(IsCovered());
    engine->Restart();
    engine->Step();
    EXPECT_FALSE(IsCovered());
}

TEST_F(UITest, DisablesAndEnablesCanvases) {
    ui->DisableUI();
    EXPECT_FALSE(ui->Canvases().SceneCanvas->IsActiveInTree());
    EXPECT_TRUE(ui->Canvases().BootCanvas->IsActiveInTree());
    ui->EnableUI();
    EXPECT_TRUE(ui->Canvases().SceneCanvas->IsActiveInTree());
}

TEST_F(UITest, LoadingScreenBlocksBackKey) {
    const auto first = LoadingScreen::Display("Brewing", "Tea takes its time");
    const auto second = LoadingScreen::Display("Pouring");
    engine->Step();
    EXPECT_TRUE(second.IsReady()) << "the loading screen is already visible";
    EXPECT_EQ(ui->Canvases().SystemCanvas->ChildCount(), 1);
    ui->OnEscapePressed();
    EXPECT_FALSE(ui->IsDialogOpen()) << "the back key must have no effect on the loading screen";
    LoadingScreen::SetVisible(false);
    EXPECT_FALSE(LoadingScreen::IsShowingAndVisible());

    engine->RunUntilIdle();
    EXPECT_TRUE(first.IsReady());
    WrapErrors(LoadingScreen::Hide());
    EXPECT_FALSE(LoadingScreen::IsShowing());
    engine->RunUntilIdle();
    EXPECT_EQ(ui->Canvases().SystemCanvas->ChildCount(), 0);
}

TEST_F(UITest, BlursBackgroundAndFreezesIt) {
    const BackgroundBlur& blur = ui->Blur();
    EXPECT_TRUE(ui->ToggleBlurBackground(false, true).IsReady()) << "there is no blur to remove";
    const auto on = ui->ToggleBlurBackground(true, true);
    engine->Step(300ms);
    EXPECT_GT(blur.Strength(), 0);
    EXPECT_LT(blur.Strength(), BackgroundBlur::MaxBlurStrength);
    const auto off = ui->ToggleBlurBackground(false, true);
    engine->Step();
    EXPECT_TRUE(on.IsReady());
    EXPECT_FALSE(off.IsReady());
    engine->Step(800ms);
    EXPECT_TRUE(off.IsReady());
    EXPECT_FALSE(blur.IsOn());

    EXPECT_TRUE(ui->ToggleBlurBackground(true).IsReady());
    EXPECT_EQ(blur.Strength(), BackgroundBlur::MaxBlurStrength);
    EXPECT_FALSE(blur.IsFrozen());
    engine->Step(1s);
    engine->Step();
    EXPECT_TRUE(blur.IsFrozen());

    const auto order = [&] { return ui->Canvases().BlurOverlay->SiblingIndex(); };
    const int orderBefore = order();
    ui->BlurAll();
    ui->BlurAll();
    EXPECT_EQ(order(), ui->Canvases().DialogCanvas->SiblingIndex() + 1);
    ui->UnBlurAll();
    EXPECT_EQ(order(), orderBefore);
}

TEST_F(UITest, DialogIsDisabledUntilShown) {
    const auto isLive = [&](const platform::Node& node) { return node.Get<BaseDialog>()->IsLive(); };
    const platform::Node& unshownDialog =
        *platform::Assets::Get().Create("UI/Dialogs/AlertDialog", ui->Canvases().DialogCanvas.Get());
    engine->Step();
    EXPECT_FALSE(isLive(unshownDialog));
    const auto answer = AlertDialog::Display("One", "shown");
    EXPECT_TRUE(isLive(*ui->FindDialog<AlertDialog>()->node));
}

TEST_F(UITest, ReleasesPicturesNoLongerShown) {
    std::string releasedKeys;
    ui->References().RemoveImageFromCache = [&](const std::string& key) { releasedKeys += key + " "; };
    std::vector<platform::Ref<platform::Node>> shown;
    for (const char* key : {"fox", "fox", "owl"}) {
        shown.push_back(platform::Node::Create(key, ui->Canvases().SceneCanvas.Get()));
        ui->References().Track(shown.back()->Add<platform::Image>(), key);
    }
    const auto destroyAndTakeReleased = [&](int index) {
        platform::Destroy(shown[index]);
        engine->Step();
        engine->Step(1s);
        engine->Step(1s);
        return std::exchange(releasedKeys, {});
    };
    EXPECT_EQ(destroyAndTakeReleased(0), "") << "another image still shows this picture";
    EXPECT_EQ(destroyAndTakeReleased(1), "fox ");
    EXPECT_EQ(destroyAndTakeReleased(2), "owl ");

    auto ownTexture = std::make_shared<platform::Texture>(2, 2, platform::white);
    const std::weak_ptr<platform::Texture> texture = ownTexture;
    shown.push_back(platform::Node::Create("made", ui->Canvases().SceneCanvas.Get()));
    ui->References().Track(shown.back()->Add<platform::Image>(), std::move(ownTexture));
    engine->Step(1s);
    EXPECT_FALSE(texture.expired());
    destroyAndTakeReleased(3);
    EXPECT_TRUE(texture.expired());
}

TEST_F(UITest, HighlightableElementsAreFoundByKey) {
    platform::Node& row = platform::Node::Create("row", ui->Canvases().SceneCanvas.Get());
    row.Add<UXHighlightableElement>().HighlightKey = "tea";
    platform::Node& other = platform::Node::Create("other", ui->Canvases().SceneCanvas.Get());
    other.Add<UXHighlightableElement>().HighlightKey = "tea";
    engine->Step();
    EXPECT_EQ(ui->Highlightables().Get("tea").size(), 2u);
    platform::Destroy(other);
    engine->Step();
    EXPECT_EQ(ui->Highlightables().Get("tea").size(), 1u) << "the other element with this key is still registered";
    platform::Destroy(row);
    engine->Step();
    EXPECT_TRUE(ui->Highlightables().Get("tea", false).empty());
}

TEST_F(UITest, LoadsScenesOneAfterAnother) {
    TestScene::events.clear();
    TestScene::loadsAnotherScene = true;
    const auto first = ui->LoadScene("Test");
    const auto last = ui->LoadScene("Test");
    engine->Step(600ms);
    EXPECT_FALSE(last.IsReady()) << "the scene that the first one requested is loaded before this one";
    engine->RunUntilIdle();
    EXPECT_TRUE(first.IsReady());
    EXPECT_TRUE(last.IsReady());
    EXPECT_EQ(TestScene::events, "setup displayed setup cleanup displayed setup cleanup displayed ");
    EXPECT_EQ(ui->Canvases().SceneCanvas->ChildCount(), 1);
    ui->OnEscapePressed();
    EXPECT_TRUE(TestScene::events.ends_with("escape "));

    const auto missing = ui->LoadScene("NoSuchScene");
    engine->RunUntilIdle();
    EXPECT_ANY_THROW(missing.Result());
    EXPECT_TRUE(ui->IsSceneActive("Test"));
    EXPECT_FALSE(IsCovered());
}

} // namespace client
