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

struct SamplePictures : PictureService {
    std::vector<std::string> AvailableProfileImages() const override {
        return {"Bear", "Cat", "Fox", "Frog", "Owl", "Panda", "Rabbit", "Robot"};
    }
    platform::Task<std::string> GetCustomProfilePictureUrl(std::int64_t) override { co_return ""; }
    platform::Task<LoadResult> LoadProfileImage(std::string, std::string, std::string) override {
        co_return LoadResult();
    }
};

platform::Task<void> OpenFlow(bool isInProgressAccount, std::string next = {}) {
    PictureService::Current = std::make_shared<SamplePictures>();
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await AccountCreationFlow::ShowAccountCreationFlow(isInProgressAccount);
    if (!next.empty()) co_await ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync(std::move(next));
}

const Samples accountSamples("accounts",
                             {
                                 {"Keep", [] { return OpenFlow(true); }},
                                 {"Login", [] { return OpenFlow(false, AccountFormView::LoginId); }},
                                 {"Login-guest",
                                  [] {
                                      game::MarkAccountSetUp(*GameState::Player);
                                      return OpenFlow(true, AccountFormView::LoginId);
                                  }},
                                 {"Email", [] { return OpenFlow(true, AccountFormView::CreateEmailAccountId); }},
                                 {"Forgot", [] { return OpenFlow(false, AccountFormView::ForgotPasswordId); }},
                                 {"Profile", [] { return OpenFlow(false); }},
                                 {"EditProfile",
                                  [] {
                                      PictureService::Current = std::make_shared<SamplePictures>();
                                      return EditPlayerProfileDialog::Display();
                                  }},
                                 {"ConnectReminder", [] { return FacebookConnectPromptDialog::Display(); }},
                                 {"ConnectOffer", [] { return IncentivizedFacebookConnectDialog::Display(); }},
                             });

} // namespace
} // namespace client
