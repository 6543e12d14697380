#include "ui/UI.h"

#include "app/ServiceLocator.h"
#include "app/ViewEventBus.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Engine.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/UIManager.h"

#include <gtest/gtest.h>

namespace client {

using platform::Task;
using namespace std::chrono_literals;

namespace {

struct TestScene : BaseScene {
    static inline std::string story;
    Task<void> Setup(std::shared_ptr<BaseSceneArguments> arguments) override {
        story += "setup ";
        return BaseScene::Setup(std::move(arguments));
    }
    Task<void> OnDisplayed() override {
        story += "displayed ";
        co_return;
    }
    Task<void> CleanUp() override {
        story += "cleanup ";
        co_return;
    }
    void OnEscapePressed() override { story += "escape "; }
};

} // namespace

class UITest : public testing::Test {
protected:
    UITest() {
        Features features;
        RegisterUI(features);
        platform::Assets::Get().Expect<TestScene>("SceneElements/Test/Test");
        ServiceLocator::ViewEvents = std::make_shared<ViewEventBus>();
        ServiceLocator::UI = ui;
        ui->Init(*platform::Assets::Get().Create("Main")->Get<SceneBindings>());
    }
    ~UITest() override {
        ServiceLocator::UI = nullptr;
        ServiceLocator::ViewEvents = nullptr;
    }

    platform::Engine engine;
    std::shared_ptr<UIManager> ui = std::make_shared<UIManager>();
};

TEST_F(UITest, DialogsStackAndAnswerOnce) {
    const auto first = AlertDialog::Display("One", "below");
    const auto second = ConfirmDialog::Display(ConfirmDisposition::Neutral, "Two", "above");
    engine.Step();
    auto* alert = ui->FindDialog<AlertDialog>();
    ASSERT_TRUE(alert);
    EXPECT_EQ(alert->BaseParameters().DialogLayer, 0);
    EXPECT_EQ(ui->FindDialog<ConfirmDialog>()->BaseParameters().DialogLayer, 1);

    ui->OnEscapePressed();
    engine.Step();
    ASSERT_TRUE(second.IsReady());
    EXPECT_FALSE(second.Result());
    EXPECT_FALSE(first.IsReady());
    EXPECT_FALSE(ui->IsDialogOpen<ConfirmDialog>());
    ui->CloseAllDialogs();
    engine.Step();
    EXPECT_TRUE(first.IsReady());
    EXPECT_FALSE(ui->IsDialogOpen());
}

TEST_F(UITest, ADialogForATakenLayerWaits) {
    const auto ask = [](int layer, const char* asset) {
        auto parameters = std::make_shared<AnswerDialogParams<bool>>();
        parameters->AssetName = asset;
        parameters->DialogLayer = layer;
        return ShowForAnswer(parameters);
    };
    const auto shown = AlertDialog::Display("One", "shown");
    struct Params : AnswerDialogParams<bool> {};
    const auto lost = ask(0, "UI/Dialogs/NoSuchDialog");
    EXPECT_FALSE(lost.IsReady());
    ui->CloseAllDialogs();
    engine.Step();
    EXPECT_TRUE(lost.IsReady()) << "a dialog without a layout never stops who waits for it";
    EXPECT_FALSE(ui->IsDialogOpen());
}

TEST_F(UITest, OneSceneReplacesTheOther) {
    TestScene::story.clear();
    const auto first = ui->LoadScene("Test");
    const auto second = ui->LoadScene("Test");
    engine.RunUntilIdle();
    EXPECT_TRUE(first.IsReady());
    EXPECT_TRUE(second.IsReady());
    EXPECT_EQ(TestScene::story, "setup displayed setup cleanup displayed ");
    EXPECT_EQ(ui->Canvases().SceneCanvas->ChildCount(), 1);
    ui->OnEscapePressed();
    EXPECT_TRUE(TestScene::story.ends_with("escape "));
}

} // namespace client
