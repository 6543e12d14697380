#include "modes/solo/journey/SoloJourney.h"

#include "content/KnownETs.h"
#include "modes/solo/journey/SoloJourneyDialogs.h"
#include "modes/solo/journey/SoloJourneyEntries.h"
#include "modes/solo/journey/SoloJourneyManager.h"
#include "modes/solo/journey/SoloJourneyView.h"
#include "state/RequirementValues.h"
#include "ui/places/HomeCards.h"

namespace client {

namespace {

/// Whether the events page has a card for the journey. The card stays after the journey has ended, and then announces
/// the next one.
bool ShouldShowJourneyCard() {
    const auto& journey = ServiceLocator::SoloJourney;
    return journey && journey->IsUnlocked() && journey->GetEventInstance();
}

} // namespace

void RegisterSoloJourney(Features& features) {
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<SoloJourneyCarouselItem>(HomeCard::SoloJourney, "UI/Carousel/SoloJourneyCarouselItem", [] {
        return IsSoloJourneyActive() && !ServiceLocator::SoloJourney->IsComplete();
    });
    HomeCards::Get().SetRank(HomeCard::SoloJourney, [] {
        auto& journey = *ServiceLocator::SoloJourney;
        if (journey.IsClaimable()) return HomeCards::Claimable;
        const int progress = journey.GetState().progress();
        return progress > 0 ? HomeCards::RankByProgress(progress, int(journey.GetLevels().size()))
                            : HomeCards::Inactive;
    });
    home.AddEntry<SoloJourneyEventView>(EventsCard::SoloJourney, "UI/SoloJourney/SoloJourneyEventView",
                                        &ShouldShowJourneyCard);
    home.AddBadge(HomeBadge::NewEvent,
                  [] { return IsSoloJourneyActive() && !ServiceLocator::SoloJourney->HasSeenEvent(); });
    home.AddBadge(HomeBadge::ClaimableEvent,
                  [] { return ShouldShowJourneyCard() && ServiceLocator::SoloJourney->IsClaimable(); });
    home.AddDestination(KnownETs::FeatureSoloJourney, [](const std::string& source) {
        if (IsSoloJourneyActive()) WrapErrors(SoloJourneyView::Open(source));
    });
    game::RegisterRequirement(game::SoloJourneyIsActiveRequirement,
                              [](const auto&, const auto&, auto) { return int(IsSoloJourneyActive()); });

    game::AddSoloJourneyCommands(*features.commands);
    features.Manager(ServiceLocator::SoloJourney);
    features.At(LifecycleEvent::EveryFrame, ServiceLocator::SoloJourney, &SoloJourneyManager::Update);
    LocalNotifManager::Get().Add({"solo_journey", "new",
                                  [](const ScheduleReminder& schedule) {
                                      if (ServiceLocator::SoloJourney)
                                          ServiceLocator::SoloJourney->ScheduleLocalNotifs(schedule);
                                  },
                                  KnownETs::FeatureSoloJourney});
    features.Widget<SoloJourneyLevelItem>();
    features.Layout<SoloJourneyMap>("UI/SoloJourney/Maps/Coast");
    features.Layout<SoloJourneyMap>("UI/SoloJourney/Maps/Meadow");
    features.Layout<SoloJourneyNewFeatureDialog>("UI/SoloJourney/SoloJourneyNewFeatureDialog");
    features.Layout<SoloJourneyReminderDialog>("UI/SoloJourney/SoloJourneyReminderDialog");
    features.Layout<SoloJourneyTutorialDialog>("UI/SoloJourney/SoloJourneyTutorialDialog");
    HomeEntries::Get().AddScreen<SoloJourneyView>("SoloJourney", "UI/SoloJourney/SoloJourneyView");
}

} // namespace client
