#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "modes/letter_challenge/VaravLobbyItem.h"
#include "modes/letter_challenge/VaravManager.h"
#include "modes/letter_challenge/VaravRules.h"
#include "modes/letter_challenge/VaravView.h"
#include "state/experiments/ExperimentManager.h"
#include "state/PuzzleDates.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Features.h"
#include "ui/ObservedRun.h"
#include "ui/places/HomeCards.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void ShowTimeLeftToday(TimeLeftLabel& label) {
    label.Show({.End = game::NextLocalMidnight(GameTime::Now()),
                .TextKey = "duel_journey_time_left",
                .Format = &TimeLeftLabel::TwoParts,
                .AtEnd = TimeLeftLabel::EndText::Nothing});
}

void VaravLobbyItem::Describe(platform::Description& d) {
    d.Bind<&VaravLobbyItem::streakLabel, &VaravLobbyItem::timeLeft, &VaravLobbyItem::OnClicked>();
}
void VaravLobbyItem::Setup() {
    if (!GameState::Player) return;
    ObserveRun(*this, &CurrentDay, [this] { Setup(); });
    ShowTimeLeftToday(*timeLeft);
    SafeSetText(streakLabel, game::General, "varav_day",
                {{"day", std::to_string(GameState::Player->record.varav_state().streak() + 1)}});
}
void VaravLobbyItem::OnClicked() { WrapErrors(ServiceLocator::Varav->PlayDailyChallenge()); }

void RegisterLetterChallenge(Features& features) {
    const auto canPlay = [] { return ServiceLocator::Varav && ServiceLocator::Varav->CanPlay(); };
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<VaravLobbyItem>(HomeCard::LetterChallenge, "UI/Carousel/VaravCarouselItem", canPlay);
    HomeCards::Get().SetRank(HomeCard::LetterChallenge, [] { return HomeCards::DailyGame; });
    home.AddEntry<VaravLobbyItem>(MatchListRow::MiniGame, "UI/Varav/VaravLobbyItem", [canPlay] {
        return canPlay() && GetExperimentVariant(ExperimentNames::QuickHit19) > 0;
    });
    home.AddScreen<VaravView>("VaravView", "UI/Varav/VaravView");
    home.AddDestination(game::KnownETs::FeatureVarav,
                        [](const std::string&) { WrapErrors(ServiceLocator::Varav->PlayDailyChallenge()); });

    game::AddVaravCommands(*features.commands);
    features.Manager(ServiceLocator::Varav);
    LocalNotifManager::Get().Add({"varav", "new",
                                  [](const ScheduleReminder& schedule) {
                                      if (ServiceLocator::Varav)
                                          ServiceLocator::Varav->ScheduleLocalNotifications(schedule);
                                  },
                                  game::KnownETs::FeatureVarav});
    features.Widget<GameboardWordSlot>();
    features.Widget<GameLetter>();
    features.Widget<LetterArea>();
    features.Layout<HowToPlayDialog>("UI/Varav/VaravTutorialDialog");
}

} // namespace client
