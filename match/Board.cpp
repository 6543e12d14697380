#include "match/Board.h"

#include "app/GameState.h"
#include "match/board/BoardButtons.h"
#include "match/board/BoardLayout.h"
#include "match/board/BoardZoom.h"
#include "match/board/EventBars.h"
#include "match/board/MatchTimer.h"
#include "match/board/OtherMatches.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/QuibbletsScoreDisplay.h"
#include "match/board/ScoringSpotlight.h"
#include "match/board/TurnLetters.h"
#include "match/board/TurnLine.h"
#include "match/flow/MatchOver.h"
#include "match/flow/MiniMatchTurn.h"
#include "match/flow/SurvivorTurn.h"
#include "match/flow/TurnEnd.h"
#include "match/flow/TurnLoop.h"
#include "match/flow/TurnPrompts.h"
#include "match/flow/UnconfirmedTurn.h"
#include "match/game_over/DuelJourneyEnd.h"
#include "match/game_over/GameOverDuelJourney.h"
#include "match/game_over/GameOverOverlay.h"
#include "match/game_over/WackyModeMatchOverDialog.h"
#include "match/guides/BoardHelp.h"
#include "match/guides/LetterHinter.h"
#include "match/guides/TileGuide.h"
#include "match/guides/TutorialLetterProgressBar.h"
#include "match/powerups/BoardPowerUps.h"
#include "match/powerups/HelpOfferDialog.h"
#include "match/powerups/LetterPickerDialog.h"
#include "match/powerups/MultiplierWheel.h"
#include "match/powerups/PowerUps.h"
#include "match/powerups/TurnOffers.h"
#include "match/practice/MiniMatchOverlay.h"
#include "match/practice/PracticeCommands.h"
#include "match/presentation/MatchEmojiSequence.h"
#include "match/presentation/MatchFeedback.h"
#include "match/presentation/QuibbletBotTurnSplash.h"
#include "match/presentation/TurnCardOffer.h"
#include "match/presentation/TurnIntro.h"
#include "match/presentation/TurnScoreAnimation.h"
#include "match/presentation/VideoBeforeTurn.h"
#include "match/QuibbletsGameboard.h"
#include "match/records/CompletedMatches.h"
#include "match/records/MatchRecords.h"
#include "match/rules/MatchHooks.h"
#include "match/turn/MatchStore.h"
#include "match/turn/TurnRecords.h"
#include "match/TutorialHooks.h"
#include "match/waiting/BotMatchList.h"
#include "match/waiting/EndTurnVideo.h"
#include "match/waiting/MatchChat.h"
#include "match/waiting/MatchEmojis.h"
#include "match/waiting/MatchEmojiWidget.h"
#include "match/waiting/MatchTurnWaitingState.h"
#include "match/waiting/OnlineOpponent.h"
#include "match/waiting/PracticeOpponent.h"
#include "match/waiting/TurnSubmissionUI.h"
#include "match/waiting/WackyModeStanding.h"
#include "state/FeatureHooks.h"
#include "ui/ConfirmLeavingScreen.h"
#include "ui/places/HomeEntries.h"

namespace client {

namespace {
std::optional<float> GetDirectRevealCost(float baseCost) {
    const auto board = GameState::Gameboard.lock();
    return board && !board->IsDestroyed() ? std::optional(board->Model().GetDirectRevealCost(baseCost)) : std::nullopt;
}

platform::Task<bool> ConfirmLeavingBoard() {
    const auto board = ShownBoard();
    co_return !board || co_await board->ConfirmLeavingDuel();
}
} // namespace

void RegisterBoard(Features& features) {
    game::AddPracticeCommands(*features.commands);
    game::AddCompletedMatchCommands(*features.commands);
    game::AddMatchRecordCommands(*features.commands);
    game::AddPowerUpCommands(*features.commands);
    game::FeatureHooks::GetDirectRevealCost = &GetDirectRevealCost;
    ConfirmLeavingScreen = &ConfirmLeavingBoard;
    HomeEntries::Get().isMatchShown = [] { return ShownBoard() != nullptr; };
    MatchHooks::Settlements[game::LocalMatchType::DuelsJourney] = &SettleDuelJourney;
    features.AtSessionStart([](bool) -> platform::Task<void> { co_await UnconfirmedTurn::CountArrivedTurns(); });
    features.Widget<BoardButtons>();
    features.Widget<BoardHelp>();
    features.Widget<BoardLayout>();
    features.Widget<BoardPowerUps>();
    features.Widget<BoardZoom>();
    features.Widget<CoinVideoButton>();
    features.Widget<BotMatchListItem>();
    features.Widget<EndTurnVideo>();
    features.Widget<EventBars>();
    features.Widget<MatchChat>();
    features.Widget<MatchEmojis>();
    features.Widget<GameOverBottomOverlay>();
    features.Widget<GameOverDuelJourney>();
    features.Widget<GameOverLeagues>();
    features.Widget<GameOverRewards>();
    features.Widget<GameOverStats>();
    features.Widget<GameOverStatsListItem>();
    features.Widget<LetterHinter>();
    features.Widget<MatchEmojiSequence>();
    features.Widget<MatchFeaturePrompt>();
    features.Widget<MatchFeedback>();
    features.Widget<MatchOver>();
    features.Widget<MatchStore>();
    features.Widget<MatchTimer>();
    features.Widget<MiniMatchTurn>();
    features.Widget<MultiplierWheelWidget>();
    features.Widget<OnlineOpponent>();
    features.Widget<OtherMatches>();
    features.Widget<MatchModel>();
    features.Widget<PowerUpSlot>();
    features.Widget<PracticeOpponent>();
    features.Widget<QuibbletBotTurnSplash>();
    features.Widget<QuibbletChatView>();
    features.Widget<QuibbletLetterTray>();
    features.Widget<QuibbletsScoreDisplay>();
    features.Widget<SurvivorTurn>();
    features.Widget<TileGuide>();
    features.Widget<TurnCardOffer>();
    features.Widget<TurnEnd>();
    features.Widget<TurnIntro>();
    features.Widget<TurnLetters>();
    features.Widget<TurnLine>();
    features.Widget<TurnLoop>();
    features.Widget<TurnOffers>();
    features.Widget<TurnPace>();
    features.Widget<TurnPrompts>();
    features.Widget<TurnRecords>();
    features.Widget<TurnScoreAnimation>();
    features.Widget<ScoringSpotlight>();
    features.Widget<TurnSubmissionUI>();
    features.Widget<TutorialHooks>();
    features.Widget<TutorialLetterProgressBar>();
    features.Widget<VideoBeforeTurn>();
    features.Widget<WackyModeStanding>();
    features.Layout<BotMatchList>("UI/Match/BotMatchList");
    features.Layout<MatchEmojiWidget>("UI/Match/EmojiBar");
    features.Layout<MatchTurnWaitingState>("UI/Match/WaitingPanel");
    features.Layout<TurnProgressBar>("UI/Match/BoardProgressBar");
    features.Layout<TurnProgressBar>("UI/Match/TurnProgressBar");
    features.Layout<QuibbletsGameboard>("UI/Match/Gameboard");
    features.Layout<QuibbletsGameTile>("UI/Match/GameTile");
    features.Layout<QuibbletsPlaceableLetter>("UI/Match/PlaceableLetter");
    features.Layout<MatchPowerUpBar>("UI/Match/PowerUpBar");
    features.Layout<EndTurnScoreFlyup>("UI/Match/ScoreFlyup");
    features.Layout<GameOverOverlay>("UI/Match/GameOverOverlay");
    features.Layout<HelpOfferDialog>("UI/Match/HelpOfferDialog");
    features.Layout<LetterPickerDialog>("UI/Match/LetterPickerDialog");
    features.Layout<SuperSwapPickLetterDialog>("UI/Match/SuperSwapPickLetterDialog");
    features.Layout<MultiplierWheelDialog>("UI/Match/MultiplierWheelDialog");
    features.Layout<MiniMatchOverlay>("UI/Match/MiniMatchOverlay");
    features.Layout<WackyModeMatchOverDialog>("UI/WackyMode/WackyModeMatchOverDialog");
}

} // namespace client
