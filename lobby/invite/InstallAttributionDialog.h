#pragma once

#include "lobby/invite/InstallAttribution.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"
#include "ui/widgets/CarouselScroller.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class ShopBundleSingleItem;

/// A milestone on the progress bar for invited friends.
class InviteMilestone : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Show(int friends, std::string_view state);
    std::function<void()> onTapped;

private:
    void OnTapped() {
        if (onTapped) onTapped();
    }
    platform::Ref<StateSwitch> state; ///< states: "active", "collectable" or "done"
    platform::Ref<platform::Text> NumInvitesLabel;
};

/// Lets the player invite friends and shows the progress towards the next milestone. The player collects the rewards
/// here.
class InstallAttributionDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override { Render(); }
    void Render();
    void ShowRewards(int tier);
    platform::Task<void> ShowFriend();
    void OnClaimRewardClicked() { WrapErrors(Claim()); }
    platform::DetachedTask<void> Claim();
    void InviteBy(char channel);
    void OnTextOptionClicked() { InviteBy('p'); }
    void OnEmailOptionClicked() { InviteBy('e'); }
    void OnMoreOptionClicked() { InviteBy('s'); }

    platform::Ref<StateSwitch> stateSwitch; ///< states: "info" or "reward"
    std::vector<platform::Ref<InviteMilestone>> milestones;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewards;
    platform::Ref<ProgressBar> slider;
    platform::Ref<platform::Text> title, friendName;
    platform::Ref<platform::Text> rewardsFor; // says how many friends the player has to invite for these rewards
    platform::Ref<PlayerProfilePic> friendProfile;
    char chosenChannel = 0; // channel of the last invitation, e.g. 'e' for e-mail; 0 before the first one
    bool isClaiming = false;
};

/// The home screen's card for inviting friends. A tap opens InstallAttributionDialog.
class InstallAttributionItem : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void UpdateUI();
    void OnClicked() { WrapErrors(Open()); }
    platform::Task<void> Open();

    platform::Ref<ProgressBar> slider;
    std::vector<platform::Ref<InviteMilestone>> milestones;
    platform::Ref<platform::Text> title, buttonLabel;
};

void RegisterInstallAttribution(Features& features);

} // namespace client
