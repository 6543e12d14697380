#pragma once

#include "platform/draw/Image.h"
#include "platform/widgets/TextField.h"
#include "rewarded/offers/RewardedWallet.h"
#include "rewarded/play/RewardedCatalog.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A way to have the balance paid out: a certain card, or a campaign.
struct Payout {
    std::string Name; // as the player reads it
    int MinPennies = 0;
    std::string ProductId, CampaignId, LogoUrl;
};

/// A way to be paid, to choose.
class RewardedAppCashOutProductView : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init(Payout payout);

private:
    platform::Task<void> LoadProductIcon();
    void OnProductClicked();

    Payout payout;
    platform::Ref<platform::Text> ProductName, MinUsdLabel;
    platform::Ref<platform::TextureImage> ProductIcon;
    platform::Ref<StateSwitch> ProductIconSwitch; // "loaded", or a product of which the game has a picture itself
};

/// To whom the balance is paid out. All of it is, always.
class RewardedAppCashoutDialog : public AnswerDialog<bool> {
public:
    /// Whether it was ordered.
    static platform::Task<bool> Display(Payout payout);
    void Close() override;
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnCashoutClicked();
    /// The key of what is wrong with the form; empty when it can be sent.
    std::string FindMistake(const std::string& name, const std::string& email) const;
    platform::Errand<void> Withdraw(std::string email, std::string fullName);

    platform::Ref<platform::Text> ProductName, UsdBalance, ErrorText;
    platform::Ref<platform::TextField> NameInput, EmailInput01, EmailInput02;
    bool isBusy = false;
};

/// It is on its way, or somebody has to approve of it first.
class RewardedAppCashoutSuccessDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(int pennies, bool requiresApproval);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Ref<platform::Text> UsdText;
    platform::Ref<platform::Node> RequiresApproval;
};

} // namespace client
