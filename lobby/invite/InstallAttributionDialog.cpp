#include "lobby/invite/InstallAttributionDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/links/PersonalInviteLinkManager.h"
#include "services/social/SocialManager.h"
#include "social/friends/InviteFriends.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/dialogs/ShareDialog.h"
#include "ui/Loc.h"
#include "ui/places/HomeCards.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

using platform::Task;

namespace {

/// Returns the friends who have installed the game through this player's invitation, and for whom the service has not
/// recorded a reward yet.
std::vector<std::int64_t> GetClaimableFriends() {
    return ServiceLocator::Social ? ServiceLocator::Social->Me().ClaimableInstallAttributions
                                  : std::vector<std::int64_t>();
}

game::InvitedFriends CountFriends() { return game::CountInvitedFriends(*GameState::Player, GetClaimableFriends()); }

/// Returns the filled part of the progress bar, from 0 to 1.
float ProgressTo(const game::InvitedFriends& friends) {
    const auto& tiers = friends.milestones->tiers();
    const int last = friends.rewardedTiers - 1, next = friends.rewardedTiers;
    const auto positionOf = [&](int tier) { return tier < 0 ? 0 : (float(tier) + .5f) / float(tiers.size()); };
    if (next >= tiers.size()) return 1;
    const int step = tiers[next].num_installs() - (last < 0 ? 0 : tiers[last].num_installs());
    const float progress = step > 0 ? std::min(1.f, float(friends.progress) / float(step)) : 1;
    return positionOf(last) + progress * (positionOf(next) - positionOf(last));
}

/// Shows all milestones. Those whose rewards the player already has are shown as done. Others up to the index
/// `reachedTier` are shown as collectable.
void ShowMilestones(const std::vector<platform::Ref<InviteMilestone>>& milestones, const game::InvitedFriends& friends,
                    int reachedTier) {
    const auto& tiers = friends.milestones->tiers();
    for (int tier = 0; tier < int(milestones.size()); ++tier) {
        InviteMilestone& milestone = *milestones[std::size_t(tier)];
        milestone.node->SetActive(tier < tiers.size());
        if (tier < tiers.size())
            milestone.Show(tiers[tier].num_installs(), tier < friends.rewardedTiers ? "done"
                                                       : tier <= reachedTier        ? "collectable"
                                                                                    : "active");
    }
}

/// Returns how many friends this milestone requires.
std::string GetFriendCountText(int tier) {
    return std::to_string(CountFriends().milestones->tiers(tier).num_installs());
}

bool IsOffered() {
    const auto& social = ServiceLocator::Social; // not offered offline, because only the service knows who was invited
    return social && !social->IsOffline() && Feature::IsUnlocked(game::KnownETs::FeatureInstallAttribution) &&
           !CountFriends().IsFinished();
}

} // namespace

// --- A milestone on the progress bar

void InviteMilestone::Describe(platform::Description& d) {
    d.Bind<&InviteMilestone::state, &InviteMilestone::NumInvitesLabel>();
    d.Optional<&InviteMilestone::OnTapped>();
}

void InviteMilestone::Show(int friends, std::string_view stateName) {
    NumInvitesLabel->SetText(FormatNumber(friends));
    state->SetState(std::string(stateName));
}

// --- The dialog

Task<bool> InstallAttributionDialog::Display() { return ShowForAnswer<bool>("UI/Dialogs/InstallAttributionDialog"); }

void InstallAttributionDialog::Describe(platform::Description& d) {
    using Dialog = InstallAttributionDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::title, &Dialog::rewardsFor, &Dialog::stateSwitch, &Dialog::milestones, &Dialog::rewards,
           &Dialog::slider, &Dialog::friendName, &Dialog::friendProfile>();
    d.Bind<&Dialog::OnClaimRewardClicked, &Dialog::OnTextOptionClicked, &Dialog::OnEmailOptionClicked,
           &Dialog::OnMoreOptionClicked>();
}

void InstallAttributionDialog::Render() {
    const game::InvitedFriends friends = CountFriends();
    if (!friends.milestones || friends.milestones->tiers().empty()) return Close();
    const auto& tiers = friends.milestones->tiers();
    slider->SetProgressBarFill(ProgressTo(friends));
    ShowMilestones(milestones, friends, friends.reachedTier);
    for (int tier = 0; tier < int(milestones.size()); ++tier)
        milestones[std::size_t(tier)]->onTapped = [this, tier] { ShowRewards(tier); };
    const bool isReached = friends.reachedTier >= 0;
    ShowRewards(isReached ? friends.reachedTier : std::min(friends.rewardedTiers, tiers.size() - 1));
    stateSwitch->SetState(isReached ? "reward" : "info");
    title->SetText(isReached
                       ? Loc::alize("invite_milestone_reached", {{"count", GetFriendCountText(friends.reachedTier)}})
                       : Loc::alize("invite_milestone_header"));
    if (!isReached) return;
    Stats::Count(StatsAction::invite_friends_completed,
                 {{StatsProp::milestone, friends.lastTierFriends + friends.progress}});
    WrapErrors(ShowFriend());
}

void InstallAttributionDialog::ShowRewards(int tier) {
    const auto friends = CountFriends();
    rewardsFor->SetText(Loc::alize("invite_milestone_for", {{"count", GetFriendCountText(tier)}}));
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(rewards, friends.milestones->tiers(tier).rewards());
}

Task<void> InstallAttributionDialog::ShowFriend() {
    const auto& rewardedFriends = GameState::Player->record.install_attribution().rewarded_installs();
    std::vector<std::int64_t> newFriends = GetClaimableFriends();
    std::erase_if(newFriends, [&](std::int64_t id) { return Contains(rewardedFriends, id); });
    friendName->SetText(Loc::alize("invite_milestone_yours")); // shown until the profile of a new friend is loaded
    friendName->SetAlign(platform::TextAlign::Centre);
    friendProfile->node->SetActive(false);
    const auto profiles = co_await ServiceLocator::Social->LoadPlayerProfiles(std::move(newFriends));
    if (profiles.empty()) co_return;
    const PlayerProfile newFriend = profiles.begin()->second;
    friendName->SetText(Loc::alize("invite_milestone_came", {{"name", GetDisplayName(newFriend)}}));
    friendName->SetAlign(platform::TextAlign::Left);
    friendProfile->node->SetActive(true);
    co_await friendProfile->InitAsOther(newFriend);
}

platform::DetachedTask<void> InstallAttributionDialog::Claim() {
    const ReentrancyGuard guard(isClaiming);
    if (!guard || CountFriends().reachedTier < 0 || GetClaimableFriends().empty()) co_return;
    const auto result = co_await Enqueue(game::CreateClaimInstallAttributionCommand(GetClaimableFriends()));
    // If the command has failed, do not tell the service that the friends were rewarded. The service then reports them
    // again.
    if (!result.successful() || !ServiceLocator::Social) co_return;
    const auto& grants = result.claim_install_attribution_result().grants();
    WrapErrors(ServiceLocator::Social->ClaimInstallAttributions());
    if (!grants.empty()) WrapErrors(ChestOpenedDialog::DisplayAsOverlay({grants.begin(), grants.end()}));
    if (node) Render();
}

void InstallAttributionDialog::InviteBy(char channel) {
    chosenChannel = channel;
    WrapErrors([](char chosen) -> platform::DetachedTask<void> {
        if (!co_await EnsureInviteLink()) co_return;
        ShareText(chosen, Loc::alize("invite_title"), PersonalInviteLinkManager::GetShareBody(chosen, chosen == 'e'),
                  true);
    }(channel));
}

void InstallAttributionDialog::Close() {
    if (!std::exchange(answer, true))
        Stats::Count(StatsAction::view_invite_friends,
                     {{StatsProp::accepted, chosenChannel != 0}, {StatsProp::type, GetShareMethodName(chosenChannel)}});
    AnswerDialog::Close();
}

// --- The card on the home screen

void InstallAttributionItem::Describe(platform::Description& d) {
    using Card = InstallAttributionItem;
    CarouselScrollerItem::Describe(d);
    d.Bind<&Card::slider, &Card::milestones, &Card::title, &Card::buttonLabel, &Card::OnClicked>();
}

void InstallAttributionItem::OnFirstFrame() {
    // Keeps the card up to date, since a friend may install the game while the card is visible.
    HomeEntries::Get().changed.Add(*this, &InstallAttributionItem::UpdateUI);
    UpdateUI();
}

void InstallAttributionItem::UpdateUI() {
    if (!GameState::Player) return;
    const auto friends = CountFriends();
    if (friends.IsFinished()) return;
    slider->SetProgressBarFill(ProgressTo(friends));
    // -1 shows no milestone as collectable, because the player collects the rewards in the dialog, not on this card.
    ShowMilestones(milestones, friends, -1);
    const bool hasReward = friends.reachedTier >= 0;
    title->SetText(Loc::alize(hasReward ? "invite_milestone_ready" : "invite_milestone_card"));
    buttonLabel->SetText(Loc::alize(hasReward ? "invite_milestone_claim" : "invite_friend_ask"));
}

Task<void> InstallAttributionItem::Open() {
    co_await InstallAttributionDialog::Display();
    UpdateUI();
}

void RegisterInstallAttribution(Features& features) {
    game::AddInstallAttributionCommand(*features.commands);
    features.Widget<InviteMilestone>();
    features.Layout<InstallAttributionDialog>("UI/Dialogs/InstallAttributionDialog");
    HomeEntries::Get().AddEntry<InstallAttributionItem>(HomeCard::InviteFriends, "UI/Carousel/InstallAttributionItem",
                                                        &IsOffered);
    HomeCards::Get().SetRank(HomeCard::InviteFriends, [] {
        return CountFriends().reachedTier >= 0 ? HomeCards::Claimable : HomeCards::Inactive;
    });
}

} // namespace client
