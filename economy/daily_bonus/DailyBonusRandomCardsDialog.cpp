#include "economy/daily_bonus/DailyBonusRandomCardsDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/HapticsManager.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "economy/daily_bonus/DailyBonus.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/scene/Arrangers.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Purchases.h"
#include "ui/ObservedRun.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace std::chrono_literals;
using platform::Seconds, platform::Task, platform::Ref;

namespace {

constexpr Seconds halfFlipTime = .15s, flightTime = .2s, cardInterval = .05s;
constexpr platform::Vec3 edgeOnRotation{0, 90, 0}, oppositeEdgeOnRotation{0, -90, 0};

Seconds RandomSeconds(double seconds) { return Seconds(Random::Shared().NextDouble() * seconds); }
Task<void> WaitFor(Seconds time) { return platform::Wait(std::chrono::duration_cast<std::chrono::milliseconds>(time)); }

} // namespace

// --- One card

void DailyBonusRandomCard::Describe(platform::Description& d) {
    using Card = DailyBonusRandomCard;
    d.Bind<&Card::HiddenState, &Card::RevealedState, &Card::SelectedState, &Card::IconContainer, &Card::QuantityLabel,
           &Card::OnClick>();
    d.Optional<&Card::RevealPFX, &Card::NameLabel, &Card::TimerContainer, &Card::TimerLabel, &Card::Missed>();
}

void DailyBonusRandomCard::OnClick() { node->GetUpwards<DailyBonusRandomCardsDialog>()->OnCardTapped(*this); }

void DailyBonusRandomCard::SetHidden() {
    isWon = false;
    HiddenState->SetActive(true);
    RevealedState->SetActive(false);
    SelectedState->SetActive(false);
    SafeSetActive(RevealPFX, false);
}

void DailyBonusRandomCard::ShowReward(const game::Grant& grant) {
    const auto look = LookOf(grant);
    QuantityLabel->SetText(look ? look->Text : "");
    SafeSetText(NameLabel, NameOf(grant));
    if (look) look->ShowIcon(IconContainer);
    const bool isTimeLimited = look && look->Seconds > 0;
    SafeSetActive(TimerContainer, isTimeLimited);
    SafeSetText(TimerLabel, isTimeLimited ? RewardTimeText(look->Seconds) : "");
}

void DailyBonusRandomCard::RevealImmediate(const game::Grant& grant, bool isSelected) {
    ShowReward(grant);
    HiddenState->SetActive(false);
    RevealedState->SetActive(true);
    SelectedState->SetActive(isSelected);
    SafeSetActive(Missed, false);
    isWon = isSelected;
}

Task<void> DailyBonusRandomCard::Reveal(game::Grant grant, Seconds delay, bool isSelected) {
    if (delay > Seconds(0)) co_await WaitFor(delay);
    if (isSelected) {
        node->SetAsLastSibling();
        ScaleTo(*node, 1.5f, {halfFlipTime});
    }
    co_await RotateTo(*node, edgeOnRotation, {halfFlipTime});
    RevealImmediate(grant, isSelected);
    SafeSetActive(RevealPFX, isSelected);
    SafeSetActive(Missed, !isSelected);
    RotateTo(*node, platform::Vec3(), {halfFlipTime});
    if (!isSelected) co_return;
    PlayClip("DailyBonusReveal");
    ScaleTo(*node, 1, {.length = halfFlipTime, .delay = .5s});
}

Task<void> DailyBonusRandomCard::Hide(Seconds delay) {
    if (delay > Seconds(0)) co_await WaitFor(delay);
    co_await RotateTo(*node, oppositeEdgeOnRotation, {halfFlipTime});
    SetHidden();
    RotateTo(*node, platform::Vec3(), {halfFlipTime});
}

void DailyBonusRandomCard::FlyToPoint(const platform::Node& point, Seconds delay) {
    MoveInWorldTo(*HiddenState, point.WorldPosition(),
                  {.length = flightTime, .ease = platform::Ease::InOutCubic, .delay = delay});
}

void DailyBonusRandomCard::ResetBackToOrigin(Seconds delay) {
    MoveTo(*HiddenState, {}, {.length = flightTime, .ease = platform::Ease::OutCubic, .delay = delay});
}

// --- The dialog

void DailyBonusRandomCardsDialog::Describe(platform::Description& d) {
    using Dialog = DailyBonusRandomCardsDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::cards, &Dialog::ShufflePoint, &Dialog::stateSwitch, &Dialog::playAgainSwitch,
           &Dialog::timeLeftLabel, &Dialog::OnPlayAgainClicked, &Dialog::OnSkipIntroClicked>();
}

Task<bool> DailyBonusRandomCardsDialog::Display(int etid) {
    if (game::DailyBonusUpdateRequired(*GameState::Player, etid, GameTime::Now()))
        co_await Enqueue(game::CreateUpdateDailyBonusStateCommand(etid));
    if (!game::FindDailyBonusState(*GameState::Player, etid)) co_return false;
    co_return co_await ShowForAnswer<bool>("UI/Dialogs/DailyBonus/DailyBonusRandomCardsDialog", etid);
}

const game::DailyBonusState& DailyBonusRandomCardsDialog::State() const {
    return *game::FindDailyBonusState(*GameState::Player, Etid());
}

std::vector<game::Grant> DailyBonusRandomCardsDialog::UnwonGrants() const {
    const auto& missed = State().random_cards().missed_cards();
    std::vector<game::Grant> unwonGrants(missed.begin(), missed.end());
    for (const auto& card : game::DailyCardsOf(State()))
        if (card.Prize && !card.IsWon) unwonGrants.push_back(*card.Prize);
    Shuffle(unwonGrants);
    return unwonGrants;
}

DailyBonusRandomCardsDialog::Cards DailyBonusRandomCardsDialog::RemainingCards() const {
    Cards remaining = cards;
    std::erase_if(remaining, [](const auto& card) { return card->isWon; });
    return remaining;
}

void DailyBonusRandomCardsDialog::Show() {
    WrapErrors(Enqueue(game::CreateSetFlagCommand("TurnsSinceDailyBonusViewed", 0)));
    for (const auto& card : cards) card->SetHidden();
    node->LayoutNow();
    // Disables the grid. Otherwise it would rearrange the cards when a selected card is moved to the front.
    if (auto* grid = cards[0]->node->Parent()->Get<platform::Grid>()) grid->SetEnabled(false);
    int wonCount = 0;
    for (const auto& card : game::DailyCardsOf(State())) {
        if (!card.IsWon || !card.Prize) continue;
        ++wonCount;
        const bool isTappedCardAvailable = card.TappedIndex >= 0 && card.TappedIndex < std::ssize(cards) &&
                                           !cards[std::size_t(card.TappedIndex)]->isWon;
        const auto cardView = isTappedCardAvailable ? cards[std::size_t(card.TappedIndex)] : RemainingCards().front();
        cardView->RevealImmediate(*card.Prize, true);
    }
    Stats::Count(StatsAction::view_daily_reward, {{StatsProp::gifts_selected, wonCount}});
    Render();
    if (wonCount == 0) WrapErrors(DoIntroAnimation());
}

void DailyBonusRandomCardsDialog::Render() {
    ObserveVideos(*this, [this] { Render(); }, [this] { return !isBusy; });
    const game::LivePlayer& player = *GameState::Player;
    const bool isSubscriber = game::IsSubscriber(player);
    const bool isPrizeLeft = game::NextPrize(game::DailyCardsOf(State()));
    const bool canPickAgain = isPrizeLeft && (isSubscriber || game::FeatureHooks::IsRewardedVideoAvailable());
    stateSwitch->SetState(game::CanPickCard(State()) ? "pick" : canPickAgain ? "again" : "over");
    playAgainSwitch->SetState(isSubscriber ? "subscriber" : "video");
    const auto now = GameTime::Now();
    timeLeftLabel->Show({.End = now + game::TimeUntilClaimable(player, Etid(), now),
                         .TextKey = "daily_cards_next_in",
                         .Format = &TimeLeftLabel::TwoParts});
}

Task<void> DailyBonusRandomCardsDialog::DoIntroAnimation() {
    const ReentrancyGuard guard(isBusy);
    stateSwitch->SetState("mixing");
    const auto introGrants = UnwonGrants();
    for (std::size_t i = 0; i < std::min(introGrants.size(), cards.size()); ++i)
        cards[i]->RevealImmediate(introGrants[i], false);
    co_await platform::EndsWithin(introSkipped.Wait(), 1000ms);
    co_await ShuffleRemainingCards();
    Render();
}

Task<void> DailyBonusRandomCardsDialog::ShuffleRemainingCards() {
    PlayClip("DailyBonusCardRestReveal");
    Cards remaining = RemainingCards();
    for (const auto& card : remaining) WrapErrors(card->Hide(RandomSeconds(.1)));
    Shuffle(remaining);
    co_await platform::Wait(400ms);
    PlayClip("DailyBonusCardShuffle");
    Seconds delay{0};
    for (const auto& card : remaining) card->FlyToPoint(*ShufflePoint, std::exchange(delay, delay + cardInterval));
    co_await WaitFor(delay + flightTime);
    delay = {};
    for (const auto& card : remaining) card->ResetBackToOrigin(std::exchange(delay, delay + cardInterval));
    co_await WaitFor(delay + flightTime);
}

Task<void> DailyBonusRandomCardsDialog::PickCard(Ref<DailyBonusRandomCard> card) {
    const ReentrancyGuard guard(isBusy);
    if (!guard || card->isWon || !game::CanPickCard(State())) co_return;
    const auto index = std::ranges::find(cards, card) - cards.begin();
    const auto result = co_await Enqueue(game::CreateClaimDailyBonusCommand(Etid(), int(index)));
    const auto& grants = result.generic_grants_command_result().grants();
    if (!grants.empty()) co_await Reveal(card, grants[0]);
    Render();
}

Task<void> DailyBonusRandomCardsDialog::Reveal(Ref<DailyBonusRandomCard> card, game::Grant grant) {
    stateSwitch->SetState("mixing");
    PlayClip("DailyBonusCardFlip");
    PlayExpression(HapticsExpression::ImpactMedium);
    card->isWon = true;
    WrapErrors(card->Reveal(std::move(grant), Seconds(0), true));
    PlayClip("DailyBonusCardRestReveal", .9s);
    const auto unwonGrants = UnwonGrants();
    Cards remaining = RemainingCards();
    for (std::size_t i = 0; i < std::min(unwonGrants.size(), remaining.size()); ++i)
        WrapErrors(remaining[i]->Reveal(unwonGrants[i], .9s + RandomSeconds(.1), false));
    co_await platform::Wait(1300ms);
}

Task<void> DailyBonusRandomCardsDialog::PlayAgain() {
    const ReentrancyGuard guard(isBusy);
    if (!guard || game::CanPickCard(State())) co_return;
    const auto addPickCommand = game::CreateIncrementDailyBonusProgressCommand(Etid(), game::DailyCardPicks);
    if (game::IsSubscriber(*GameState::Player))
        co_await Enqueue(addPickCommand);
    else if (co_await game::FeatureHooks::WatchRewardedVideo({"Show an ad to non subscribers for daily puzzle",
                                                              "daily_gift",
                                                              "daily_gift_selection",
                                                              1,
                                                              {addPickCommand}}))
        answer = true;
    if (game::CanPickCard(State())) {
        stateSwitch->SetState("mixing");
        co_await ShuffleRemainingCards();
    }
    Render();
}

} // namespace client
