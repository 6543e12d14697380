#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "modes/ModeSamples.h"
#include "modes/quest/ProgressionQuestDialogs.h"
#include "modes/quest/ProgressionQuestManager.h"
#include "modes/quest/ProgressionQuestView.h"
#include "platform/core/TestDate.h"
#include "state/Flags.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;

/// Starts a round in which the player has already won `level` levels. Ignores the schedule of the rounds.
void BeginRound(int level) {
    auto& player = *GameState::Player;
    const auto now = GameTime::Now();
    auto& round = *player.record.mutable_progression_quest_state();
    round.set_config_index(0);
    *round.mutable_round_started_at() = game::ToTimestamp(now);
    *round.mutable_round_ends_at() = game::ToTimestamp(now + std::chrono::hours(21));
    *round.mutable_next_round_at() = game::ToTimestamp(now + std::chrono::hours(22));
    round.set_num_winning_bots(4);
    round.set_level_index(level);
    round.set_last_completed_level(level);
    round.set_round_over(level >= 5);
}

Task<void> OpenAt(int level, bool isNew = false) {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    BeginRound(level);
    auto arguments = std::make_shared<ProgressionQuestViewParams>();
    arguments->startedRound = isNew;
    co_await ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("ProgressionQuestView", arguments);
}

/// Opens a new round and stops during the animation in which the opponents arrive.
Task<void> OpenSearch() {
    co_await OpenAt(0, true);
    co_await platform::Wait(std::chrono::seconds(1));
    platform::Object* view = ServiceLocator::UI->ActiveScene()->node->GetBelow<ProgressionQuestView>();
    platform::CancelTasks({&view, 1});
}

/// Shows the quest's card on the events page, before the first round or during the cooldown.
Task<void> ShowCard(bool isInCooldown) {
    platform::SetTestDate(platform::TestNoon + std::chrono::hours(72)); // a Saturday, when the quest is open
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    if (isInCooldown) {
        BeginRound(3);
        GameState::Player->record.mutable_progression_quest_state()->set_player_lost(true);
        GameState::Player->record.mutable_progression_quest_state()->set_round_over(true);
    }
    co_await ShowEventsCard("ProgressionQuestCard");
}

/// Shows the offer to skip the cooldown between rounds. `later` sets the date of the sample, counted from a Wednesday
/// at noon.
Task<bool> OfferNextRound(std::chrono::hours later) {
    platform::SetTestDate(platform::TestNoon + later);
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    BeginRound(3);
    co_return co_await OfferToSkipQuestCooldown();
}

void UnlockQuest(game::LivePlayer& player) {
    game::IncTurnsCompletedForFeatures(player, 200);
    player.record.mutable_flags()->insert({"ProgressionQuestTutorialDialog_Seen", 1});
}

const Samples progressionQuestSamples(
    "modes/quest",
    {
        {"ProgressionQuestCard", [] { return ShowCard(false); }, &UnlockAllFeatures},
        {"ProgressionQuestCard-resting", [] { return ShowCard(true); }, &UnlockAllFeatures},
        {"ProgressionQuestView", [] { return OpenAt(0); }, &UnlockQuest},
        {"ProgressionQuestView-middle", [] { return OpenAt(2); }, &UnlockQuest},
        {"ProgressionQuestView-top", [] { return OpenAt(5); }, &UnlockQuest},
        {"ProgressionQuestView-search", &OpenSearch, &UnlockQuest},
        {"ProgressionQuestTutorialDialog",
         [] { return HowToPlayDialog::Display("UI/ProgressionQuest/ProgressionQuestTutorialDialog"); }},
        {"ProgressionQuestNewFeatureDialog",
         [] { return ShowForAnswer<bool>("UI/ProgressionQuest/ProgressionQuestNewFeatureDialog"); }},
        {"ProgressionQuestLostDialog",
         [] {
             BeginRound(3);
             return OfferQuestRevive();
         },
         &UnlockQuest},
        {"ProgressionQuestRoundCooldownDialog", [] { return OfferNextRound(std::chrono::hours(48)); }, &UnlockQuest},
        {"ProgressionQuestRoundCooldownDialog-last", [] { return OfferNextRound(std::chrono::hours(114)); },
         &UnlockQuest},
        {"ProgressionQuestRewardDialog",
         [] {
             return ProgressionQuestRewardDialog::Display(
                 {.pot = 60, .share = 8, .winners = {"Fox", "Owl", "Bear", "Cat", "Robot", "Panda"}});
         }},
    });

} // namespace
} // namespace client
