#include "app/Envelope.h"
#include "content/KnownETs.h"
#include "game/GameTest.h"
#include "levels/BoardGrid.h"
#include "levels/LetterBag.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/powerups/PowerUps.h"
#include "match/rules/TestBoard.h"
#include "platform/scene/Assets.h"
#include "tutorial/ScriptActions.h"
#include "tutorial/TutorialOverlay.h"
#include "ui/HighlightableElements.h"
#include "ui/Loc.h"

namespace client {

using LessonsTest = RunningGameTest;

/// Returns the board that the lesson requires; empty if it works with any board.
static std::optional<game::QuibbletGameState> BoardOf(const game::UxScriptComponent& script) {
    for (const auto& entry : script.contexts())
        if (!entry.context_modifier().empty())
            return ServiceLocator::LevelTemplates->CreateGameFromBakedLevel(
                entry.context_modifier(), {.player = game::test::me, .difficulty = "Easy"});
    return std::nullopt;
}

/// Checks a step of a lesson: the cells that it names must exist on the board, and the letters that it puts into the
/// tray must be available.
static void CheckBoard(const game::UXScriptAction& step, const std::optional<game::QuibbletGameState>& board) {
    const auto check = [&](const auto& letters, bool mustTakeLetter) {
        if (letters.empty()) return;
        ASSERT_TRUE(board) << "the step requires an open board: " << step.DebugString();
        const game::BoardGrid grid(*board);
        for (const auto& letter : letters) {
            const game::Cell cell{letter.tile_row(), letter.tile_col()};
            const bool isClue =
                std::ranges::any_of(ClueSpots(*board), [&](const game::ClueSpot& spot) { return spot.cell == cell; });
            EXPECT_TRUE(grid.Find(cell) || (isClue && !mustTakeLetter)) << step.DebugString();
        }
    };
    if (step.has_highlight_letters()) check(step.highlight_letters().letters(), false);
    if (step.has_lock_drop_target() && step.lock_drop_target().on()) check(step.lock_drop_target().letters(), true);
    if (!step.has_fill_tray()) return;
    ASSERT_TRUE(board);
    auto state = *board;
    game::ReturnTrayToBag(state, *game::FindPlayer(state, game::test::me));
    for (const auto& letter : step.fill_tray().tray_contents()) EXPECT_TRUE(game::TakeLetter(state, letter)) << letter;
}

/// Checks the content records of all lessons. Without this test, an error would only appear when a new player reaches
/// the lesson.
TEST_F(LessonsTest, EveryLessonCanBePlayed) {
    const auto& player = *GameState::Player;
    std::set<std::string> events, highlightKeys;
    const auto* eventFields = game::ViewEvent::descriptor()->oneof_decl(0);
    for (int i = 0; i < eventFields->field_count(); ++i) {
        game::ViewEvent event;
        const auto* field = eventFields->field(i);
        event.GetReflection()->MutableMessage(&event, field);
        events.insert(std::string(CaseName(event)));
    }
    for (const char* unraisedEvent :
         {"WordSubmitted", "WordAnimationComplete", "MapTokenAnimationComplete", "NewLetterOfInterest", "BigGrant",
          "MatchActiveItemRegistered", "MatchActiveItemRegisteredPractice"})
        events.erase(unraisedEvent); // no code raises these events, so a lesson must not wait for them
    for (const auto& path : platform::Assets::Get().Layouts())
        if (auto* layout = platform::Assets::Get().Template(path))
            for (const auto* element : layout->GetAllBelow<UXHighlightableElement>())
                highlightKeys.insert(element->HighlightKey);

    // The power-up bars create these buttons, so they are in no layout.
    namespace KnownETs = game::KnownETs;
    for (const int powerUp :
         {KnownETs::PowerUpHint, KnownETs::PowerUpSwap, KnownETs::PowerUpTimeExtend, KnownETs::DirectRevealPowerup})
        highlightKeys.insert(GetPowerUp(powerUp).Name);

    const auto lessons = player.Templates().GetEntityTemplatesByTag(game::EntityTag::UXScript, true);
    EXPECT_GE(lessons.size(), 7u);
    for (const auto* record : lessons) {
        SCOPED_TRACE(player.Templates().GetEntityTemplateName(record->entity_template_id()));
        const auto& script = *game::FindComponent<game::UxScriptComponent>(record);
        const auto board = BoardOf(script);
        for (const auto& state : script.states())
            for (const auto& step : state.actions()) {
                EXPECT_TRUE(ScriptActions::All().Find(step.Action_case())) << step.DebugString();
                CheckBoard(step, board);
                for (const auto& event : step.view_event().events())
                    EXPECT_TRUE(events.contains(event.event_name())) << event.event_name();
                for (const auto& element : step.highlight_elements())
                    EXPECT_TRUE(highlightKeys.contains(element.name())) << element.name();
                const auto& overlay = step.tutorial_overlay();
                if (overlay.reparent_gesture())
                    EXPECT_TRUE(highlightKeys.contains(overlay.gesture_target().name())) << step.DebugString();
                if (overlay.has_body_text()) {
                    EXPECT_TRUE(Loc::HasKey(overlay.body_text().sheet(), overlay.body_text().key()))
                        << step.DebugString();
                    TutorialOverlay::Display(overlay);
                    EXPECT_TRUE(driver.IsShown("NarrativeLayouts"))
                        << "the layout has no room for the text: " << step.DebugString();
                }
                if (step.show_underlay())
                    EXPECT_GT(step.underlay_transparency(), 0)
                        << "an opaque underlay would hide the highlighted element";
            }
    }
}

} // namespace client
