#include "economy/Economy.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "economy/crowns_chest/CrownFlyUp.h"
#include "economy/crowns_chest/CrownsChest.h"
#include "economy/crowns_chest/CrownsChestCarouselItem.h"
#include "economy/daily_bonus/DailyBonusTurnsDialog.h"
#include "economy/due_rewards/DueRewards.h"
#include "economy/level_up/LevelManager.h"
#include "economy/level_up/LevelUpDialog.h"
#include "economy/regenerating_resource/RegeneratingResource.h"
#include "economy/regenerating_resource/RegeneratingResourceManager.h"
#include "state/Feature.h"
#include "ui/places/HomeCards.h"
#include "ui/Reminders.h"

namespace client {

void RegisterEconomy(Features& features) {
    game::AddCrownsChestCommands(*features.commands);
    game::AddRegeneratingResourceCommands(*features.commands);
    features.Manager(ServiceLocator::LevelManager);
    features.Manager(ServiceLocator::RegeneratingResourceManager);
    features.At(LifecycleEvent::EveryFrame, ServiceLocator::RegeneratingResourceManager,
                &RegeneratingResourceManager::Update);
    features.At(LifecycleEvent::Resume, ServiceLocator::RegeneratingResourceManager,
                &RegeneratingResourceManager::OnResume);
    LocalNotifManager::Get().Add({.Schedule = [](const ScheduleReminder& schedule) {
        if (ServiceLocator::RegeneratingResourceManager)
            ServiceLocator::RegeneratingResourceManager->ScheduleLocalNotifications(schedule);
    }});

    RegisterDueRewards(features);
    features.Widget<ChestOpenedRewardItem>();
    features.Widget<ChestOpenedRewardListItem>();
    features.Layout<CrownFlyUp>("UI/Widgets/CrownFlyup");
    HomeEntries::Get().AddEntry<CrownsChestCarouselItem>(
        HomeCard::CrownsChest, "UI/Carousel/CrownsChestCarouselItem",
        [] { return Feature::IsVisible(game::KnownETs::FeatureCrownsChest); });
    HomeCards::Get().SetRank(HomeCard::CrownsChest, [] {
        // The daily turns button is on this card, so a reward on that button counts too.
        if (DailyTurnsButton::HasPrize()) return HomeCards::Claimable;
        const auto state = game::GetCrownsChestState(*GameState::Player, GameTime::Now());
        return state == game::CrownsChestState::CoolingDown
                   ? HomeCards::DefaultRank
                   : HomeCards::RankByProgress(GameState::Player->record.daily_point_count(),
                                               game::CrownsChestCapacity);
    });
    features.Layout<LevelUpDialog>("UI/Dialogs/LevelUpDialog");
    AddDueRewards(HomePrompt::LevelUp, &LevelUpDialog::FindDue);
    for (const char* chest : {"UI/Dialogs/ChestOpenedDialog", "UI/Dialogs/RewardsOverlayDialog",
                              "UI/Dialogs/RewardsOverlayDialogWithLeagueBooster", "UI/Dialogs/TravelWorldRewardDialog",
                              "UI/Wordly/WordlyRewardDialog"})
        features.Layout<ChestOpenedDialog>(chest);
}

} // namespace client
