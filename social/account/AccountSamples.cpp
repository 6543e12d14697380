#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "social/account/AccountCreationFlow.h"
#include "social/account/AccountFormView.h"
#include "social/account/ConnectDialogs.h"
#include "social/profile/EditPlayerProfileDialog.h"
#include "state/Flags.h"
#include "state/LivePlayer.h"
#include "ui/BaseScene.h"
#include "ui/PlayerIcons.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

struct SamplePictureService : PictureService {
    std::vector<std::string> AvailableProfileImages() const override {
        return {"Bear", "Cat", "Fox", "Frog", "Owl", "Panda", "Rabbit", "Robot"};
    }
    platform::Task<std::string> GetCustomProfilePictureUrl(std::int64_t) override { co_return ""; }
    platform::Task<LoadResult> LoadProfileImage(std::string, std::string, std::string) override {
        co_return LoadResult();
    }
};

platform::Task<void> OpenAccountSetup(bool isInProgressAccount, std::string screenId = {}) {
    PictureService::Current = std::make_shared<SamplePictureService>();
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await AccountCreationFlow::ShowAccountCreationFlow(isInProgressAccount);
    if (!screenId.empty()) co_await ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync(std::move(screenId));
}

const Samples
    accountSamples("accounts",
                   {
                       {"Keep", [] { return OpenAccountSetup(true); }},
                       {"Login", [] { return OpenAccountSetup(false, AccountFormView::LoginId); }},
                       {"Login-guest",
                        [] {
                            game::MarkAccountSetUp(*GameState::Player);
                            return OpenAccountSetup(true, AccountFormView::LoginId);
                        }},
                       {"Email", [] { return OpenAccountSetup(true, AccountFormView::CreateEmailAccountId); }},
                       {"Forgot", [] { return OpenAccountSetup(false, AccountFormView::ForgotPasswordId); }},
                       {"Profile", [] { return OpenAccountSetup(false); }},
                       {"EditProfile",
                        [] {
                            PictureService::Current = std::make_shared<SamplePictureService>();
                            return EditPlayerProfileDialog::Display();
                        }},
                       {"ConnectReminder", [] { return FacebookConnectPromptDialog::Display(); }},
                       {"ConnectOffer", [] { return IncentivizedFacebookConnectDialog::Display(); }},
                   });

} // namespace
} // namespace client
