// Players with modified clients send invalid data to the running game, through the real service.
#include "app/net/HttpRequestManager.h"
#include "app/util/Trial.h"
#include "game/CorrectLetter.h"
#include "levels/BoardGrid.h"
#include "levels/LetterBag.h"
#include "levels/LevelCreatorManager.h"
#include "lobby/home/LobbyScene.h"
#include "match/board/BoardButtons.h"
#include "match/lifecycle/OnlineTest.h"
#include "match/QuibbletsGameboard.h"
#include "match/rules/TurnTexts.h"
#include "platform/core/Log.h"
#include "state/ProfileMetadata.h"
#include "ui/loading/LoadingScreen.h"

namespace client {
namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

/// The data that a client sends with a turn.
struct OutgoingTurn {
    game::QuibbletGameState board;
    json::object request;
};

/// Returns an unusual text, to replace a text that clients usually send.
std::string StrangeText(Random& random) {
    static const std::vector<std::string> texts{"",
                                                " ",
                                                "\n",
                                                "x",
                                                "Ж",
                                                "🦊",
                                                "\u202e\u0301\u0301",
                                                "<b><size=9999>x",
                                                "{0} {name} {score}",
                                                "&amp;&#0;&",
                                                "../../../x",
                                                "Easy",
                                                "Mini",
                                                "Tutorial",
                                                "e_resource_coin",
                                                "2147483648",
                                                "-1",
                                                R"({"eventId":9223372036854775807})",
                                                "[[[[[[[[",
                                                std::string(300, 'W'),
                                                std::string(15'000, 'a'),
                                                std::string(5'000, '\n')};
    return texts[std::size_t(random.Next(int(texts.size())))];
}

std::int64_t StrangeNumber(Random& random, std::int64_t original, std::int64_t min, std::int64_t max) {
    const std::int64_t smaller = std::max(original, min + 1) - 1, larger = std::min(original, max - 1) + 1;
    const std::array numbers{min,     min + 1, std::int64_t(-1),  std::int64_t(0), std::int64_t(1),
                             smaller, larger,  std::int64_t(100), max - 1,         max};
    return std::clamp(numbers[std::size_t(random.Next(int(numbers.size())))], min, max);
}

/// Changes one field of a message to another value of its type, or changes the length of a list.
void ChangeField(Message& message, Random& random) {
    const Reflection& reflection = *message.GetReflection();
    const auto& type = *message.GetDescriptor();
    const FieldDescriptor* field = type.field(random.Next(type.field_count()));
    const auto change = [&](auto get, auto set) {
        using Number = decltype(get());
        set(Number(StrangeNumber(random, std::int64_t(get()), std::numeric_limits<Number>::min(),
                                 std::numeric_limits<Number>::max())));
    };
    if (!field->is_repeated()) {
        switch (field->cpp_type()) {
        case FieldDescriptor::CPPTYPE_MESSAGE:
            if (random.Next(6) == 0) return reflection.ClearField(&message, field);
            return ChangeField(*reflection.MutableMessage(&message, field), random);
        case FieldDescriptor::CPPTYPE_STRING: return reflection.SetString(&message, field, StrangeText(random));
        case FieldDescriptor::CPPTYPE_BOOL:
            return reflection.SetBool(&message, field, !reflection.GetBool(message, field));
        case FieldDescriptor::CPPTYPE_INT32:
            return change([&] { return reflection.GetInt32(message, field); },
                          [&](auto value) { reflection.SetInt32(&message, field, value); });
        case FieldDescriptor::CPPTYPE_INT64:
            return change([&] { return reflection.GetInt64(message, field); },
                          [&](auto value) { reflection.SetInt64(&message, field, value); });
        default: return;
        }
    }
    const int size = reflection.FieldSize(message, field);
    if (size == 0) return;
    const int index = random.Next(size);
    const bool isText = field->cpp_type() == FieldDescriptor::CPPTYPE_STRING;
    const int mutation = random.Next(12);
    if (mutation == 0) return reflection.ClearField(&message, field);
    if (mutation == 1) return reflection.RemoveLast(&message, field);
    if (mutation == 2) return reflection.SwapElements(&message, field, 0, index);
    if (mutation == 3) { // repeats an element, perhaps many times
        for (int copies = random.Next(2) ? 1 : 300; copies > 0; --copies)
            if (isText)
                reflection.AddString(&message, field, reflection.GetRepeatedString(message, field, index));
            else
                reflection.AddMessage(&message, field)->CopyFrom(reflection.GetRepeatedMessage(message, field, index));
        return;
    }
    if (isText) return reflection.SetRepeatedString(&message, field, index, StrangeText(random));
    ChangeField(*reflection.MutableRepeatedMessage(&message, field, index), random);
}

class AttackedGame : public FrameTimeTest {
public:
    AttackedGame() {
        UnlockByTurns(200); // unlocks all features, so that no announcements appear
        platform::Devices::Get().store.preferences.SetInt("FastForwardEnabled", 1);
    }
    using GameTest::driver;
    using GameTest::engine;

    void RestartGame() {
        Start();
        GoHome();
    }
    void GoHome() {
        for (int i = 0; i < 20 && (IsAtBoard() || ServiceLocator::UI->IsDialogOpen()); ++i) {
            const char* confirmButton =
                driver.IsShown("ConfirmDialog/RedButton") ? "ConfirmDialog/RedButton" : FindButton();
            if (confirmButton && ServiceLocator::UI->IsDialogOpen())
                driver.Tap(confirmButton); // confirms leaving, which loses a duel
            else
                GoBack(driver);
            TryRunUntilIdle();
        }
        EXPECT_FALSE(IsAtBoard() || ServiceLocator::UI->IsDialogOpen()) << "the match cannot be left";
    }
    void Open(const std::string& id) {
        ServiceLocator::Matches->OnOpenMatchRequested(id);
        TryRunUntilIdle();
    }
    /// Taps whatever the game offers next, at most 12 times, until the turn is being sent or the board is closed.
    void PlayUntilTurnIsSent() {
        for (int i = 0; i < 12; ++i) {
            const auto board = ShownBoard();
            if (!board) return;
            const bool isAsked = driver.IsShown("ConfirmDialog/GreenButton");
            if (const char* button = FindButton(); button && (isAsked || !ServiceLocator::UI->IsDialogOpen())) {
                driver.Tap(button);
            } else if (ServiceLocator::UI->IsDialogOpen()) {
                GoBack(driver);
            } else if (board->Model().Phase() == MatchPhase::Playing &&
                       board->node->Get<BoardButtons>()->AcceptsTouches()) {
                PlaceCorrectLetters(driver);
                driver.Tap("SubmitButton");
            } else if (board->Model().Phase() != MatchPhase::Playing) {
                return;
            }
            TryRunUntilIdle();
        }
    }

private:
    static bool IsAtBoard() {
        return ServiceLocator::UI->ActiveScene()->GetActiveScreenView()->Id() == LobbyScene::MatchViewId;
    }
    const char* FindButton() const {
        for (const char* button : {"ConfirmDialog/GreenButton", "StartGameBtn", "continue"})
            if (driver.IsShown(button)) return button;
        return nullptr;
    }
};

// --- Attacks. Each may change the data of the next turn, or send something else.

void ChangeBoard(AttackedGame&, const OnlinePlayer&, OutgoingTurn& turn, Random& random) {
    for (int changes = 1 + random.Next(3); changes > 0; --changes) ChangeField(turn.board, random);
}

/// Makes the fields of a board contradict each other, although each is valid on its own.
void MakeBoardInconsistent(AttackedGame& game, const OnlinePlayer& hostile, OutgoingTurn& turn, Random& random) {
    game::QuibbletGameState& board = turn.board;
    const auto randomPlayerId = [&] {
        return std::array{game.Me(), hostile.id, game::ComputerPlayerId,
                          std::int64_t(424'242)}[std::size_t(random.Next(4))];
    };
    game::QuibbletGamePlayer& attackedPlayer = *game::FindPlayer(board, game.Me());
    for (int changes = 1 + random.Next(3); changes > 0; --changes) {
        switch (random.Next(14)) {
        case 0:
            for (auto& played : *board.mutable_history()) played.set_player_id(randomPlayerId());
            break;
        case 1:
            for (auto& letter : *board.mutable_placed_letters()) letter.set_player_id(randomPlayerId());
            break;
        case 2: game::ClearTray(attackedPlayer); break;
        case 3: attackedPlayer.clear_tray_contents(); break;
        case 4:
            for (auto& slot : *attackedPlayer.mutable_tray_contents()) slot.set_letter("z");
            break;
        case 5: board.clear_remaining_letters(); break;
        case 6:
            for (auto& word : *board.mutable_hints()) word.set_is_solved(random.Next(2));
            break;
        case 7:
            for (auto& word : *board.mutable_hints()) word.set_hint_id(random.Next(3));
            break;
        case 8: board.clear_placed_letters(); break;
        case 9: // completes the board, but the match goes on
            for (const game::Cell cell : game::BoardGrid(board).OpenCells()) {
                auto& letter = *board.add_placed_letters();
                letter.set_tile_row(cell.row);
                letter.set_tile_col(cell.col);
                letter.set_player_id(randomPlayerId());
            }
            break;
        case 10: board.mutable_placed_letters()->MergeFrom(game::QuibbletGameState(board).placed_letters()); break;
        case 11: board.mutable_players()->SwapElements(0, 1); break;
        case 12:
            for (auto* flag : {"is_curated", "is_prefilled", "is_developer_match"})
                board.GetReflection()->SetBool(&board, board.GetDescriptor()->FindFieldByName(flag), random.Next(2));
            break;
        default: board.mutable_history()->rbegin()->clear_letters_placed();
        }
    }
}

/// Replaces the board in the middle of a match.
void ReplaceBoard(AttackedGame& game, const OnlinePlayer& hostile, OutgoingTurn& turn, Random& random) {
    const char* size = std::array{"Easy", "Medium", "Hard"}[std::size_t(random.Next(3))];
    auto other = game.Await(ServiceLocator::LevelCreator->CreateLevel(
        {.player = hostile.id, .opponent = game.Me(), .difficulty = size}, {}, "en-US", false));
    *other->mutable_history() = turn.board.history();
    turn.board = std::move(*other);
}

/// Replaces some of the texts that are sent with the turn, such as its description in the match list.
void ChangeTexts(AttackedGame&, const OnlinePlayer&, OutgoingTurn& turn, Random& random) {
    for (auto& [name, value] : turn.request)
        if (value.is_string() && name != "MatchId" && random.Next(2)) value = StrangeText(random);
}

/// Changes the hostile player's profile in the middle of a match: all its numbers, the name and the picture.
void ChangeProfile(AttackedGame& game, const OnlinePlayer& hostile, OutgoingTurn&, Random& random) {
    std::string metadata;
    for (const char c : json::serialize(game::GenerateMetadata(*GameState::Player, GameTime::Now()))) {
        const bool isDigit = c >= '0' && c <= '9',
                   followsDigit = !metadata.empty() && metadata.back() >= '0' && metadata.back() <= '9';
        if (!isDigit)
            metadata += c;
        else if (!followsDigit)
            metadata += fmt::to_string(StrangeNumber(random, c - '0', 0, std::numeric_limits<int>::max()));
    }
    game.Await(
        hostile.social->PostCommand("UpdateMeta", {{"ClientMeta", metadata}, {"Level", random.Next(1'000'000)}}));
    game.Await(hostile.social->PostCommand(
        "UpdateScreenName", {{"NewScreenName", StrangeText(random)}, {"AvatarUrl", StrangeText(random)}}));
}

void PlayHonestly(AttackedGame&, const OnlinePlayer&, OutgoingTurn&, Random&) {}

constexpr struct {
    const char* name;
    void (*apply)(AttackedGame& game, const OnlinePlayer& hostile, OutgoingTurn& turn, Random& random);
} attacks[] = {{"invalid board", ChangeBoard},
               {"invalid board", ChangeBoard},
               {"invalid board", ChangeBoard},
               {"replaced board", ReplaceBoard},
               {"strange texts", ChangeTexts},
               {"valid turn", PlayHonestly},
               {"contradictory board", MakeBoardInconsistent},
               {"contradictory board", MakeBoardInconsistent},
               {"changed profile", ChangeProfile}};

/// A match against a client that may change every field that it sends.
class HostileMatch {
public:
    HostileMatch(AttackedGame& game, const OnlinePlayer& hostile, Random& random)
        : game(game), hostile(hostile), random(random) {
        MatchRequest request{.Difficulty = "Easy"};
        if (random.Next(4) == 0) {
            request.Format =
                std::array{"Duel", "Fast", "FastBots", "Challenges", "WackyBonus"}[std::size_t(random.Next(5))];
            request.Stakes = std::array{0, 7, 12, 2'000'000'000}[std::size_t(random.Next(4))];
            for (auto* text : {&request.Difficulty, &request.Source, &request.GameMeta, &request.RematchId})
                if (random.Next(2)) *text = StrangeText(random);
        }
        const auto created = game.Await(hostile.social->Matches->CreateCustomMatch(game.Me(), request)).NewMatch;
        if (!created) return; // the service has refused the match
        id = created->UniqueId;
        isStoredInMatch = random.Next(3) > 0;
        OutgoingTurn start{
            *game.Await(ServiceLocator::LevelCreator->CreateLevel(
                {.player = hostile.id, .opponent = game.Me(), .difficulty = "Easy"}, {}, "en-US", false)),
            {{"MatchId", id}, {"GameMeta", ""}, {"Difficulty", "Easy"}, {"Locale", "en-US"}}};
        board = start.board;
        start.request["LevelId"] = board.level_id();
        start.request["StoreGameStateOnMatch"] = isStoredInMatch;
        if (random.Next(4) == 0) ChangeTexts(game, hostile, start, random);
        Send("StartMatch", std::move(start), 0);
    }

    void TakeTurn(bool isLast) {
        game.Await(hostile.social->Matches->RefreshMatches(false));
        const Match* match = hostile.Find(id);
        if (!match || !match->IsInProgress() || !match->IsMyTurn()) return;
        board = PlayTurn(*match, std::move(board), random);
        const auto& played = *board.history().rbegin();
        OutgoingTurn turn{board,
                          {{"MatchId", id},
                           {"TurnMeta", game::GenerateMoveDescription(played, game.Me())},
                           {"TurnDescription", game::GenerateMoveDescription(played, game.Me())},
                           {"PushNotifText", ""},
                           {"PushNotifTitle", ""},
                           {"CompleteDescription", ""},
                           {"ExpiryMessages", json::array()},
                           {"WinningPlayer", random.Next(2) ? hostile.id : game.Me()}}};
        const auto& attack = attacks[random.Next(std::size(attacks))];
        attackNames += fmt::format("{}, ", attack.name);
        attack.apply(game, hostile, turn, random);
        Send(isLast ? "CompleteMatch" : "PassTurn", std::move(turn), board.history_size());
    }

    std::string id, attackNames;
    int acceptedTurns = 0; ///< turns that the service has accepted

private:
    void Send(const char* action, OutgoingTurn turn, int turns) {
        // Sets the right number of turns, since the service would reject any other.
        while (isStoredInMatch && turn.board.history_size() > turns) turn.board.mutable_history()->RemoveLast();
        while (isStoredInMatch && turn.board.history_size() < turns) turn.board.add_history();
        lastSentBoard = turn.board.ShortDebugString();
        turn.request["SerializedGameState"] = "";
        if (isStoredInMatch) {
            std::string text;
            if (google::protobuf::util::MessageToJsonString(turn.board, &text).ok())
                turn.request["SerializedGameState"] = json::serialize(json::value(text));
        } else if (const Match* match = hostile.Find(id); match && match->WriteStorageURL) {
            game.Await(ServiceLocator::Requests->Execute(*match->WriteStorageURL, turn.board.SerializeAsString()));
        }
        const ServiceResponse answer =
            game.Await(hostile.social->PostCommand("Match", std::move(turn.request), "MatchAction", action));
        acceptedTurns += answer.Successful;
    }

    AttackedGame& game;
    const OnlinePlayer& hostile;
    Random& random;
    game::QuibbletGameState board;
    bool isStoredInMatch = true;

public:
    std::string lastSentBoard; ///< the last board sent, to find the cause of a failure
};

const Trial hostilePeople("hostile_people", 3, 3000, [](int seed, int rounds) {
    AttackedGame game;
    Random random(seed);
    const OnlinePlayer *hostile = &game.SignIn(), &honest = game.SignIn();
    const std::string honestMatchId = game.ReceiveChallengeFrom(honest);
    int acceptedTurns = 0, answeredTurns = 0;
    for (int round = 0; round < rounds; ++round) {
        const platform::LogRecorder log;
        game.longestFrame = 0;
        HostileMatch match(game, *hostile, random);
        const int turns = 1 + random.Next(4);
        for (int turn = 0; turn < turns; ++turn) {
            match.TakeTurn(turn == 3);
            game.Await(ServiceLocator::Social->Matches->RefreshMatches(false));
            game.TryRunUntilIdle();
            if (turn == 0) game.Open(match.id);
            game.PlayUntilTurnIsSent();
        }
        game.GoHome();
        if (round % 5 == 4) game.RestartGame();
        acceptedTurns += match.acceptedTurns;
        game.Await(hostile->social->Matches->RefreshMatches(false));
        if (const Match* finalMatch = hostile->Find(match.id)) answeredTurns += finalMatch->TurnCount / 2;
        if (const Match* unfinishedMatch = game.Myself().Find(match.id);
            unfinishedMatch && !unfinishedMatch->IsComplete())
            game.Await<bool>(OnlineMatches()->Turns().ConcedeMatch(*unfinishedMatch));
        game.TryRunUntilIdle();

        SCOPED_TRACE(fmt::format("round {}: {}last board {:.20000}", round, match.attackNames, match.lastSentBoard));
        EXPECT_LT(game.longestFrame, .5);
        for (const std::string& line : log.Lines())
            if (line.contains("Uncaught error")) ADD_FAILURE() << line;
        EXPECT_FALSE(game.driver.IsShown("PanicPopup"));
        if (round % 5 == 4 || round == rounds - 1) { // checks that matches with other players still work
            game.Open(honestMatchId);
            game.PlayUntilTurnIsSent();
            EXPECT_TRUE(game.Await(honest.social->Matches->RefreshMatches(false)));
            EXPECT_TRUE(honest.Find(honestMatchId)->IsMyTurn() || honest.Find(honestMatchId)->IsComplete());
            game.GoHome();
            if (honest.Find(honestMatchId)->IsInProgress()) game.PlayTurnAs(honest, honestMatchId);
        }
        if (testing::Test::HasFailure()) break;
        if (match.id.empty()) hostile = &game.SignIn(); // continue as another player if the match was refused
    }
    // Prints these numbers instead of returning them, since they vary between runs.
    fmt::print("the service accepted {} boards, and the game answered {}\n", acceptedTurns, answeredTurns);
    return fmt::format("{} matches against malicious clients without a failure", rounds);
});

} // namespace
} // namespace client
