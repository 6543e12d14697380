#include "modes/wordly/WordlyCarouselItem.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TimeFormat.h"
#include "modes/wordly/WordlyGameScreen.h"
#include "ui/BaseScene.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::Task;

Task<void> BeginWordlyGame(int gameBoardEtid, std::string source) {
    auto* scene = ServiceLocator::UI->ActiveScene();
    if (!scene) co_return;
    auto arguments = std::make_shared<WordlyGameScreenArguments>();
    arguments->gameBoardEtid = gameBoardEtid;
    Stats::Count(StatsAction::wordly_play, {{StatsProp::source, source}});
    co_await scene->BeginShowScreenAsync("WordlyGameScreen", arguments);
}

void WordlyCarouselItem::Describe(platform::Description& d) {
    CarouselScrollerItem::Describe(d);
    d.Bind<&WordlyCarouselItem::PlayButton, &WordlyCarouselItem::HardMode, &WordlyCarouselItem::StreakContainer,
           &WordlyCarouselItem::StateText, &WordlyCarouselItem::StreakText, &WordlyCarouselItem::OnClicked>();
}

Task<void> WordlyCarouselItem::Setup() {
    if (!GameState::Player || !ServiceLocator::WordlyManager) co_return;
    auto& manager = *ServiceLocator::WordlyManager;
    const auto next = manager.GetPlayableBoard();
    activeWord =
        co_await manager.GetActiveWord(next ? manager.BoardOf(next->board_loc_etid()) : manager.EasyBoardEtid());
    isPlayable = activeWord.IsValid() && !WordlyManager::IsFinished(activeWord);
    Render();
}

void WordlyCarouselItem::OnFrame() {
    const auto now = platform::MainLoop::Get().RealTime();
    if (now - lastTick < platform::Seconds(1)) return;
    lastTick = now;
    const bool isOver = activeWord.period && GameTime::Now() >= activeWord.period->end;
    if (isOver || (isPlayable && WordlyManager::IsFinished(activeWord))) // there may be another word
        WrapErrors(Setup());
    else
        Render();
}

void WordlyCarouselItem::Render() {
    if (!GameState::Player || !activeWord.IsValid()) return;
    const auto* state = WordlyManager::FindWordState(activeWord);
    const bool isFinished = state && state->finished();
    SafeSetActive(PlayButton, !isFinished);
    SafeSetActive(HardMode, ServiceLocator::WordlyManager->IsHardMode(activeWord.gameBoardEtid));
    const int streak = GameState::Player->record.wordly_streak_state().current_streak();
    SafeSetActive(StreakContainer, streak > 0 && game::IsWordlyStreakEnabled(*GameState::Player, GameTime::Now()));
    SafeSetText(StreakText, std::to_string(streak));
    if (isFinished && activeWord.period)
        SafeSetText(StateText, game::General, "wordly_next_word",
                    {{"time", FormatTime(activeWord.period->end - GameTime::Now(), 2)}});
    else
        SafeSetText(StateText, game::General, "wordly_card_body");
}

void WordlyCarouselItem::OnClicked() {
    if (activeWord.IsValid() && !WordlyManager::IsFinished(activeWord))
        WrapErrors(BeginWordlyGame(activeWord.gameBoardEtid, "carousel"));
}

} // namespace client
