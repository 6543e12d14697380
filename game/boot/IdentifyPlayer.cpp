// The startup step that identifies the player and loads the save.
#include "analytics/AnalyticsManager.h"
#include "analytics/consent/ComplianceManager.h"
#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/logging/LogSources.h"
#include "app/logging/LogSpooler.h"
#include "app/logging/Trace.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/ApplicationVersion.h"
#include "app/util/GameFile.h"
#include "economy/promo_codes/PromotionCodes.h"
#include "game/boot/AccountDeletedDialog.h"
#include "game/boot/LocalIdentity.h"
#include "game/boot/OfflinePlay.h"
#include "game/boot/SignInAgainDialog.h"
#include "game/boot/StartupSteps.h"
#include "game/boot/TwoGamesDialog.h"
#include "game/Game.h"
#include "game/MainGame.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "services/codes/PromoCodeManager.h"
#include "services/identity/UserAccountManager.h"
#include "services/links/LinkManager.h"
#include "services/storage/CloudSaves.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/PlayerLifecycle.h"
#include "state/RemoteConfigurationManager.h"
#include "ui/Features.h"

namespace client {

using platform::Task;

namespace {

const platform::Log identifyLog("client.IdentifyPlayerDependencyAction");

void LoadPlayerOverrides(const std::string& text) {
    Environment& environment = *Environment::Current;
    environment.RawOverrides = text;
    const auto overrides = ParseJsonObject(text);
    if (!overrides) return identifyLog.Error("Caught an exception parsing overrides {}", overrides.error());
    environment.UnsampleLogs = SafeGetBool(*overrides, "UnsampleLogs");
    environment.LogToTraceService = SafeGetBool(*overrides, "LogsToTrace");
    if (environment.LogToTraceService) GameState::TraceMode = 2;
}

/// Waits until the player has given consent, then reads the advertising id of the device and sends it to the service.
Task<void> RegisterAdvertisingId() {
    co_await ServiceLocator::Compliance->WaitForConsent();
    WrapErrors(Environment::GetAndroidAppSetId());
    co_await Environment::FetchAdvertisingId();
    const std::string id = Environment::Current->AdvertisingId();
    const std::shared_ptr<UserAccountManager> accounts = ServiceLocator::UserAccountManager;
    if (accounts && !id.empty()) co_await accounts->BindAdvertisingId(id);
}

Task<std::optional<StorageUrl>> RequestLogUploadUrl(std::string blobName, std::string blobId) {
    if (!ServiceLocator::StorageManager) co_return std::nullopt;
    co_return co_await ServiceLocator::StorageManager->GetSignedUrl(
        {.Action = SignedUrlAction::Post, .BlobName = std::move(blobName), .BlobId = std::move(blobId)});
}

void CreateLinkServices(const ServiceCaller& caller) {
    ServiceLocator::PromotionCodeManager = std::make_shared<PromoCodeManager>(caller);
    ServiceLocator::LinkManager = std::make_shared<LinkManager>(caller);
    // These functions stay set when the game restarts. If it then starts without the service, PromotionCodeManager is
    // null.
    PromotionService::Check = [](std::string code) -> Task<CheckedPromotion> {
        const std::shared_ptr codes = ServiceLocator::PromotionCodeManager;
        if (!codes) co_return CheckedPromotion();
        const auto found = co_await codes->CheckPromotion(std::move(code));
        co_return CheckedPromotion{found.Successful, found.ErrorCode, found.Contents, found.Payload,
                                   found.PayloadSignature};
    };
    PromotionService::Claim = [](CheckedPromotion checked) -> Task<void> {
        const std::shared_ptr codes = ServiceLocator::PromotionCodeManager;
        if (codes) co_await codes->ClaimPromotion(checked.Payload, checked.PayloadSignature);
    };
}

/// Signs in with the account that is stored on this device. Creates a new account if none is stored, or if the service
/// has lost it.
Task<IdentifyUserResult> FindAccount(std::shared_ptr<UserAccountManager> accounts) {
    if (IdentityFile::Exists() && !IdentityFile::Load()) ForgetDamagedAccount();
    const bool hadAccount = IdentityFile::Exists();
    bool isAccountReplaced = false;
    accounts->OnAccountReplaced = [&isAccountReplaced] {
        isAccountReplaced = true;
        SaveFormerPlayerId();
    };
    IdentifyUserResult identifyResult = co_await accounts->Identify(GameConstants::AppId, true);
    accounts->OnAccountReplaced = {};
    const bool isNew = hadAccount && identifyResult.ResultCode == IdentifyUserResultCode::NewInstall;
    if (isAccountReplaced && !identifyResult.ErrorCode && identifyResult.FileError.empty()) RecordLostAccount(isNew);
    co_return identifyResult;
}

} // namespace

bool IdentifyPlayerDependencyAction::ContinueOffline(const std::string& problem) {
    if (!CanPlayOffline()) {
        OnFailed(problem, PanicSolution::Restart);
        return false;
    }
    SwitchToOffline();
    return true;
}

Task<bool> IdentifyPlayerDependencyAction::SignIn(std::string version) {
    const auto accounts = std::make_shared<UserAccountManager>();
    ServiceLocator::UserAccountManager = accounts;
    accounts->Init(ServiceLocator::RemoteConfiguration->ConfigurationState(), version);
    accounts->PrepareGuestTransfer = &PrepareGuestTransfer;
    const IdentifyUserResult identifyResult = co_await FindAccount(accounts);
    if (!identifyResult.FileError.empty()) {
        OnFailed(identifyResult.FileError, PanicSolution::Restart);
        co_return false;
    }
    if (identifyResult.ErrorCode == UserAccountErrorCodes::AccountDeleted) {
        AccountDeletedDialog::Display(); // the button of this dialog restarts the game
        co_return false;
    }
    if (identifyResult.ErrorCode == UserAccountErrorCodes::PasswordChanged) {
        // The dialog restarts the game when the player has signed in again or has left the account.
        SignInAgainDialog::Display(accounts->ActiveAccount()->Email(), accounts->HasGuest());
        co_return false;
    }
    if (identifyResult.ErrorCode)
        co_return ContinueOffline(
            fmt::format("An error occurred connecting you to your account, please try again soon. Error code {}",
                        identifyResult.ErrorCode));
    if (!identifyResult.PlayerOverrides.empty()) LoadPlayerOverrides(identifyResult.PlayerOverrides);
    if (!accounts->ActiveGameAccount()) co_return ContinueOffline("Failed to make it through login flow");
    if (!co_await accounts->TransferGuest()) co_return ContinueOffline("Failed to bring the guest's friends along");
    GameState::GameAccountId = accounts->ActiveGameAccount()->GameAccountId;
    Trace::Log("Identified User");
    identifyLog.Info("User Account: {}, Game Account: {}", accounts->ActiveAccount()->UserAccountId,
                     GameState::GameAccountId);

    const ServiceCaller caller = accounts->Caller();
    ServiceLocator::Analytics->SetTokens(caller.UserSessionToken, caller.GameSessionToken);
    co_return co_await OpenCloudSaves(caller, version);
}

Task<bool> IdentifyPlayerDependencyAction::OpenCloudSaves(ServiceCaller caller, std::string version) {
    const auto storage = std::make_shared<StorageManager>();
    ServiceLocator::StorageManager = storage;
    storage->OnStorageSessionInvalidated = [] {
        if (MainGame::Instance) MainGame::Instance->OnStorageSessionInvalidated();
    };
    const auto cloud =
        std::make_shared<CloudSaves>(storage, version, [] { return ServiceLocator::Time->GetGameTime(false); });
    // Start both requests before awaiting them, because connections may be slow.
    const auto session = storage->Init(caller), addresses = cloud->Init(Environment::SaveStateBlobNames());
    if (!co_await session) co_return ContinueOffline("Failed to initialize storage successfully");
    if (!co_await addresses) co_return ContinueOffline("Failed to initialize saved state manager successfully");
    saves = cloud;

    const auto moveResult = MoveGameToAccount(GameState::GameAccountId, version);
    if (!moveResult) OnFailed(moveResult.error(), PanicSolution::Restart);
    co_return moveResult.has_value();
}

Task<void> IdentifyPlayerDependencyAction::Execute() {
    const std::string version =
        game::ToVersionString(Environment::Current->AppVersion.value_or(game::ApplicationVersion()));
    if (!ApiHost().empty() && !co_await SignIn(version)) co_return;
    if (ApiHost().empty()) { // also true if SignIn has just switched to offline play
        ServiceLocator::UserAccountManager.reset();
        ServiceLocator::StorageManager.reset();
        saves.reset();
        GameState::GameAccountId = GetOrCreateLocalPlayer();
    }

    ServiceLocator::Analytics->SetUserId(GameState::GameAccountId);

    auto loadResult = co_await ServiceLocator::SimulationManager->Init(GameState::GameAccountId, version, saves);
    if (saves && loadResult.ErrorMessage == PlayerSaves::FetchFailed && CanPlayOffline()) {
        SwitchToOffline();
        saves.reset();
        loadResult = co_await ServiceLocator::SimulationManager->Init(GameState::GameAccountId, version, saves);
    }
    if (loadResult.UpgradeRequired) co_return OnUpdateRequired();
    if (!loadResult.Successful) {
        identifyLog.Error("Failed to initialize game sim properly: {}", loadResult.ErrorMessage);
        co_return OnFailed(IsHDFull(loadResult.ErrorMessage) ? loadResult.ErrorMessage
                                                             : "Failed to initialize game sim properly",
                           PanicSolution::Restart);
    }
    GameState::Player = loadResult.PlayerState;
    game::InitializeExperiments(*GameState::Player, GameState::RawInstrumentationConfiguration);
    game::BeginSession(*GameState::Player, GameTime::Now());
    if (const auto& prepare = platform::Engine::Get().Part<StartupOptions>().preparePlayer) {
        ServiceLocator::SimulationManager->SetPersistenceEnabled(false);
        prepare(*GameState::Player);
        // Discards the events that `prepare` has caused, because nothing listens to them yet.
        GameState::Player->pendingEvents.clear();
    }
    auto& remote = *ServiceLocator::RemoteConfiguration;
    remote.LoadTarnwickExperiments(*GameState::Player, GameState::ProductConfiguration);
    remote.OnPlayerLoaded();
    if (ServiceLocator::UserAccountManager) CreateLinkServices(ServiceLocator::UserAccountManager->Caller());
    co_await StartManagers(platform::Engine::Get().Part<Features>().managers);
    Trace::Configure(GameState::GameAccountId, version, GameState::TraceMode);
    LogSources::Get().requestUploadUrl = &RequestLogUploadUrl;
    WrapErrors(LogSpooler::LoadStorageLink());
    if (loadResult.DidCreateNewPlayer) {
        Stats::Count(StatsAction::install);
        ServiceLocator::Analytics->LogInstall();
    }
    WrapErrors(RegisterAdvertisingId());
    OnComplete();
}

} // namespace client
