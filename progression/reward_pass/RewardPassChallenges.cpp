#include "progression/reward_pass/RewardPassChallenges.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/motion/Move.h"
#include "progression/achievements/Goals.h"
#include "progression/reward_pass/RewardPass.h"
#include "progression/reward_pass/RewardPassManager.h"
#include "state/ET.h"
#include "ui/dialogs/ConfirmSpendDialog.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Ref;
using platform::Task;

namespace {

game::GoalTrack TrackOf(const PassChallenge& challenge) {
    return game::TrackOf(*GameState::Player, *challenge.Record, GameTime::Now());
}

Task<void> AnimateKeys(Ref<RewardPassAchievementUI> card, ClaimButton::Grants keys) {
    auto* scroller = card ? card->node->GetUpwards<RewardPassAchievementScroller>() : nullptr;
    if (scroller && scroller->OnAchievementClaimed)
        co_await scroller->OnAchievementClaimed(card, keys[0].grant_amount());
}

Task<void> Skip(int etid) {
    if (co_await ConfirmChallengeSkip(etid)) co_await Pass().SkipChallenge(etid);
}

} // namespace

Task<bool> ConfirmChallengeSkip(int etid) {
    const auto& challenge = *ET::Get(etid);
    const auto track = game::TrackOf(*GameState::Player, challenge, GameTime::Now());
    const int cost = game::PassContent(*GameState::Player).skip_cost();
    if (track.Points < 1 || !CanPay({cost})) co_return true;
    const auto answer = co_await ConfirmSpendDialog::Display(
        Loc::alize("reward_pass_skip_header"),
        Loc::alize("reward_pass_skip_body", {{"challenge", DescribeGoal(challenge)},
                                             {"points", FormatNumber(track.Points)},
                                             {"goal", FormatNumber(track.CurrentTierPoints())}}),
        cost, true, Loc::alize("reward_pass_skip_keep"), game::KnownETs::RewardPassResource,
        Loc::alize("reward_pass_skip_new"));
    co_return answer.UserConfirmed;
}

// --- The card of a challenge

void RewardPassAchievementUI::Describe(platform::Description& d) {
    CarouselScrollerItem::Describe(d);
    using Card = RewardPassAchievementUI;
    d.Bind<&Card::row, &Card::keyObj, &Card::timerSwitch, &Card::timeLeftText, &Card::newBanner, &Card::skipButton,
           &Card::skipCostText, &Card::OnSkipClicked>();
}

void RewardPassAchievementUI::Setup(const PassChallenge& challenge) {
    const int etid = challenge.Record->entity_template_id();
    fading.Stop();
    row->node->GetOrAdd<platform::OpacityGroup>().opacity = 1;
    row->source = "reward_pass";
    row->customClaim = [etid] { return Pass().ClaimChallenge(etid); };
    row->celebrate = [self = Ref(this)](ClaimButton::Grants keys) { return AnimateKeys(self, std::move(keys)); };
    row->onDestinationOpened = [name = ET::GetName(*challenge.Record)](const std::string& destination) {
        Stats::Count(StatsAction::pass_tap_challenge,
                     {{StatsProp::challenge_id, name}, {StatsProp::game_mode, destination}});
    };
    row->Setup(*challenge.Record);
    SafeSetActive(newBanner, challenge.IsNew);
    timerSwitch->SetState(Pass().HasTimer() ? "default" : "no_timer");
    timeLeftText->Show({.End = challenge.Until, .Format = &TimeLeftLabel::TwoParts});
    SafeSetActive(skipButton, !TrackOf(challenge).HasReward());
    SafeSetText(skipCostText, std::to_string(game::PassContent(*GameState::Player).skip_cost()));
}

void RewardPassAchievementUI::Swap(const PassChallenge& challenge) {
    constexpr platform::Seconds length(.35);
    auto& content = row->node->GetOrAdd<platform::OpacityGroup>();
    fading = FadeTo(content, 0, {length}).OnComplete([this, &content, challenge, length] {
        Setup(challenge);
        content.opacity = 0;
        fading = FadeTo(content, 1, {length});
    });
}

void RewardPassAchievementUI::OnSkipClicked() {
    // Does nothing while the previous challenge is still being replaced.
    if (!IsSwapping()) WrapErrors(Skip(row->Etid()));
}

// --- All cards

void RewardPassAchievementScroller::Describe(platform::Description& d) {
    using Strip = RewardPassAchievementScroller;
    d.Bind<&Strip::stateSwitch, &Strip::carouselScroller, &Strip::achievementTemplate, &Strip::dotTemplate,
           &Strip::newChallengesTimeLabel>();
    d.Optional<&Strip::timeToAutoScroll>();
}

void RewardPassAchievementScroller::Init() {
    carouselScroller->SetDelegate(*this, *this);
    carouselScroller->OnScrolled = [this] { SetActiveDot(); };
    carouselScroller->OnDragBegin = [this] { SetAutoScroll(false); };
    carouselScroller->OnDragFinished = [this] { SetAutoScroll(true); };
}

CarouselScrollerItem& RewardPassAchievementScroller::GetItem(CarouselScroller& scroller, int index) {
    auto& card = dynamic_cast<RewardPassAchievementUI&>(scroller.RecycleOrCreateItem(*achievementTemplate));
    if (!Contains(cards, Ref(card))) cards.emplace_back(card);
    card.Setup(challenges[size_t(index)]);
    return card;
}

void RewardPassAchievementScroller::ReloadData() {
    const auto previousChallenges = std::exchange(challenges, Pass().GetChallenges());
    stateSwitch->SetState(!challenges.empty()             ? "default"
                          : Pass().IsRewardPassComplete() ? "complete"
                          : Pass().IsOver()               ? "over"
                                                          : "empty");
    const auto nextStart = challenges.empty() ? Pass().GetNextChallengesTime() : std::nullopt;
    const bool hasNextChallenges =
        nextStart && Pass().GetEventInstance() && *nextStart < Pass().GetEventInstance()->EndsOn;
    SafeSetActive(newChallengesTimeLabel, hasNextChallenges);
    if (hasNextChallenges)
        newChallengesTimeLabel->Show(
            {.End = *nextStart, .TextKey = "reward_pass_new_challenges", .Format = &TimeLeftLabel::TwoParts});
    if (challenges.empty()) return;

    // A challenge that was marked as new keeps that mark until the page is opened again.
    int changedCount = 0;
    for (size_t i = 0; i < challenges.size() && i < previousChallenges.size(); ++i)
        if (challenges[i].Record == previousChallenges[i].Record)
            challenges[i].IsNew |= previousChallenges[i].IsNew;
        else
            ++changedCount;
    if (previousChallenges.size() != challenges.size() || changedCount > 1) {
        carouselScroller->Reload();
        UpdateDots();
        carouselScroller->ScrollToItem(std::max(0, FindClaimable()), true, true);
        SetAutoScroll(true);
    } else {
        for (const auto& card : cards) {
            if (!card || card->IsSwapping() || card->dataIndex < 0 || card->dataIndex >= int(previousChallenges.size()))
                continue;
            const auto index = size_t(card->dataIndex);
            const bool isSame = challenges[index].Record == previousChallenges[index].Record;
            isSame ? card->Setup(challenges[index]) : card->Swap(challenges[index]);
        }
    }
    if (node->IsActiveInTree()) Pass().SetAchievementsSeen();
}

int RewardPassAchievementScroller::FindClaimable() const {
    const auto found =
        std::ranges::find_if(challenges, [](const auto& challenge) { return TrackOf(challenge).HasReward(); });
    return found == challenges.end() ? -1 : int(found - challenges.begin());
}

void RewardPassAchievementScroller::ScrollToNextClaimable() {
    if (const int next = FindClaimable(); next >= 0) carouselScroller->ScrollToItem(next, true, false);
}

void RewardPassAchievementScroller::UpdateDots() {
    while (dots.size() < challenges.size())
        dots.emplace_back(Copy(*dotTemplate->node, dotTemplate->node->Parent()).Get<CarouselDot>());
    for (size_t i = 0; i < dots.size(); ++i) dots[i]->node->SetActive(challenges.size() > 1 && i < challenges.size());
    SetActiveDot();
}

void RewardPassAchievementScroller::SetActiveDot() {
    const int middle = carouselScroller->MiddleIndex();
    for (size_t i = 0; i < dots.size(); ++i) dots[i]->Toggle(int(i) == middle);
}

void RewardPassAchievementScroller::SetAutoScroll(bool isMoving) {
    autoScrollEnabled = isMoving;
    autoScrollTimer = timeToAutoScroll;
}

/// When the page is opened again, its challenges are no longer new.
void RewardPassAchievementScroller::OnDisabled() {
    for (PassChallenge& challenge : challenges) challenge.IsNew = false;
}

void RewardPassAchievementScroller::OnFrame() {
    if (!autoScrollEnabled || challenges.size() < 3 || ClaimButton::IsBusy()) return;
    autoScrollTimer -= float(platform::MainLoop::Get().FrameDelta().count());
    if (autoScrollTimer > 0) return;
    autoScrollTimer = timeToAutoScroll;
    // Does not scroll while a reward can be claimed, since the card would move away from the player's finger.
    if (FindClaimable() >= 0) return;
    carouselScroller->AdvanceAutomatically();
}

} // namespace client
