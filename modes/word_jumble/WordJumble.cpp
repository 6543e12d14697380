#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "modes/word_jumble/WordJumbleCarouselItem.h"
#include "modes/word_jumble/WordJumbleManager.h"
#include "modes/word_jumble/WordJumbleRules.h"
#include "modes/word_jumble/WordJumbleView.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Features.h"
#include "ui/ObservedRun.h"
#include "ui/places/HomeCards.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void WordJumbleCarouselItem::Describe(platform::Description& d) {
    d.Bind<&WordJumbleCarouselItem::picture, &WordJumbleCarouselItem::stateSwitch, &WordJumbleCarouselItem::timerLabel,
           &WordJumbleCarouselItem::OnClicked>();
}

static bool IsPlayedToday() { return !ServiceLocator::WordJumble->CanPlayToday(); }

void WordJumbleCarouselItem::Setup() {
    if (!GameState::Player || !ServiceLocator::WordJumble || !ServiceLocator::WordJumble->IsActive()) return;
    ObserveRun(*this, &CurrentDay, [this] { Setup(); });
    const game::Time now = GameTime::Now();
    const int round = game::WordJumbleRound(now);
    SafeSetSprite(picture, ServiceLocator::WordJumble->TodaysPicture());
    stateSwitch->SetState(IsPlayedToday() ? "timer" : round == game::jumblePhraseRound ? "phrase" : "normal");
    if (IsPlayedToday())
        timerLabel->Show({.End = game::NextWordJumbleRound(now),
                          .TextKey = "word_jumble_next",
                          .Format = &TimeLeftLabel::TwoParts,
                          .AtEnd = TimeLeftLabel::EndText::LastText});
}

void WordJumbleCarouselItem::OnClicked() { WrapErrors(ServiceLocator::WordJumble->Play()); }

void RegisterWordJumble(Features& features) {
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<WordJumbleCarouselItem>(HomeCard::WordJumble, "UI/Carousel/WordJumbleCarouselItem", [] {
        return ServiceLocator::WordJumble && ServiceLocator::WordJumble->IsActive();
    });
    HomeCards::Get().SetRank(HomeCard::WordJumble,
                             [] { return IsPlayedToday() ? HomeCards::Inactive : HomeCards::DailyGame; });
    home.AddScreen<WordJumbleView>("WordJumbleView", "UI/WordJumble/WordJumbleView");
    home.AddDestination(game::KnownETs::FeatureWordJumble,
                        [](const std::string&) { WrapErrors(ServiceLocator::WordJumble->Play()); });

    game::AddWordJumbleCommands(*features.commands);
    features.Manager(ServiceLocator::WordJumble);
    features.Widget<CollectedLetters>();
    features.Widget<WordJumbleAnswer>();
    features.Widget<WordJumbleLetterItem>();
    features.Layout<HowToPlayDialog>("UI/WordJumble/WordJumbleTutorialDialog");
}

} // namespace client
