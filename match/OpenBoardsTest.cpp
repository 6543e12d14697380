// Two game processes play matches against each other by touch, through the real service.
#include "app/util/Trial.h"
#include "game/CorrectLetter.h"
#include "lobby/home/LobbyScene.h"
#include "match/board/BoardButtons.h"
#include "match/lifecycle/OnlineTest.h"
#include "match/QuibbletsGameboard.h"
#include "services/TestService.h"
#include "ui/loading/LoadingScreen.h"

#include <spawn.h>
#include <sys/wait.h>

extern char** environ;

namespace client {
namespace {

constexpr const char *addressName = "OPEN_BOARDS_SERVICE", *folderName = "OPEN_BOARDS_FOLDER";

/// Runs the game and plays matches by tapping its buttons. The opponent is another OpenBoard, in a second process.
class OpenBoard : ServiceRedirection, public GameTest {
public:
    explicit OpenBoard(const std::string& address) : ServiceRedirection(address) {
        Start();
        UnlockByTurns(200); // also marks all announcements as seen, so that none opens
        platform::Devices::Get().store.preferences.SetInt("FastForwardEnabled", 1);
    }

    static MatchManager& Service() { return ServiceLocator::Matches->Service(); }
    template <class Condition> void WaitFor(Condition condition) {
        const std::clock_t end = std::clock() + 90 * CLOCKS_PER_SEC; // CPU time, since the machine may be busy
        while (!condition()) {
            engine->Step();
            std::this_thread::sleep_for(std::chrono::microseconds(200)); // gives the other process time to run
            if (std::clock() > end) throw std::runtime_error("the match makes no progress: " + DescribeState());
        }
    }

    static std::string DescribeState() {
        if (const auto* dialog = ServiceLocator::UI->FindDialog<BaseDialog>()) return dialog->node->Name() + " is open";
        const auto board = GameState::Gameboard.lock();
        if (!board) return "no board is open";
        const Match& match = board->Model().Match();
        const Match* serviceMatch = Service().Find(match.UniqueId);
        const BaseScene& scene = *ServiceLocator::UI->ActiveScene();
        return fmt::format("{}, screen {}, input {}, loading {}, phase {}, turn {}, {}, at the service turn {}, {}",
                           match.UniqueId, scene.GetActiveScreenView() ? scene.GetActiveScreenView()->Id() : "none",
                           scene.InputEnabled(), LoadingScreen::IsShowing(), int(board->Model().Phase()),
                           match.TurnCount, match.IsMyTurn() ? "mine" : "theirs",
                           serviceMatch ? serviceMatch->TurnCount : -1,
                           serviceMatch && serviceMatch->IsMyTurn() ? "mine" : "theirs");
    }

    /// Plays the match to its end. Returns the scores, the winner and the board as this player's game has them.
    std::string PlayMatch(const std::string& id) {
        WaitFor([&] {
            if (ServiceLocator::UI->ActiveScene()->InputEnabled() && !ServiceLocator::UI->IsDialogOpen() &&
                !IsAtBoard())
                ServiceLocator::Matches->OnOpenMatchRequested(id);
            TapNextButton();
            return driver.IsShown("GameOverOverlay");
        });
        const Match* match = Service().Find(id);
        const auto& state = Board().Model().State();
        std::string scores;
        for (const auto& player : state.players()) scores += fmt::format("{}: {} ", player.player_id(), player.score());
        const std::string result =
            fmt::format("{}winner {}, {} turns, {}", scores, fmt::join(match->WinningPlayers, " "), match->TurnCount,
                        match->Board->Serialized());
        while (IsAtBoard()) PressBack();
        CloseDialogs();
        return result;
    }

private:
    static bool IsAtBoard() {
        return ServiceLocator::UI->ActiveScene()->GetActiveScreenView()->Id() == LobbyScene::MatchViewId;
    }
    static QuibbletsGameboard& Board() { return *GameState::Gameboard.lock(); }
    void CloseDialogs() {
        for (int i = 0; i < 10 && ServiceLocator::UI->IsDialogOpen(); ++i) PressBack();
    }

    /// Continues the match: taps the next button, closes dialogs, or submits a turn.
    void TapNextButton() {
        for (const char* button : {"retryTurn", "StartGameBtn", "continue"})
            if (driver.IsShown(button)) return Tap(button);
        if (ServiceLocator::UI->IsDialogOpen()) return CloseDialogs();
        const auto board = GameState::Gameboard.lock();
        if (!board || board->Model().Phase() != MatchPhase::Playing ||
            !board->node->Get<BoardButtons>()->AcceptsTouches())
            return;
        PlaceCorrectLetters(driver);
        Tap("SubmitButton");
    }
    void TestBody() override {}
};

/// Runs the second player's game in a process of its own, as long as this object exists.
class SecondPlayer {
public:
    SecondPlayer(const std::string& address, const std::filesystem::path& folder) : folder(folder) {
        setenv(addressName, address.c_str(), 1);
        setenv(folderName, folder.c_str(), 1);
        // Otherwise the second process would skip its test if the test belongs to another shard.
        for (const char* variable : {"GTEST_TOTAL_SHARDS", "GTEST_SHARD_INDEX"}) unsetenv(variable);
        const std::string program = std::filesystem::read_symlink("/proc/self/exe");
        std::string filter = "--gtest_filter=OpenBoards.DISABLED_SecondPlayer",
                    runDisabled = "--gtest_also_run_disabled_tests";
        char* arguments[] = {const_cast<char*>(program.c_str()), filter.data(), runDisabled.data(), nullptr};
        if (posix_spawn(&child, program.c_str(), nullptr, nullptr, arguments, environ) != 0)
            throw std::runtime_error("cannot start the second player's process");
    }
    ~SecondPlayer() {
        platform::ReplaceFile(folder / "end", "");
        waitpid(child, nullptr, 0);
    }
    bool HasMessage(const std::string& name) const { return std::filesystem::exists(folder / name); }
    std::string ReadMessage(const std::string& name) const { return *platform::ReadFile(folder / name); }

private:
    std::filesystem::path folder;
    pid_t child = 0;
};

/// Two players play matches while requests and responses get lost. Both boards must end with the same result.
const Trial openBoards("two_open_boards", 1, 100, [](int seed, int rounds) {
    backend::ServiceHost host(TestServiceSettings());
    const TempFolder folder;
    const SecondPlayer second(host.Address(), folder.Path());
    OpenBoard first(host.Address());
    first.WaitFor([&] { return second.HasMessage("player"); });
    const std::int64_t opponent = std::stoll(second.ReadMessage("player"));
    for (int i = 0; i < rounds; ++i) {
        host.InjectFaults(seed + i, 0); // no faults yet: requests get lost only after the match has begun
        CreateMatchResult begun = std::unexpected(0);
        while (!begun)
            begun = AwaitResult<CreateMatchResult>(
                platform::Engine::Get(),
                ServiceLocator::Matches->Starter().CreateCustomMatch(opponent, "trial", {.difficulty = "Easy"}));
        host.InjectFaults(seed + i, 15);
        const std::string id = begun->MatchState.UniqueId, result = first.PlayMatch(id);
        first.WaitFor([&] { return second.HasMessage(id); });
        EXPECT_EQ(result, second.ReadMessage(id));
    }
    return fmt::format("{} matches, the same on both boards", rounds);
});

} // namespace

/// Not a test of its own: SecondPlayer runs it in a second process. Plays every match that the first player starts.
TEST(OpenBoards, DISABLED_SecondPlayer) {
    const std::filesystem::path folder = getenv(folderName);
    OpenBoard board(getenv(addressName));
    const auto writeMessage = [&](const std::string& name, const std::string& text) {
        platform::ReplaceFile(folder / name, text);
    };
    writeMessage("player", std::to_string(OpenBoard::Service().Me()->PlayerId));
    std::set<std::string> playedMatchIds;
    while (!std::filesystem::exists(folder / "end")) {
        std::string nextMatchId;
        board.WaitFor([&] {
            for (const auto& [id, match] : OpenBoard::Service().AllMatches())
                if (!playedMatchIds.contains(id) && match.TurnCount > 0) nextMatchId = id;
            return !nextMatchId.empty() || std::filesystem::exists(folder / "end");
        });
        if (nextMatchId.empty()) break;
        playedMatchIds.insert(nextMatchId);
        writeMessage(nextMatchId, board.PlayMatch(nextMatchId));
    }
}

} // namespace client
