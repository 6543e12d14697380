#include "ads/offers/AdOfferDialog.h"
#include "ads/videos/AdMediationManager.h"
#include "ads/videos/RewardedVideo.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "content/PackedContent.h"
#include "economy/crowns_chest/CrownsChest.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "lobby/home/LobbyScene.h"
#include "match/board/BoardLayout.h"
#include "match/board/QuibbletsScoreDisplay.h"
#include "match/board/TurnLine.h"
#include "match/game_over/GameOverBottomOverlay.h"
#include "match/game_over/GameOverOverlay.h"
#include "match/game_over/WackyModeMatchOverDialog.h"
#include "match/guides/MatchFeaturePrompt.h"
#include "match/practice/PracticeCommands.h"
#include "match/QuibbletsGameboard.h"
#include "match/rules/BoardThemes.h"
#include "match/rules/BotTurn.h"
#include "match/rules/DuelJourneyHooks.h"
#include "match/rules/LeagueHooks.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/TurnProgress.h"
#include "match/rules/TurnTexts.h"
#include "match/turn/LocalTurnState.h"
#include "match/waiting/MatchEmojiWidget.h"
#include "match/waiting/MatchTurnWaitingState.h"
#include "modes/ModeSamples.h"
#include "modes/wacky/WackySample.h"
#include "platform/devices/Devices.h"
#include "platform/devices/DeviceStore.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"
#include "ui/Loc.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

namespace KnownETs = game::KnownETs;
using platform::Task;

constexpr auto matchId = "sample";

struct SampleMatch {
    std::string difficulty, level;
    int turns = 0; // turns already played; even, so that it is the player's turn
    int myLettersPerTurn = 4, theirLettersPerTurn = 4;
    bool isSeen = true; // whether the player has seen the last turn
    game::LocalMatchType type = game::LocalMatchType::Practice;
    bool areLettersPlaced = false; // whether all letters of the tray lie on their correct cells
    game::PracticeOpponent opponent = {};
};

std::int64_t Me() { return GameState::Player->record.id(); }

game::QuibbletGameState PlaySampleTurns(const SampleMatch& sample) {
    // Uses a fixed seed, so that the sample always looks the same.
    const auto levels = std::make_shared<QuibbletLevelTemplateManager>(
        PackedContentFolder(), platform::Devices::Get().store.Folder(), Random(3));
    (void)levels->Init();
    auto state = *levels->CreatePracticeGame(Me(), sample.difficulty, sample.level);
    Random random(3);
    for (int turn = 0; turn < sample.turns; ++turn) {
        const bool isMine = turn % 2 == 0;
        const game::BotTurnRules rules{.player = isMine ? game::ComputerPlayerId : Me(),
                                       .bot = isMine ? Me() : game::ComputerPlayerId,
                                       .fill = {.seed = turn, .allowsStealing = true},
                                       .finishedOn = GameTime::Now()};
        const int lettersBefore = state.placed_letters_size();
        PlayBotTurn(state, rules, isMine ? sample.myLettersPerTurn : sample.theirLettersPerTurn, random);
        for (int i = lettersBefore; i < state.placed_letters_size(); ++i)
            state.mutable_placed_letters(i)->set_player_id(rules.bot);
        if (game::IsMatchOver(state, rules.bot, true)) break;
    }
    return state;
}

void PlaceLetters(LocalTurnState& turn, game::BoardGrid grid) {
    for (auto& letter : turn.LocalLetters)
        for (const game::Cell cell : grid.OpenCells()) {
            if (!game::IsSameLetter(grid.Find(cell)->letter, letter.Letter)) continue;
            letter.InTray = false;
            letter.Row = cell.row;
            letter.Col = cell.col;
            grid.Fill(cell);
            break;
        }
}

Task<void> ShowSampleMatch(SampleMatch sample) {
    auto state = PlaySampleTurns(sample);
    const bool isOver = game::IsAllSolved(state);
    co_await Enqueue(game::CreateBeginPracticeMatchCommand({.type = sample.type,
                                                            .board = state,
                                                            .id = matchId,
                                                            .difficulty = sample.difficulty,
                                                            .source = "sample",
                                                            .opponent = sample.opponent}));
    if (isOver) {
        const auto winner = game::DetermineWinner(state);
        const auto text = game::GenerateCompleteDescription(state, Me(), winner,
                                                            winner == Me() ? Loc::alize(game::Embedded, "you")
                                                                           : Loc::alize(game::General, "bot_name"));
        co_await Enqueue(game::CreateCompletePracticeMatchCommand(state, matchId, false, text));
    } else {
        const Match match = ToMatch(GameState::Player->record.practice_matches().at(matchId), Me());
        auto turn = LocalTurnState::Init(match);
        turn.TimeRemaining = sample.isSeen ? 48 : 90;
        turn.HasSeenTurnIntro = sample.isSeen;
        const auto tray = TrayLetters(*game::FindPlayer(state, Me()));
        for (int i = 0; i < int(tray.size()); ++i) turn.AddLetter(tray[i], i);
        if (sample.areLettersPlaced) PlaceLetters(turn, game::BoardGrid(state));
        turn.Save(match);
    }
    game::SetCounter(*GameState::Player, "MatchesStarted", 5);
    game::SetCounter(*GameState::Player, "league_last_seen_rank", 11);
    game::SetCounter(*GameState::Player, "league_last_seen_season", -1); // there is no league season in samples
    game::SetCounter(*GameState::Player, "game_finished_pw_seen", 99);
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await dynamic_cast<LobbyScene&>(*ServiceLocator::UI->ActiveScene()).OpenMatch(matchId);
}

std::optional<LeagueStandings> MakeStandings() {
    LeagueStandings standings{.Tier = {"pro1", 20, 5, 5}};
    for (int i = 0; i < 30; ++i)
        standings.Board.Members.push_back({i == 7 ? Me() : std::int64_t(900 + i), i, (30 - i) * 40});
    standings.Board.Me = standings.Board.Members[7];
    return standings;
}

/// Shows the result of an online match.
Task<void> ShowDuelResult(MatchEnding outcome, int gems = 0) {
    const bool isWon = outcome == MatchEnding::Won;
    co_await ShowSampleMatch({"Medium", "medium_001", 100, isWon ? 5 : 1, isWon ? 1 : 5});
    const auto board = GameState::Gameboard.lock();
    auto result = *ResultOf(board->Model().Match(), board->Model().State());
    result.Match.IsPractice = false;
    result.OpponentName = "Marigold";
    result.Coins = isWon ? 4 : 0;
    result.Crowns = 3;
    result.Gems = gems;
    result.OpponentWinStreak = 2;
    result.IsFirstView = true;
    result.Match.Stakes = {{Me(), {{Me(), {1204, 12}}, {result.OpponentId, {1198, -12}}}},
                           {result.OpponentId, {{Me(), {1204, -11}}, {result.OpponentId, {1198, 11}}}}};
    result.Match.WinningPlayers = {Me()};
    auto& myStats = (*GameState::Player->record.mutable_player_stats())["Medium"];
    myStats.set_prev_win_streak(isWon ? 2 : 3);
    myStats.set_cur_win_streak(isWon ? 3 : 0);
    if (!isWon) {
        result.Match.Conceded = true;
        result.Match.ConcededBy = Me();
        result.Match.TurnCount = 9;
    } else {
        result.LeaguePoints = 15;
        OverrideHookInSample(LeagueHooks::FindStandings, &MakeStandings);
    }
    auto& versus = (*GameState::Player->record.mutable_versus_stats())[result.OpponentId];
    (isWon ? versus.mutable_my_stats() : versus.mutable_their_stats())->set_games_won(5);
    (isWon ? versus.mutable_their_stats() : versus.mutable_my_stats())->set_games_won(4);
    board->node->GetBelow<GameOverBottomOverlay>()->Render(result.Match, true);
    board->node->GetBelow<GameOverOverlay>()->Display(result, true);
}

Task<void> ShowWackyResult(bool isEventOver, bool isClosed) {
    const std::int64_t me = Me();
    if (!isEventOver) RunSampleMode("words");
    GameState::Player->record.set_id(me); // restores the id, which RunSampleMode() changes
    co_await ShowSampleMatch({"Medium", "medium_001", 100, 5, 1});
    const auto board = GameState::Gameboard.lock();
    auto result = *ResultOf(board->Model().Match(), board->Model().State());
    result.Match.IsPractice = false;
    result.Match.FormatName = "WackyWords";
    result.OpponentName = "Marigold";
    result.LeaguePoints = 60;
    board->node->GetBelow<GameOverOverlay>()->node->SetActive(false);
    auto& bottomOverlay = *board->node->GetBelow<GameOverBottomOverlay>();
    bottomOverlay.Render(result.Match, true);
    bottomOverlay.node->SetActive(true);
    board->node->Get<QuibbletsScoreDisplay>()->DisplayWackyMatchOver(result.Outcome);
    if (!isClosed) co_await WackyModeMatchOverDialog::Display(std::move(result));
}

Task<void> ShowRematchRequest() {
    co_await ShowDuelResult(MatchEnding::Lost);
    GameState::Gameboard.lock()->node->GetBelow<GameOverOverlay>()->ShowRematchRequest(
        Loc::alize("rematch_wanted", {{"screenName", "Marigold"}}));
}

/// Shows the result of a match in the middle of a duel journey.
Task<void> ShowJourneyResult(MatchEnding outcome) {
    const bool isWon = outcome == MatchEnding::Won;
    OverrideHookInSample(DuelJourneyHooks::FindStanding, [] {
        DuelJourneyStanding journey{.Levels = 7, .TotalLives = 3};
        journey.State.set_progress(4);
        journey.State.set_lives_left(1);
        journey.State.set_hard_mode(true);
        journey.BossIcon.set_path("Art/Avatars/Owl");
        return std::optional(std::move(journey));
    });
    co_await ShowSampleMatch({.difficulty = "Medium",
                              .level = "medium_001",
                              .turns = 100,
                              .myLettersPerTurn = isWon ? 5 : 1,
                              .theirLettersPerTurn = isWon ? 1 : 5,
                              .type = game::LocalMatchType::DuelsJourney});
    const auto board = GameState::Gameboard.lock();
    auto result = *ResultOf(board->Model().Match(), board->Model().State());
    result.OpponentName = "Zoe";
    board->node->GetBelow<GameOverOverlay>()->Display(result, false);
}

/// Shows the panel for the opponent's turn. Samples run without the service, so this function fills in the panel.
Task<void> ShowWaitingPanel(bool isLive, bool hasNextMatch, std::string format = "Default", bool hasProgress = true) {
    co_await ShowSampleMatch({"Medium", "medium_003", 4});
    co_await platform::Wait(std::chrono::seconds(3)); // waits until the player's turn is restored
    ServiceLocator::Social->CacheProfile(
        {{"PlayerId", 1000}, {"ScreenName", "Marigold"}, {"AvatarUrl", "Avatar:Owl"}, {"AppId", 47}});
    const auto board = GameState::Gameboard.lock();
    Match match = board->Model().Match();
    match.IsPractice = false;
    match.Players = {Me(), 1000};
    if (format == "WackyWords") RunSampleMode("words"); // changes the player's id to that of the bot
    match.FormatName = std::move(format);
    board->node->GetBelow<MatchEmojiWidget>()->SetVisible(true);
    board->node->Find("LettersInTray")->Get<platform::OpacityGroup>()->opacity = 0;
    for (const char* mine : {"SubmitButton", "MyTurnRing"}) board->node->Find(mine)->SetActive(false);
    board->node->Find("TheirTurnRing")->SetActive(true);
    MatchTurnWaitingState& panel = *board->node->GetBelow<MatchTurnWaitingState>();
    panel.node->SetActive(true);
    // Gives the player the id under which the panel's sample ranking lists the player.
    if (match.IsWackyMode()) GameState::Player->record.set_id(ServiceLocator::Social->Me().PlayerId);
    panel.Setup(match, board->Model().State(), hasNextMatch);
    panel.ShowOpponent(match, isLive);
    if (!isLive && hasProgress)
        co_await panel.ShowProgress(
            {{"Art/Icons/Star", Loc::alize(game::Achievements, "mission_words_desc", {{"score", "20"}}), 11, 13, 20},
             {"Art/Icons/Trophy",
              Loc::alize(game::Achievements, "mission_match_desc", {{"score", "3"}}),
              1,
              2,
              3,
              {},
              false,
              CreateCoinGrant(10)}});
}

/// Shows a sample with ads. The experiments decide which ads appear.
Task<void> ShowWithAd(std::map<std::string, int> experiments, Task<void> (*show)()) {
    SimulateAds();
    WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand(std::move(experiments))));
    ServiceLocator::Ads->OnPlayerExperimentsLoaded();
    co_await platform::Wait(std::chrono::seconds(1));
    co_await show();
    co_await platform::Wait(std::chrono::seconds(1));
}

/// Shows a turn that is ready to submit. It will advance a daily goal and earn league points.
Task<void> ShowReadyTurn() {
    TurnProgressBars::Add(TurnProgressBars::DailyGoal, [](const TurnSummary&) {
        return std::optional(
            TurnProgress{.Icon = "Art/Icons/Star",
                         .Text = Loc::alize(game::Achievements, "mission_words_desc", {{"score", "10"}}),
                         .Before = 4,
                         .Now = 9,
                         .Goal = 10,
                         .WordLengths = {3, 4, 5},
                         .Reward = CreateCoinGrant(10)});
    });
    OverrideHookInSample(game::FeatureHooks::GetLeaguePointsForAction,
                         [](const std::string&, int letters) { return letters; });
    co_await ShowSampleMatch({.difficulty = "Easy", .level = "easy_003", .turns = 4, .areLettersPlaced = true});
}

/// Shows a board with themed words, in a match for gems.
Task<void> ShowThemedBoard() {
    OverrideHookInSample(FindBoardTheme, [](const std::string&) {
        return std::optional(BoardTheme{platform::Colour::FromBytes(0xCD, 0xEB, 0xC5),
                                        platform::Colour::FromBytes(0x2E, 0x8B, 0x57), "Art/Icons/Trophy", "Trophies"});
    });
    co_await ShowSampleMatch({"Medium", "medium_003", 4});
    const auto board = GameState::Gameboard.lock();
    Match match = board->Model().Match();
    match.StakesAmount = 10;
    auto state = board->Model().State();
    for (int word = 0; word < state.hints_size(); word += 3) state.mutable_hints(word)->set_is_themed(true);
    auto& turn = *state.mutable_history()->rbegin();
    turn.clear_modifiers();
    auto& solved = *turn.add_modifiers()->mutable_word_completed();
    solved.set_word("cup");
    solved.set_len_bonus(3);
    solved.set_is_themed(true);
    turn.set_total_score(turn.letters_placed_size() + 6);
    board->Model().SetMatch(match, state);
    board->node->Get<BoardLayout>()->LayoutGame(state);
    board->node->Get<BoardLayout>()->ShowSolved(state);
    board->node->Get<TurnLine>()->Show(turn);
}

/// Shows the prompt that explains the emojis. It appears below their button at the top of the screen.
Task<void> ShowPromptAtTop() {
    co_await ShowSampleMatch({"Easy", "easy_003", 4});
    // Restoring the turn hides the emojis, so wait until that is over before showing them.
    co_await platform::Wait(std::chrono::seconds(3));
    const auto& board = *GameState::Gameboard.lock()->node;
    auto& emojis = *board.GetBelow<MatchEmojiWidget>();
    emojis.SetVisible(true);
    WrapErrors(board.GetBelow<MatchFeaturePrompt>()->Show(emojis.node, Loc::alize("prompt_emoji")));
}

/// Shows the result of a themed daily puzzle, which has rewards of its own.
Task<void> ShowThemedResult() {
    co_await ShowSampleMatch({"Medium", "medium_001", 100, 5, 1});
    const auto board = GameState::Gameboard.lock();
    auto result = *ResultOf(board->Model().Match(), board->Model().State());
    result.Match.LocalType = game::LocalMatchType::ThemedDaily;
    result.OpponentName = "Marigold";
    result.ModeRewards = {CreateCoinGrant(10), game::MakeGrant(game::ResourceGrant, game::KnownETs::PowerUpHint, 1)};
    board->node->GetBelow<GameOverOverlay>()->Display(result, false);
}

const Samples matchSamples(
    "match",
    {
        {"Easy", [] { return ShowSampleMatch({"Easy", "easy_003", 4}); }},
        {"Easy-own-tiles", [] { return ShowSampleMatch({"Easy", "easy_003", 4}); },
         [](game::LivePlayer& player) {
             const auto* tile = player.Templates().GetEntityTemplateByNameThisIsExpensive("e_cosmetic_tile_cats_eye");
             player.record.mutable_cosmetic_state()->set_tile_style_etid(tile->entity_template_id());
         }},
        {"Easy-prices",
         [] {
             OverrideHookInSample(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
             return ShowSampleMatch({"Easy", "easy_003", 4});
         },
         [](game::LivePlayer& player) {
             const auto now = GameTime::Now();
             const game::GrantContext grantContext(game::GrantContextType::Admin);
             for (const int etid : {KnownETs::PowerUpTimeExtend, KnownETs::PowerUpHint, KnownETs::PowerUpSwap})
                 game::SetResourceValue(player, etid, 0, now, grantContext);
             game::GrantResourceDiscount(player, KnownETs::PowerUpHint, 40, now, 3600, grantContext);
             game::GrantExpiringResource(player, KnownETs::PowerUpSwap, 12, now, 17 * 3600 + 59 * 60, grantContext);
         }},
        {"Medium", [] { return ShowSampleMatch({"Medium", "medium_003", 4}); }},
        {"Hard", [] { return ShowSampleMatch({"Hard", "hard_003", 4}); }},
        {"Boss",
         [] {
             return ShowSampleMatch({.difficulty = "Easy",
                                     .level = "easy_003",
                                     .turns = 4,
                                     .opponent = {Loc::alize("boss_big_bear"), "Bear"}});
         }},
        {"Start",
         [] { return ShowSampleMatch({.difficulty = "Hard", .level = "hard_001", .turns = 2, .isSeen = false}); }},
        {"Start-reminder",
         [] { return ShowSampleMatch({.difficulty = "Hard", .level = "hard_001", .turns = 2, .isSeen = false}); },
         [](game::LivePlayer& player) { game::SetCounter(player, "NoPowerupTurns", 10); }},
        {"Start-others",
         []() -> Task<void> {
             co_await Enqueue(game::CreateBeginPracticeMatchCommand({.board = PlaySampleTurns({"Easy", "easy_001"}),
                                                                     .id = "other",
                                                                     .difficulty = "Easy",
                                                                     .source = "sample"}));
             co_await ShowSampleMatch({.difficulty = "Hard", .level = "hard_001", .turns = 2, .isSeen = false});
         }},
        {"Placed", &ShowReadyTurn},
        {"Themed", &ShowThemedBoard},
        {"Start-video",
         [] {
             OverrideHookInSample(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
             return ShowSampleMatch({.difficulty = "Hard", .level = "hard_001", .turns = 2, .isSeen = false});
         },
         [](game::LivePlayer& player) {
             for (const char* name : {"ftue_tweaks_01", "rv_before_turn"})
                 (*player.record.mutable_experiment_overrides())[name] = 1;
             player.record.set_turns_completed(5);
             game::SetCounter(player, "rv_before_turn", 10);
         }},
        {"Won", [] { return ShowSampleMatch({"Medium", "medium_001", 100, 5, 1}); }},
        {"Prompt", [] { return ShowSampleMatch({"Easy", "easy_003", 4}); },
         [](game::LivePlayer& player) {
             (*player.record.mutable_experiment_overrides())["done_btn_reposition_02"] = 1;
         }},
        {"Prompt-high", &ShowPromptAtTop},
        {"Won-journey", [] { return ShowJourneyResult(MatchEnding::Won); }},
        {"Lost-journey", [] { return ShowJourneyResult(MatchEnding::Lost); }},
        {"Survivor",
         [] {
             return ShowSampleMatch(
                 {.difficulty = "Easy", .level = "easy_003", .type = game::LocalMatchType::SurvivorMode});
         },
         [](game::LivePlayer& player) {
             auto& state = *player.record.mutable_survivor_mode_state();
             state.set_letters_goal(4);
             state.set_round_index(2);
             state.set_players_remaining(15);
         }},
        {"Won-duel", [] { return ShowDuelResult(MatchEnding::Won); }},
        {"Won-full-chest", [] { return ShowDuelResult(MatchEnding::Won); },
         [](game::LivePlayer& player) { player.record.set_daily_point_count(game::CrownsChestCapacity); }},
        {"Won-chest-was-full", [] { return ShowDuelResult(MatchEnding::Won); },
         [](game::LivePlayer& player) { player.record.set_daily_point_count(game::CrownsChestCapacity + 3); }},
        {"Won-chest-rests", [] { return ShowDuelResult(MatchEnding::Won); },
         [](game::LivePlayer& player) {
             *player.record.mutable_daily_point_turn_in_time() = game::ToTimestamp(GameTime::Now());
         }},
        {"Won-wacky", [] { return ShowWackyResult(false, false); },
         [](game::LivePlayer& player) {
             UnlockAllFeatures(player);
             auto& booster = *player.record.mutable_league_booster();
             booster.set_active_tier_index(0);
             booster.set_multiplier_percent(50);
             *booster.mutable_expiration() = game::ToTimestamp(GameTime::Now() + std::chrono::hours(1));
         }},
        {"Won-wacky-closed", [] { return ShowWackyResult(false, true); }, &UnlockAllFeatures},
        {"Won-wacky-over-closed", [] { return ShowWackyResult(true, true); }, &UnlockAllFeatures},
        {"Lost-rematch", &ShowRematchRequest},
        {"Won-gems", [] { return ShowDuelResult(MatchEnding::Won, 1200); }},
        {"Lost-duel", [] { return ShowDuelResult(MatchEnding::Lost); }},
        {"Lost", [] { return ShowSampleMatch({"Medium", "medium_001", 100, 1, 5}); }},
        {"Won-themed", &ShowThemedResult},
        {"Waiting", [] { return ShowWaitingPanel(false, false); }},
        {"Waiting-later", [] { return ShowWaitingPanel(false, true, "Default", false); }},
        {"Waiting-wacky", [] { return ShowWaitingPanel(true, true, "WackyWords"); }, &UnlockAllFeatures},
        {"Waiting-live",
         [] {
             OverrideHookInSample(game::FeatureHooks::IsRewardedVideoAvailable, [] { return false; });
             return ShowWaitingPanel(true, true);
         }},
        {"Waiting-native-ad",
         [] { return ShowWithAd({{"native_ads", 2}}, [] { return ShowWaitingPanel(false, true); }); }},
        {"Waiting-rectangle",
         [] {
             return ShowWithAd({{"mrec_ads", 1}, {"end_of_turn_mrec", 1}},
                               [] { return ShowWaitingPanel(false, true); });
         }},
        {"Start-rectangle",
         [] {
             return ShowWithAd({{"mrec_ads", 1}}, [] {
                 return ShowSampleMatch({.difficulty = "Hard", .level = "hard_001", .turns = 2, .isSeen = false});
             });
         }},
    });

} // namespace
} // namespace client
