#include "app/Envelope.h"
#include "match/BoardTest.h"
#include "match/powerups/PowerUps.h"
#include "platform/scene/Assets.h"
#include "state/Flags.h"
#include "tutorial/ScriptActions.h"
#include "tutorial/TutorialCommands.h"
#include "tutorial/TutorialOverlay.h"
#include "tutorial/UXScriptManager.h"

namespace client {

class LessonsTest : public BoardTest {
protected:
    LessonsTest() { UXScriptManager::areLessonsOff = false; }
    ~LessonsTest() override { UXScriptManager::areLessonsOff = true; }

    static int Etid(const char* name) {
        return GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name)->entity_template_id();
    }
    static bool IsComplete(const char* name) { return game::IsUXScriptComplete(*GameState::Player, Etid(name)); }
    static UXScriptManager& Lessons() { return *ServiceLocator::UXScripts; }
    void BeginFirstMatch() {
        Begin(game::test::MakeBoard(3, 5, {{"apple", {0, 0}}, {"pear", {1, 0}}, {"plum", {2, 0}}}, -1));
        ComeToRest();
    }
};

TEST_F(LessonsTest, TheFirstTurnIsExplainedWhileTheClockStands) {
    BeginFirstMatch();
    ASSERT_TRUE(Lessons().IsScriptActive());
    EXPECT_TRUE(TutorialOverlay::IsShown());
    EXPECT_FALSE(Part<MatchTimer>().IsTicking());
    ASSERT_GT(PlaceAll(), 0);
    driver.Tap("SubmitButton");
    ComeToRest();
    EXPECT_TRUE(IsComplete("e_ftue_first_turn"));
    EXPECT_FALSE(TutorialOverlay::IsShown());
}

TEST_F(LessonsTest, WhoeverLeavesOrSkipsFindsTheBoardAsItShouldBe) {
    BeginFirstMatch();
    PressBack();
    EXPECT_FALSE(Lessons().IsScriptActive());
    EXPECT_FALSE(TutorialOverlay::IsShown());
    EXPECT_FALSE(IsComplete("e_ftue_first_turn")) << "it comes again";
    Open();
    ComeToRest();
    ASSERT_TRUE(Lessons().IsScriptActive());
    WrapErrors(Lessons().SkipTutorial(true));
    ComeToRest();
    EXPECT_TRUE(IsComplete("e_ftue_tutorial_end"));
    EXPECT_FALSE(Lessons().IsScriptActive());
    EXPECT_TRUE(Part<MatchTimer>().IsTicking());
    EXPECT_GT(PlaceAll(), 0);
}

/// Content is only read when a newcomer meets it; here it is read before.
TEST_F(LessonsTest, EveryLessonCanBePlayed) {
    const auto& player = *GameState::Player;
    std::set<std::string> events, keys;
    const auto* kinds = game::ViewEvent::descriptor()->oneof_decl(0);
    for (int i = 0; i < kinds->field_count(); ++i) {
        game::ViewEvent event;
        const auto* field = kinds->field(i);
        event.GetReflection()->MutableMessage(&event, field);
        events.insert(std::string(CaseName(event)));
    }
    for (const auto& path : platform::Assets::Get().Layouts())
        if (auto* layout = platform::Assets::Get().Template(path))
            for (const auto* element : layout->GetAllBelow<UXHighlightableElement>())
                keys.insert(element->HighlightKey);

    namespace KnownETs = game::KnownETs; // the bar below a puzzle makes a button for each
    for (const int powerUp : {KnownETs::DirectRevealPowerup, KnownETs::PowerUpHint, KnownETs::PowerUpSwap})
        keys.insert(GetPowerUp(powerUp).Name);

    const auto lessons = player.Templates().GetEntityTemplatesByTag(game::EntityTag::UXScript, true);
    EXPECT_GE(lessons.size(), 5u);
    for (const auto* record : lessons) {
        SCOPED_TRACE(player.Templates().GetEntityTemplateName(record->entity_template_id()));
        for (const auto& state : game::FindComponent<game::UxScriptComponent>(record)->states())
            for (const auto& step : state.actions()) {
                if (step.Action_case() != game::UXScriptAction::kBeginAccountSetup)
                    EXPECT_TRUE(ScriptActions::All().Find(step.Action_case())) << step.DebugString();
                for (const auto& event : step.view_event().events())
                    EXPECT_TRUE(events.contains(event.event_name())) << event.event_name();
                for (const auto& element : step.highlight_elements())
                    EXPECT_TRUE(keys.contains(element.name())) << element.name();
                if (step.tutorial_overlay().reparent_gesture())
                    EXPECT_TRUE(keys.contains(step.tutorial_overlay().gesture_target().name())) << step.DebugString();
            }
    }
}

} // namespace client
