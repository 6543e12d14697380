#include "social/account/NetworkConnect.h"

#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "social/account/AccountCommands.h"
#include "social/account/AccountCreationFlow.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Tuning.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using platform::DetachedTask;

namespace {

/// Flag that is 1 while the player signs in to get the coins for connecting. It stays 1 if the game ends meanwhile, so
/// that the next session can give the coins.
constexpr const char* promisedRewardFlag = "fb_connect_coins_promised";

/// Returns the commands that end a rewarded sign-in. They reset the flag, and give the coins if the player is
/// connected.
std::vector<game::PlayerCommand> CreateRewardCommands(bool isConnected) {
    std::vector<game::PlayerCommand> commands;
    if (isConnected) commands.push_back(game::CreateClaimIncentivizedFacebookConnectReward());
    commands.push_back(game::CreateSetFlagCommand(promisedRewardFlag, 0));
    return commands;
}

int GetRewardCoins() { return game::Tuning(*GameState::Player).fb_connect_coins_rewarded(); }

/// Returns the prefixes of two groups of text keys: those for the sign-in, and those for its failure.
std::pair<std::string, std::string> GetTextKeys(SignInProvider provider) {
    if (provider == SignInProvider::Google) return {"google_connect", "google_connect_failed"};
    if (provider == SignInProvider::Apple) return {"apple_connect", "apple_connect_failed"};
    return {"facebook_connect", "facebook_login_failed"};
}

} // namespace

std::string FacebookConnectRewardText() { return FormatNumber(GetRewardCoins()); }

bool CanReceiveFacebookConnectReward(const game::LivePlayer& player) {
    return game::GetExperimentVariant(player, ExperimentNames::IncentivizedFbConnect) >= 1 &&
           !player.record.has_claimed_incentivized_fb_connect() && !game::FeatureHooks::IsConnectedToSocialNetwork();
}

DetachedTask<bool> ConnectWith(SignInProvider provider) {
    const auto [loadingKeyPrefix, failureKeyPrefix] = GetTextKeys(provider);
    const SignInResult result =
        co_await WithLoadingScreen(SignInWith(provider), Loc::alize(loadingKeyPrefix + "_loading_title"),
                                   Loc::alize(loadingKeyPrefix + "_loading_body"));
    if (result.Successful && result.DidSwitchAccounts) {
        co_await AccountCreationFlow::UploadSaveAndRestart();
        co_return false;
    }
    if (result.Successful) {
        if (provider == SignInProvider::Facebook)
            co_await game::FeatureHooks::ScoreAchievements(game::AchievementScoreActionType::ConnectToFB, {});
        co_return true;
    }
    if (!result.DidCancel) {
        logger.Error("Failed to login: error {}", result.ErrorCode);
        co_await AlertDialog::DisplayFailure(Loc::alize(failureKeyPrefix + "_title"),
                                             Loc::alize(failureKeyPrefix + "_body"));
    }
    co_return false;
}

DetachedTask<bool> ConnectForReward() {
    // Checked before connecting, because a connected player can no longer get the reward.
    const bool isRewarded = CanReceiveFacebookConnectReward(*GameState::Player);
    const int coins = GetRewardCoins();
    if (isRewarded) co_await Enqueue(game::CreateSetFlagCommand(promisedRewardFlag, 1));
    const bool isConnected = co_await ConnectWith(SignInProvider::Facebook);
    if (isRewarded) co_await EnqueueTogether(CreateRewardCommands(isConnected));
    if (isRewarded && isConnected) {
        PlayClip("CashRegister");
        WrapErrors(FlyUpText::Play(game::KnownETs::Coins, coins));
    }
    co_return isConnected;
}

platform::Task<void> GivePromisedConnectReward(bool) {
    if (game::CheckFlag(*GameState::Player, promisedRewardFlag))
        co_await EnqueueTogether(CreateRewardCommands(game::FeatureHooks::IsConnectedToSocialNetwork()));
}

} // namespace client
