#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/due_rewards/DueRewards.h"
#include "modes/race/RaceModeCarouselItem.h"
#include "modes/race/RaceModeDialog.h"
#include "modes/race/RaceModeMatchWidget.h"
#include "modes/race/RaceModeRewardDialog.h"
#include "progression/achievements/Goals.h"
#include "services/social/SocialManager.h"
#include "state/Flags.h"
#include "state/RequirementValues.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/HomeCards.h"
#include "ui/places/Pace.h"
#include "ui/places/PlannedPrompts.h"

namespace client {

namespace {

/// Returns the goal of the running race, if any.
game::OpenGoals FindRunningRaceGoals(const game::LivePlayer& player) {
    if (!player.record.has_race_mode_state()) return {};
    const auto standing = game::GetRaceStanding(player, GameTime::Now());
    const auto* goal = standing.Round == game::RacePhase::Active
                           ? player.Templates().GetEntityTemplateById(standing.Config->achievement_etid())
                           : nullptr;
    return goal ? game::OpenGoals{goal} : game::OpenGoals();
}

int IsRaceRunning(const game::LivePlayer& player, const game::Requirement& requirement, platform::Time now) {
    const auto standing = game::GetRaceStanding(player, now);
    return standing.Round == game::RacePhase::Active &&
           (requirement.check_subject_id() == 0 ||
            requirement.check_subject_id() == standing.Config->achievement_etid());
}

std::optional<TurnProgress> GetRaceTurnProgress(const TurnSummary&) {
    if (!RaceModeManager::IsActive()) return std::nullopt;
    const auto standing = RaceModeManager::Standing();
    auto progress =
        ProgressOfTurn(*GameState::Player->Templates().GetEntityTemplateById(standing.Config->achievement_etid()));
    if (progress) progress->Open = [] { WrapErrors(RaceModeDialog::Display("end_turn", true)); };
    return progress;
}

/// Whether the player has an unclaimed reward, or has not seen the result of a race that has ended.
bool HasUnseenRaceResult() {
    const auto standing = RaceModeManager::Standing();
    return standing.HasReward() ||
           (standing.Round > game::RacePhase::Active &&
            standing.Score != game::GetCounterValue(GameState::Player->record, RaceModeDialog::SeenScoreCounter));
}

platform::Task<bool> ShowWonRace() {
    co_await RaceModeDialog::Display("reward");
    co_return true;
}

/// Returns the reward for the player's place in a race that has ended, if it is unclaimed.
std::vector<DueReward> FindWonRace() {
    const auto standing = RaceModeManager::IsUnlocked() ? RaceModeManager::Standing() : game::RaceStanding();
    if (!standing.HasReward()) return {};
    const auto& presentation = RaceModeManager::PresentationOf(*standing.Config);
    return {{presentation.icon().path(),
             Loc::alize("event_ended_at_place",
                        {{"event", Loc::alize(presentation.name())}, {"place", std::to_string(standing.Place + 1)}}),
             [] { return ServiceLocator::RaceMode->Claim(); }, &ShowWonRace}};
}

platform::Task<bool> ShowRace() {
    RecordPrompt(HasUnseenRaceResult() ? PromptKind::Due : PromptKind::News);
    return RaceModeDialog::Display("automatic");
}

} // namespace

void RegisterRaceMode(Features& features) {
    game::AddRaceCommands(*features.commands);
    game::AddOpenGoals("race", &FindRunningRaceGoals);
    game::RegisterRequirement(game::RaceModeActiveRequirement, &IsRaceRunning);
    game::FindRaceRivals = [] {
        const auto& social = ServiceLocator::Social;
        return social ? social->Bots() : std::vector<std::int64_t>();
    };
    features.Manager(ServiceLocator::RaceMode);
    features.Widget<RaceModeMatchWidget>();
    features.Widget<RaceModePlayerLane>();
    features.Widget<RacePrize>();
    features.Layout<RaceModeTutorialDialog>("UI/RaceMode/RaceModeTutorialDialog");
    features.Layout<RaceModeDialog>("UI/RaceMode/RaceModeDialog");
    features.Layout<RaceModeRewardDialog>("UI/RaceMode/RaceModeRewardDialog");
    TurnProgressBars::Add(TurnProgressBars::Race, &GetRaceTurnProgress);
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<RaceModeCarouselItem>(HomeCard::Race, "UI/Carousel/RaceModeCarouselItem", &RaceModeManager::IsActive);
    home.AddEntry<RaceModeCarouselItem>(EventsCard::Race, "UI/RaceMode/RaceModeEventsCard", &RaceModeManager::IsActive);
    HomeCards::Get().SetRank(HomeCard::Race, [] {
        const auto race = RaceModeManager::Standing();
        if (race.HasReward()) return HomeCards::Claimable;
        return std::max(HomeCards::DailyGame, HomeCards::RankByProgress(race.Score, race.Goal));
    });
    home.AddDestination(game::KnownETs::FeatureRaceMode,
                        [](const std::string& source) { WrapErrors(RaceModeDialog::Display(source)); });
    AddDueRewards(HomePrompt::SoloEventReward, &FindWonRace);
    PlannedPrompts::Get().Add(game::KnownETs::FeatureRaceMode, {.isAvailable =
                                                                    [](const std::string&) {
                                                                        return RaceModeDialog::IsDue() &&
                                                                               (HasUnseenRaceResult()
                                                                                    ? !HasPromptOpenedRecently()
                                                                                    : MayOpenPrompt(PromptKind::News));
                                                                    },
                                                                .show = &ShowRace,
                                                                .isRateLimited = false,
                                                                .after = AfterPrompt::Nothing});
}

} // namespace client
