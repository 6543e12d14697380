#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "modes/word_jumble/WordJumbleManager.h"
#include "modes/word_jumble/WordJumbleRules.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;

/// Opens a round, regardless of the day. All earlier rounds except the second are completed, so that the sample also
/// contains a missed word.
Task<void> OpenRound(int round, int letters) {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    auto& week = *GameState::Player->record.mutable_word_jumble_state();
    week = game::WordJumbleWeek(GameState::Player->record, GameTime::Now());
    week.set_last_started_round_index(round);
    for (int solved = 0; solved < round; ++solved)
        if (solved != 1) week.add_completed_rounds(solved);
    const auto& manager = *ServiceLocator::WordJumble;
    const std::string answer =
        manager.IsPhraseRound() ? manager.GetPuzzleData().PhraseLetters() : manager.GetPuzzleRoundData()->word;
    for (int i = 0; i < letters; ++i) week.add_letters_entered(answer.substr(size_t(i), 1));
    while (week.hints_size() <= letters) week.add_hints();
    week.add_hints(answer.substr(size_t(week.hints_size()), 1));
    co_await ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("WordJumbleView");
}

void SkipJumbleTutorial(game::LivePlayer& player) {
    player.record.mutable_flags()->insert({"WordJumbleTutorialDialog_Seen", 1});
}

const Samples wordJumbleSamples(
    "modes/word_jumble",
    {
        {"WordJumbleTutorialDialog", [] { return HowToPlayDialog::Display("UI/WordJumble/WordJumbleTutorialDialog"); }},
        {"WordJumbleView", [] { return OpenRound(4, 2); }, &SkipJumbleTutorial},
        {"WordJumbleView-phrase", [] { return OpenRound(game::jumblePhraseRound, 3); }, &SkipJumbleTutorial},
    });

} // namespace
} // namespace client
