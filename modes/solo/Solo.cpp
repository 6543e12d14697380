#include "modes/solo/Solo.h"

#include "app/GameState.h"
#include "content/KnownETs.h"
#include "economy/due_rewards/DueRewards.h"
#include "modes/solo/board/SoloGridGameCell.h"
#include "modes/solo/board/SoloPrompts.h"
#include "modes/solo/calendar/SoloMetaView.h"
#include "modes/solo/dialogs/SoloGameHowToPlayDialog.h"
#include "modes/solo/dialogs/SoloGameMetaReplayDialog.h"
#include "modes/solo/dialogs/SoloGameOverDialog.h"
#include "modes/solo/dialogs/SoloGamePowerupUpsellDialog.h"
#include "modes/solo/dialogs/SoloGamePromptPowerupDialog.h"
#include "modes/solo/journey/SoloJourney.h"
#include "modes/solo/journey/SoloJourneyDialogs.h"
#include "modes/solo/rules/SoloCommands.h"
#include "modes/solo/SoloEventsCard.h"
#include "modes/solo/SoloGameScreen.h"
#include "modes/solo/SoloLobbyEntries.h"
#include "modes/solo/SoloModeManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "ui/BaseScene.h"
#include "ui/Loc.h"
#include "ui/places/HomeCards.h"
#include "ui/UIManager.h"

namespace client {

namespace {

bool IsFreeDayPlayable() {
    return ServiceLocator::SoloModeManager && ServiceLocator::SoloModeManager->IsFreeDayPlayable();
}
bool ShouldShowSoloCard() {
    return IsFreeDayPlayable() && GetExperimentVariant(ExperimentNames::SoloStreakOnLobby) > 0;
}

/// Returns one entry for all chests of a past month that the player has reached but not claimed. Returns nothing if
/// there are no such chests.
std::vector<DueReward> FindOldChests() {
    if (!GameState::Player || !SoloModeManager::HasChestsOfPastMonth()) return {};
    return {{"Art/Icons/Chest", Loc::alize("solo_title"), &SoloModeManager::ClaimChestRewards}};
}

void RegisterSoloHomeEntries() {
    HomeEntries& home = HomeEntries::Get();
    AddDueRewards(HomePrompt::MonthChests, &FindOldChests);
    home.AddPrompt(HomePrompt::SoloJourney, &PromptSoloJourney);
    home.AddEntry<SoloChallengeLobbyItem>(HomeCard::SoloPuzzle, "UI/Carousel/SoloCarouselItem", &ShouldShowSoloCard);
    HomeCards::Get().SetRank(HomeCard::SoloPuzzle, [] { return HomeCards::DailyGame; });
    home.AddEntry<SoloChallengeLobbyItem>(MatchListRow::SoloPuzzle, "UI/Solo/SoloChallengeLobbyItem",
                                          &IsFreeDayPlayable);
    home.AddEntry<SoloEventsCard>(EventsCard::SoloPuzzle, "UI/Solo/SoloEventsCard", [] {
        return ServiceLocator::SoloModeManager && ServiceLocator::SoloModeManager->IsSoloModeUnlocked();
    });
    home.AddBadge(HomeBadge::ClaimableEvent, [] { return HasUnseenSoloPuzzle(); });
    home.AddDestination(KnownETs::FeatureSoloMode, [](const std::string&) {
        if (IsFreeDayPlayable() || !SoloModeManager::IsSoloMetaEnabled())
            WrapErrors(ServiceLocator::SoloModeManager->BeginFreeDay());
        else
            WrapErrors(ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("SoloMetaView"));
    });
}

} // namespace

void RegisterSolo(Features& features) {
    game::FeatureHooks::IsFreePuzzleAvailable = &IsFreeDayPlayable;
    RegisterSoloHomeEntries();
    game::AddSoloCommands(*features.commands);
    features.Manager(ServiceLocator::SoloModeManager);
    LocalNotifManager::Get().Add({"solo", "new",
                                  [](const ScheduleReminder& schedule) {
                                      if (ServiceLocator::SoloModeManager)
                                          ServiceLocator::SoloModeManager->ScheduleLocalNotifs(schedule);
                                  },
                                  KnownETs::FeatureSoloMode});
    RegisterSoloJourney(features);
    features.Widget<ClueContainer>();
    features.Widget<PinchZoomView>();
    features.Widget<SoloGameHeader>();
    features.Widget<SoloGridGame>();
    features.Widget<SoloInterstitials>();
    features.Widget<SoloMetaCalendar>();
    features.Widget<SoloMonthBar>();
    features.Widget<SoloPowerups>();
    features.Widget<SoloPrompts>();
    features.Layout<SoloGridGameCell>("UI/Solo/GridCell");
    features.Layout<SoloGameHowToPlayDialog>("UI/Solo/SoloGameHowToPlayDialog");
    features.Layout<SoloGameMetaReplayDialog>("UI/Solo/SoloGameMetaReplayDialog");
    features.Layout<SoloMetaCalendarCell>("UI/Solo/CalendarCell");
    HomeEntries::Get().AddScreen<SoloMetaView>("SoloMetaView", "UI/Solo/SoloMetaView");
    features.Layout<SoloGameOverDialog>("UI/Solo/SoloGameOverDialog");
    features.Layout<SoloGamePowerupUpsellView>("UI/Solo/PowerupUpsellView");
    features.Layout<SoloGamePowerupUpsellDialog>("UI/Solo/SoloGamePowerupUpsellDialog");
    features.Layout<SoloGamePromptPowerupDialog>("UI/Solo/SoloGamePromptPowerupDialog");
    HomeEntries::Get().AddScreen<SoloGameScreen>("SoloGameScreen", "UI/Solo/SoloGameScreen");
}

} // namespace client
