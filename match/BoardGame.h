#pragma once

#include "match/QuibbletsGameboard.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TempFolder.h"
#include "app/ViewEventBus.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "game/FeatureList.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/practice/PracticeCommands.h"
#include "match/rules/TestBoard.h"
#include "platform/devices/Devices.h"
#include "platform/run/Driver.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"
#include "simulation/LocalSimulationManager.h"
#include "ui/UIManager.h"

namespace client {

using namespace platform;
using game::Cell;

/// A match on the screen, played by a finger: for tests and benchmarks.
class BoardGame {
public:
    BoardGame() {
        Devices::Use({.profile = folder.Path()});
        ServiceLocator::Time = std::make_shared<TimeManager>();
        ServiceLocator::ViewEvents = std::make_shared<ViewEventBus>();
        const auto templates = std::make_shared<TestTemplates>();
        templates->Add(KnownETs::FeatureLetterStealing, "e_feature_letter_stealing", R"({"feature": {}})");
        auto simulation = std::make_shared<LocalSimulationManager>(
            RegisterFeatures().commands, templates,
            SaveSettings{folder.Path(), "phrase", "salt", "PlayerState", [] { return GameTime::Now(); }});
        ServiceLocator::SimulationManager = simulation;
        const auto loaded = simulation->Init(game::test::me, "1.0.0", nullptr);
        Settle();
        GameState::Player = loaded.Result().PlayerState;

        auto& canvas = Node::Create("Canvas");
        canvas.Add<Canvas>();
        board = *Assets::Get().Create("UI/Match/Gameboard", &canvas)->Get<QuibbletsGameboard>();
        board->OnMatchDone = [this](bool playAgain) { done = playAgain; };
    }
    ~BoardGame() {
        GameState::Player = nullptr;
        ServiceLocator::SimulationManager = nullptr;
        ServiceLocator::ViewEvents = nullptr;
        ServiceLocator::Time = nullptr;
        Devices::Use({});
    }

    /// Until nothing moves any more; a turn that waits for the player is started.
    void Settle() {
        engine.RunUntilIdle();
        if (!board || !driver.IsShown("StartGameBtn")) return;
        driver.Tap("StartGameBtn");
        engine.RunUntilIdle();
    }

    void Begin(game::QuibbletGameState state, const std::string& difficulty = "Easy") {
        state.set_difficulty(difficulty);
        WrapErrors(Enqueue(game::CreateBeginPracticeMatchCommand(game::LocalMatchType::Practice, std::move(state), "m1",
                                                                 "", difficulty, "test")));
        Settle();
        Open();
    }
    void Open() {
        const auto& record = Record();
        board->RenderGameboard(ToMatch(record, game::test::me), record.save_state());
        board->StartGameLoop();
        Settle();
    }
    const game::PracticeMatch& Record() const { return GameState::Player->record.practice_matches().at("m1"); }

    TurnLetters& Letters() { return *board->node->Get<TurnLetters>(); }
    std::string NameOf(Cell cell) const { return fmt::format("Tile_{}_{}", cell.row, cell.col); }
    /// Puts every letter of the tray on a cell that waits for it. How many found one.
    int PlaceAll() {
        int placed = 0;
        for (const auto& letter : Letters().On(LetterPlace::Tray))
            for (const auto* tile : board->node->Get<BoardLayout>()->Tiles()) {
                if (!tile->IsLetterCell() || tile->IsSolved() || tile->AttachedLetter() ||
                    !tile->IsAnswer(letter->Letter()))
                    continue;
                driver.Drag(letter->node->Name(), NameOf(tile->Cell()));
                Settle();
                placed += letter->place == LetterPlace::On(tile->Cell());
                break;
            }
        return placed;
    }

    Engine engine;
    Driver driver;
    TempFolder folder;
    Ref<QuibbletsGameboard> board;
    std::optional<bool> done;
};

} // namespace client
