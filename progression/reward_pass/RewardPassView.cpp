#include "progression/reward_pass/RewardPassView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "platform/core/Random.h"
#include "platform/motion/Move.h"
#include "progression/reward_pass/RewardPassDialogs.h"
#include "progression/reward_pass/RewardPassManager.h"
#include "state/Feature.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/tabs/TabButton.h"

namespace client {

using platform::Ease;
using platform::Node;
using platform::Ref;
using platform::Seconds;
using platform::Task;

namespace {

constexpr const char *helpLayout = "UI/RewardPass/RewardPassHelpDialog", *helpFlag = "has_seen_reward_pass_help";

double RandomBetween(double min, double max) {
    return std::uniform_real_distribution<double>(min, max)(platform::CosmeticRandom());
}

} // namespace

// --- The page

void RewardPassView::Describe(platform::Description& d) {
    using View = RewardPassView;
    d.Bind<&View::achievementScroller, &View::rewardsScroller, &View::stateSwitch, &View::eventTimeLabel,
           &View::nextEventTimeLabel, &View::priceText, &View::keysText, &View::tileRewardContainer, &View::tileIcon,
           &View::tileTierLabel, &View::OnHelpClicked, &View::OnActivateClicked>();
}

void RewardPassView::OnFirstFrame() {
    achievementScroller->Init();
    achievementScroller->OnAchievementClaimed = [this](auto card, int keys) {
        return PlayAchievementClaimAnimation(card, keys);
    };
    rewardsScroller->Init();
    isReady = true;
    HomeEntries::Get().changed.Add(*this, &RewardPassView::Reload);
    ClaimButton::claimEnded.Add(*this, [this] {
        Reload();
        if (GameState::Player && node->IsActiveInTree()) achievementScroller->ScrollToNextClaimable();
    });
    OnEnabled();
    if (GameState::Player) WrapErrors(HowToPlayDialog::DisplayOnce(helpLayout, helpFlag));
}

void RewardPassView::OnEnabled() {
    Feature::MarkOpened(game::KnownETs::FeatureRewardPass);
    if (!isReady || !GameState::Player || !ServiceLocator::RewardPass) return;
    rewardsScroller->ReloadData();
    Reload();
    achievementScroller->ScrollToNextClaimable();
}

void RewardPassView::Reload() {
    if (!GameState::Player || !ServiceLocator::RewardPass || !node->IsActiveInTree() || ClaimButton::IsBusy()) return;
    ObserveRun(*this, [] { return Pass().CurrentRun(); }, [this] { Reload(); });
    ShowHeader();
    achievementScroller->ReloadData();
    rewardsScroller->Refresh();
}

void RewardPassView::ShowHeader() {
    const auto& pass = Pass().GetState();
    const auto *season = Pass().GetEventInstance(), *next = Pass().GetNextEventInstance();
    stateSwitch->SetState(Pass().IsOver() ? "over" : pass.purchased_premium() ? "premium" : "normal");
    priceText->Show(FindPassProduct());
    SafeSetText(keysText, FormatNumber(Pass().GetCurrencyAmount()));
    const bool isOver = Pass().IsOver();
    SafeSetActive(eventTimeLabel, season && !isOver);
    if (season && !isOver)
        eventTimeLabel->Show(
            {.End = season->EndsOn, .TextKey = "duel_journey_time_left", .Format = &TimeLeftLabel::TwoParts});
    SafeSetActive(nextEventTimeLabel, next && isOver);
    if (next && isOver)
        nextEventTimeLabel->Show({.End = next->StartsOn,
                                  .TextKey = "rewardpasseventoverdialog_nextevent",
                                  .Format = &TimeLeftLabel::TwoParts});
    const auto tier = std::ranges::find_if(Pass().GetContent().tiers(), &game::RewardPassTier::grant_tile);
    const bool isFeatured = pass.tile_etid() != 0 && pass.tile_etid() == Pass().GetContent().tile_etid() &&
                            tier != Pass().GetContent().tiers().end();
    SafeSetActive(tileRewardContainer, isFeatured);
    if (!isFeatured) return;
    SetIcon(tileIcon, pass.tile_etid());
    SafeSetText(tileTierLabel, game::General, "reward_pass_tier",
                {{"tier", std::to_string(tier - Pass().GetContent().tiers().begin() + 1)}});
}

void RewardPassView::OnHelpClicked() { WrapErrors(HowToPlayDialog::Display(helpLayout)); }
void RewardPassView::OnActivateClicked() { WrapErrors(OfferRewardPass()); }

Task<void> RewardPassView::PlayAchievementClaimAnimation(Ref<RewardPassAchievementUI> card, int keys) {
    constexpr int maxKeys = 20;
    rewardsScroller->ScrollToNext(Seconds(.35));
    const int count = std::min(keys, maxKeys);
    std::vector<Task<void>> flights;
    for (int i = 0; card && i < count; ++i) {
        Node& key = CopyLook(*card->keyObj, card->keyObj->Parent());
        key.SetParent(node.Get(), platform::Keep::PlaceOnScreen);
        key.SetActive(true);
        flights.push_back(AnimateKeyReward(key, i, count, keys));
    }
    for (const auto& flight : flights) co_await flight;
}

Task<void> RewardPassView::AnimateKeyReward(Ref<Node> key, int index, int count, int keys) {
    constexpr double fanAngle = 230, duration = .9; // angle over which the keys spread, in degrees; duration in seconds
    const double angle = -fanAngle / 2 + (count > 1 ? fanAngle * index / (count - 1) : 0) + RandomBetween(-5, 5),
                 radians = angle * std::numbers::pi / 180, speed = RandomBetween(.7, 1),
                 fanTime = RandomBetween(.35, .45);
    const platform::Vec3 from = key->WorldPosition();
    co_await MoveInWorldTo(
        *key, {from.x - float(std::sin(radians) * speed), from.y + float(std::cos(radians) * speed), from.z},
        {Seconds(fanTime), Ease::OutCubic});
    const Ref<RewardPassRewardItem> tier = rewardsScroller->GetCurrentRewardItem();
    const Ref<Node> target = tier ? tier->tierRectT : keysText->node;
    if (tier) tier->ResetKeysIncAnim();
    co_await MoveInWorldTo(*key, target->WorldPosition(), {Seconds(duration - fanTime), Ease::InCubic});
    if (tier) tier->AnimateKeyInc(keys);
    Destroy(key);
}

// --- The home screen

void RewardPassTabBadge::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &RewardPassTabBadge::Render);
    Render();
}

void RewardPassTabBadge::Render() {
    if (!GameState::Player || !ServiceLocator::RewardPass) return;
    auto& tab = *node->Get<TabButton>();
    tab.SetBadge(
        false, Pass().IsActive() ? Pass().GetNumClaimableAchievements() + int(!Pass().UnclaimedRewards().empty()) : 0);
    tab.ClickOverrideHandler = {};
    if (Pass().IsOver())
        tab.ClickOverrideHandler = [](auto&) { WrapErrors(RewardPassEventOverDialog::Display()); };
    else if (!Pass().GetEventInstance())
        tab.ClickOverrideHandler = [](auto&) {
            WrapErrors(AlertDialog::Display(Loc::alize("offline_row"), Loc::alize("reward_pass_offline")));
        };
}

void RewardPassCarouselItem::Describe(platform::Description& d) {
    CarouselScrollerItem::Describe(d);
    d.Bind<&RewardPassCarouselItem::stateSwitch, &RewardPassCarouselItem::tierText, &RewardPassCarouselItem::OnClick>();
}

void RewardPassCarouselItem::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &RewardPassCarouselItem::Setup);
    Setup();
}

void RewardPassCarouselItem::Setup() {
    if (!GameState::Player || !ServiceLocator::RewardPass) return;
    stateSwitch->SetState(Pass().GetNumClaimableAchievements() > 0 || !Pass().UnclaimedRewards().empty() ? "claimable"
                                                                                                         : "default");
    SafeSetText(tierText, fmt::format("{}/{}", std::min(Pass().GetCurrentTierIndex(), Pass().GetContent().tiers_size()),
                                      Pass().GetContent().tiers_size()));
}

void RewardPassCarouselItem::OnClick() { HomeEntries::Get().tabRequested("REWARDPASS", "carousel"); }

} // namespace client
