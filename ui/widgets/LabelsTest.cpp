#include "app/PlayerPreferencesManager.h"
#include "app/SoundManager.h"
#include "app/ViewEventBus.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/draw/Painter.h"
#include "platform/sound/Sound.h"
#include "state/FeatureHooks.h"
#include "ui/Loc.h"
#include "ui/widgets/AnimatedTextLabel.h"
#include "ui/widgets/GameButton.h"
#include "ui/widgets/GameWidgetTest.h"
#include "ui/widgets/TextLabelUnlockSetter.h"

namespace client {

using namespace std::chrono_literals;

class LabelsTest : public GameWidgetTest {
protected:
    void AddNameStyle(int etid, const char* look) {
        templates->Add(etid, look, fmt::format(R"({{"cosmetic": {{"nameMaterial": {{"path": "Names/{}"}}}}}})", look));
    }
};

TEST_F(LabelsTest, RemovesNameStyle) {
    AddNameStyle(7, "gold");
    AddNameStyle(8, "gold");
    auto& label = Build<TextLabel>(R"(<Text text="Mina" colour="@coral" style="title"/>)");
    const auto look = label.GetStyle();
    const auto colour = label.GetColour();
    label.UseCosmeticName(7);
    EXPECT_FALSE(label.GetStyle().look.IsPlain());
    label.UseCosmeticName(8);
    label.ResetFont();
    EXPECT_EQ(label.GetStyle(), look);
    EXPECT_EQ(label.GetColour(), colour);
    label.UseCosmeticName(99);
    EXPECT_EQ(label.GetStyle(), look) << "an unknown name style must not change the label";
}

TEST_F(LabelsTest, SmallNamesGetColourWithoutOutline) {
    AddNameStyle(7, "berry");
    auto& label = Build<TextLabel>(R"(<Text text="Mina" style="body" fontSize="42"/>)");
    const auto colour = label.GetColour();
    label.UseCosmeticName(7);
    EXPECT_TRUE(label.GetStyle().look.IsPlain());
    EXPECT_NE(label.GetColour(), colour);
    label.UseCosmeticName(0);
    EXPECT_EQ(label.GetColour(), colour);
}

TEST_F(LabelsTest, OwnNameUsesPlayersNameStyle) {
    AddNameStyle(7, "gold");
    game::FeatureHooks::UsingCosmeticNameEtid = [] { return 7; };
    auto& label = Build<TextLabel>(R"(<Text text="Mina" UsePlayerCosmeticNameStyle="true"/>)");
    EXPECT_FALSE(label.GetStyle().look.IsPlain());
    game::FeatureHooks::UsingCosmeticNameEtid = [] { return 0; };
    label.node->SetActive(false);
    label.node->SetActive(true);
    EXPECT_TRUE(label.GetStyle().look.IsPlain());
}

TEST_F(LabelsTest, LayoutsUseLocalisedTexts) {
    const platform::LogRecorder log;
    const std::string ok = Loc::alize(game::Embedded, "buttontext_ok");
    const platform::Node& root = *Build<platform::OpacityGroup>(R"(<OpacityGroup>
        <Text node="known" text="Embedded/buttontext_ok"/>
        <Text node="plain" text="and/or"/>
        <Text node="unknown" text="Embedded/no_such_text"/>
    </OpacityGroup>)")
                                      .node;
    EXPECT_EQ(TextOf(root, "known"), ok);
    EXPECT_NE(ok, "buttontext_ok");
    EXPECT_EQ(TextOf(root, "plain"), "and/or");
    EXPECT_EQ(log.Count("invalid loc sheet / loc key (Embedded/no_such_text)"), 1);

    // A copy shows the current text of its original.
    root.Find("known")->Get<platform::Text>()->SetText("Fine");
    EXPECT_EQ(TextOf(Copy(root, &screen), "known"), "Fine");
}

TEST_F(LabelsTest, SomeTextsAreForEnglishPlayersOnly) {
    ServiceLocator::Preferences = std::make_shared<PlayerPreferencesManager>();
    const auto text = [this] {
        return Build<TextLabel>(R"(<Text text="Embedded/buttontext_ok" EmptyNonEnglish="true"/>)").GetText();
    };
    platform::Devices::Use({}).store.preferences.SetString("Locale", "ru-RU");
    EXPECT_EQ(text(), "");
    platform::Devices::Use({}).store.preferences.SetString("Locale", "en-US");
    EXPECT_NE(text(), "");
}

TEST_F(LabelsTest, ShowsFeatureNameOncePlayerIsLoaded) {
    templates->Add(5, "e_feature_tea",
                   R"({"feature": {"featureName": {"sheet": "Embedded", "key": "buttontext_ok"}}})");
    GameState::Player = nullptr;
    const platform::Node& root =
        *Build<TextLabelUnlockSetter>(R"(<TextLabelUnlockSetter featureEntityTemplateName="e_feature_tea">
            <Text name="textLabel" text="?"/>
        </TextLabelUnlockSetter>)")
             .node;
    engine.Step();
    EXPECT_EQ(TextOf(root, "textLabel"), "?");
    GameState::Player = player;
    ServiceLocator::FtueUnlockingFeaturesManager =
        std::shared_ptr<FtueUnlockingFeaturesManager>(player, reinterpret_cast<FtueUnlockingFeaturesManager*>(this));
    engine.Step();
    ServiceLocator::FtueUnlockingFeaturesManager = nullptr;
    EXPECT_EQ(TextOf(root, "textLabel"), Loc::alize(game::Embedded, "buttontext_ok"));
}

TEST_F(LabelsTest, AnimatesLettersOneByOne) {
    const auto isMoving = [] {
        platform::DrawList drawn;
        platform::Painter().PaintScene(drawn, 1242);
        return drawn.quads.size() != 1; // a text without a running animation is drawn with a single quad
    };
    auto& label = Build<AnimatedTextLabel>(R"(<AnimatedTextLabel text="Well done" beginOnStart="false"/>)");
    engine.Step();
    EXPECT_FALSE(isMoving());
    label.TriggerAnimIfRelevant();
    EXPECT_TRUE(isMoving()) << "the whole text must not be visible before the animation";
    AdvanceTime(300ms);
    EXPECT_TRUE(isMoving());
    AdvanceTime(1s);
    EXPECT_FALSE(isMoving());
    label.ResetAnimation();
    EXPECT_TRUE(isMoving());
    label.SkipAnimation();
    engine.Step();
    EXPECT_FALSE(isMoving());
}

TEST_F(LabelsTest, ButtonsPlaySoundAndRaiseEvent) {
    struct Listener : platform::Object {
        std::string received;
        void OnClicked(const game::ButtonClickedViewEvent& event) { received = event.button_id(); }
    };
    const auto listener = std::make_shared<Listener>();
    ServiceLocator::ViewEvents = std::make_shared<ViewEventBus>();
    ServiceLocator::Preferences = std::make_shared<PlayerPreferencesManager>();
    ServiceLocator::Sound = std::make_shared<SoundManager>();
    ServiceLocator::ViewEvents->On(*listener, &Listener::OnClicked);
    struct {
        const char *attributes, *sound, *id;
    } cases[] = {{"", "ButtonClick", ""},
                 {R"(OverrideButtonSound="Gong")", "Gong", ""},
                 {R"(PlayClickSound="false" EventButtonID="play")", "", "play"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.attributes);
        auto recorder = std::make_unique<platform::SilentSound>();
        const auto& played = recorder->played;
        platform::Sound::Use(std::move(recorder));
        listener->received.clear();
        platform::Node& button = *Build<GameButton>(fmt::format("<Button {}/>", c.attributes)).node;
        Tap({600, 600});
        EXPECT_EQ(played.empty() ? "" : played[0].clip, c.sound);
        EXPECT_EQ(listener->received, c.id);
        DestroyNow(button);
    }
}

} // namespace client
