#include "match/game_over/GameOverDuelJourney.h"

#include "app/ServiceLocator.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "match/game_over/DuelJourneyEnd.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/rules/DuelJourneyHooks.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/LivePlayer.h"
#include "ui/dialogs/MatchStartFailure.h"
#include "ui/loading/LoadingCover.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::DetachedTask;
using platform::Node;
using platform::Ref;

namespace {

Ref<Node> AddCopyOf(const Ref<StateSwitch>& original, std::vector<Ref<Node>>& copies, const char* state) {
    Node& copy = platform::Copy(*original->node, original->node->Parent());
    copy.SetActive(true);
    copy.Get<StateSwitch>()->SetState(state);
    return copies.emplace_back(copy);
}

} // namespace

void GameOverDuelJourney::Describe(platform::Description& d) {
    using Journey = GameOverDuelJourney;
    d.Bind<&Journey::hardModeStateSwitch, &Journey::difficultyState, &Journey::lifeHeartTemplate,
           &Journey::progressItemTemplate, &Journey::livesContainer, &Journey::progressBarContainer,
           &Journey::bossIconContainer, &Journey::buttonsContainer, &Journey::tryAgainButton, &Journey::nextLevelButton,
           &Journey::lobbyButton, &Journey::leaveButton, &Journey::progressAmountText, &Journey::claimButton>();
    d.Bind<&Journey::OnDuelJourneyPlayLevel, &Journey::OnDuelJourneyClaimReward, &Journey::OnLobbyClicked>();
}

bool GameOverDuelJourney::IsJourneyOfMatch(const DuelJourneyStanding& journey) const {
    return journey.State.event_id() == eventId;
}

void GameOverDuelJourney::RenderDuelJourney(const MatchResult& result) {
    eventId = JourneyIdOf(result.Match);
    matchOutcome = result.Outcome;

    const DuelJourneyStanding journey = DuelJourneyHooks::FindStanding().value_or(DuelJourneyStanding());
    const int progress = journey.State.progress();
    const bool isLost = matchOutcome == MatchEnding::Lost;
    const bool wasBossLevel = progress >= journey.Levels || (isLost && journey.Levels == progress + 1);
    const std::string difficulty = wasBossLevel ? "boss" : ET::GetName(result.Match.BotDifficultyEtid);
    hardModeStateSwitch->SetState(journey.State.hard_mode() ? "hard" : "normal");
    hardModeStateSwitch->node->SetActive(journey.State.hard_mode());
    difficultyState->SetState(difficulty);
    difficultyState->node->SetActive(difficultyState->HasState(difficulty));
    const bool isCurrentJourney = IsJourneyOfMatch(journey) && journey.Levels > 0;
    progressBarContainer->SetActive(isCurrentJourney);
    livesContainer->SetActive(isCurrentJourney && isLost);
    if (!isCurrentJourney) return;
    if (isLost) ShowLives(journey);
    RenderDuelJourneyProgressBar(journey);
    SafeSetIcon(bossIconContainer, journey.BossIcon);
}

void GameOverDuelJourney::ShowLives(const DuelJourneyStanding& journey) {
    for (const auto& heart : std::exchange(lifeHeartInstances, {})) DestroyNow(heart);
    lifeHeartTemplate->node->SetActive(false);
    const int livesLeft = journey.State.lives_left();
    for (int i = 0; i < journey.TotalLives; ++i) {
        const auto heart = AddCopyOf(lifeHeartTemplate, lifeHeartInstances, i <= livesLeft ? "full" : "empty");
        if (i == livesLeft) WrapErrors(LoseHeart(*heart->Get<StateSwitch>()));
    }
}

platform::Task<void> GameOverDuelJourney::LoseHeart(Ref<StateSwitch> heart) {
    using platform::Seconds;
    co_await platform::Wait(std::chrono::milliseconds(600));
    if (!heart) co_return;
    co_await PunchScale(*heart->node, {.5f, .5f, 0}, Seconds(.6), {6, 1});
    if (!heart) co_return;
    heart->SetState("empty");
    PunchScale(*heart->node, {-.3f, -.3f, 0}, Seconds(.3), {2, 1});
}

void GameOverDuelJourney::RenderDuelJourneyProgressBar(const DuelJourneyStanding& journey) {
    const int progress = journey.State.progress();
    progressAmountText->SetText(fmt::format("{}%", std::nearbyint(float(progress) / float(journey.Levels) * 100)));
    for (const auto& item : std::exchange(duelJourneyProgressItems, {})) DestroyNow(item);
    progressItemTemplate->node->SetActive(false);
    for (int i = 0; i < journey.Levels; ++i)
        AddCopyOf(progressItemTemplate, duelJourneyProgressItems, i < progress ? "complete" : "incomplete");
}

bool GameOverDuelJourney::RenderDuelJourneyButtons(bool areLeaguePointsDue, bool afterLeagueReward) {
    buttonsContainer->SetActive(!areLeaguePointsDue);
    if (areLeaguePointsDue) return false;
    const auto journey = DuelJourneyHooks::FindStanding();
    const bool canContinue = journey && IsJourneyOfMatch(*journey) && journey->State.lives_left() > 0;
    const bool canClaim = canContinue && journey->CanClaimRewards;
    claimButton->node->SetActive(canClaim);
    claimButton->opacity = 1;
    claimButton->interactable = canClaim;
    tryAgainButton->SetActive(canContinue && !canClaim && matchOutcome != MatchEnding::Won);
    nextLevelButton->SetActive(canContinue && !canClaim && matchOutcome == MatchEnding::Won);
    lobbyButton->SetActive(!canContinue);
    const bool canLeave = afterLeagueReward || !canClaim;
    leaveButton->SetActive(canContinue && canLeave);
    return canLeave;
}

DetachedTask<void> GameOverDuelJourney::BeginDuelJourneyMatch() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    std::string newMatchId;
    {
        const LoadingCover cover("starting_match_loading_screen");
        newMatchId = co_await DuelJourneyHooks::BeginDuelsJourneyMatch();
    }
    if (newMatchId.empty()) {
        WrapErrors(ShowMatchStartFailure());
        co_return;
    }
    co_await game::FeatureHooks::ShowInterstitial(eventId == firstJourneyId ? "duel_journey_first_match"
                                                                            : "duel_journey_match");
    ServiceLocator::Matches->OnOpenMatchRequested(newMatchId);
}

DetachedTask<void> GameOverDuelJourney::HandleClaimDuelJourneyRewards() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const auto grants = co_await DuelJourneyHooks::ClaimRewards();
    if (!grants) co_return;
    if (node) {
        claimButton->opacity = .5f;
        claimButton->interactable = false;
    }
    co_await ChestOpenedDialog::Display(*grants);
    if (!node) co_return;
    HomeEntries::Get().tabRequested("EVENTS", "game_over");
    exitChosen(MatchExit::Lobby);
}

} // namespace client
