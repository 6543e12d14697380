#include "social/account/AccountCreationFlow.h"

#include "analytics/Stats.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/ViewEventBus.h"
#include "content/KnownETs.h"
#include "services/identity/UserAccountManager.h"
#include "social/account/AccountCommands.h"
#include "social/account/AccountFormView.h"
#include "social/account/NetworkConnect.h"
#include "social/profile/ProfileEditor.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/FtueBoards.h"
#include "state/ISimulationManager.h"
#include "state/PlayerStats.h"
#include "ui/BaseScene.h"
#include "ui/loading/LoadingCover.h"
#include "ui/localization/LanguageNames.h"
#include "ui/localization/LocaleDialog.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

namespace {

struct AccountFlowParams : BaseScreenViewParams {
    bool isInProgressAccount = false;
};

const UserAccount* GetActiveAccount() {
    const auto& accounts = ServiceLocator::UserAccountManager;
    return accounts && accounts->ActiveAccount() ? &*accounts->ActiveAccount() : nullptr;
}

bool ShouldShowFirstBoard() { return game::ShouldGetFtueBoard(*GameState::Player, GameState::CurrentGameDifficulty()); }

} // namespace

bool AccountCreationFlow::IsSetupDue() { return GetActiveAccount() && !game::HasSetupAccount(*GameState::Player); }
bool AccountCreationFlow::IsGuest() {
    return GetActiveAccount() && !GetActiveAccount()->HasActiveNonDeviceCredential();
}
bool AccountCreationFlow::HasSignedIn() { return GetActiveAccount() && !IsGuest(); }

Task<void> AccountCreationFlow::ShowAccountCreationFlow(bool isInProgressAccount) {
    if (IsSetupDue()) Stats::Count(StatsAction::initial_login_screen_shown);
    auto parameters = std::make_shared<AccountFlowParams>();
    parameters->isInProgressAccount = isInProgressAccount;
    BaseScene& scene = *ServiceLocator::UI->ActiveScene();
    const InputLock lock(scene);
    const bool isEmailAccount = isInProgressAccount && GetActiveAccount() &&
                                GetActiveAccount()->GetFirstCredential(UserAccountCredentialType::EmailCredentials);
    if (isInProgressAccount && !isEmailAccount)
        co_return co_await scene.BeginShowScreenAsync(ScreenId, std::move(parameters));
    // Skips this screen: players with an email account go to the login form, and new players choose a name and a
    // picture. OnAboutToShow is still called, because OnProfileComplete needs the parameters.
    co_await scene.GetScreenView(ScreenId)->OnAboutToShow(std::move(parameters));
    co_await scene.BeginShowScreenAsync(isEmailAccount ? AccountFormView::LoginId : CreatePlayerProfileView::ScreenId);
}

DetachedTask<void> AccountCreationFlow::UploadSaveAndRestart() {
    using namespace std::chrono_literals;
    const LoadingCover cover("login_loading_title");
    const std::shared_ptr simulation = ServiceLocator::SimulationManager;
    simulation->ForceSave();
    while (simulation->IsUploading()) co_await platform::Wait(100ms);
    RestartGame();
}

void AccountCreationFlow::Describe(platform::Description& d) {
    using Flow = AccountCreationFlow;
    ScreenView::Describe(d);
    d.Bind<&Flow::OnLoginClicked, &Flow::OnConnectWithEmailClicked, &Flow::OnConnectWithFacebookClicked,
           &Flow::OnSignInWithGoogleClicked, &Flow::OnLanguageClicked>();
    d.Optional<&Flow::ConnectWithFacebookButton, &Flow::ConnectWithGoogleButton, &Flow::ConnectWithFacebookReward,
               &Flow::ConnectWithFacebookRewardText, &Flow::LanguageContainer, &Flow::LanguageText>();
}

Task<void> AccountCreationFlow::OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) {
    const auto* params = dynamic_cast<const AccountFlowParams*>(parameters.get());
    isInProgressAccount = params && params->isInProgressAccount;
    co_return;
}

void AccountCreationFlow::OnShowing(bool) {
    const bool offersFacebook = Feature::IsUnlocked(game::KnownETs::FeatureFacebookConnect) &&
                                GetExperimentVariant(ExperimentNames::FacebookConnectEnabled) > 0;
    SafeSetActive(ConnectWithFacebookButton, offersFacebook || !GameConstants::IsReleaseBuild);
    SafeSetActive(ConnectWithGoogleButton, Feature::IsUnlocked(game::KnownETs::FeatureGoogleConnect));
    SafeSetActive(ConnectWithFacebookReward, CanReceiveFacebookConnectReward(*GameState::Player));
    SafeSetText(ConnectWithFacebookRewardText, "+" + FacebookConnectRewardText());
    SafeSetActive(LanguageContainer, Feature::IsUnlocked(game::KnownETs::FeatureLocalization));
    SafeSetText(LanguageText, GetLocaleNameInNativeLanguage(ServiceLocator::Preferences->Locale()));
}

// --- The buttons

void AccountCreationFlow::OnLoginClicked() { ShowScreen(AccountFormView::LoginId); }
void AccountCreationFlow::OnConnectWithEmailClicked() { ShowScreen(AccountFormView::CreateEmailAccountId); }
void AccountCreationFlow::OnLanguageClicked() { WrapErrors(LocaleDialog::Display(true)); }

DetachedTask<void> AccountCreationFlow::Connect(bool withFacebook) {
    const bool isConnected = withFacebook ? co_await ConnectForReward() : co_await ConnectWith(SignInProvider::Google);
    if (isConnected && node) co_await OnProfileComplete();
}

void AccountCreationFlow::MarkSetupComplete() {
    WrapErrors(Enqueue(game::CreateFinalizeAccountSetupCommand()));
    RaiseViewEvent(game::AccountFinalizedViewEvent());
}

DetachedTask<void> AccountCreationFlow::OnProfileComplete() {
    MarkSetupComplete();
    const bool isFirstStart =
        !isInProgressAccount && ShouldShowFirstBoard() && game::CountStartedMatches(*GameState::Player) == 0;
    if (isFirstStart && HomeEntries::Get().OpenFeature(game::KnownETs::DuelMatches, "account")) co_return;
    co_await Scene().HandleBackToNullScene();
}

// --- The profile of a new player

void CreatePlayerProfileView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&CreatePlayerProfileView::Editor, &CreatePlayerProfileView::OnSubmitClicked,
           &CreatePlayerProfileView::LoginButton, &CreatePlayerProfileView::OnLoginClicked>();
}

Task<void> CreatePlayerProfileView::OnAboutToShow(std::shared_ptr<BaseScreenViewParams>) {
    LoginButton->SetActive(AccountCreationFlow::IsGuest());
    Editor->isNameGenerated = true;
    Editor->LoadCurrentProfile(std::exchange(GameState::TemporaryScreenName, {}));
    co_return;
}

void CreatePlayerProfileView::OnLoginClicked() { ShowScreen(AccountFormView::LoginId); }

DetachedTask<void> CreatePlayerProfileView::Submit() {
    if (!co_await Editor->Submit() || !node) co_return;
    if (AccountCreationFlow::IsGuest()) UserAccountManager::LogGuestAccountContinue();
    co_await dynamic_cast<AccountCreationFlow&>(*Scene().GetScreenView(AccountCreationFlow::ScreenId))
        .OnProfileComplete();
}

} // namespace client
