#include "social/account/Accounts.h"

#include "app/GameState.h"
#include "content/KnownETs.h"
#include "services/social/LastProfile.h"
#include "services/social/SocialManager.h"
#include "social/account/AccountCommands.h"
#include "social/account/AccountCreationFlow.h"
#include "social/account/AccountFormView.h"
#include "social/account/ConnectDialogs.h"
#include "social/account/NetworkConnect.h"
#include "social/profile/EditPlayerProfileDialog.h"
#include "social/profile/ProfileEditor.h"
#include "state/experiments/FTUEExperiments.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/PlayerStats.h"
#include "state/RequirementValues.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/PlannedPrompts.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

namespace {

/// The card that invites a guest to create an account.
class AccountCtaCarouselItem : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d) {
        CarouselScrollerItem::Describe(d);
        d.Bind<&AccountCtaCarouselItem::OnClicked>();
    }

private:
    void OnClicked() { WrapErrors(AccountCreationFlow::ShowAccountCreationFlow(true)); }
};

bool HasGuestProgress() { return AccountCreationFlow::IsGuest() && game::CountStartedMatches(*GameState::Player) > 0; }

/// Whether the account setup is due. An experiment defers it until after the first match.
bool ShouldPromptAccountSetup() {
    if (game::FeatureHooks::AreTutorialsAndLimitsOff || !AccountCreationFlow::IsSetupDue()) return false;
    return !FTUEExperiments::DeferAccountSetup() || !GameState::Player->record.recent_matches_completed().empty();
}

bool ShouldRemindToConnect() {
    return Feature::IsUnlocked(game::KnownETs::FeatureFacebookConnectPrompt) &&
           !game::FeatureHooks::IsConnectedToSocialNetwork() &&
           !game::CheckFlag(*GameState::Player, FacebookConnectPromptDialog::DisabledFlag);
}

int CanEarnConnectReward(const game::LivePlayer& player, const game::Requirement&, game::Time now) {
    return game::CheckFeature(player, game::KnownETs::IncentivizedFBConnect, now) &&
           CanReceiveFacebookConnectReward(player);
}

} // namespace

void RegisterAccounts(Features& features) {
    game::AddAccountCommands(*features.commands);
    game::RegisterRequirement(game::FacebookIncentivizeAvailableRequirement, &CanEarnConnectReward);
    features.AtSessionStart(&GivePromisedConnectReward);
    features.Layout<FacebookConnectPromptDialog>("UI/Dialogs/FacebookConnectPromptDialog");
    features.Layout<IncentivizedFacebookConnectDialog>("UI/Dialogs/IncentivizedFacebookConnectDialog");

    features.Widget<AvatarOptionCell>();
    features.Widget<ProfileEditor>();
    features.Layout<EditPlayerProfileDialog>("UI/Dialogs/EditProfileDialog");

    HomeEntries& home = HomeEntries::Get();
    home.AddButton(SettingsRow::EditProfile,
                   {.icon = "Art/Icons/Pencil",
                    .textKey = "settings_edit_profile",
                    .open = [] { WrapErrors(EditPlayerProfileDialog::Display()); },
                    .isVisible = [] { return ServiceLocator::Social && !ServiceLocator::Social->IsOffline(); }});
    home.AddScreen<AccountCreationFlow>(AccountCreationFlow::ScreenId, "UI/Account/CreateAccountView");
    home.AddScreen<AccountFormView>(AccountFormView::LoginId, "UI/Account/LoginView");
    home.AddScreen<AccountFormView>(AccountFormView::CreateEmailAccountId, "UI/Account/CreateEmailAccountView");
    home.AddScreen<AccountFormView>(AccountFormView::ForgotPasswordId, "UI/Account/ForgotPasswordView");
    home.AddScreen<CreatePlayerProfileView>(CreatePlayerProfileView::ScreenId, "UI/Account/EditProfileView");
    home.AddEntry<AccountCtaCarouselItem>(HomeCard::Account, "UI/Carousel/AccountCtaCarouselItem", &HasGuestProgress);
    home.AddEntry<IncentivizedFacebookConnect>(MatchListRow::SocialConnect, "UI/Lobby/IncentivizedFacebookConnect",
                                               &IncentivizedFacebookConnect::IsAvailable);
    home.AddButton(SettingsRow::CreateAccount,
                   {.icon = "Art/Icons/Lock",
                    .textKey = "settings_create_account",
                    .open = [] { WrapErrors(AccountCreationFlow::ShowAccountCreationFlow(true)); },
                    .isVisible = [] { return ServiceLocator::UserAccountManager != nullptr; }});
    home.AddPrompt(HomePrompt::Account, [](HomeArrival) -> platform::Task<bool> {
        // A player who has chosen a name while offline needs no account setup any more.
        const bool hasChosenName = ServiceLocator::Social->Me().HasCustomScreenName;
        if (hasChosenName && AccountCreationFlow::IsSetupDue()) AccountCreationFlow::MarkSetupComplete();
        if (hasChosenName && IsNameRefused()) {
            co_await EditPlayerProfileDialog::Display();
            co_return true;
        }
        if (hasChosenName || !ShouldPromptAccountSetup()) co_return false;
        co_await AccountCreationFlow::ShowAccountCreationFlow(false);
        co_return true;
    });
    PlannedPrompts& prompts = PlannedPrompts::Get();
    prompts.Add(game::KnownETs::FeatureFacebookConnectPrompt,
                {.isAvailable = [](const std::string&) { return ShouldRemindToConnect(); },
                 .show = &FacebookConnectPromptDialog::Display,
                 .after = AfterPrompt::More});
    prompts.Add(game::KnownETs::IncentivizedFBConnectPrompt,
                {.isAvailable = [](const std::string&) { return IncentivizedFacebookConnect::IsAvailable(); },
                 .show = &IncentivizedFacebookConnectDialog::Display,
                 .after = AfterPrompt::More});
}

} // namespace client
