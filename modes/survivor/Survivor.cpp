#include "app/GameState.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "match/rules/MatchHooks.h"
#include "modes/events/EventDialog.h"
#include "modes/survivor/SurvivorModeLeaderboardHelpDialog.h"
#include "modes/survivor/SurvivorModeManager.h"
#include "modes/survivor/SurvivorModeView.h"
#include "modes/survivor/SurvivorRewardDialog.h"
#include "modes/survivor/SurvivorRoundEndDialog.h"
#include "modes/survivor/SurvivorRoundStartDialog.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Features.h"
#include "ui/places/HomeCards.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

namespace {

class SurvivorModeLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        d.Bind<&SurvivorModeLobbyItem::source, &SurvivorModeLobbyItem::OnClicked>();
        d.Optional<&SurvivorModeLobbyItem::TicketAmountLabel>();
    }

private:
    void OnCreated() override { HomeEntries::Get().changed.Add(*this, &SurvivorModeLobbyItem::ShowTickets); }
    void OnEnabled() override { ShowTickets(); }
    void ShowTickets() {
        if (GameState::Player && TicketAmountLabel)
            TicketAmountLabel->SetText(FormatNumber(SurvivorModeManager::Tickets()));
    }
    void OnClicked() { ShowSurvivorMode(source); }

    platform::Ref<platform::Text> TicketAmountLabel;
    std::string source; // name of this entry, for analytics
};

bool HasTicket() { return SurvivorModeManager::IsFeatureUnlocked() && SurvivorModeManager::Tickets() > 0; }

} // namespace

void RegisterSurvivorMode(Features& features) {
    game::AddSurvivorCommands(*features.commands);
    features.SocialManager(ServiceLocator::SurvivorModeManager);
    features.AtSessionStart(ServiceLocator::SurvivorModeManager, &SurvivorModeManager::OnSessionStart);
    features.Widget<SurvivorSeat>();
    features.Layout<HowToPlayDialog>("UI/SurvivorMode/SurvivorModeHowToPlayDialog");
    features.Layout<SurvivorModeLeaderboardHelpDialog>("UI/SurvivorMode/SurvivorModeLeaderboardHelpDialog");
    features.Layout<SurvivorRewardDialog>("UI/SurvivorMode/SurvivorModeRewardDialog");
    features.Layout<SurvivorRoundEndDialog>("UI/SurvivorMode/SurvivorModeRoundEndDialog");
    features.Layout<SurvivorRoundStartDialog>("UI/SurvivorMode/SurvivorModeRoundStartDialog");
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<SurvivorModeLobbyItem>(HomeCard::Survivor, "UI/Carousel/SurvivorModeCarouselItem",
                                         &SurvivorModeManager::IsFeatureUnlocked);
    HomeCards::Get().SetRank(HomeCard::Survivor,
                             [] { return HasTicket() ? HomeCards::DefaultRank : HomeCards::Inactive; });
    home.AddEntry<SurvivorModeLobbyItem>(MatchListRow::Survivor, "UI/SurvivorMode/SurvivorModeLobbyItem", &HasTicket);
    home.AddEntry<SurvivorModeLobbyItem>(EventsCard::Survivor, "UI/SurvivorMode/SurvivorModeEventsCard",
                                         &SurvivorModeManager::IsFeatureUnlocked);
    home.AddScreen<SurvivorModeView>(SurvivorModeView::ScreenId, "UI/SurvivorMode/SurvivorModeView");
    home.AddDestination(game::KnownETs::FeatureSurvivorMode, &ShowSurvivorMode);
    EventOpeners[EventType::SurvivorMode] = [](EventInstance event) -> platform::Task<void> {
        // Uses the general dialog for an ended ranking, since the mode's own screen shows the next one.
        if (event.HasEnded())
            co_await EventDialog::Display(std::move(event), "UI/Events/EventDetailsDialog");
        else
            ShowSurvivorMode("event");
    };
    // Besides the prize that the event itself grants, the mode grants a reward when the player visits the next ranking.
    OwesEventPrize[EventType::SurvivorMode] = [](const EventInstance& event) {
        return SurvivorModeManager::State().last_leaderboard_instance_id() == event.UniqueId;
    };
    MatchHooks::ScreensAfterMatch[game::LocalMatchType::SurvivorMode] = [] {
        SurvivorModeView::StatsSource = "after_match";
        return std::string(SurvivorModeView::ScreenId);
    };
    MatchHooks::BeginSurvivorRound = &SurvivorRoundStartDialog::Display;
    MatchHooks::EndSurvivorRound = [](bool hasSurvived, int rightLetters) {
        return ServiceLocator::SurvivorModeManager->EndRound(hasSurvived, rightLetters);
    };
}

} // namespace client
