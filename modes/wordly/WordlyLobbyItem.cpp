#include "modes/wordly/WordlyLobbyItem.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "modes/wordly/WordlyGameScreen.h"
#include "modes/wordly/WordlyPlayButtons.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/FeatureHooks.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::Task;

Task<void> BeginWordlyGame(int gameBoardEtid, std::string source, bool isProgressionQuest) {
    auto* scene = ServiceLocator::UI->ActiveScene();
    if (!scene) co_return;
    auto arguments = std::make_shared<WordlyGameScreenArguments>();
    arguments->gameBoardEtid = gameBoardEtid;
    arguments->isProgressionQuest = isProgressionQuest;
    Stats::Count(StatsAction::wordly_play, {{StatsProp::source, source}});
    co_await scene->BeginShowScreenAsync("WordlyGameScreen", arguments);
}

void WordlyLobbyItem::Describe(platform::Description& d) {
    d.Bind<&WordlyLobbyItem::HardMode, &WordlyLobbyItem::StreakContainer, &WordlyLobbyItem::StreakText,
           &WordlyLobbyItem::TimerText, &WordlyLobbyItem::RvButtonSwitch, &WordlyLobbyItem::OnClicked,
           &WordlyLobbyItem::source>();
    d.Optional<&WordlyLobbyItem::UnlockedStateSwitch>();
}

Task<void> WordlyLobbyItem::Setup() {
    const auto manager = ServiceLocator::WordlyManager;
    if (!GameState::Player || !manager) co_return;
    ObserveRun(*this, &WordlyManager::CurrentRun, [this] { WrapErrors(Setup()); });
    auto nextBoard = co_await manager->GetNextBoard();
    if (!nextBoard) nextBoard = NextWordlyBoard{.word = co_await manager->GetActiveWord(manager->EasyBoardEtid())};
    if (nextBoard->word.IsValid()) Render(*nextBoard);
}

void WordlyLobbyItem::Render(const NextWordlyBoard& nextBoard) {
    const auto& manager = *ServiceLocator::WordlyManager;
    const bool isLeaderboardVariant = manager.IsLeaderboardVariant();
    const auto* state = WordlyManager::FindWordState(nextBoard.word);
    const bool isFinished = state && state->finished() && !isLeaderboardVariant;
    SafeSetState(UnlockedStateSwitch, !isFinished ? "playable" : state->finishedcorrectly() ? "won" : "lost");
    SafeSetState(RvButtonSwitch, nextBoard.isFree || isLeaderboardVariant ? "not" : "rv");
    SafeSetActive(HardMode, manager.IsHardMode(nextBoard.word.gameBoardEtid));
    const int streak = GameState::Player->record.wordly_streak_state().current_streak();
    SafeSetActive(StreakContainer, streak > 0 && game::IsWordlyStreakEnabled(*GameState::Player, GameTime::Now()));
    SafeSetText(StreakText, game::General, "wordly_streak_short", {{"streak", FormatNumber(streak)}});
    if (nextBoard.word.period)
        TimerText->Show({.End = nextBoard.word.period->end,
                         .TextKey = isFinished ? "wordly_next_word" : "wordly_time_left",
                         .Format = &TimeLeftLabel::TwoParts,
                         .AtEnd = TimeLeftLabel::EndText::LastText});
}

Task<void> WordlyLobbyItem::PlayClickedAsync() {
    const ReentrancyGuard guard(isClicking);
    if (guard) co_await EnterWordly(source);
}

Task<void> EnterWordly(std::string source) {
    auto* scene = ServiceLocator::UI->ActiveScene();
    if (!scene || !scene->InputEnabled()) co_return;
    if (ServiceLocator::WordlyManager->IsLeaderboardVariant())
        co_return co_await scene->BeginShowScreenAsync("WordlyLeaderboardView");
    const auto next = co_await ServiceLocator::WordlyManager->GetNextBoard();
    if (!next) // all of today's words are finished, so opens the first board again to show its result
        co_return co_await BeginWordlyGame(ServiceLocator::WordlyManager->EasyBoardEtid(), source);
    if (!next->isFree && !game::FeatureHooks::IsRewardedVideoAvailable()) {
        WrapErrors(AlertDialog::DisplayFailure(Loc::alize("ad_failed_title"), Loc::alize("ad_failed_body")));
        co_return;
    }
    if (next->isFree || co_await WatchVideoForBoard(*next)) co_await BeginWordlyGame(next->word.gameBoardEtid, source);
}

} // namespace client
