#include "modes/letter_challenge/VaravManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/Lists.h"
#include "content/PackedContent.h"
#include "modes/letter_challenge/VaravRules.h"
#include "modes/letter_challenge/VaravView.h"
#include "modes/wordgraph/DawgFiles.h"
#include "platform/core/Dates.h"
#include "platform/core/Files.h"
#include "platform/core/Log.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/KeepStreakDialog.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"

namespace client {

using platform::Task;

namespace {

/// Returns the file's content. If it cannot be read, logs an error and returns an empty string.
std::string ReadPacked(const char* name) {
    auto text = platform::ReadFile(PackedContentFolder() / name);
    if (!text) logger.Error("{}: {}", name, text.error());
    return std::move(text).value_or("");
}

} // namespace

void VaravManager::Init() { letterSets = ReadLetterSets(ReadPacked(letterSetFile)); }

bool VaravManager::LoadDictionary() {
    if (dictionary) return true;
    auto words = Dawg<bool>::Load(ReadPacked(dictionaryFile));
    if (words) {
        dictionary = std::move(*words);
    } else {
        logger.Error("{}: {}", dictionaryFile, words.error());
        letterSets.clear(); // makes the challenge unavailable
    }
    return bool(dictionary);
}

bool VaravManager::CanPlay() const {
    return GameState::Player && !letterSets.empty() && game::CanPlayVarav(*GameState::Player, GameTime::Now());
}

const DailyChallengeLetterSet& VaravManager::NextLetterSet() const {
    const int index = GameState::Player->record.varav_state().daily_challenge_index();
    return letterSets[size_t(std::max(index, 0)) % letterSets.size()];
}

Task<void> VaravManager::PlayDailyChallenge() {
    const ReentrancyGuard guard(isStarting);
    if (!guard || !CanPlay() || !LoadDictionary()) co_return;
    const game::LivePlayer& player = *GameState::Player;
    const bool isNew = !game::HasVaravOfToday(player.record, GameTime::Now());
    if (isNew) {
        auto answer = StreakAnswer::Declined;
        const int streak = game::VaravStreakAtRisk(player, GameTime::Now());
        const int price = game::VaravKeepStreakCost(player, streak);
        if (streak > 0) {
            const std::string nextDay = std::to_string(streak + 1);
            // The dialog does not charge the coins; the command that starts the day does.
            answer = co_await KeepStreakDialog::Display(
                {.streak = streak,
                 .header = Loc::alize("solo_streak", {{"streak", std::to_string(streak)}}),
                 .body = Loc::alize("varav_streak_keep_plural", {{"streak", nextDay}}),
                 .coins = price,
                 .allowsVideo = price <= game::VaravTuning(player).daily_streak_tuning().max_coins_for_rv(),
                 .backKeyDeclines = true,
                 .reason = "varav_keep_streak"});
            Stats::Count(StatsAction::daily_varav_view_pay_to_continue,
                         {{StatsProp::winstreak, streak}, {StatsProp::accepted, IsStreakKept(answer)}});
            if (answer == StreakAnswer::Closed) co_return;
        }
        // Computed after the dialog, since midnight may have passed meanwhile.
        const int today = game::VaravDay(GameTime::Now());
        const auto& set = NextLetterSet();
        co_await Enqueue(game::CreateStartVaravCommand(today, set.Letters, set.Words(), IsStreakKept(answer),
                                                       answer == StreakAnswer::PaidCoins ? price : 0));
        Stats::Count(StatsAction::daily_varav_play);
    }
    auto parameters = std::make_shared<VaravViewParameters>();
    parameters->IsNewDay = isNew;
    if (auto* scene = ServiceLocator::UI->ActiveScene())
        co_await scene->BeginShowScreenAsync("VaravView", std::move(parameters));
}

void VaravManager::ScheduleLocalNotifications(const ScheduleReminder& schedule) const {
    const game::LivePlayer& player = *GameState::Player;
    const auto& tuning = game::VaravTuning(player);
    const game::Time now = GameTime::Now();
    if (letterSets.empty() || !game::CheckFeature(player, game::KnownETs::FeatureVarav, now) ||
        tuning.local_notif_no_streak().empty())
        return;
    // Moves the notifications by a random time, from 20 minutes earlier to 30 minutes later.
    const std::chrono::minutes randomOffset(Random::Shared().Next(-20, 31));
    const game::VaravState& state = player.record.varav_state();
    const bool hasPlayed = game::HasVaravOfToday(player.record, now);
    const game::Time midnight = game::NextLocalMidnight(now);
    const auto hour = std::chrono::hours(tuning.local_notif_hour()) + randomOffset;
    const game::Time firstReminderTime = NextClockTime(hasPlayed ? midnight : now, hour);
    std::string letters;
    for (const char letter : NextLetterSet().Letters) letters += ToUpper(std::string(1, letter)) + " ";
    letters.pop_back();
    const int firstTextIndex = Random::Shared().Next(tuning.local_notif_no_streak_size());
    for (int day = 0; day < 7; ++day) {
        const auto& text = tuning.local_notif_no_streak((firstTextIndex + day) % tuning.local_notif_no_streak_size());
        schedule(firstReminderTime + std::chrono::days(day), "", Loc::alize(text, {{"letters", letters}}));
    }
    // Schedules a reminder for the evening of the last day on which the player can continue the streak, unless the
    // streak has already lapsed.
    const game::Time lastDayStart = hasPlayed && state.is_completed() ? midnight : game::NextLocalMidnight(now, -1);
    if (state.streak() > 0 && !game::VaravStreakAtRisk(player, now))
        schedule(NextClockTime(lastDayStart, hour + std::chrono::hours(9)), "",
                 Loc::alize(tuning.local_notif_has_streak()));
}

} // namespace client
