#include "modes/brain_challenge/DailyBrainChallengeDialogs.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "match/lifecycle/NewMatch.h"
#include "modes/brain_challenge/BrainRules.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/SafeSetExtensions.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

using platform::Task;

namespace {

const game::DailyBrainChallengeComponent& Tuning() { return game::BrainTuning(*GameState::Player); }
void MarkSeen(const std::string& flag) { WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, 1))); }

} // namespace

const game::DailyBrainChallengeState& BrainState() { return GameState::Player->record.daily_brain_challenge_state(); }

void BrainDays::Describe(platform::Description& d) { d.Bind<&BrainDays::dayItems>(); }

void BrainDays::Show(int completed, int today) {
    const int earlierDays = game::CountEarlierBrainDays(*GameState::Player);
    for (int day = 0; day < int(dayItems.size()); ++day) {
        const auto& item = dayItems[size_t(day)];
        item.stateSwitch->node->SetActive(day < Tuning().num_days());
        item.stateSwitch->SetState(day == today ? "today" : day < completed ? "complete" : "incomplete");
        SafeSetText(item.numberLabels, FormatNumber(earlierDays + day + 1));
    }
}

// --- Choice of the goal

struct DailyBrainChallengeStartDialog::Params : AnswerDialogParams<bool> {
    std::string source;
};

Task<bool> DailyBrainChallengeStartDialog::Display(std::string source) {
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = "UI/Dialogs/DailyBrainChallengeStartDialog";
    parameters->source = std::move(source);
    return ShowForAnswer(std::move(parameters));
}

void DailyBrainChallengeStartDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&DailyBrainChallengeStartDialog::minuteButtons, &DailyBrainChallengeStartDialog::stateSwitch,
           &DailyBrainChallengeStartDialog::days, &DailyBrainChallengeStartDialog::OnButtonSelected,
           &DailyBrainChallengeStartDialog::OnStartClicked, &DailyBrainChallengeStartDialog::OnCloseClicked>();
}

void DailyBrainChallengeStartDialog::Show() {
    AnswerDialog::Show();
    Feature::MarkOpened(game::KnownETs::FeatureDailyBrainChallenge);
    Stats::Count(StatsAction::brain_select_view, {{StatsProp::source, ParametersAs<Params>().source}});
    MarkSeen(game::BrainStartSeenFlag);
    for (int i = 0; i < int(minuteButtons.size()); ++i) {
        const bool exists = i < Tuning().minutes_per_day_size();
        SafeSetActive(minuteButtons[size_t(i)].stateSwitch, exists);
        if (exists) SafeSetText(minuteButtons[size_t(i)].labels, FormatNumber(Tuning().minutes_per_day(i)));
    }
    Select(std::min(1, Tuning().minutes_per_day_size() - 1));
    days->Show(0, -1);
    stateSwitch->SetState(BrainState().challenges_completed() == 0 ? "first" : "other");
}

void DailyBrainChallengeStartDialog::Select(int index) {
    selectedIndex = index;
    for (int i = 0; i < int(minuteButtons.size()); ++i)
        minuteButtons[size_t(i)].stateSwitch->SetState(i == index ? "selected" : "notselected");
}

Task<void> DailyBrainChallengeStartDialog::BeginChallenge() {
    const ReentrancyGuard guard(isStarting);
    if (!guard || selectedIndex < 0 || selectedIndex >= Tuning().minutes_per_day_size()) co_return;
    const int minutes = Tuning().minutes_per_day(selectedIndex);
    co_await Enqueue(game::CreateStartDailyBrainChallengeCommand(minutes));
    if (BrainState().challenges_completed() > 0)
        Stats::Count(StatsAction::brain_select_again,
                     {{StatsProp::training_length, minutes}, {StatsProp::continue_training, true}});
    else
        Stats::Count(StatsAction::brain_select_view, {{StatsProp::training_length, minutes}});
    CloseWith(true);
}

void DailyBrainChallengeStartDialog::OnCloseClicked() {
    Stats::Count(StatsAction::brain_select_again,
                 {{StatsProp::training_length, BrainState().last_selected_goal_minutes()},
                  {StatsProp::continue_training, false}});
    Close();
}

// --- Today's goal

Task<bool> DailyBrainChallengeStartedDialog::Display() {
    return ShowForAnswer<bool>("UI/Dialogs/DailyBrainChallengeStartedDialog");
}

void DailyBrainChallengeStartedDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&DailyBrainChallengeStartedDialog::bodyText, &DailyBrainChallengeStartedDialog::minuteText,
           &DailyBrainChallengeStartedDialog::days, &DailyBrainChallengeStartedDialog::OnGoClicked>();
}

/// Opens a classic match, since only classic matches count towards the goal.
void DailyBrainChallengeStartedDialog::OnGoClicked() {
    CloseWith(true);
    WrapErrors(PlayMatchNow("brain_challenge", &Match::IsClassicMatch));
}

void DailyBrainChallengeStartedDialog::Show() {
    AnswerDialog::Show();
    MarkSeen(game::BrainStartedSeenFlag);
    const std::string minutes = std::to_string(BrainState().selected_goal_minutes());
    SafeSetText(bodyText, game::General, "dailybrainchallengestarteddialog_bodytext", {{"minutes", minutes}});
    SafeSetText(minuteText, minutes);
    days->Show(BrainState().days_completed(), BrainState().days_completed());
}

// --- A completed day

struct DailyBrainChallengeCompletedDialog::Params : AnswerDialogParams<bool> {
    std::string source;
};

Task<bool> DailyBrainChallengeCompletedDialog::Display(std::string source) {
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = "UI/Dialogs/DailyBrainChallengeCompletedDialog";
    parameters->source = std::move(source);
    return ShowForAnswer(std::move(parameters));
}

void DailyBrainChallengeCompletedDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&DailyBrainChallengeCompletedDialog::stateSwitch, &DailyBrainChallengeCompletedDialog::days,
           &DailyBrainChallengeCompletedDialog::rewards>();
}

void DailyBrainChallengeCompletedDialog::Show() {
    AnswerDialog::Show();
    MarkSeen(game::BrainCompletedSeenFlag);
    // For the first completed day, analytics expect the number 2, while the dialog shows 1.
    const int day = game::CountEarlierBrainDays(*GameState::Player) + BrainState().days_completed() + 1;
    Stats::Count(StatsAction::brain_training_completed,
                 {{StatsProp::day, day}, {StatsProp::source, ParametersAs<Params>().source}});
    if (BrainState().challenge_completed()) Stats::Count(StatsAction::brain_training_finished);
    stateSwitch->SetState(BrainState().challenge_completed() ? "challenge" : "day");
    days->Show(BrainState().days_completed(), BrainState().days_completed() - 1);
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(rewards, game::BrainRewards(*GameState::Player));
}

} // namespace client
